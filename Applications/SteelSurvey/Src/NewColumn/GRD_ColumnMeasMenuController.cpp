/*
 * Lets the user pick what to measure from a radio-button menu and opens the controller for it: the
 * column measurement for new or repeated columns, the host's survey for single points. When that
 * controller closes with EC_KEY_CONT, its result goes through TakeMeasured into the members that
 * the caller reads as last column and key. The menu then closes too if a task opened it or the
 * user quit; otherwise it stays for the next choice. For the point survey, an activate listener
 * adds the measured columns to the map and an application record to the results.
 */
#include "GRD_ColumnMeasMenuController.h"

#include "ABL_CreateController.h"
#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_ColumnCentreMeasController.h"
#include "GRD_ColumnListIterator.h"
#include "GRD_DataManagementColumnCtrl.h"
#include "GRD_Texts.h"
#include "GUIEx_RadioButtonMenuDialog.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbApplication.h"
#include "TBL_MeasResults.h"
#include "TBL_Measurement.h"
#include "TBL_SurveyModel.h"

namespace GRD {
namespace {

using MenuT = GUIEx::RadioButtonMenuDialog;

// The MI_ ids come back as the value of EV_Confirmed and end up in Measure. CT_Column is no choice
// but the id of the combo line in the same menu.
enum ItemT { MI_NewByCorners = 1, MI_NewByFlanges = 2, MI_Points = 3, MI_Remeasure = 4, CT_Column = 5 };

}  // namespace

MeasureMenuController::MeasureMenuController(bool fromTask, ColumnPtrT chosen)
    : m_bFromTask(fromTask), m_chosen(std::move(chosen))
{
    SetApplicationId(AT_AppId);
}

AppModel* MeasureMenuController::GetAppModel() const
{
    // A missing model and one of another type both give null. OnInitController tests for it before
    // CreateMenu uses the result.
    auto* const appModel = dynamic_cast<AppModel*>(GetModel());
    VERIFY(appModel != nullptr);
    return appModel;
}

MenuT* MeasureMenuController::GetMenu() const
{
    return dynamic_cast<MenuT*>(GetDialog(DLG_Menu));
}

// The menu.

void MeasureMenuController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_GRD_MAIN_MENU));
    if (GetAppModel() == nullptr) {
        return;
    }
    CreateMenu();
    // A column handed to the constructor wins. Without one the last selected column is taken: with
    // A, B and C selected, C is offered.
    if (const ColumnVecT& before = GetAppModel()->GetSelectedColumns(); m_chosen == nullptr && !before.empty()) {
        m_chosen = before.back();
    }
    if (m_chosen != nullptr) {
        StringC key;
        // The key is formatted by the combo line's own iterator, so it has the form that
        // SelectColumn looks for. This needs m_uxPoints, hence CreateMenu has to run first.
        m_uxPoints->GetColumnListIterator().FormatColumnKey(key, *m_chosen);
        m_uxPoints->SelectColumn(key);
    }
    ControllerC::OnInitController();
}

void MeasureMenuController::CreateMenu()
{
    constexpr int archive = 102;
    // The order here is the order in the menu, not that of the ids: flanges (2) come before
    // corners (1).
    constexpr std::pair<int, int> items[] = {{MI_NewByFlanges, P_GRD_MEAS_NEW_COLUMN_FLANGE},
                                             {MI_NewByCorners, P_GRD_MEAS_NEW_COLUMN},
                                             {MI_Points, P_GRD_MEAS_POINTS},
                                             {MI_Remeasure, P_GRD_REMEASURE_COLUMN}};
    auto* const menu = new MenuT(false);
    menu->SetText(StringC(AT_AppId, L_GRD_MEASURE_OR_REMEASURE));
    // Outside a task single points can always be chosen, in a task only when the model offers
    // points. A task with another offer therefore shows items 2, 1 and 4.
    const bool hasPoints = !m_bFromTask || GetAppModel()->GetOffer() == AppModel::OF_Points;
    for (const auto& [item, text] : items) {
        if (item != MI_Points || hasPoints) {
            menu->AddItem(StringC(AT_AppId, text), item);
        }
    }
    // The line gets the address of the model's column list, so that list has to outlive the menu.
    m_uxPoints = new DataManagementColumnComboLine(&GetAppModel()->GetMeasuredColumns(), GetModel());
    m_uxPoints->SetLabel(StringC("      ") + StringC(AT_AppId, P_GRD_SELECT_COLUMN));
    VERIFY(menu->AddCtrl(m_uxPoints, CT_Column));
    menu->SetPersistence(archive, AT_AppId, true);
    // From here on the menu's events reach OnUserEvent through the lambda in m_menuObserver.
    m_menuObserver.Attach(&menu->m_selectionSubject);
    VERIFY(AddDialog(DLG_Menu, menu, true));
}

/// Only a column that was measured can be measured once more.
void MeasureMenuController::UpdateSelector()
{
    MenuT& menu = *GetMenu();
    if (GetAppModel()->GetMeasuredColumns().empty()) {
        menu.DisableItem(MI_Remeasure);
        // Disabling does not rely on the selection moving by itself. The flange item can take it
        // over because CreateMenu adds it in every case.
        if (menu.GetSelectedItem() == MI_Remeasure) {
            VERIFY(menu.SelectItem(MI_NewByFlanges));
        }
    } else {
        menu.EnableItem(MI_Remeasure);
    }
    // This comes after the selection may have been moved above, so the combo line follows the item
    // that is selected in the end.
    m_uxPoints->SetCtrlState(menu.GetSelectedItem() == MI_Remeasure ? GUI::CS_ReadWrite : GUI::CS_Disabled);
}

void MeasureMenuController::OnUserEvent(int event, int value)
{
    if (event == MenuT::EV_Confirmed) {
        Measure(value);
    } else if (event == MenuT::EV_Activated || event == EV_Switched) {
        UpdateSelector();
    }
}

// Measuring.

void MeasureMenuController::Measure(int item)
{
    if (item == MI_Points) {
        OpenPointSurvey();
    } else if (item == MI_Remeasure) {
        // Without a column, or with an empty one, nothing opens and the menu stays as it is.
        if (const ColumnPtrT column = m_uxPoints->GetColumn(); column != nullptr && !column->IsEmpty()) {
            // ColumnCentreMeasController takes only corners or flanges, so a column known by a
            // single point needs another type before it is handed over.
            if (column->GetType() == Column::MT_Single) {
                column->SetType(Column::MT_Corners);  // nothing but the centre is left
            }
            OpenCentreController(column);
        }
    } else {
        // The measuring controller fills this very object, and OnActiveControllerClosed gets it
        // back from GetColumn.
        const ColumnPtrT column = Column::Create();
        column->SetType(item == MI_NewByFlanges ? Column::MT_Flanges : Column::MT_Corners);
        OpenCentreController(column);
    }
}

void MeasureMenuController::OpenCentreController(const ColumnPtrT& column)
{
    auto measuring = std::make_unique<ColumnCentreMeasController>(column);
    measuring->SetModel(GetModel());
    Open(CTL_Measure, std::move(measuring));
}

void MeasureMenuController::OpenPointSurvey()
{
    std::unique_ptr<GUI::ControllerC> survey(ABL::CreateController(ABL::HS_PointSurvey));
    auto* const model = survey != nullptr ? dynamic_cast<TBL::SurveyModelC*>(survey->GetModel()) : nullptr;
    // Without a survey, or with a model of another type, nothing opens; a survey that was created
    // is deleted on return.
    if (!VERIFY(model != nullptr)) {
        return;
    }
    if (m_bFromTask) {
        // The flag is added with OR, so the options the survey came with stay set.
        model->SetOptions(model->GetOptions() | TBL::SurveyModelC::SO_CloseAfterStore);
    }
    // The listener has to be in place before Open, since it does its work on the first activation.
    // Its raw pointer to the survey stays valid after the move below, which passes on ownership
    // but leaves the object where it is.
    survey->SetActivateListener(new SurveyController(survey.get(), GetModel()));
    Open(CTL_MeasPoints, std::move(survey));
}

void MeasureMenuController::TakeMeasured(const ColumnPtrT& column)
{
    m_lastColMeasured = column;
    // Formatting starts from an empty string, so nothing of the previous key can remain.
    m_strLastObjectKey = {};
    m_uxPoints->GetColumnListIterator().FormatColumnKey(m_strLastObjectKey, *column);
    m_uxPoints->SelectColumn(m_strLastObjectKey);  // a single point is not in the list
}

void MeasureMenuController::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CTL_Measure && exitCode == EC_KEY_CONT) {
        // The result is fetched before the base class handles the closing, while GetController
        // still gives the closed controller.
        TakeMeasured(dynamic_cast<const ColumnCentreMeasController&>(*GetController(CTL_Measure)).GetColumn());
    } else if (id == CTL_MeasPoints && exitCode == EC_KEY_CONT) {
        auto point = dynamic_cast<const TBL::SurveyModelC&>(*GetController(id)->GetModel()).GetStoredPoint();
        if (VERIFY(!point.IsNull())) {
            // A point that was measured more than once may have a mean. If so, the mean replaces
            // the point, and the column below takes its name and place from it.
            const auto mean = ABL::FindPointMean(point->GetAbstractPoint());
            if (!mean.IsNull()) {  // a column that was moved in between is at neither place
                // The row holds the mean itself beside the measured points, hence the minus one:
                // three records make two measurements.
                const auto measured = static_cast<int>(ABL::FindRecordsOfRow(mean).size()) - 1;
                GUI::ShowInfoText(GUI::FormatText(0, HT_MeanOfTwo, measured));
                point = mean;
            }
            TakeMeasured(Column::Create(Column::MT_Single, point->GetName(), point, GetPlace(point)));
            GetAppModel()->TellColumns();
        }
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
    // In a task any exit code closes the menu and is passed on, a cancelled measurement included.
    // Otherwise only quitting does; after EC_KEY_CONT the selector is updated, as the first
    // measured column makes measuring again possible.
    if (m_bFromTask || exitCode == EC_KEY_QUIT) {
        Close(exitCode);
    } else {
        UpdateSelector();
    }
}

// Single points.

SurveyController::SurveyController(GUI::ControllerC* controller, GUI::ModelC* model) : SurveyHandler(controller)
{
    // This is the model of the menu, not that of the survey, so GetModel gives the AppModel here
    // while GetSurveyModel still gives the survey's own.
    VERIFY(SetModel(model));
}

void SurveyController::OnDeferredInit(int a, int b)
{
    // The base class has to go first: it looks for the map, and GetGsv stays null until then.
    SurveyHandler::OnDeferredInit(a, b);
    auto* const appModel = dynamic_cast<AppModel*>(GetModel());
    if (!VERIFY(appModel != nullptr) || GetGsv() == nullptr || !VERIFY(GetMeasurement() != nullptr)) {
        return;
    }
    m_gsvCanvas.SetGsvCtrl(GetGsv());
    m_gsvCanvas.DrawColumns(appModel->GetMeasuredColumns());

    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    // Ties the survey's results to this application and its version.
    GetMeasurement()->GetMeasResults()->SetApplication(GetMeasurement()->GetApplicationRecord(
        "GirderonSurvey", ODM::DbApplicationC::RK_TotalStation, AT_AppId, version.GetNumber()));
}

}  // namespace GRD
