/*
 * Shows and edits the settings on two pages, one for general settings and one for the auxiliary
 * rod. The pages work directly on the shared ConfigModelC: RefreshControls copies from it and
 * UpdateData copies back. The controller moves the model to and from its archive, and takes a copy
 * on activation from which DropChanges can restore it. Observers of the model hear of a change
 * when the screen closes with EC_KEY_CONT. The check of the rod lengths is the same one that the
 * application makes at its start.
 */
#include "OCL_Config.h"

#include "ABL_DisplayMaskCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"
#include "TPI_InstrumentInfo.h"

namespace OCL {
namespace {

using ConfigT = ConfigControllerC;

StringC Text(int token)
{
    return StringC(APP_ID, token);
}

class GeneralDialogC : public GUI::StandardDialogC {
public:
    explicit GeneralDialogC(ConfigModelC& model) : m_model(model) {}

    void OnInitDialog() override
    {
        m_pUserPage = Add(new GUI::CheckBoxCtrlC(Text(P_OCL_SHOW_USER_PAGE)), ConfigT::CT_UserPage);
        m_pMask = Add(new ABL::DisplayMaskCtrlC(&m_model), ConfigT::CT_DisplayMask);
        m_pTolerance = AddLength(ConfigT::CT_Tolerance, P_OCL_MEAS_TOLERANCE);
        m_pDelete = Add(new GUI::CheckBoxCtrlC(Text(P_OCL_DEL_AUX_PT)), ConfigT::CT_DeleteReflectors);
        m_pReflectors =
            Add(new GUI::ComboLineCtrlC(ConfigT::CT_Reflectors, Text(P_OCL_NO_OF_REFLECTORS), GUI::IC_ComboBox),
                ConfigT::CT_Reflectors);
        // The item ids are the numbers of reflectors themselves, so GetReflectors can return the
        // selected id without a conversion.
        m_pReflectors->GetComboBoxInputCtrl()->AddItem("2", 2);
        m_pReflectors->GetComboBoxInputCtrl()->AddItem("3", 3);
        m_pAutoPosition = Add(new GUI::CheckBoxCtrlC(Text(P_OCL_AUTO_POSITION)), ConfigT::CT_AutoPosition);
        m_pTip = AddLength(ConfigT::CT_RodLength, P_OCL_ROD_LENGTH);
        m_pR2 = AddLength(ConfigT::CT_DistanceR1R2, P_OCL_DIST_R1R2);
        m_pR3 = AddLength(ConfigT::CT_DistanceR1R3, P_OCL_DIST_R1R3);
        Group(ConfigT::CT_UserPage, ConfigT::CT_DisplayMask);
        Group(ConfigT::CT_Tolerance, ConfigT::CT_DeleteReflectors);
        Group(ConfigT::CT_Reflectors, ConfigT::CT_DistanceR1R3);
        // Attached after the last control has been made, because a notification runs EnableCtrls,
        // which uses controls from the whole page.
        m_observer.Attach(m_pUserPage->GetSubject());
        m_observer.Attach(m_pReflectors->GetSubject());
        StandardDialogC::OnInitDialog();
    }

    void RefreshControls() override
    {
        const auto& settings = m_model.m_settings;
        m_pUserPage->SetValue(settings.m_bUserPage);
        m_pMask->SetSelection(m_model.GetDisplayMaskName());
        m_pTolerance->SetValue(settings.m_dTolerance);
        m_pDelete->SetValue(settings.m_bDeleteReflectors);
        m_pReflectors->GetComboBoxInputCtrl()->SetSelectedId(settings.m_uReflectors);
        m_pAutoPosition->SetValue(settings.m_bAutoPosition);
        ShowLength(*m_pTip, settings.m_rod.m_dTip);
        ShowLength(*m_pR2, settings.m_rod.m_dR2);
        ShowLength(*m_pR3, settings.m_rod.m_dR3);
        // Called here as well, so that the enabled state fits the values just loaded without
        // relying on a notification from the controls.
        EnableCtrls();
        StandardDialogC::RefreshControls();
    }

    // Disabled controls are read like the others. A distance R1R3 thus stays in the settings while
    // two reflectors are chosen, and is there again after a change back to three.
    void UpdateData() override
    {
        auto& settings = m_model.m_settings;
        settings.m_bUserPage = m_pUserPage->IsChecked();
        m_model.SetDisplayMaskName(m_pMask->GetSelection());
        settings.m_dTolerance = GetLength(*m_pTolerance);
        settings.m_bDeleteReflectors = m_pDelete->IsChecked();
        settings.m_uReflectors = static_cast<unsigned short>(GetReflectors());
        settings.m_bAutoPosition = m_pAutoPosition->IsChecked();
        settings.m_rod = GetRod();
    }

    // Checks what is in the controls, not the model, as the model may still hold the older values.
    // The checks of the base class run once the rod is in order.
    int Validate(GUI::WidgetC*& ctrl) override
    {
        const auto fault = FindRodFault(GetRod(), GetReflectors());
        if (!fault) {
            return StandardDialogC::Validate(ctrl);
        }
        ShowRodFault(*fault);
        // The control handed back is the one to correct: R1R2 if R3 is not nearer to R1 than R2
        // is, otherwise the rod length. The latter also stands for a missing distance.
        ctrl = *fault == M_OCL_ERROR_5304 ? m_pR2 : m_pTip;
        return 2;
    }

private:
    // Passes the new control on to the page, which holds it from then on, and returns it with its
    // own type for the member pointer.
    template <class CtrlT>
    CtrlT* Add(CtrlT* ctrl, int id)
    {
        AddCtrl(ctrl, id);
        return ctrl;
    }

    GUI::ComboLineCtrlC* AddLength(int id, int token)
    {
        auto* line = Add(new GUI::ComboLineCtrlC(id, Text(token), GUI::IC_Distance), id);
        line->GetDistanceInputCtrl()->SetRangeStd(0.0, 100.0);
        line->SetEmptyAllowed(id != ConfigT::CT_Tolerance);  // a missing length of the rod has its own message
        return line;
    }

    // Together with GetLength this keeps the rule that a rod length of 0.0 means "not entered". It
    // is shown as an empty field, and an empty field is read back as 0.0.
    static void ShowLength(GUI::ComboLineCtrlC& line, double metres)
    {
        if (metres > 0.0) {
            line.SetValue(metres);
        } else {
            line.SetEmpty();
        }
    }

    static double GetLength(const GUI::ComboLineCtrlC& line)
    {
        return line.IsEmpty() ? 0.0 : line.GetDistanceInputCtrl()->GetValueStd();
    }

    int GetReflectors() const { return m_pReflectors->GetComboBoxInputCtrl()->GetSelectedId(); }
    // The order has to match the members of RodLengthsT: tip, R2, R3, all measured from R1.
    RodLengthsT GetRod() const { return {GetLength(*m_pTip), GetLength(*m_pR2), GetLength(*m_pR3)}; }

    void EnableCtrls()
    {
        const auto enable = [](GUI::BaseCtrlC* ctrl, bool on) {
            ctrl->SetCtrlState(on ? GUI::CS_ReadWrite : GUI::CS_Disabled);
        };
        // The third distance makes sense for three reflectors only. Automatic positioning needs a
        // suitable instrument besides, so with two reflectors it is off even on a motorised one.
        const bool hasThree = GetReflectors() == 3;
        enable(m_pMask, m_pUserPage->IsChecked());
        enable(m_pAutoPosition, hasThree && IsMotorised());
        enable(m_pR3, hasThree);
    }

    ConfigModelC& m_model;
    // Held by the page.
    GUI::CheckBoxCtrlC* m_pUserPage = nullptr;
    ABL::DisplayMaskCtrlC* m_pMask = nullptr;
    GUI::ComboLineCtrlC* m_pTolerance = nullptr;
    GUI::CheckBoxCtrlC* m_pDelete = nullptr;
    GUI::ComboLineCtrlC* m_pReflectors = nullptr;
    GUI::CheckBoxCtrlC* m_pAutoPosition = nullptr;
    GUI::ComboLineCtrlC* m_pTip = nullptr;
    GUI::ComboLineCtrlC* m_pR2 = nullptr;
    GUI::ComboLineCtrlC* m_pR3 = nullptr;
    // Declared last and therefore destroyed first, so that its callback can't run on members that
    // are already gone.
    OBS::ObserverC m_observer{[this](int, int) { EnableCtrls(); }};
};

class AuxiliaryRodCnfDialogC : public GUI::StandardDialogC {
public:
    explicit AuxiliaryRodCnfDialogC(ConfigModelC& model) : m_model(model) {}

    void OnInitDialog() override
    {
        m_pUse = new GUI::CheckBoxCtrlC(Text(P_OCL_USE_AUXILIARY_ROD));
        AddCtrl(m_pUse, 1);
        StandardDialogC::OnInitDialog();
    }

    void RefreshControls() override
    {
        m_pUse->SetValue(m_model.m_settings.m_bAuxiliaryRod);
        StandardDialogC::RefreshControls();
    }

    void UpdateData() override { m_model.m_settings.m_bAuxiliaryRod = m_pUse->IsChecked(); }

private:
    ConfigModelC& m_model;
    GUI::CheckBoxCtrlC* m_pUse = nullptr;  ///< held by the page
};

}  // namespace

// Either capability is enough. If no instrument data can be had, the answer is false, and the
// automatic positioning stays disabled.
bool IsMotorised()
{
    using InfoT = TPI::InstrumentInfoC;
    InfoT instrument;
    return instrument.Get() &&
           (instrument.GetCapabilities() & (InfoT::DC_Motorised | InfoT::DC_TargetRecognition)) != 0;
}

void ShowRodFault(TextT fault)
{
    // The number shown has to agree with the text. A token other than the two compared here gets
    // 5305, the number for a missing length.
    const unsigned number = fault == M_OCL_ERROR_5304 ? 5304 : fault == M_OCL_ERROR_5310 ? 5310 : 5305;
    GUI::Tell(number, Text(fault), GUI::MessageDialogC::MT_Error);
}

ConfigControllerC::ConfigControllerC(GUI::AppBaseC* owner, ConfigModelC* model) : AppConfigControllerC(owner)
{
    // The model has to be set before the data are loaded, since UpdateModel and ReadModel reach it
    // through GetModel.
    VERIFY(SetModel(model));
    VERIFY(LoadConfigData());
}

ConfigModelC& ConfigControllerC::GetCfgModel() const
{
    return static_cast<ConfigModelC&>(*GetModel());
}

// Fills the model from the archive, or with defaults if there is none. Id 0 is the configuration
// id that ConfigModelC sets for itself; others are ignored.
void ConfigControllerC::UpdateModel(unsigned id, CPI::ArchiveC* archive)
{
    if (id != 0) {
        return;
    }
    if (archive == nullptr) {
        GetCfgModel().ResetToDefaults();
    } else {
        GetCfgModel().Read(*archive);
    }
}

// Goes the other way than the name suggests: the model is read in order to write it to the
// archive.
void ConfigControllerC::ReadModel(unsigned id, CPI::ArchiveC* archive)
{
    if (id == 0 && archive != nullptr) {
        GetCfgModel().Write(*archive);
    }
}

void ConfigControllerC::OnInitController()
{
    SetTitle(Text(T_OCL_CONFIGURATION));
    VERIFY(AddPage(new GeneralDialogC(GetCfgModel()), Text(TT_OCL_GENERAL)));
    VERIFY(AddPage(new AuxiliaryRodCnfDialogC(GetCfgModel()), Text(TT_OCL_AUXILIARY_ROD)));
    SetKey(F1, StringC(0, HT_Continue));
    AppConfigControllerC::OnInitController();
}

void ConfigControllerC::OnControllerActivated()
{
    // On a return from another screen the model may already hold edited values. Copying them would
    // lose the state that DropChanges has to bring back.
    if (!IsReturning()) {
        m_before = GetCfgModel().m_settings;
        // The name of the display mask is kept apart because it is not part of SettingsT.
        m_strMaskBefore = GetCfgModel().GetDisplayMaskName();
    }
    AppConfigControllerC::OnControllerActivated();
}

void ConfigControllerC::OnControllerClosed(int exitCode)
{
    if (exitCode == EC_KEY_CONT) {
        // Sent on acceptance only. The selection menu attaches an observer to this subject, as its
        // items depend on the settings.
        GetCfgModel().GetSubject()->Notify(ConfigModelC::NF_Changed);
    }
    AppConfigControllerC::OnControllerClosed(exitCode);
}

// Restores the settings and the mask name as they were on activation, without a notification.
void ConfigControllerC::DropChanges()
{
    GetCfgModel().m_settings = m_before;
    GetCfgModel().SetDisplayMaskName(m_strMaskBefore);
}

}  // namespace OCL
