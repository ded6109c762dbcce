/*
 * Provides two settings pages and the controller that shows them, all working on one ConfigModelC.
 * A page fills its controls from the model in RefreshControls and writes them back in UpdateData;
 * in between, edits live in the controls alone. The controller also connects the model with
 * archives. Its method names are seen from the archive's other side: UpdateModel reads the
 * settings from an archive, or restores the defaults without one, and ReadModel writes them to it.
 */
#include "HRN_Config.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_Archive.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_StandardDialog.h"
#include "HRN_ConfigModel.h"
#include "HRN_Texts.h"
#include "OBS_Observer.h"
#include "ODM_DbAbstractPoint.h"

namespace HRN {
namespace {

class GeneralPageDialogC : public GUI::StandardDialogC {
public:
    explicit GeneralPageDialogC(ConfigModelC& model) : StandardDialogC(3), m_model(model) {}

    void OnInitDialog() override
    {
        m_pAutoTurningFace = AddBox(TX_TurnFace, 1);
        m_pPromptForForesightCode = AddBox(TX_AskForesightCode, 3);
        m_pPromptForIntermediateSightCode = AddBox(TX_AskIntermediateCode, 4);
        m_pStationIdPrefix = new GUI::ComboLineCtrlC(5, Text(TX_StationPrefix), GUI::IC_String);
        // The counter needs the rest.
        m_pStationIdPrefix->GetStringInputCtrl()->SetCharsCountMax(ODM::DbAbstractPointC::MAX_POINT_ID_SIZE - 6);
        m_pStationIdPrefix->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_PointId);
        // Without a prefix, station ids are counted on from the whole id of the last station.
        m_pStationIdPrefix->SetEmptyAllowed(true);
        AddCtrl(m_pStationIdPrefix);
        StandardDialogC::OnInitDialog();
    }

    void RefreshControls() override
    {
        m_pAutoTurningFace->SetValue(m_model.GetAutoTurningFace());
        m_pPromptForForesightCode->SetValue(m_model.GetPromptForForesightCode());
        m_pPromptForIntermediateSightCode->SetValue(m_model.GetPromptForIntermediateSightCode());
        m_pStationIdPrefix->SetText(m_model.GetStationIdPrefix());
        StandardDialogC::RefreshControls();
    }

    void UpdateData() override
    {
        m_model.SetAutoTurningFace(m_pAutoTurningFace->IsChecked());
        m_model.SetPromptForForesightCode(m_pPromptForForesightCode->IsChecked());
        m_model.SetPromptForIntermediateSightCode(m_pPromptForIntermediateSightCode->IsChecked());
        m_model.SetStationIdPrefix(m_pStationIdPrefix->GetStringInputCtrl()->GetString());
    }

private:
    GUI::CheckBoxCtrlC* AddBox(int label, int id)
    {
        auto* box = new GUI::CheckBoxCtrlC(Text(label));
        AddCtrl(box, id);
        return box;
    }

    // Held by reference, so the model must outlive the page.
    ConfigModelC& m_model;
    // Held by the page.
    GUI::CheckBoxCtrlC* m_pAutoTurningFace = nullptr;
    GUI::CheckBoxCtrlC* m_pPromptForForesightCode = nullptr;
    GUI::CheckBoxCtrlC* m_pPromptForIntermediateSightCode = nullptr;
    GUI::ComboLineCtrlC* m_pStationIdPrefix = nullptr;
};

class ChecksPageDialogC : public GUI::StandardDialogC {
public:
    explicit ChecksPageDialogC(ConfigModelC& model) : StandardDialogC(4), m_model(model) {}

    void OnInitDialog() override
    {
        m_pCheckHeightDifference = new GUI::CheckBoxCtrlC(Text(TX_CompareFaces));
        AddCtrl(m_pCheckHeightDifference, 1);
        m_pHeightDifferenceLimit = new GUI::ComboLineCtrlC(2, Text(TX_LargestDifference), GUI::IC_Distance);
        // The range is in the standard unit, the one in which UpdateData compares and stores the
        // limit.
        m_pHeightDifferenceLimit->GetDistanceInputCtrl()->SetRangeStd(0.001, 10.0);
        AddCtrl(m_pHeightDifferenceLimit);
        VERIFY(Group(m_pCheckHeightDifference, m_pHeightDifferenceLimit));
        // Attached once both controls exist, because the callback, EnableLimit, uses the two of
        // them.
        m_checkObserver.Attach(m_pCheckHeightDifference->GetSubject());
        StandardDialogC::OnInitDialog();
    }

    void RefreshControls() override
    {
        m_pCheckHeightDifference->SetValue(m_model.GetCheckHeightDifference());
        m_pHeightDifferenceLimit->SetValue(m_model.GetHeightDifferenceLimit());
        // The limit's state depends on the box, so it is set after the box has got its value from
        // the model.
        EnableLimit();
        StandardDialogC::RefreshControls();
    }

    void UpdateData() override
    {
        // Shown in the user's units: what only came back rounded was not changed.
        constexpr double unchanged = 0.00001;
        m_model.SetCheckHeightDifference(m_pCheckHeightDifference->IsChecked());
        // An empty field leaves the stored limit as it is.
        if (!m_pHeightDifferenceLimit->IsEmpty()) {
            const double limit = m_pHeightDifferenceLimit->GetDistanceInputCtrl()->GetValueStd();
            // With 0.003 stored, a field that returns 0.003004 differs by 0.000004 and changes
            // nothing; 0.0031 differs by 0.0001 and is stored. Without this, opening and closing
            // the page could shift the limit a little.
            if (std::abs(limit - m_model.GetHeightDifferenceLimit()) > unchanged) {
                m_model.SetHeightDifferenceLimit(limit);
            }
        }
    }

private:
    void EnableLimit()
    {
        m_pHeightDifferenceLimit->SetCtrlState(m_pCheckHeightDifference->IsChecked() ? GUI::CS_ReadWrite
                                                                                     : GUI::CS_Disabled);
    }

    ConfigModelC& m_model;
    // Held by the page.
    GUI::CheckBoxCtrlC* m_pCheckHeightDifference = nullptr;
    GUI::ComboLineCtrlC* m_pHeightDifferenceLimit = nullptr;
    // The callback captures this. As the last member, the observer is destroyed first, while the
    // pointers that EnableLimit uses still exist.
    OBS::ObserverC m_checkObserver{[this](int, int) { EnableLimit(); }};
};

}  // namespace

ConfigControllerC::ConfigControllerC(ConfigModelC* model) : AppConfigControllerC(APPLICATION_ID)
{
    // The model is set before anything is loaded. One that is loaded already is not loaded again,
    // so settings changed in memory are kept.
    VERIFY(SetModel(model) && (model->IsLoaded() || LoadConfigData()));
}

ConfigModelC& ConfigControllerC::GetHeightrunConfig() const
{
    // The cast is unchecked and relies on the model being the ConfigModelC that the constructor
    // was given.
    return static_cast<ConfigModelC&>(*GetModel());
}

void ConfigControllerC::UpdateModel(unsigned, CPI::ArchiveC* archive)
{
    if (archive == nullptr) {
        GetHeightrunConfig().ResetToDefaults();
    } else {
        GetHeightrunConfig().Read(*archive);
    }
}

void ConfigControllerC::ReadModel(unsigned, CPI::ArchiveC* archive)
{
    // Without an archive there is nothing to write to, and the model stays untouched.
    if (archive != nullptr) {
        GetHeightrunConfig().Write(*archive);
    }
}

void ConfigControllerC::OnInitController()
{
    SetTitle(StringC(0, HT_SettingsTitle));
    // The pages take the model by reference, so it must have been set by the constructor before
    // this runs.
    AddPage(new GeneralPageDialogC(GetHeightrunConfig()), Text(TX_General));
    AddPage(new ChecksPageDialogC(GetHeightrunConfig()), Text(TX_Checks));
    AppConfigControllerC::OnInitController();
}

}  // namespace HRN
