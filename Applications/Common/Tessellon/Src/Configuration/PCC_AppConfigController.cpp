#include "PCC_AppConfigController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUIEx_GModelPersistence.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_TabbedDialog.h"
#include "PCC_AppConfigModel.h"
#include "PCC_ColorScale.h"
#include "PCC_ColorScaleTemplates.h"
#include "PCC_ColorScaleTemplatesController.h"
#include "PCC_ConfigPages.h"
#include "PCC_Tokens.h"

#include <bit>
#include <cmath>

namespace PCC {
namespace {

using M = AppConfigModel;

constexpr int PAGES_WITH_ITEMS[] = {AppConfigController::PG_Map, AppConfigController::PG_Filtering,
                                    AppConfigController::PG_Meshing, AppConfigController::PG_Report,
                                    AppConfigController::PG_Design};

GUIEx::GModelPersistence GetStoredItems()
{
    GUIEx::GModelPersistence stored;
    stored.AddItems({M::MI_ApplicationMode});
    for (const int page : PAGES_WITH_ITEMS) {
        const auto items = AppConfigController::GetChoiceList(page);
        stored.m_items.insert(stored.m_items.end(), items.begin(), items.end());
    }
    return stored;
}

void CopyItem(const GUI::GModelC& from, GUI::GModelC& to, int id)
{
    GUI::GModelC::ValueTypeT type{};
    from.GetItemType(id, type);
    const auto copy = [&](auto value) { from.GetItemVal(id, value) && to.SetItemVal(id, value); };
    switch (type) {
        case GUI::GModelC::VT_Boolean:
            return copy(false);
        case GUI::GModelC::VT_Long:
            return copy(0);
        default:
            return copy(0.0);
    }
}

/// Tells which keys are pressed.
class KeyEventDialog : public GUI::TabbedDialogC {
public:
    explicit KeyEventDialog(std::function<void(int)> onKey) : m_onKey(std::move(onKey)) {}

    bool OnKeyDown(int code) override
    {
        m_onKey(code);
        return true;
    }

private:
    std::function<void(int)> m_onKey;
};

int GetIndex(int page)
{
    return std::countr_zero(static_cast<unsigned>(page));
}

}  // namespace

AppConfigController::AppConfigController(GUI::AppBaseC* owner) : AppConfigControllerC(owner)
{
    m_tabs.fill(-1);
}

std::vector<unsigned> AppConfigController::GetChoiceList(int page)
{
    switch (page) {
        case PG_Map:
            return {M::MI_ShowMeshContour,
                    M::MI_ShowMeshFaces,
                    M::MI_ShowMeshFacesNormals,
                    M::MI_MeshFacesNormalsSize,
                    M::MI_ShowNormalVector,
                    M::MI_ShowPrimitives,
                    M::MI_PointSize};
        case PG_Filtering:
            return {M::MI_CalcMaxDist, M::MI_CalcMinDist, M::MI_InvertProjectionSign};
        case PG_Meshing:
            return {M::MI_MeshMethod1, M::MI_MeshMethod2, M::MI_MeshMethod3, M::MI_MeshDeviationError,
                    M::MI_FilterMinDistanceBetweenPoints};
        case PG_Report:
            return {M::MI_CopyImages, M::MI_ExportPoints};
        case PG_Design:
            return {M::MI_WorkingCorridor, M::MI_TunnelProfileType};
        default:
            VERIFY(!"a page with items");
            return {};
    }
}

AppConfigModel& AppConfigController::GetSettings() const
{
    return static_cast<AppConfigModel&>(*GetModel());
}

bool AppConfigController::SetModel(GUI::ModelC* model)
{
    if (!VERIFY(dynamic_cast<AppConfigModel*>(model) != nullptr) || !AppConfigControllerC::SetModel(model)) {
        return false;
    }
    if (!GetSettings().IsLoaded()) {
        VERIFY(LoadConfigData());
    }
    return true;
}

void AppConfigController::UpdateModel(unsigned, CPI::ArchiveC* archive)
{
    if (archive == nullptr) {
        GetSettings().ResetLog();
        return;
    }
    const auto scale = ColorScale::Create();
    ReadColorScale(archive, scale);
    if (!scale->m_strName.IsEmpty()) {
        GetSettings().m_ColorScale = scale;
    }
    GetStoredItems().ReadItems(&GetSettings(), archive);
}

void AppConfigController::ReadModel(unsigned, CPI::ArchiveC* archive)
{
    WriteColorScale(archive, GetSettings().m_ColorScale);
    GetStoredItems().WriteItems(archive, &GetSettings());
}

void AppConfigController::OnInitController()
{
    VERIFY(ReplaceTabbedDialog(new KeyEventDialog([this](int code) { OnKeyEvent(code); })));
    if (GetTitle().IsEmpty()) {
        SetTitle(StringC(0, HT_SettingsTitle));
    }
    Remember();
    AddPages();
    AppConfigControllerC::OnInitController();
    if (m_iPages == PG_ColorScale) {
        RemoveKey(SHIFT_F1);  // the other settings may be opened from here
    }
}

void AppConfigController::AddPages()
{
    const auto add = [this](PageT page, int title, auto make) {
        if ((m_iPages & page) == 0) {
            return;
        }
        GUI::ControllerC* controller = make();
        if (AddPage(controller, StringC(AT_AppId, title))) {
            m_tabs[static_cast<std::size_t>(GetIndex(page))] = GetTabbedDialog()->GetPageCount() - 1;
        } else {
            delete controller;
        }
    };
    const auto makePage = [this]<class PageControllerT>(PageControllerT* page) {
        VERIFY(page->SetModel(GetModel()));
        return page;
    };
    add(PG_Meshing, TT_PCC_CFG_MESHING_TOK, [&] { return makePage(new CfgMeshingController); });
    add(PG_Filtering, TT_PCC_CFG_CALC_TOK, [&] { return makePage(new CfgParametersController); });
    add(PG_ColorScale, TT_PCC_CFG_COLOR_SCALE_TOK, [&] {
        auto* page = new ColorScaleTemplatesController;
        page->SetApplication(GetApplication());
        page->SetColorScale(GetSettings().m_ColorScale);
        return page;
    });
    add(PG_Map, TT_PCC_CNF_MAP_TOK, [&] { return makePage(new CfgMapController); });
    add(PG_Report, TT_PCC_CFG_REPORT_TOK, [&] { return makePage(new CfgReportController); });
    add(PG_Design, T_PCC_REF_DESIGN_DATA_TOK, [&] { return makePage(new CfgDesignController); });
}

ColorScaleTemplatesController* AppConfigController::GetColorScalePage() const
{
    const int tab = m_tabs[static_cast<std::size_t>(GetIndex(PG_ColorScale))];
    return tab < 0 ? nullptr : static_cast<ColorScaleTemplatesController*>(GetPage(tab));
}

void AppConfigController::OnControllerActivated()
{
    AppConfigControllerC::OnControllerActivated();
    if (!IsReturning() && GetSettings().m_iLastPage >= 0 &&
        GetSettings().m_iLastPage < GetTabbedDialog()->GetPageCount()) {
        SetActivePage(GetSettings().m_iLastPage);
    }
}

void AppConfigController::Remember()
{
    for (const int page : PAGES_WITH_ITEMS) {
        for (const unsigned item : (m_iPages & page) != 0 ? GetChoiceList(page) : std::vector<unsigned>()) {
            GUI::GModelC::ValueTypeT type{};
            GetSettings().GetItemType(static_cast<int>(item), type);
            m_before.AddItem(static_cast<int>(item), type);
            CopyItem(GetSettings(), m_before, static_cast<int>(item));
        }
    }
    m_pScaleBefore = ColorScale::Clone(GetSettings().m_ColorScale);
}

void AppConfigController::DropChanges()
{
    for (const int item : m_before.GetItemIds()) {
        CopyItem(m_before, GetSettings(), item);
    }
    GetSettings().m_ColorScale = m_pScaleBefore;
}

bool AppConfigController::CheckFilterLimits()
{
    constexpr double narrowest = 0.001;
    if ((m_iPages & PG_Filtering) == 0 ||
        GetSettings().GetCalcMaxDist() - GetSettings().GetCalcMinDist() >= narrowest) {
        return true;
    }
    GUI::Tell(8004, StringC(AT_AppId, M_PCC_WRONG_LIMITS_TOK));
    SetActivePage(m_tabs[static_cast<std::size_t>(GetIndex(PG_Filtering))]);
    return false;
}

void AppConfigController::OnF1Pressed()
{
    if (!CheckFilterLimits()) {
        return;
    }
    ColorScaleTemplatesController* const page = GetColorScalePage();
    if (page != nullptr && !page->StopEditing()) {
        SetActivePage(m_tabs[static_cast<std::size_t>(GetIndex(PG_ColorScale))]);
        return;
    }
    AppConfigModel& settings = GetSettings();
    settings.m_ChangedItems.clear();
    for (const int page : PAGES_WITH_ITEMS) {
        if ((m_iPages & page) != 0) {
            std::ranges::copy_if(GetChoiceList(page), std::back_inserter(settings.m_ChangedItems), [&](unsigned item) {
                return !settings.IsItemEqual(static_cast<int>(item), m_before);
            });
        }
    }
    if (page != nullptr) {
        settings.m_ColorScale = page->GetColorScale();
        if (!ColorScale::IsEqual(settings.m_ColorScale, m_pScaleBefore)) {
            settings.m_ChangedItems.push_back(M::MI_ColorScale);
        }
    }
    std::ranges::copy(settings.m_ChangedItems, std::back_inserter(settings.m_Unapplied));
    AppConfigControllerC::OnF1Pressed();
}

void AppConfigController::OnControllerClosed(int exitCode)
{
    if (exitCode != EC_KEY_ESC && GetTabbedDialog()->GetPageCount() > 1) {
        GetSettings().m_iLastPage = GetActivePage();
    }
    AppConfigControllerC::OnControllerClosed(exitCode);
}

/// Ten points typed on the map page switch the debug mode.
void AppConfigController::OnKeyEvent(int code)
{
    constexpr int enough = 10;
    if (code != '.' || GetActivePage() != m_tabs[static_cast<std::size_t>(GetIndex(PG_Map))] ||
        ++m_iDebugKeys < enough) {
        return;
    }
    m_iDebugKeys = 0;
    const bool isDebug = GetSettings().GetApplicationMode() != AM_Debug;
    VERIFY(GetSettings().SetItemVal(M::MI_ApplicationMode, isDebug ? int(AM_Debug) : int(AM_Normal)));
    GUI::ShowInfoText(isDebug ? "Debug mode ON" : "Debug mode OFF");
    StoreConfigData();
}

}  // namespace PCC
