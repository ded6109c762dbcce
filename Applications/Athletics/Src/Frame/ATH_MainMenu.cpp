/*
 * Offers the events as a menu with pictures and opens the screen of the chosen one. The choice is
 * held in m_iLastEvent of the settings model, and a separate archive carries it over to the next
 * start. Whenever a child closes, the keys are set again, since F5 for the results depends on
 * whether the log is on. Results opened from here get a new AppModelC for the selected event.
 */
#include "ATH_MainMenu.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "ATH_HzJumps.h"
#include "ATH_Pole.h"
#include "ATH_Throw.h"
#include "CPI_ConfigSetArchive.h"
#include "GUI_BitmapTextSelectDialog.h"
#include "GUI_Resource.h"

namespace ATH {
namespace {

// The results table keeps its sort order under the same APP_ID as number 3, so the numbers must
// differ.
constexpr int LAST_EVENT_ARCHIVE = 2;

void LoadLastEvent()
{
    CPI::ConfigSetArchiveC archive(APP_ID, LAST_EVENT_ARCHIVE);
    unsigned version = 0;
    short event = 0;
    // The value is checked before use because it becomes the menu's selection. If one of the
    // conditions fails, m_iLastEvent keeps what it had.
    if (archive.Load() && archive.GetVersionNumber(&version) && version == 0 && archive.Read(event) &&
        event >= AE_Discus && event <= AE_PoleVault) {
        AppModelC::GetConfigModel().m_iLastEvent = event;
    }
}

bool SaveLastEvent()
{
    CPI::ConfigSetArchiveC archive(APP_ID, LAST_EVENT_ARCHIVE);
    archive.SetVersionNumber(0);
    archive.Write(static_cast<short>(AppModelC::GetConfigModel().m_iLastEvent));
    return archive.Store();
}

}  // namespace

void MainMenuControllerC::OnInitController()
{
    struct EntryT {
        int m_iEvent, m_iText, m_iDescription;
        const char* m_szPicture;
    };
    // In the order of the menu, which is not that of the event numbers; m_iEvent ties an entry to
    // its event.
    constexpr EntryT entries[] = {
        {AE_PoleVault, V_ATH_POLE_VAULT, H_ATH_POLE_VAULT_DES, "polevault"},
        {AE_HorizontalJumps, V_ATH_LONG_JUMP, H_ATH_LONG_JUMP_DES, "horizontaljumps"},
        {AE_Discus, V_ATH_THROW_DISCUS, H_ATH_THROW_DISCUS_DES, "discus"},
        {AE_Hammer, V_ATH_THROW_HAMMER, H_ATH_THROW_HAMMER_DES, "hammer"},
        {AE_ShotPut, V_ATH_THROW_SHOT_PUTT, H_ATH_THROW_SHOT_PUTT_DES, "shotput"},
        {AE_Javelin, V_ATH_THROW_JAVELIN, H_ATH_THROW_JAVELIN_DES, "javelin"},
    };
    // Has to run before SetSelectedId below, which takes its selection from m_iLastEvent.
    LoadLastEvent();
    m_pEvents = new GUI::BitmapTextSelectDialogC(-1, Text(T_ATH_MAINDLG_TITLE));
    m_pEvents->SetText(Text(P_ATH_EVENT));
    for (const EntryT& entry : entries) {
        const StringC picture = StringC("AthleticsGraphics/Stadium-") + entry.m_szPicture + "_$SCALEFACTOR$.png";
        m_pEvents->AddItem(entry.m_iEvent, Text(entry.m_iText), Text(entry.m_iDescription),
                           GUI::GetAppResourceUrl(APP_ID, picture));
    }
    m_pEvents->SetSelectedId(AppModelC::GetConfigModel().m_iLastEvent);
    VERIFY(AddDialog(1, m_pEvents, true));
    SetKeys();
    BaseCONFControllerC::OnInitController();
}

void MainMenuControllerC::SetKeys()
{
    SetKey(F1, StringC(0, HT_Continue));
    if (AppModelC::GetConfigModel().m_bWriteLog) {
        SetKey(F5, Text(K_ATH_RESULTS));
    } else {
        RemoveKey(F5);
    }
    SetConfigKey();
}

/// The events stay as they are: back in one of them, nobody is asked about its set-up again.
void MainMenuControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CID_HzJumpCtrl || id == CID_PoleCtrl || id == CID_ThrowCtrl) {
        // Event screens lead to saving whatever their exit code, unlike other children, for which
        // the base class looks for EC_KEY_CONT.
        AppModelC::GetConfigModel().Save();
    } else {
        BaseCONFControllerC::OnActiveControllerClosed(id, exitCode);
    }
    SetKeys();
}

int MainMenuControllerC::GetSelectedEvent() const
{
    return m_pEvents->GetSelectedId();
}

void MainMenuControllerC::OnF1Pressed()
{
    const int event = GetSelectedEvent();
    AppModelC::GetConfigModel().m_iLastEvent = event;
    VERIFY(SaveLastEvent());
    if (event == AE_HorizontalJumps) {
        Open<HzJumpsControllerC>(CID_HzJumpCtrl);
    } else if (event == AE_PoleVault) {
        Open<PoleControllerC>(CID_PoleCtrl);
    } else if (VERIFY(IsThrow(event))) {
        const auto* former = static_cast<ThrowControllerC*>(GetController(CID_ThrowCtrl));
        // All throws share one controller id, and Open reuses what it finds there. After discus,
        // choosing hammer must first remove the discus screen, or that would come up again;
        // choosing discus once more keeps it with its state.
        if (former != nullptr && former->GetEventNumber() != event) {
            RemoveController(CID_ThrowCtrl);
        }
        Open<ThrowControllerC>(CID_ThrowCtrl, event);
    }
}

void MainMenuControllerC::OnF5Pressed()
{
    const int event = GetSelectedEvent();
    // Checks the log setting itself and does not rely on the key having been removed; -1 means
    // that no event is selected.
    if (!AppModelC::GetConfigModel().m_bWriteLog || !VERIFY(event != -1)) {
        return;
    }
    AppModelC::GetConfigModel().m_iLastEvent = event;
    // Must precede OpenResults, which hands the controller's current model to the table.
    SetModel(new AppModelC(event));
    OpenResults(CID_LogViewer);
}

}  // namespace ATH
