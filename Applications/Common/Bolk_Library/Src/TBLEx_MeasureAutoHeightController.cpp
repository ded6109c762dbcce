/*
 * A screen that measures the instrument height with the laser plummet and adds an offset to it.
 * The model holds the values, the dialog shows them, and m_autoHt drives the plummet and the
 * measurement. F2 only starts a measurement; its result arrives later as a message, fills the
 * model and brings the F1 key, or clears the heights and takes the key away. F1 hands the sum to
 * whoever observes the height subject and closes the screen.
 */
#include "TBLEx_MeasureAutoHeightController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_Result.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"

#include <algorithm>

namespace TBLEx {
namespace {

using ModelT = MeasureAutoHeightModel;

constexpr int DLG_Main = 1;
// The slider runs from 0 to this level, the plummet from 0 to 100 percent.
constexpr int BRIGHTEST_LEVEL = 5;

// A code without an entry, such as 254, gets the general text that nothing was measured.
int GetErrorText(short errorCode)
{
    static constexpr std::pair<int, int> textsOfCodes[] = {
        {252, HT_HeightFailed252},      {253, HT_HeightFailed253}, {255, HT_HeightSignalTooWeak},
        {256, HT_HeightSeveralTargets}, {257, HT_HeightFailed257}, {258, HT_HeightSightDisturbed},
    };
    const auto* found = std::ranges::find(textsOfCodes, errorCode, &std::pair<int, int>::first);
    return found != std::end(textsOfCodes) ? found->second : HT_HeightNotMeasured;
}

}  // namespace

MeasureAutoHeightModel::MeasureAutoHeightModel()
{
    AddItem(MI_PlummetIntensity, VT_Long);
    // The same start value goes to the slider and to the plummet in OnInitController, so that the
    // screen shows the real brightness from the beginning.
    SetItemVal(MI_PlummetIntensity, LIGHT_INIT_VALUE);
    // Left without a value, unlike the offset: UpdateHeight adds nothing up until there is a
    // measurement.
    AddItem(MI_HeightMeasured, VT_Real);
    AddItem(MI_Offset, VT_Real);
    SetItemVal(MI_Offset, 0.0);
    AddItem(MI_Height, VT_Real);
}

MeasureAutoHeightController::MeasureAutoHeightController()
    : m_resultObserver(OBS::CommandC::methodToParamSp(&MeasureAutoHeightController::OnAutoHeightResult), this)
{
    VERIFY(SetModel(new MeasureAutoHeightModel));
    m_resultObserver.Attach(m_autoHt.GetSubject());
}

MeasureAutoHeightModel& MeasureAutoHeightController::GetHeights() const
{
    // The cast holds because the constructor sets this model and no other.
    return static_cast<MeasureAutoHeightModel&>(*GetModel());
}

void MeasureAutoHeightController::OnInitController()
{
    // Multiplied before it is divided, as in OnUserEvent: in whole numbers level 3 gives 3 * 100 /
    // 5 = 60, but 3 / 5 would be 0.
    m_autoHt.SetPlummetIntensity(ModelT::LIGHT_INIT_VALUE * 100 / BRIGHTEST_LEVEL);

    auto* dialog = new GUI::StandardDialogC(StringC(0, HT_MeasureInstrumentHeight));
    const auto addLine = [dialog](int item, int label, int kind) {
        auto* line = new GUI::ComboLineCtrlC(item, StringC(0, label), kind);
        VERIFY(dialog->AddCtrl(line));
        return line;
    };
    addLine(ModelT::MI_PlummetIntensity, HT_PlummetBrightness, GUI::IC_Slider)
        ->GetSliderInputCtrl()
        ->SetLevels(ModelT::LIGHT_INIT_VALUE, 0, BRIGHTEST_LEVEL);
    // Measured height and sum are only shown. The focus skips them, so the user can change nothing
    // but brightness and offset.
    addLine(ModelT::MI_HeightMeasured, HT_MeasuredHeight, GUI::IC_Distance)->SetCtrlState(GUI::CS_FocusUnable);
    addLine(ModelT::MI_Offset, HT_Offset, GUI::IC_Distance)->GetDistanceInputCtrl()->SetRangeStd(-999.999, 999.999);
    auto* const height = addLine(ModelT::MI_Height, HT_InstrumentHeightSum, GUI::IC_Distance);
    height->SetCtrlState(GUI::CS_FocusUnable);
    height->SetAnswer();
    dialog->Group(ModelT::MI_HeightMeasured, ModelT::MI_Height);
    auto* plummetInfo = new GUI::TextCtrlC(StringC(0, L_STP_MEASURE_INSTR_HEIGHT_PLUMMET_INFO_TOK));
    auto* offsetInfo = new GUI::TextCtrlC(StringC(0, L_STP_MEASURE_INSTR_HEIGHT_OFFSET_INFO_TOK));
    dialog->AddCtrl(plummetInfo);
    dialog->AddCtrl(offsetInfo);
    dialog->Group(plummetInfo, offsetInfo);

    SetKey(F2, StringC(0, HT_MeasureOptic));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    VERIFY(AddDialog(DLG_Main, dialog, true));
    GControllerC::OnInitController();
}

void MeasureAutoHeightController::OnUserEvent(int event, int ctrlId)
{
    // Every event of the slider sets the light, so the plummet follows while it is moved. The
    // offset counts only once it is entered.
    if (ctrlId == ModelT::MI_PlummetIntensity) {
        const int level = GetComboLine(ctrlId)->GetSliderInputCtrl()->GetLevel();
        m_autoHt.SetPlummetIntensity(static_cast<unsigned short>(level * 100 / BRIGHTEST_LEVEL));
    } else if (ctrlId == ModelT::MI_Offset && event == EV_Entered) {
        UpdateHeight();
    }
    GControllerC::OnUserEvent(event, ctrlId);
}

// Called after a new measurement and after a new offset, so the sum fits both whichever comes
// last. A measured 1.500 with an offset of -0.020 gives 1.480.
void MeasureAutoHeightController::UpdateHeight()
{
    double measured = 0.0;
    double offset = 0.0;
    if (GetHeights().GetItemVal(ModelT::MI_HeightMeasured, measured)) {
        GetHeights().GetItemVal(ModelT::MI_Offset, offset);
        GetHeights().SetItemVal(ModelT::MI_Height, measured + offset);
    }
}

void MeasureAutoHeightController::OnF2Pressed()
{
    // Tells only of a measurement that could not start. One that fails later is reported by
    // OnAutoHeightResult.
    if (m_autoHt.StartAutoheightMeasurement() != CPI::RC_OK) {
        GUI::ShowHostMessage(HT_HeightNotMeasured);
    }
}

void MeasureAutoHeightController::OnAutoHeightResult(int, int, const std::shared_ptr<BSS::TSK::MsgObjectI>& message)
{
    const auto* result = dynamic_cast<const ATH::AutoHeightMsgT*>(message.get());
    if (result == nullptr) {
        return;
    }
    double height = 0.0;
    // The sum is brought up to date before F1 appears, so the key never offers an old height.
    if (result->GetHeight(height) == CPI::RC_OK) {
        GetHeights().SetItemVal(ModelT::MI_HeightMeasured, height);
        UpdateHeight();
        SetKey(F1, StringC(0, HT_Ok));
        RefreshKeys();
        return;
    }
    // An earlier height must not stay: it could be accepted as the result of the measurement that
    // has just failed. The offset is kept for the next try.
    GetHeights().SetItemEmpty(ModelT::MI_HeightMeasured);
    GetHeights().SetItemEmpty(ModelT::MI_Height);
    RemoveKey(F1);
    RefreshKeys();
    GUI::ShowHostMessage(GetErrorText(result->GetErrorCode()));
}

void MeasureAutoHeightController::OnF1Pressed()
{
    double height = 0.0;
    // Without a sum there is nothing to hand over, and the screen stays open.
    if (!GetHeights().GetItemVal(ModelT::MI_Height, height)) {
        return;
    }
    // From here on a late result can't change the model or show a message while the screen closes.
    m_resultObserver.Detach();
    m_heightSubject.Notify(0, 0,
                           std::make_shared<BSS::TSK::MsgObjectT<MeasureAutoHeightMsg>>(MeasureAutoHeightMsg{height}));
    Close(EC_KEY_CONT);
}

}  // namespace TBLEx
