/*
 * Loads, edits and stores the one setting. The controller reads it from the archive into the
 * model, the page copies it to a check box and back, and the model's subject tells observers when
 * it has really changed.
 */
#include "FSL_Config.h"
#include "FSL_Texts.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_Archive.h"
#include "FSL_Model.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_StandardDialog.h"

namespace FSL {
namespace {

constexpr int CONFIGURATION_ID = 2;  // beside the last state

class GeneralPageDialogC : public GUI::StandardDialogC {
public:
    explicit GeneralPageDialogC(ConfigModelC& settings) : m_settings(settings)
    {
        AddCtrl(m_pBox = new GUI::CheckBoxCtrlC(StringC(APP_ID, P_FSL_SHOW_GRID_SCALE)), 1);
    }

    void RefreshControls() override { m_pBox->SetValue(m_settings.m_bShowCombinedScale); }

    void UpdateData() override
    {
        // An unchanged box notifies nobody; otherwise the new value is stored first, so that an
        // observer reading the model finds it.
        if (m_settings.m_bShowCombinedScale != m_pBox->IsChecked()) {
            m_settings.m_bShowCombinedScale = m_pBox->IsChecked();
            m_settings.m_changeSubject.Notify(1, 0);
        }
    }

private:
    ConfigModelC& m_settings;  ///< held by the controller
    GUI::CheckBoxCtrlC* m_pBox;
};

}  // namespace

ConfigModelC::ConfigModelC()
{
    SetApplicationId(APP_ID);
    SetConfigurationId(CONFIGURATION_ID);
    SetVersion(1);
    SetTitle(StringC(APP_ID, T_FSL_SETTINGS));
}

ConfigControllerC::ConfigControllerC(ConfigModelC* model) : AppConfigControllerC(APP_ID)
{
    // GetSettings casts whatever model is registered, so this comes before the stored data is
    // loaded.
    VERIFY(SetModel(model));
    SetTitle(model->GetTitle());
    LoadConfigData();
}

ConfigModelC& ConfigControllerC::GetSettings() const
{
    return static_cast<ConfigModelC&>(*GetModel());
}

void ConfigControllerC::UpdateModel(unsigned, CPI::ArchiveC* archive)
{
    // Without an archive the setting falls back to off.
    bool show = false;
    if (archive != nullptr) {
        archive->Read(show);
    }
    GetSettings().m_bShowCombinedScale = show;
}

void ConfigControllerC::ReadModel(unsigned, CPI::ArchiveC* archive)
{
    // UpdateModel reads the same single value; a further one has to be added to both in the same
    // order.
    archive->Write(GetSettings().m_bShowCombinedScale);
}

void ConfigControllerC::OnInitController()
{
    VERIFY(AddPage(new GeneralPageDialogC(GetSettings()), StringC(0, TT_GENERAL_TOK)));
    AppConfigControllerC::OnInitController();
}

}  // namespace FSL
