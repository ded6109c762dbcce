/*
 * An input line for the instrument height that borrows the page's F4 key while it has the focus,
 * if the instrument can measure its height itself. F4 opens the measuring screen, whose result
 * comes back as a message and is entered as if typed. The page's own key is saved on focus and
 * given back when the focus goes.
 */
#include "TBLEx_InstrumentHeightCtrl.h"

#include "ABL_RunApplication.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_SingleControllerApp.h"
#include "TBLEx_MeasureAutoHeightController.h"
#include "TPI_InstrumentInfo.h"

namespace TBLEx {
namespace {

// An instrument whose data can't be read counts as one without the ability.
bool CanMeasureItsHeight()
{
    TPI::InstrumentInfoC instrument;
    return instrument.Get() && (instrument.GetCapabilities() & TPI::InstrumentInfoC::DC_AutoHeight) != 0;
}

}  // namespace

InstrumentHeightCtrl::InstrumentHeightCtrl(GUI::FunctionKeyEventI* page)
    : ComboLineCtrlC(GUI::IC_Distance),
      m_pPage(page),
      m_heightObserver(OBS::CommandC::methodToParamSp(&InstrumentHeightCtrl::OnAutoHeightMsg), this)
{
    VERIFY(page != nullptr);
    SetLabel(StringC(0, HT_InstrumentHeight));
    VERIFY(GetDistanceInputCtrl()->SetRangeStd(-100.0, 100.0));
}

void InstrumentHeightCtrl::OnFocusGot()
{
    ComboLineCtrlC::OnFocusGot();
    // A second focus event in a row must stop here, or this line's own key would be saved as the
    // page's.
    if (m_bHasKey || !CanMeasureItsHeight()) {
        return;
    }
    const GUI::KeyC* key = m_pPage->GetKey(GUI::F4);
    // A copy, so that it still holds the old key after F4 is set anew below. Empty if the page had
    // none.
    m_savedKey = key != nullptr ? std::optional(*key) : std::nullopt;
    m_bHasKey = true;
    m_pPage->SetKey(GUI::F4, StringC(0, HT_AutoHeight), true, this);
    m_pPage->RefreshKeys();
}

void InstrumentHeightCtrl::OnFocusLost()
{
    ComboLineCtrlC::OnFocusLost();
    if (!m_bHasKey) {
        return;
    }
    m_bHasKey = false;
    m_pPage->RemoveKey(GUI::F4);
    if (m_savedKey) {
        m_pPage->SetKey(GUI::F4, m_savedKey->Label, m_savedKey->Enabled, m_savedKey->Handler);
        m_pPage->ShowKey(GUI::F4, m_savedKey->Shown);
    }
    m_pPage->RefreshKeys();
}

void InstrumentHeightCtrl::OnF4Pressed()
{
    auto* screen = new MeasureAutoHeightController;
    // Attached before the screen runs, so that its height can't be missed.
    m_heightObserver.Attach(screen->GetHeightSubject());
    auto* application = new GUI::SingleControllerAppC;
    application->SetController(screen);
    ABL::RunApplication(application, nullptr, 0, 0, 0);
}

void InstrumentHeightCtrl::OnAutoHeightMsg(int, int, const std::shared_ptr<BSS::TSK::MsgObjectI>& message)
{
    // An empty message or one of another kind changes nothing.
    if (const auto* measured = dynamic_cast<const MeasureAutoHeightMsg*>(message.get())) {
        GetDistanceInputCtrl()->SetValueStd(measured->m_dHeight);
        RaiseEvent(GUI::EV_Entered);
    }
}

}  // namespace TBLEx
