#include "API_Assert.h"
#include "GUI_Format.h"
#include "WP_ChainageRange.h"
#include "WP_ConfigContainer.h"
#include "WP_Messages.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLayer.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_Tokens.h"

#include <cmath>
#include <optional>

namespace WP {
namespace {

// Tangent points: where the elements of plan or profile meet.

/// From one chainage to the next, as distances along the line.
struct WayT {
    const RCL::StringlineC& m_line;
    double m_dStart;
    double m_dEnd;
    bool m_bAhead;

    double Move(double distance, double by) const { return m_bAhead ? distance + by : distance - by; }
    bool IsNearer(double a, double b) const { return m_bAhead ? a < b : a > b; }
};

struct TangentT {
    double m_dDistance;
    double m_dPassed;  ///< the farther of two that are offered as one
    int m_iToken;
};

/// @param passed this one and those before it do not count
std::optional<TangentT> FindTangentPoint(const WayT& way, short types, double passed)
{
    constexpr double samePlace = 1e-4;
    constexpr double rounding = 1e-6;

    const RCL::DoubleC from = way.Move(passed, rounding);
    const auto find = [&](TangentPointT type) {
        const RCL::DoubleC found = (types & type) == 0  ? RCL::DoubleC()
                                   : type == TANGPNT_Hz ? way.m_line.GetNearestBreakPoint(from, way.m_bAhead)
                                                        : way.m_line.GetNextVerticalTangent(from, way.m_bAhead);
        return way.IsNearer(way.m_dEnd, found.GetDbl()) ? RCL::DoubleC() : found;
    };
    const RCL::DoubleC horizontal = find(TANGPNT_Hz);
    const RCL::DoubleC vertical = find(TANGPNT_Vt);
    if (!horizontal.IsValid() && !vertical.IsValid()) {
        return std::nullopt;
    }
    const bool isHorizontal =
        !vertical.IsValid() || (horizontal.IsValid() && way.IsNearer(horizontal.GetDbl(), vertical.GetDbl()));
    const double nearer = isHorizontal ? horizontal.GetDbl() : vertical.GetDbl();
    if ((horizontal - vertical).Abs() < samePlace) {
        return TangentT{nearer, isHorizontal ? vertical.GetDbl() : horizontal.GetDbl(), M_WP_INFO_6609_HT_VT_TOK};
    }
    return TangentT{nearer, nearer, isHorizontal ? M_WP_INFO_6609_TOK : M_WP_INFO_6609_VT_TOK};
}

/// Just before the tangent point; just behind it when the way starts there or comes out of a gap.
bool FindStop(const WayT& way, double tangentPoint, RCL::ChainageC& stop)
{
    constexpr double aside = 1e-5;

    const double before = way.Move(tangentPoint, -aside);
    const auto position = way.m_line.ComputePoint(before);
    if (way.IsNearer(way.Move(way.m_dStart, aside), before) && position &&
        position->GetExtStatus(0, RCL::ALN_Horizontal) != RCL::EXT_InGap &&
        position->GetExtStatus(0, RCL::ALN_Vertical) != RCL::EXT_InGap) {
        return way.m_line.GetChainage(stop, before);
    }
    const double behind = way.Move(tangentPoint, aside);
    return behind >= 0.0 && behind <= way.m_line.GetLength() && way.m_line.GetChainage(stop, behind);
}

/// Offers each tangent point on the way; true, and the place, when the user wants to stop.
bool StopsOnWay(const WayT& way, short types, RCL::ChainageC& stop)
{
    for (double passed = way.m_dStart; const auto tangentPoint = FindTangentPoint(way, types, passed);) {
        passed = tangentPoint->m_dPassed;
        if (!FindStop(way, tangentPoint->m_dDistance, stop)) {
            continue;
        }
        if (GUI::ShowMessageBox(GUI::MessageDialogC::MT_Information, 6609,
                                GUI::FormatText(TEXTS, tangentPoint->m_iToken, FormatChainage(stop, way.m_line)),
                                GUI::MessageDialogC::MBR_Yes | GUI::MessageDialogC::MBR_No) !=
            GUI::MessageDialogC::MBR_No) {
            return true;
        }
    }
    return false;
}

short GetTangentTypes(const RoadConfigModelC* settings)
{
    bool isOn = false;
    short types = 0;
    if (VERIFY(settings != nullptr) && VERIFY(settings->GetItemVal(RoadConfigModelC::MI_bShowTangentPoint, isOn)) &&
        isOn) {
        VERIFY(settings->GetItemVal(RoadConfigModelC::MI_nTangentType, types));
    }
    return types;
}

/// False, and the chainage as it was, when that leads off the line.
bool IncrementStation(const RCL::StringlineC& line, const RCL::ChainageC& reference, const RCL::DoubleC& increment,
                      const RoadConfigModelC* settings, RCL::ChainageC& chainage)
{
    constexpr double atEnd = 1e-4;

    if (!increment.IsValid() || !chainage.IsValid()) {
        return false;
    }
    if (increment == 0.0) {
        return true;
    }
    const bool isAhead = increment > 0.0;
    const double length = line.GetLength();
    RCL::DoubleC start;
    if (!line.GetDistance(chainage, start) || (isAhead ? length - start : start) < atEnd) {
        return false;
    }
    // A chainage that was typed starts a series of its own.
    RCL::DoubleC series = start;
    RCL::DoubleC end = start;
    if ((reference.IsValid() && !line.GetDistance(reference, series)) || !line.GetNextStation(end, series, increment)) {
        return false;
    }
    if (RCL::ChainageC stop;
        StopsOnWay({line, start.GetDbl(), end.GetDbl(), isAhead}, GetTangentTypes(settings), stop)) {
        chainage = stop;
        return true;
    }
    return end >= 0.0 && end <= length && line.GetChainage(chainage, end);
}

}  // namespace

int RoadLayerC::IncrementDefinedStation() const
{
    const ConfigContainerC& container = *ConfigContainerC::Instance();
    if (!VERIFY(!container.IsCheckSetoutActive())) {
        return SR_Done;
    }
    SetoutModelC* model = container.GetActiveSetoutModel();
    SetoutMethodI* method = container.GetActiveSetoutMethod();
    const auto centreline = GetCentreline();
    if (!VERIFY(model != nullptr) || !VERIFY(method != nullptr) || !VERIFY(!centreline.IsNull())) {
        return SR_Failed;
    }
    RCL::ChainageC chainage = model->GetChainage(MVI_DefSta);
    const RCL::ChainageC lastGood = model->GetChainage(MVI_Sta48).IsValid() ? model->GetChainage(MVI_Sta48) : chainage;
    const bool isMoved = IncrementStation(*centreline, model->GetChainage(MVI_Sta47), model->GetDouble(MVI_DefStaInc),
                                          container.GetActiveRoadConfigModel(), chainage);
    if (!isMoved) {
        ShowChainageRange(*centreline);
        chainage = lastGood;
    }
    model->SetChainage(MVI_DefSta, chainage);
    const int result = method->CalculateDefinedPoint(true);
    if (result == SR_Done) {
        model->GetSubject()->Notify(MVI_DefSta, 0);
        model->SetChainage(MVI_Sta48, chainage);
        if (ObjectWizardModelC* wizard = container.GetActiveObjectWizardModel(); wizard != nullptr) {
            wizard->SetPlotChainage(chainage);
        }
        return isMoved ? SR_Done : SR_Failed;
    }
    if (result == SR_NoNode) {
        GenericMessageBox3Args(6604, M_WP_ERROR_6604_TOK, model->GetStr(MVI_ErrNam), model->GetStr(MVI_ErrNamLft),
                               model->GetStr(MVI_ErrNamRht), GUI::MessageDialogC::MBR_Ok,
                               GUI::MessageDialogC::MT_Error);
    } else if (isMoved) {
        ShowChainageRange(*centreline);
    }
    model->SetChainage(MVI_DefSta, lastGood);
    if (isMoved) {
        // Else the user would be guided to the chainage that failed.
        method->CalculateDefinedPoint(true);
    }
    return result;
}

int RoadLayerC::DecrementDefinedStation() const
{
    const ConfigContainerC& container = *ConfigContainerC::Instance();
    if (container.IsCheckSetoutActive()) {
        return SR_Done;
    }
    SetoutModelC* model = container.GetActiveSetoutModel();
    if (!VERIFY(model != nullptr)) {
        return SR_Failed;
    }
    const RCL::DoubleC increment = model->GetDouble(MVI_DefStaInc);
    model->SetDouble(MVI_DefStaInc, -increment);
    const int result = IncrementDefinedStation();
    model->SetDouble(MVI_DefStaInc, increment);
    return result;
}

bool RoadLayerC::EqualiseDefinedStation()
{
    const ConfigContainerC& container = *ConfigContainerC::Instance();
    if (container.IsCheckSetoutActive()) {
        return true;
    }
    SetoutModelC* model = container.GetActiveSetoutModel();
    SetoutMethodI* method = container.GetActiveSetoutMethod();
    if (model == nullptr || method == nullptr || model->GetPt3D(MVI_ActPnt).IsEmpty()) {
        return false;
    }
    const auto line = GetChainageStringline();
    const RCL::ChainageC chainage = model->GetChainage(MVI_ActSta);
    RCL::DoubleC distance;
    if (!VERIFY(!line.IsNull()) || !line->GetDistance(chainage, distance)) {
        return false;
    }
    if (distance < 0.0 || distance > line->GetLength()) {
        ShowChainageRange(*line);
        return false;
    }
    const RCL::ChainageC before = model->GetChainage(MVI_DefSta);
    model->SetChainage(MVI_DefSta, chainage);
    if (method->CalculateDefinedPoint(true) != SR_Done) {
        // Else the user would read the new chainage and be guided to the point before.
        model->SetChainage(MVI_DefSta, before);
        method->CalculateDefinedPoint(true);
        return false;
    }
    model->SetChainage(MVI_Sta47, chainage);
    model->SetChainage(MVI_Sta48, chainage);
    model->GetSubject()->Notify(MVI_DefSta, 0);
    method->OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
    return true;
}

}  // namespace WP
