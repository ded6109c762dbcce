/*
 * Holds what the checks of columns have in common once a deviation is computed: judging it,
 * showing it on the guidance panel, explaining why there is none, asking the user, and writing the
 * result. The deviations are read back from the items of the AppModel, so a command has to fill
 * these before it validates or shows them. An empty MI_Delta1 stands for no result. Results go
 * either into an application record of their own or beside a point that the survey model already
 * holds as stored.
 */
#include "GRD_TaskCommand.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CTT_Compare.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_GsvCanvas.h"
#include "GRD_Texts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_NavigationViewManager.h"
#include "GUIEx_GModelJvqPersistence.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_StoreWhole.h"
#include "TBL_SurveyModel.h"

#include <algorithm>
#include <cmath>

namespace GRD {

AppModel* TaskCmd::GetAppModel() const
{
    auto* const appModel = dynamic_cast<AppModel*>(GetModel());
    VERIFY(appModel != nullptr);
    return appModel;
}

bool TaskCmd::IsInTolerance(double value, double deviation) const
{
    // A deviation that just reaches the limit still passes: with a tolerance of 0.005, both 0.005
    // and -0.005 are within it, and -0.010 is not.
    return CTT::IsLessEqual(std::abs(deviation), GetToleranceFor(value));
}

bool TaskCmd::StoreResults(GUI::ModelC*)
{
    // For a task without an override, MeasController::Store hands this false on to StorePoint as
    // the answer of addRecords, so the measured point isn't stored either.
    return false;
}

bool TaskCmd::StoreResults()
{
    return false;
}

const char* TaskCmd::GetColour(double value, double deviation) const
{
    // Asks the virtual IsInTolerance, so a command with a rule of its own gets colours that agree
    // with its warnings.
    return IsInTolerance(value, deviation) ? GsvCanvas::IN_TOLERANCE : GsvCanvas::OUT_OF_TOLERANCE;
}

MAT::StakeCalculatorC* TaskCmd::GetPanel() const
{
    // A canvas can be lent before it has a map, as MeasController does when it takes the command,
    // so both are checked, the canvas first.
    return VERIFY(m_pGsvCanvas != nullptr) && VERIFY(m_pGsvCanvas->GetGsv() != nullptr)
               ? m_pGsvCanvas->GetGsv()->GetNavigationViewManager()->GetStakeCalculator()
               : nullptr;
}

void TaskCmd::ResetGsvNavi() const
{
    if (MAT::StakeCalculatorC* const panel = GetPanel()) {
        panel->SetDistance(GMP::UNDEFINED);
        panel->SetDeltas(MAT::StakeDeltaC());
        panel->Refresh();
    }
}

void TaskCmd::ShowOnPanel(double height, double tolerance) const
{
    constexpr int eastAndNorth = 2;
    const double east = GetAppModel()->GetNumber(AppModel::MI_Delta1);
    const double north = GetAppModel()->GetNumber(AppModel::MI_Delta2);
    MAT::StakeDeltaC deltas;
    // An empty item comes from GetNumber as undefined. The flag marks such a part as missing, so
    // that it isn't taken for a deviation of zero.
    deltas.SetHeight(height, !GMP::IsNAN(height));
    deltas.SetDeltaNorthing(north, !GMP::IsNAN(north));
    deltas.SetDeltaEasting(east, !GMP::IsNAN(east));
    if (MAT::StakeCalculatorC* const panel = GetPanel()) {
        panel->SetDistance(deltas.GetDistance());
        panel->SetHorizontalTolerance(eastAndNorth, tolerance, tolerance);
        panel->SetDeltas(deltas);
        panel->Refresh();
    }
}

StringC TaskCmd::GetObstacle() const
{
    const ColumnVecT& columns = GetAppModel()->GetSelectedColumns();
    const auto isTwice = [&columns](const ColumnPtrT& column) {
        // Each column finds itself once, so only a count above 1 is a repeat: of A, B, A the first
        // one counts 2.
        return std::ranges::count(columns, column->GetTechPoint(), &Column::GetTechPoint) > 1;
    };
    if (std::ranges::any_of(columns, isTwice)) {
        return {AT_AppId, H_GRD_CHOSEN_TWICE};
    }
    // The design matters only with fewer than two columns chosen. A missing height is the reason
    // that is left when the others don't apply.
    const bool needsDesign = columns.size() < 2 && GetAppModel()->GetSelectedColumn(1)->GetCenterDesignPt().IsEmpty();
    return {AT_AppId, needsDesign ? H_GRD_NO_DESIGN : H_GRD_NO_HEIGHT};
}

bool TaskCmd::HasResult() const
{
    const bool hasResult = !GetAppModel()->IsItemEmpty(AppModel::MI_Delta1);
    if (!hasResult) {
        // MeasController writes the easting before it runs the command. An easting without a
        // deviation therefore means that the place is known and the command gave nothing for it.
        const bool hasPlace = !GetAppModel()->IsItemEmpty(AppModel::MI_Easting);
        GUI::ShowInfoText(hasPlace ? GetObstacle() : StringC(0, HT_NoStation));
    }
    return hasResult;
}

bool TaskCmd::ValidateDeviation(int detailToken) const
{
    if (!HasResult()) {
        return false;
    }
    const double deviation = GetAppModel()->GetNumber(AppModel::MI_Delta1);
    // The limit is the one for a value of 0.0, also for a task whose tolerance grows with the
    // value. The question shows this same limit.
    const double tolerance = GetToleranceFor(0.0);
    return IsInTolerance(0.0, deviation) ||
           AskStoreAnyway(M_GRD_WRN_TOLERANCE_EXCEED_POSITION,
                          GUI::FormatText(AT_AppId, detailToken, GUI::FormatDeviation(deviation, tolerance),
                                          GUI::FormatLimit(tolerance, deviation)));
}

bool TaskCmd::ValidateEastAndNorth(double valueEast, double valueNorth, int headingToken, int detailToken) const
{
    const double east = GetAppModel()->GetNumber(AppModel::MI_Delta1);
    const double north = GetAppModel()->GetNumber(AppModel::MI_Delta2);
    // An empty deviation ends here without a message, before it can get into the comparison or the
    // text of the question.
    if (GMP::IsNAN(east) || GMP::IsNAN(north)) {
        return false;
    }
    const double toleranceEast = GetToleranceFor(valueEast);
    const double toleranceNorth = GetToleranceFor(valueNorth);
    // One direction out of tolerance is enough to ask, and the question then shows both. With
    // limits of 0.010, east 0.004 and north -0.013 lead to it because of north.
    return (IsInTolerance(valueEast, east) && IsInTolerance(valueNorth, north)) ||
           AskStoreAnyway(
               headingToken,
               GUI::FormatText(AT_AppId, detailToken, GUI::FormatDeviation(east, toleranceEast),
                               GUI::FormatLimit(toleranceEast, east), GUI::FormatDeviation(north, toleranceNorth),
                               GUI::FormatLimit(toleranceNorth, north)));
}

bool TaskCmd::AskStoreAnyway(int headingToken, const StringC& detail)
{
    return GUI::Ask(static_cast<unsigned>(headingToken), StringC(AT_AppId, headingToken) + L"\n\n" + detail + L"\n\n" +
                                                             StringC(AT_AppId, M_GRD_WRN_CONTINUE_STORE));
}

void TaskCmd::AddPlace(GUIEx::GModelJvqPersistence& values, const std::string& key, const Point& place)
{
    values.AddRealValue((key + "_E").c_str(), place.GetX());
    values.AddRealValue((key + "_N").c_str(), place.GetY());
    // Without a height no value ending in _H is written: key P then gives just P_E and P_N.
    if (place.Is3D()) {
        values.AddRealValue((key + "_H").c_str(), place.GetZ());
    }
}

bool TaskCmd::StoreRecord(const char* name, const std::function<void(GUIEx::GModelJvqPersistence& values)>& add)
{
    // The lambda uses the caller's variables by reference, so it has to run before StoreWhole
    // returns. It gives false when the record can't be created or the values can't be saved.
    return ODM::StoreWhole(ABL::GetMeasurementJob(), [&] {
        GUIEx::GModelJvqPersistence values(GUIEx::GModelJvqPersistence::PK_ApplicationResult);
        add(values);
        const auto application = GUIEx::CreateDbApplication(AT_AppId, name);
        return !application.IsNull() && values.SaveToApplication(GetAppModel(), application);
    });
}

bool TaskCmd::StorePointResult(GUI::ModelC* surveyModel, const char* role, GUIEx::GModelJvqPersistence& values)
{
    const auto* const survey = dynamic_cast<const TBL::SurveyModelC*>(surveyModel);
    if (!VERIFY(survey != nullptr) || !VERIFY(!survey->GetStoredPoint().IsNull())) {
        return false;
    }
    // Works in the database of the stored point, not in the one from GetMeasurementJob, so that
    // the result lies where its point is.
    return ODM::StoreWhole(survey->GetStoredPoint().GetDatabase(), [&] {
        const auto result = GUIEx::CreatePointResult(role, survey->GetStoredPoint(), {});
        return !result.IsNull() && values.SaveToPointResult(GetAppModel(), result);
    });
}

}  // namespace GRD
