/*
 * Fills the pages of the measuring screen: a target that draws the deviation, a list with its
 * numbers and those of the reference, and a map. The first two only read the application model;
 * they compute nothing and keep no copy. The controls are created in OnInitDialog, and
 * RefreshControls relies on them, so it must not run before the page has been initialised.
 */
#include "PBR_VerticalPlumbGui.h"

#include "ABL_JobHelperRef.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"
#include "GUI_Layout.h"
#include "PBR_BullEyeCtrl.h"
#include "PBR_Models.h"
#include "PBR_Tokens.h"

namespace PBR {
namespace {

StringC FormatDateTime(double dateTime)
{
    // A time of 0 stands for none and gives an empty text instead of the calendar's first day.
    return dateTime > 0.0 ? GUI::Date2String(dateTime, 1) + " " + GUI::Time2String(dateTime) : StringC();
}

}  // namespace

VerticalPlumbDialog::VerticalPlumbDialog(AppModel* model)
{
    VERIFY(SetModel(model));
}

void VerticalPlumbDialog::OnInitDialog()
{
    constexpr int onePicture = 5;
    auto* layout = new GUI::LayoutC(onePicture);
    m_uxPlumb = new BullEyeCtrl(AT_AppId);
    m_uxPlumb->SetId(1);
    layout->Add(m_uxPlumb);
    SetLayout(layout);
    DialogC::OnInitDialog();
}

void VerticalPlumbDialog::RefreshControls()
{
    const auto& model = static_cast<const AppModel&>(*GetModel());
    const auto& settings = model.GetSettings();
    // The sign carries the switch: 0.005 means that the check is on, -0.005 that the same radius
    // applies with the check off.
    m_uxPlumb->SetSafeZone(settings.m_bToleranceCheck ? settings.m_dTolerance : -settings.m_dTolerance);
    if (model.HasResult()) {
        m_uxPlumb->SetOffsets(model.GetResult().m_dX, model.GetResult().m_dY, model.GetResult().m_dZ);
    } else {
        // Without this the target would go on showing the deviation of an earlier measurement.
        m_uxPlumb->ClearOffsets();
    }
    DialogC::RefreshControls();
}

InfoDialog::InfoDialog(AppModel* model)
{
    VERIFY(SetModel(model));
}

void InfoDialog::OnInitDialog()
{
    const auto add = [this](int id, const StringC& label, int kind) {
        auto* line = new GUI::ComboLineCtrlC(id, label, kind);
        // The page is for reading only, so the focus must not stop at its lines.
        line->SetCtrlState(GUI::CS_FocusUnable);
        AddCtrl(line);
    };
    const auto text = [](int token) { return StringC(AT_AppId, token); };
    add(LN_DeltaX, text(P_PBR_DELTA_X), GUI::IC_Distance);
    add(LN_DeltaY, text(P_PBR_DELTA_Y), GUI::IC_Distance);
    add(LN_DeltaZ, text(P_PBR_DELTA_Z), GUI::IC_Distance);
    add(LN_MeasTime, text(P_PBR_MEAS_TIME), GUI::IC_String);
    add(LN_NextMeasTime, text(P_PBR_NEXT_MEAS_TIME), GUI::IC_String);
    add(LN_Reference, text(P_PBR_REFERENCE), GUI::IC_String);
    add(LN_ReferenceX, text(P_PBR_REFERENCE_X), GUI::IC_Distance);
    add(LN_ReferenceY, text(P_PBR_REFERENCE_Y), GUI::IC_Distance);
    add(LN_ReferenceZ, text(P_PBR_REFERENCE_Z), GUI::IC_Distance);
    GetCtrl(LN_DeltaX)->SetAnswer();
    GetCtrl(LN_DeltaY)->SetAnswer();
    Group(LN_DeltaX, LN_DeltaZ);
    Group(LN_MeasTime, LN_NextMeasTime);
    Group(LN_Reference, LN_ReferenceZ);
    StandardDialogC::OnInitDialog();
}

// Shows the model as it is now. The deviation lines are emptied without a result, while the
// reference is shown in either case, as it is known before the first measurement.
void InfoDialog::RefreshControls()
{
    const auto& model = static_cast<const AppModel&>(*GetModel());
    const PrismCalcResult& result = model.GetResult();
    const SDI::PositionC& reference = model.GetReferencePosition();
    // The cast holds because OnInitDialog creates each of these lines as a ComboLineCtrlC.
    const auto getLine = [this](int id) { return static_cast<GUI::ComboLineCtrlC*>(GetCtrl(id)); };
    for (const auto& [id, delta] :
         {std::pair(LN_DeltaX, result.m_dX), std::pair(LN_DeltaY, result.m_dY), std::pair(LN_DeltaZ, result.m_dZ)}) {
        if (model.HasResult()) {
            getLine(id)->SetValue(delta);
        } else {
            getLine(id)->SetEmpty();
        }
    }
    // Without a result nothing is marked, whatever the validity check would say about it.
    const bool isOut = model.HasResult() && !model.IsCalculationMeasValid();
    for (const int id : {LN_DeltaX, LN_DeltaY}) {  // the tolerance is that of both together
        getLine(id)->GetDistanceInputCtrl()->SetBeyondLimit(isOut);
    }
    getLine(LN_MeasTime)->SetText(model.HasResult() ? FormatDateTime(result.m_angles.GetTime()) : StringC());
    // No next measurement is a time of 0, which leaves the line empty.
    getLine(LN_NextMeasTime)->SetText(FormatDateTime(model.GetNextMeasTime()));
    getLine(LN_Reference)->SetText(model.GetReferenceId());
    // X is the easting and Y the northing, although positions elsewhere are given with the
    // northing first.
    getLine(LN_ReferenceX)->SetValue(reference.GetEasting());
    getLine(LN_ReferenceY)->SetValue(reference.GetNorthing());
    getLine(LN_ReferenceZ)->SetValue(reference.GetHeight());
    StandardDialogC::RefreshControls();
}

GUI::BaseDialogC* CreateMapPage()
{
    auto* page = new GSV::GeospatialViewDialogC;
    GSV::GeospatialViewCtrlC& map = *page->GetGsvCtrl();
    map.SetJob(ABL::JobHelperRefC());
    map.OfferViewType(GSV::VT_Navigation);
    // The camera view is offered only on an instrument that has the overview camera.
    if (ABL_SystemState()->HasOption(ABL::SystemStateC::OP_OverviewCamera)) {
        map.OfferViewType(GSV::VT_Camera);
    }
    return page;
}

}  // namespace PBR
