/*
 * Builds the settings screen and links the configuration model to its archive. The general,
 * advanced and log pages share one AppConfigModel, and their controls are bound to its item ids,
 * so values need no copying here. UpdateModel and ReadModel hand the archive to the model, which
 * alone knows the layout of the record. OnInitController adds the pages before the base class
 * initialises.
 */
#include "PWZ_AppConfigController.h"

#include "ABL_AppConfigLogPage.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUIEx_CheckBoxContainerCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_GController.h"
#include "GUI_StandardDialog.h"
#include "GUI_UserEventHandler.h"
#include "PWZ_AppConfigModel.h"
#include "PWZ_Texts.h"

namespace PWZ {
namespace {

using M = AppConfigModel;

class PageC : public GUI::GControllerC {
public:
    PageC(AppConfigModel* model, int dialogId)
    {
        SetUserEventHandler(new GUI::UserEventHandlerC);
        AddDialog(dialogId, m_pDialog, true);
        VERIFY(SetModel(model));
    }

protected:
    // Initialised where it is declared, so it exists before the constructor body passes it to
    // AddDialog and before a derived page adds controls.
    GUI::StandardDialogC* const m_pDialog = new GUI::StandardDialogC;
};

class GeneralPage : public PageC {
public:
    explicit GeneralPage(AppConfigModel* model) : PageC(model, 1)
    {
        m_pDialog->AddCtrl(new GUI::CheckBoxCtrlC(StringC(0, HT_TwoFaces)), M::MI_UseTwoFaces);
        m_pDialog->AddCtrl(new GUI::CheckBoxCtrlC(StringC(APP_ID, P_PWZ_FILTER_CONTROL_PTS)),
                           M::MI_FilterControlPoints);
    }
};

class AdvancedPage : public PageC {
public:
    explicit AdvancedPage(AppConfigModel* model) : PageC(model, 2)
    {
        m_pDialog->AddCtrl(new GUI::CheckBoxCtrlC(StringC(0, HT_ComputeScale)), M::MI_CalculateScaleFromObs);

        auto* const weight =
            new GUI::ComboLineCtrlC(M::MI_SelectedHeightWeight, StringC(0, HT_HeightWeights), GUI::IC_ComboBox);
        // The number beside each text is the value stored in the item, so it has to be one of the
        // model's HHW_ values.
        weight->GetComboBoxInputCtrl()->AddItem(StringC(0, V_1_TO_DISTANCE_TOK), M::HHW_InverseDistance);
        weight->GetComboBoxInputCtrl()->AddItem(StringC(0, V_1_TO_DISTANCE_SQ_TOK), M::HHW_InverseDistanceSquare);
        AddContainer(M::MI_UseHelmert, HT_Helmert, {weight});

        AddContainer(M::MI_UseUserEnteredTolerances, HT_OwnTolerances,
                     {MakeTolerance(M::MI_CQ_Orientation, HT_OrientationTolerance, GUI::IC_Angle),
                      MakeTolerance(M::MI_CQ_Position, HT_PositionTolerance, GUI::IC_Distance),
                      MakeTolerance(M::MI_CQ_Height, HT_HeightTolerance, GUI::IC_Distance)});
    }

private:
    static GUI::ComboLineCtrlC* MakeTolerance(int item, int label, int kind)
    {
        constexpr double smallest = 1e-6;
        auto* const line = new GUI::ComboLineCtrlC(item, StringC(0, label), kind);
        // The bounds 0.000001 and 1.0 serve the angle and both distances alike; the lower one
        // keeps zero out.
        VERIFY(line->GetValueInputCtrl()->SetRangeStd(smallest, 1.0));
        return line;
    }

    void AddContainer(int item, int label, std::initializer_list<GUI::BaseCtrlC*> ctrls)
    {
        VERIFY((new GUIEx::CheckBoxContainerCtrl(item, StringC(0, label), ctrls))->AddToDialog(m_pDialog, true));
    }
};

}  // namespace

// The pointer is dereferenced at once: the model must not be null and has to outlive the
// controller.
AppConfigController::AppConfigController(GUI::AppBaseC* owner, AppConfigModel* model)
    : AppConfigControllerC(owner), m_model(*model)
{
    VERIFY(SetModel(model));
}

void AppConfigController::UpdateModel(unsigned id, CPI::ArchiveC* archive)
{
    // Id 1 is the configuration id that the model gives itself; other ids change nothing. A null
    // archive means the defaults.
    if (id == 1) {
        archive != nullptr ? m_model.Read(*archive) : m_model.SetDefaults();
    }
}

void AppConfigController::ReadModel(unsigned id, CPI::ArchiveC* archive)
{
    // The name takes the archive's side: the model is read, hence it writes. Without an archive
    // nothing happens.
    if (id == 1 && archive != nullptr) {
        m_model.Write(*archive);
    }
}

void AppConfigController::OnInitController()
{
    SetTitle(StringC(0, HT_SettingsTitle));
    VERIFY(AddPage(new GeneralPage(&m_model), StringC(0, TT_GENERAL_TOK)));
    VERIFY(AddPage(new AdvancedPage(&m_model), StringC(0, HT_Advanced)));
    VERIFY(AddPage(new ABL::AppConfigLogPageC(&m_model), StringC(0, TT_LOG_TOK)));
    AppConfigControllerC::OnInitController();
}

}  // namespace PWZ
