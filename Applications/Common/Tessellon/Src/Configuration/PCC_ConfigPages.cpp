/*
 * Builds the pages on which the application's settings are shown and changed. The ConfigPage
 * constructor creates and registers one dialog, and each derived constructor then fills it through
 * the Add helpers or directly. Input controls are tied to their settings by carrying an
 * AppConfigModel item id, so no page copies values itself. The constructors read no settings; what
 * depends on current values waits for OnInitController or OnControllerActivated, which read them
 * through GetSettings.
 */
#include "PCC_ConfigPages.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUIEx_CheckBoxContainerCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"
#include "GUI_RadioButtonCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "GUI_UserEventHandler.h"
#include "PCC_Tokens.h"
#include "WP_RoadBusinessConfig.h"
#include "WP_Tokens.h"

namespace PCC {
namespace {

using M = AppConfigModel;

// The line carries the item's id itself, so it can be added to a dialog or handed to a container
// without naming the item again. The caller has to put it into one of them.
GUI::ComboLineCtrlC* MakeDistance(M::ItemT item, int token, double min, double max)
{
    auto* line = new GUI::ComboLineCtrlC(item, StringC(AT_AppId, token), GUI::IC_Distance);
    VERIFY(line->GetDistanceInputCtrl()->SetRangeStd(min, max));
    return line;
}

// Entries appear in the order given. The number paired with each text is the id of the entry, so
// it has to be a value that the item can hold.
GUI::ComboLineCtrlC* MakeChoice(M::ItemT item, const StringC& label,
                                std::initializer_list<std::pair<StringC, int>> entries)
{
    auto* line = new GUI::ComboLineCtrlC(item, label, GUI::IC_ComboBox);
    for (const auto& [text, id] : entries) {
        line->GetComboBoxInputCtrl()->AddItem(text, id);
    }
    return line;
}

}  // namespace

// The dialog exists and is registered before a derived constructor runs, which is why those
// constructors can add to m_pDialog at once.
ConfigPage::ConfigPage() : m_pDialog(new GUI::StandardDialogC)
{
    SetUserEventHandler(new GUI::UserEventHandlerC);
    AddDialog(DLG_Dialog, m_pDialog, true);
}

// Needs a model that is already set and is an AppConfigModel: the pointer is dereferenced and cast
// without a check. For that reason it is called from the controller events and not from the
// constructors.
const AppConfigModel& ConfigPage::GetSettings() const
{
    return static_cast<const AppConfigModel&>(*GetModel());
}

// The text gets no item id, as it shows no setting.
void ConfigPage::AddInfo(int token)
{
    m_pDialog->AddCtrl(new GUI::TextCtrlC(StringC(AT_AppId, token)));
}

void ConfigPage::AddBox(M::ItemT item, int token)
{
    m_pDialog->AddCtrl(new GUI::CheckBoxCtrlC(StringC(AT_AppId, token)), item);
}

void ConfigPage::AddDistance(M::ItemT item, int token, double min, double max)
{
    m_pDialog->AddCtrl(MakeDistance(item, token, min, max));
}

CfgMapController::CfgMapController()
{
    AddInfo(P_PCC_CNF_MAP_INFO_PAGE_TOK);
    AddBox(M::MI_ShowMeshContour, P_PCC_CFG_SHOW_DTM_CONTOUR_LINES_TOK);
    AddBox(M::MI_ShowMeshFaces, P_PCC_CFG_SHOW_MESH_LINES_TOK);
    // The size line goes into the container of its check box instead of straight into the dialog.
    // It still has an item id of its own, by which OnInitController finds it.
    auto* normals = new GUIEx::CheckBoxContainerCtrl(
        M::MI_ShowMeshFacesNormals, StringC(AT_AppId, P_PCC_CFG_SHOW_FACES_NORMALS_TOK),
        {MakeDistance(M::MI_MeshFacesNormalsSize, P_PCC_CFG_FACES_NORMALS_SIZE_TOK, 0.001, 100.0)});
    VERIFY(normals->AddToDialog(m_pDialog, false));
    AddBox(M::MI_ShowPrimitives, P_PCC_CFG_SHOW_PRIMITIVES_TOK);
    AddBox(M::MI_ShowNormalVector, P_PCC_CFG_SHOW_NORMAL_VECTORS_TOK);
    m_pDialog->AddCtrl(MakeChoice(M::MI_PointSize, StringC(0, HT_PointSize),
                                  {{StringC(0, HT_Normal), PCS_Small}, {StringC(0, HT_Large), PCS_Large}}));
    VERIFY(m_pDialog->Group(M::MI_ShowMeshContour, M::MI_ShowPrimitives));
    VERIFY(m_pDialog->Group(M::MI_ShowNormalVector, M::MI_PointSize));
}

// The mode comes from the model, so the constructor can't decide this. It adds both lines
// regardless, and they are hidden here in every mode but AM_Debug. The check box and its size have
// separate ids and are hidden one by one.
void CfgMapController::OnInitController()
{
    ConfigPage::OnInitController();
    if (GetSettings().GetApplicationMode() != AM_Debug) {
        m_pDialog->GetCtrl(M::MI_ShowMeshFacesNormals)->Show(false);
        m_pDialog->GetCtrl(M::MI_MeshFacesNormalsSize)->Show(false);
    }
}

CfgParametersController::CfgParametersController()
{
    AddInfo(P_PCC_CNF_FILTERING_INFO_PAGE_TOK);
    AddDistance(M::MI_CalcMinDist, P_PCC_CFG_CALC_DISTANCE_MIN_TOK, -100.0, 100.0);
    AddDistance(M::MI_CalcMaxDist, P_PCC_CFG_CALC_DISTANCE_MAX_TOK, -100.0, 100.0);
    AddBox(M::MI_InvertProjectionSign, P_PCC_INVERSE_PROJECTION_SIGN_TOK);
    VERIFY(m_pDialog->Group(M::MI_CalcMinDist, M::MI_CalcMaxDist));
}

CfgMeshingController::CfgMeshingController()
{
    constexpr int mostPoints = 200000;  // for the last method
    AddInfo(P_PCC_CFG_MESH_NR_TOK);
    // The number only goes into the label of the third method; this page doesn't count points.
    const StringC limit = GUI::FormatText(AT_AppId, P_PCC_POINT_COUNT_LIMIT_TOK, mostPoints);
    m_pDialog->AddCtrl(new GUI::RadioButtonCtrlC(StringC(AT_AppId, P_PCC_CFG_MESH_NR_BEST_PTS_TOK)), M::MI_MeshMethod1);
    m_pDialog->AddCtrl(new GUI::RadioButtonCtrlC(StringC(AT_AppId, P_PCC_CFG_MESH_NR_BEST_ALL_PTS_TOK)),
                       M::MI_MeshMethod2);
    m_pDialog->AddCtrl(new GUI::RadioButtonCtrlC(StringC(AT_AppId, P_PCC_CFG_MESH_NR_ALL_PTS_TOK) + " " + limit),
                       M::MI_MeshMethod3);
    VERIFY(m_pDialog->Group(M::MI_MeshMethod1, M::MI_MeshMethod3));
    AddDistance(M::MI_MeshDeviationError, P_PCC_CFG_MESH_DEVIATION_TOK, 0.0, 10.0);
    // Starts above zero, while the deviation before it may be exactly 0.
    AddDistance(M::MI_FilterMinDistanceBetweenPoints, P_PCC_CFG_MAX_DIST_BETWEEN_PTS_TOK, 0.0001, 1000.0);
    AddInfo(H_PCC_CFG_MESH_HELP_TOK);
}

// Puts the focus on the method in use. The methods are tried in order and the first that reads as
// on wins; with the second on, the loop passes the first, focuses the second and returns. If none
// is on, the focus stays where the base class left it.
void CfgMeshingController::OnControllerActivated()
{
    ConfigPage::OnControllerActivated();
    for (const int item : {M::MI_MeshMethod1, M::MI_MeshMethod2, M::MI_MeshMethod3}) {
        bool isOn = false;
        if (GetSettings().GetItemVal(item, isOn) && isOn) {
            m_pDialog->SetFocus(item);
            return;
        }
    }
}

CfgReportController::CfgReportController()
{
    AddBox(M::MI_CopyImages, P_PCC_REPORT_COPY_IMAGES_TOK);
    AddBox(M::MI_ExportPoints, P_PCC_CFG_EXPORT_POINTS_TOK);
    AddInfo(H_PCC_CFG_REPORT_HELP_TOK);
}

CfgDesignController::CfgDesignController()
{
    AddDistance(M::MI_WorkingCorridor, P_PCC_WORKING_CORRIDOR_TOK, 0.0, 10000.0);
    m_pDialog->Group(M::MI_WorkingCorridor, M::MI_WorkingCorridor);
    auto* profile = new GUI::ComboLineCtrlC(M::MI_TunnelProfileType,
                                            StringC(WP::TEXTS, WP::P_WPT_PROFILE_DEFINITION_TOK), GUI::IC_ComboBox);
    GUI::ComboBoxCtrlC* list = profile->GetComboBoxInputCtrl();
    // The entry ids are RoadBusinessConfig values, so the choice needs no translation between the
    // list and that type.
    list->AddItem(StringC(WP::TEXTS, WP::V_WPT_VERTICAL_TOK), WP::RoadBusinessConfig::TP_Vertical);
    list->AddItem(StringC(WP::TEXTS, WP::V_WPT_TITLED_TOK), WP::RoadBusinessConfig::TP_Perpendicular);
    m_pDialog->AddCtrl(profile);
}

}  // namespace PCC
