/*
 * Shows cross sections one at a time and lets the user step, tap points, change settings and
 * compute them anew. The iterator over the list in the sections model decides which section is
 * current; Step, OnSelected and Recompute move it. A tap reaches OnSelected through the observer,
 * and Select stores point number and projection in the model. Screens opened from the keys hide
 * them, and OnActiveControllerClosed sets them again. OnInitController has to bind the iterator
 * and create the pages before the keys are set and anything is drawn.
 */
#include "PCC_SectionsAnalyserController.h"

#include "ABLEx_GsvTool.h"
#include "ABL_CommandRegistry.h"
#include "ABL_JobHelperRef.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_TabbedDialog.h"
#include "PCC_AppConfigController.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_ColorScaleCtrl.h"
#include "PCC_ColorScalePage.h"
#include "PCC_InfoPage.h"
#include "PCC_SectionsBuilderCmd.h"
#include "PCC_SectionsBuilderController.h"
#include "PCC_SectionsDMController.h"
#include "PCC_SectionsModel.h"
#include "PCC_SectionsToolsController.h"
#include "PCC_Tokens.h"
#include "PCC_TurnToCloudPointCommand.h"

#include <algorithm>

namespace PCC {
namespace {

// Follows the order of the AddPage calls in CreatePages; with another page there,
// GetColorScalePage gives null.
constexpr int COLOUR_SCALE_TAB = 1;

/// The number of the point at this place, -1 when the section has none there.
int FindPoint(const Section* section, const Point& place)
{
    // The first point within 0.0001 wins. A null section has a count of 0 and so ends at -1.
    constexpr double samePlace = 0.0001;
    const int count = section != nullptr ? static_cast<int>(section->m_Points.GetPointCount()) : 0;
    for (int i = 0; i < count; ++i) {
        if (section->m_Points.GetPoint(static_cast<unsigned>(i)).IsEqual(place, samePlace)) {
            return i;
        }
    }
    return -1;
}

}  // namespace

SectionsAnalyserController::SectionsAnalyserController() = default;

SectionsAnalyserController::~SectionsAnalyserController() = default;

AppModel& SectionsAnalyserController::GetAppModel() const
{
    return static_cast<AppModel&>(*GetModel());
}

SectionsModel& SectionsAnalyserController::GetSectionsModel() const
{
    return *GetAppModel().m_sectionsModel;
}

ColorScalePage* SectionsAnalyserController::GetColorScalePage() const
{
    return dynamic_cast<ColorScalePage*>(GetPage(COLOUR_SCALE_TAB));
}

/// Null when there is none.
const Section* SectionsAnalyserController::GetCurrentSection()
{
    // The pointer does not own the section, so it must not be kept over a change of the list.
    return m_itrSections.IsEmpty() ? nullptr : m_itrSections.GetCurrentItem().get();
}

int SectionsAnalyserController::GetCurrentIndex()
{
    const auto& sections = GetSectionsModel().m_Sections;
    // Compares addresses, not chainages, which may repeat. Without a match the result is the size
    // of the list, so 0 for an empty one.
    const auto found = std::ranges::find(sections, GetCurrentSection(), [](auto& section) { return section.get(); });
    return static_cast<int>(found - sections.begin());
}

void SectionsAnalyserController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_SECTIONS_MODE_TOK));
    // The iterator gets the address of the model's list, so that list has to stay in place while
    // the iterator is used.
    m_itrSections.SetVector(&GetSectionsModel().m_Sections);
    CreatePages();
    SetFunctionKeys();
    TabbedControllerC::OnInitController();
}

void SectionsAnalyserController::CreatePages()
{
    auto* info = new InfoPage(*GetAppModel().GetConfigModel());
    info->SetModel(&GetSectionsModel());
    VERIFY(AddPage(info, StringC(AT_AppId, P_PCC_PRJ_DISTANCE_TOK)));
    VERIFY(AddPage(new ColorScalePage, StringC(AT_AppId, TT_PCC_CFG_COLOR_SCALE_TOK)));
    m_gsv = std::make_unique<GSV::GeospatialViewCtrlC>();
    SetupViews();
    VERIFY(GetTabbedDialog()->AddCtrl(m_gsv.get()));
    m_obsSelection.Attach(m_gsv->GetSelection()->GetSubject());
}

void SectionsAnalyserController::SetupViews()
{
    for (const auto view : {GSV::VT_Plan, GSV::VT_Orbital, GSV::VT_CrossSection}) {
        m_gsv->OfferViewType(view);
    }
    m_gsv->ShowView(GSV::VT_CrossSection);
    m_gsv->SetJob(GetAppModel().m_JobHelper);
    m_canvas.Attach(m_gsv.get());
    m_outlineDrawer.m_canvas = &m_canvas;
    GSV::AppDataManagerC* plan = m_gsv->GetAppDataManager(GSV::VT_Plan);
    GSV::AppDataManagerC* crossSection = m_gsv->GetAppDataManager(GSV::VT_CrossSection);
    m_canvas.AddLayer(CanvasLayer(plan, "Proj", false));
    m_canvas.AddLayer(CanvasLayer(crossSection, "SecX_L", false));
    m_canvas.AddLayer(CanvasLayer(crossSection, "SecX_R", false));
    m_canvas.AddLayer(CanvasLayer(crossSection, "SecX_P", true));
    m_canvas.AddLayer(CanvasLayer(crossSection, "SecX_D", false));

    constexpr int turnToHere = 1010;
    ABLEx::GsvTool(m_gsv.get()).AddItem(turnToHere, StringC(0, CM_TURN_TO_HERE_TOK));
    AddTurnToPoint(*m_gsv, &GetSectionsModel());
}

void SectionsAnalyserController::SetFunctionKeys()
{
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F4, StringC(AT_AppId, K_PCC_SECTIONS_TOK));
    SetKey(F5, StringC(AT_AppId, K_PCC_SCREEN_SHOT_TOK));
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    SetKey(SHIFT_F2, StringC(0, HT_View));
    SetKey(SHIFT_F6, StringC(0, HT_Tools));
    UpdateStepKeys();
}

void SectionsAnalyserController::UpdateStepKeys()
{
    // Depends on where the iterator stands, so this has to run again after it moves.
    SetKey(F2, StringC(0, HT_Previous), !m_itrSections.IsAtBegin());
    SetKey(F3, StringC(0, HT_Next), !m_itrSections.IsAtEnd());
    RefreshKeys();
}

/// The screens opened from here have their own.
void SectionsAnalyserController::HideFunctionKeys()
{
    for (const int key : {1, 2, 3, 4, 6, 7, 11}) {
        ShowKey(key, false);
    }
}

void SectionsAnalyserController::OnControllerActivated()
{
    TabbedControllerC::OnControllerActivated();
    if (VERIFY(GetColorScalePage() != nullptr)) {
        // The scale is taken anew from the configuration before DrawAll, since the settings screen
        // may have changed it.
        GetColorScalePage()->GetColorScaleCtrl()->SetColorScale(GetAppModel().GetConfigModel()->m_ColorScale);
        DrawAll();
    }
}

bool SectionsAnalyserController::ConfirmClose(bool leaving)
{
    // The user is asked only after the base class agrees.
    return TabbedControllerC::ConfirmClose(leaving) &&
           GUI::Ask(8002, StringC(AT_AppId, M_PCC_CONFIRM_EXIT_SECTIONS_TOK));
}

void SectionsAnalyserController::OnF1Pressed()
{
    Close(EC_KEY_CONT, true);
}

void SectionsAnalyserController::Step(bool forward)
{
    // At either end the iterator does not move and nothing is drawn.
    if (forward ? m_itrSections.Advance() : m_itrSections.StepBack()) {
        DrawCrossSection();
        SelectCurrentPoint();
    }
}

void SectionsAnalyserController::OnF2Pressed()
{
    Step(false);
}

void SectionsAnalyserController::OnF3Pressed()
{
    Step(true);
}

void SectionsAnalyserController::OnF4Pressed()
{
    auto list = std::make_unique<SectionsDMController>(m_itrSections);
    list->SetModel(GetModel());
    HideFunctionKeys();
    Open(CTL_Profiles, std::move(list));
}

void SectionsAnalyserController::OnF5Pressed()
{
    constexpr int picture = 48;
    ABL::CommandRegistryC::Instance()->Execute(picture);
}

void SectionsAnalyserController::OnSHF1Pressed()
{
    HideFunctionKeys();
    Open(CTL_Config, MakeSectionsSettings(this, GetAppModel()));
}

void SectionsAnalyserController::OnSHF2Pressed()
{
    m_gsv->ZoomAll();
}

void SectionsAnalyserController::OnSHF6Pressed()
{
    auto tools = std::make_unique<SectionsToolsController>();
    tools->SetModel(GetModel());
    HideFunctionKeys();
    Open(CTL_SectionsTools, std::move(tools));
}

void SectionsAnalyserController::OnActiveControllerClosed(int id, int exitCode)
{
    // The order matters: settings are applied only when their own screen was closed with Continue,
    // and sections are computed anew only when applying them returns true.
    if (id == CTL_Config && exitCode == EC_KEY_CONT && ApplySectionsSettings(GetAppModel())) {
        Recompute();
    }
    TabbedControllerC::OnActiveControllerClosed(id, exitCode);
    if (id != CTL_Profiles) {
        RemoveController(id);  // the configuration compares with what it was when it was made
    }
    // Opening a screen hid keys, and Recompute may have moved the iterator, so Previous and Next
    // are judged again here.
    SetFunctionKeys();
}

/// Drawing follows when the screen comes up again.
void SectionsAnalyserController::Recompute()
{
    // Its centre and the place of the selected point are copied before the command runs, because
    // the section may be gone afterwards; do not read it after Execute.
    const Section* const before = GetCurrentSection();
    const Point centre = before != nullptr ? before->m_Center : Point();
    int& selected = GetSectionsModel().m_SelectedPoint;
    // The stored number may be -1 or beyond this section; then there is no place to look for
    // later.
    const bool isSelected =
        before != nullptr && selected >= 0 && static_cast<unsigned>(selected) < before->m_Points.GetPointCount();
    const Point place = isSelected ? before->m_Points.GetPoint(static_cast<unsigned>(selected)) : Point();
    SectionsBuilderCmd command;
    command.SetModel(GetModel());
    const bool isDone = command.Execute();
    const SectionListT& sections = GetSectionsModel().m_Sections;
    // The section whose centre is nearest to the old one becomes current. On a straight axis with
    // the old centre at 20 and new ones at 0, 15 and 30, the distances are 20, 5 and 10, so index
    // 1 is chosen. An empty list gives index 0, which only resets the iterator.
    const auto nearest = std::ranges::min_element(
        sections, {}, [&centre](const auto& section) { return section->m_Center.DistanceTo(centre); });
    m_itrSections.Select(static_cast<std::size_t>(nearest - sections.begin()));
    selected = isSelected ? FindPoint(GetCurrentSection(), place) : -1;  // it may have another number now
    // The hint is for a finished run that found nothing; when Execute returns false it is left
    // out.
    if (isDone && sections.empty()) {
        GUI::ShowInfoText(StringC(AT_AppId, M_PCC_INF_NO_SECTIONS_CREATED_TOK));
    }
}

void SectionsAnalyserController::OnSelected(int itemId, int type)
{
    // Comes first, so the former selection goes even if the tap hits no item of the application.
    ClearSelection();
    if (type != GSV::OT_AppData || m_gsv->GetSelection()->GetItemCount() == 0) {
        return;
    }
    if (m_gsv->GetViewType() == GSV::VT_CrossSection) {
        // The place of the item in the vector is the point number: an item at place 4 selects
        // point 4.
        const auto found = std::ranges::find(m_vecSectionPointItems, itemId);
        if (found != m_vecSectionPointItems.end()) {
            Select(static_cast<unsigned>(found - m_vecSectionPointItems.begin()));
        }
        return;
    }
    // The key holds the section from bit 20 up and the point in the 20 bits below: 3145733 is 3 *
    // 1048576 + 5, so section 3, point 5. A negative key is refused before the section is used.
    const std::int64_t key = m_canvas.FindPointItemId(itemId);
    const auto section = static_cast<std::size_t>(key >> 20);
    if (key >= 0 && section < GetSectionsModel().m_Sections.size()) {
        m_itrSections.Select(section);  // chainages may occur twice
        // The section is made current before Select runs, since that looks the point up in the
        // current section.
        DrawCrossSection();
        Select(static_cast<unsigned>(key & 0xFFFFF));
    }
}

void SectionsAnalyserController::Select(unsigned pointIndex)
{
    const Section* section = GetCurrentSection();
    // A number that does not belong to the current section leaves the model as it is.
    if (section != nullptr && pointIndex < section->m_Points.GetPointCount()) {
        GetSectionsModel().m_SelectedPoint = static_cast<int>(pointIndex);
        GetSectionsModel().m_pSelectionSource = m_gsv->GetSelection();
        GetSectionsModel().m_SelectedProjection = ProjectPoint(pointIndex);
    }
}

}  // namespace PCC
