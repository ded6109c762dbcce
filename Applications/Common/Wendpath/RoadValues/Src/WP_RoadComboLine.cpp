/*
 * Shows one item of the setout model in a line of a page and, for input lines, writes it back.
 * RefreshControl reads the item, and SetValue or SetChainageValue turns it into what is displayed.
 * With DIST_Ground the model holds the grid value, which is converted to ground for display and
 * back to grid in OnCtrlChanged.
 */
#include "WP_RoadComboLine.h"

#include "API_Assert.h"
#include "GUI_Config.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"
#include "RCL_Stringline.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_ScaleFactor.h"
#include "WP_SetoutModel.h"
#include "WP_Tokens.h"
#include "WP_ValueLines.h"

#include <cmath>

namespace WP {

namespace {

/// It has chainages of its own.
GMP::RefCountPtrC<RCL::StringlineC> GetSecondLine()
{
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    return VERIFY(wizard != nullptr) ? wizard->GetSelectedLine(LINE_2nd) : GMP::RefCountPtrC<RCL::StringlineC>();
}

}  // namespace

GMP::RefCountPtrC<RCL::StringlineC> GetChainageStringline()
{
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    return VERIFY(wizard != nullptr) ? wizard->GetChainageStringline() : GMP::RefCountPtrC<RCL::StringlineC>();
}

RoadComboLineC::RoadComboLineC(int kind, int item, DistanceT distance)
    : ComboLineCtrlC(kind),
      m_ctrlChangedObserver(methodToParam(&RoadComboLineC::OnCtrlChanged), this),
      m_roadConfigObserver(methodToParam(&RoadComboLineC::OnRoadConfigChanged), this),
      m_iItem(item),
      m_eDistance(distance)
{
}

void RoadComboLineC::RefreshControl()
{
    const SetoutModelC* const model = GetSetoutModel();
    if (model == nullptr) {
        return;
    }
    switch (GetInputControlType()) {
        case IC_String:
            SetText(model->GetStr(m_iItem));
            break;
        case IC_Chainage:
            SetChainageValue(model->GetChainage(m_iItem));
            break;
        default:
            GetValueInputCtrl()->SetLimit(model->GetLimit(m_iItem));
            SetValue(model->GetDouble(m_iItem));
            break;
    }
}

// The bound is exclusive, and a NaN fails the comparison as well, so it counts as not shown.
bool RoadComboLineC::IsShown(double value) const
{
    return std::abs(value) < m_dMaxValue;
}

void RoadComboLineC::SetValue(const RCL::DoubleC& value)
{
    double shown = value.GetDbl();
    switch (GetInputControlType()) {
        case IC_Distance:
        case IC_SubDistance:
        case IC_Chainage:
            // The range test looks at the stored value, before any conversion to ground.
            shown = !IsShown(shown)              ? GMP::UNDEFINED
                    : m_eDistance == DIST_Ground ? GridDistToGround(shown).GetDbl()
                                                 : shown;
            break;
        case IC_Float:
            // A float gets both the range test and the current decimal places, an IC_Value only
            // the latter.
            shown = IsShown(shown) ? shown : GMP::UNDEFINED;
            [[fallthrough]];
        case IC_Value:
            // The user may have changed it.
            GetValueInputCtrl()->SetDecimalPlaces(GUI::ConfigC::Instance()->GetDecimalPlacesDistance());
            break;
        case IC_Grade:
        case IC_Slope:
        case IC_Grade2:
        case IC_Grade3:
            // Items held as slope angles are displayed as tangents; the others pass unchanged.
            shown = IsSlopeAngle(m_iItem) ? GetSlopeTangent(shown) : shown;
            break;
        default:
            break;
    }
    ShowNumber(shown);
}

void RoadComboLineC::SetChainageValue(const RCL::ChainageC& chainage)
{
    if (!IsShown(chainage.GetDbl())) {
        ShowNothing();
        return;
    }
    // The conversion runs along a line, so it needs the one that the chainage counts on.
    // MVI_ActSta2ndLine belongs to the second line.
    const auto line = m_iItem == MVI_ActSta2ndLine ? GetSecondLine() : GetChainageStringline();
    ShowNumber(m_eDistance == DIST_Ground ? GridChainToGround(chainage, line.Get()).GetDbl() : chainage.GetDbl());
}

bool RoadComboLineC::SetEmpty()
{
    if (!IsEmptyAllowed()) {
        return false;
    }
    ShowNothing();
    return true;
}

void RoadComboLineC::SetCtrlChangedSubject(OBS::SubjectC* subject)
{
    // Only the first call attaches. A later call is ignored even if it brings another subject, so
    // one event is not handled twice.
    if (!std::exchange(m_bCtrlObserved, true)) {
        m_ctrlChangedObserver.Attach(subject);
    }
}

void RoadComboLineC::SetRoadConfigChangedSubject(OBS::SubjectC* subject)
{
    if (!std::exchange(m_bRoadConfigObserved, true)) {
        m_roadConfigObserver.Attach(subject);
    }
}

RoadOutComboLineC::RoadOutComboLineC(int kind, int labelToken, int item, DistanceT distance)
    : RoadComboLineC(kind, item, distance)
{
    SetLabel(StringC(TEXTS, labelToken));
    VERIFY(SetCtrlState(CS_FocusUnable));
    SetEmptyAllowed(true);
}

void RoadOutComboLineC::OnSetoutModelChanged(int item, int)
{
    // SM_AllChanged stands for each item at once, so it counts as a change of this one, too.
    if (item == GetItem() || item == SetoutModelC::SM_AllChanged) {
        RefreshControl();
    }
}

void CutFillComboLineC::RefreshControl()
{
    if (const SetoutModelC* const model = GetSetoutModel()) {
        SetText(GUI::FormatCutFill(model->GetDouble(GetItem()).GetDbl(), m_bOverDesign));
    }
}

RoadInComboLineC::RoadInComboLineC(int kind, int labelToken, int item, DistanceT distance)
    : RoadComboLineC(kind, item, distance)
{
    SetLabel(StringC(TEXTS, labelToken));
    VERIFY(SetCtrlState(CS_ReadWrite));
    SetEmptyAllowed(false);
    // The control listens to its own subject; that is how a finished entry reaches OnCtrlChanged.
    SetCtrlChangedSubject(GetSubject());
}

void RoadInComboLineC::OnCtrlChanged(int event, int)
{
    SetoutModelC* const model = event == GUI::EV_Entered ? GetSetoutModel() : nullptr;
    if (model == nullptr) {
        return;
    }
    if (IsEmpty()) {
        // InitValue decides what an emptied field stands for. The model is then read again, so
        // that the user sees the value in place of the blank.
        model->InitValue(GetItem());
        RefreshControl();  // what counts now
    } else {
        const double typed = GetValueInputCtrl()->GetValueStd();
        model->SetDouble(GetItem(), GetDistanceType() == DIST_Ground ? GroundDistToGrid(typed) : RCL::DoubleC(typed));
    }
    // Observers of the model hear of the new value before OnValueStored, where derived lines start
    // their recalculation.
    model->GetSubject()->Notify(GetItem(), 0);
    OnValueStored();
}

}  // namespace WP
