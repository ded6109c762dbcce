/*
 * Runs the measuring page for offsets from the reference line and from a second line. Check boxes
 * set flags in the setout model; a change of these flags comes back through OnSetoutModelChanged,
 * which refreshes the lines that depend on them and then works out anew which controls are
 * visible. The point id and the chainage follow the road configuration instead, on a path of their
 * own. A chainage entered here is passed on as a change of MVI_DefSta.
 */
#include "WP_OffsetsMeasDialog.h"

#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "WP_CentrelineLines.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadConfigModel.h"
#include "WP_SetoutModel.h"
#include "WP_SetoutType.h"
#include "WP_StakePageControls.h"

namespace WP {

OffsetsMeasDialogC::OffsetsMeasDialogC(int helpId)
    : BaseMeasDialogC(DLG_Offsets, helpId), m_valueObserver(methodToParam(&OffsetsMeasDialogC::OnValueChanged), this)
{
}

void OffsetsMeasDialogC::AddSubject(OBS::SubjectC* subject)
{
    if (VERIFY(subject != nullptr)) {
        // Uses the same observer as the chainage line, so OnValueChanged sorts out what comes from
        // an added subject as well.
        m_valueObserver.Attach(subject);
    }
}

void OffsetsMeasDialogC::RemoveSubject(OBS::SubjectC* subject)
{
    if (VERIFY(subject != nullptr)) {
        m_valueObserver.Detach(subject);
    }
}

GUI::BaseCtrlC* OffsetsMeasDialogC::CreateCtrl(int id)
{
    switch (id) {
        case OC_ApplyOffsets:
            return new ApplyDefOffCheckBoxC;
        case OC_UseOffset:
            return new ApplyDefHosStkRefCheckBoxC;
        case OC_Offset:
            return new DefHosStkRefComboLineC;
        case OC_HeightDifference:
            return new DefVosStkRefComboLineC;
        case OC_BothSides:
            return new ApplyTogHosCheckBoxC;
        case OC_UseAngle:
            return new ApplyDefOffAngToCtlCheckBoxC;
        case OC_Angle:
            return new DefOffsetAngleToCtlInOutComboLineC;
        case OC_ApplySecondLine:
            return new ApplyDefOff2ndLineCheckBoxC;
        case OC_SecondLineOffset:
            return new DefHos2ndLinComboLineC;
        case OC_SecondLineHeightDifference:
            return new DefVos2ndLinComboLineC;
        case OC_PointId:
            return CreateSurveyCtrl(ABL::SMC_TYP_PointId);
        case OC_DefinedChainage:
            return new DefStaComboLineC(false);  // the one on the first page does
        default:
            // An id this page doesn't know gives no control, so a new line needs its case here.
            return nullptr;
    }
}

void OffsetsMeasDialogC::OnInitDialog()
{
    BaseMeasDialogC::OnInitDialog();
    // The chainage line is looked up after the base class has set up the page, and may be missing.
    if (GUI::ComboLineCtrlC* const line = GetComboLineCtrl(OC_DefinedChainage)) {
        m_valueObserver.Attach(line->GetSubject());
    }
    // Point id and chainage get their visibility from the configuration right away, without
    // waiting for its first change.
    UpdateDefinedControlStates();
}

void OffsetsMeasDialogC::OnValueChanged(int code, int id)
{
    // Only an entered value counts. The control's id is replaced by the model item, so observers
    // needn't know the layout of this page.
    if (code == RoadComboLineC::ValueEntered && id == OC_DefinedChainage) {
        m_subject.Notify(RoadComboLineC::ValueEntered, MVI_DefSta);
    }
}

void OffsetsMeasDialogC::OnRoadConfigChanged(int code, int)
{
    // Other changes of the configuration don't affect the two optional lines.
    if (code == RoadConfigModelC::RC_OffsetTexts) {
        UpdateDefinedControlStates();
    }
}

void OffsetsMeasDialogC::UpdateDefinedControlStates()
{
    const RoadConfigModelC* const settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (!VERIFY(settings != nullptr)) {
        return;
    }
    bool showsPointId = false;
    bool showsChainage = false;
    VERIFY(settings->GetItemVal(RoadConfigModelC::MI_ShowPointIdInOffsets, showsPointId));
    VERIFY(settings->GetItemVal(RoadConfigModelC::MI_ShowStakeChainageInOffsets, showsChainage));
    ShowCtrl(OC_PointId, showsPointId);
    ShowCtrl(OC_DefinedChainage, showsChainage);
}

void OffsetsMeasDialogC::OnSetoutModelChanged(int item, int)
{
    // These four flags decide what is visible or refreshed below. Other items, such as a new
    // measurement, leave the page alone.
    if (item != MVI_ApplyDefOff && item != MVI_UseDefDirOff && item != MVI_UseDefOff &&
        item != MVI_ApplyDefOff2ndLine) {
        return;
    }
    const SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel();
    if (!VERIFY(model != nullptr)) {
        return;
    }
    // They read 0 while offsets are off.
    const auto refresh = [this, model](int applies, std::initializer_list<int> lines) {
        // The flag given first is tested for each line, so lines whose offsets are off keep what
        // they show.
        for (const int id : lines) {
            if (auto* const line = dynamic_cast<RoadComboLineC*>(GetCtrl(id));
                line != nullptr && model->GetBool(applies)) {
                line->RefreshControl();
            }
        }
    };
    refresh(MVI_ApplyDefOff, {OC_Offset, OC_HeightDifference});
    refresh(MVI_ApplyDefOff2ndLine, {OC_SecondLineOffset, OC_SecondLineHeightDifference});
    // Comes after the refresh, so a line that becomes visible has its value already.
    UpdateControlStates();
}

void OffsetsMeasDialogC::UpdateControlStates()
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    if (!VERIFY(model != nullptr) || !VERIFY(wizard != nullptr)) {
        return;
    }
    // The main switch stands above the single ones. With offsets applied but MVI_UseDefOff off,
    // the height difference and the check boxes are shown while the offset line stays hidden; the
    // angle follows MVI_UseDefDirOff in the same way.
    const bool applies = model->GetBool(MVI_ApplyDefOff);
    ShowCtrl(OC_Offset, applies && model->GetBool(MVI_UseDefOff));
    for (const int id : {OC_HeightDifference, OC_UseOffset, OC_BothSides, OC_UseAngle}) {
        ShowCtrl(id, applies);
    }
    ShowCtrl(OC_Angle, applies && model->GetBool(MVI_UseDefDirOff));

    bool appliesSecond = false;
    // A page without this check box leaves the flag in the model as it is and hides both lines of
    // the second line.
    if (GetCheckBoxCtrl(OC_ApplySecondLine) != nullptr) {
        const bool hasSecondLine = wizard->IsCalcProjToSecondLine();
        // Without a second line the flag is cleared in the model too, not just hidden. Otherwise
        // offsets to a line that isn't there would stay switched on.
        if (!hasSecondLine) {
            model->SetBool(MVI_ApplyDefOff2ndLine, false);
        }
        ShowCtrl(OC_ApplySecondLine, hasSecondLine);
        // Read after the clearing above, so a flag that has just been dropped also hides its two
        // lines.
        appliesSecond = model->GetBool(MVI_ApplyDefOff2ndLine);
    }
    ShowCtrl(OC_SecondLineOffset, appliesSecond);
    ShowCtrl(OC_SecondLineHeightDifference, appliesSecond);
}

void OffsetsMeasDialogC::RefreshControls()
{
    RefreshDefineChainageCtrl();
    // Check boxes and combo lines have different base classes, so each kind has its own loop and
    // cast. Ids without a control drop out at the cast.
    for (const int id : {OC_ApplyOffsets, OC_UseOffset, OC_BothSides, OC_UseAngle, OC_ApplySecondLine}) {
        if (auto* const box = dynamic_cast<RoadCheckBoxC*>(GetCtrl(id))) {
            box->RefreshControl();
        }
    }
    for (const int id :
         {OC_Offset, OC_HeightDifference, OC_Angle, OC_SecondLineOffset, OC_SecondLineHeightDifference}) {
        if (auto* const line = dynamic_cast<RoadComboLineC*>(GetCtrl(id))) {
            line->RefreshControl();
        }
    }
    BaseMeasDialogC::RefreshControls();
}

void OffsetsMeasDialogC::RefreshDefineChainageCtrl()
{
    auto* const line = dynamic_cast<RoadComboLineC*>(GetCtrl(OC_DefinedChainage));
    // The defined chainage is refreshed only when something is staked. With a check type the line
    // keeps its content.
    if (line != nullptr && IsStakeType(ConfigContainerC::Instance()->GetActiveSetoutType())) {
        line->RefreshControl();
    }
}

}  // namespace WP
