/*
 * Provides two picture menus: one to choose between a hidden point with and without the auxiliary
 * rod, and one with tools for the survey. The first offers the auxiliary rod according to the
 * settings and preselects the mode stored last. A choice goes to the model and the archive before
 * the menu closes with EC_KEY_CONT, on which the application starts the survey.
 */
#include "OCL_Menus.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_ConfigSetArchive.h"
#include "GUI_GraphMenuDialog.h"
#include "GUI_Resource.h"
#include "OCL_Model.h"

namespace OCL {
namespace {

constexpr int MODE_ARCHIVE = 100;
constexpr unsigned MODE_VERSION = 1;

void AddItem(GUI::GraphMenuDialogC& menu, int applicationId, const char* picture, const StringC& text, int item)
{
    // Builds both picture names from one stem: "SelectionMenu/HiddenPoint" becomes
    // "SelectionMenu/HiddenPoint_$SCALEFACTOR$.png" and, for the focused item,
    // "SelectionMenu/HiddenPointFocus_$SCALEFACTOR$.png".
    const auto getUrl = [=](const char* end) { return GUI::GetAppResourceUrl(applicationId, StringC(picture) + end); };
    menu.AddItem(getUrl("_$SCALEFACTOR$.png"), getUrl("Focus_$SCALEFACTOR$.png"), text, StringC(), 0, item);
}

// The argument doubles as the fallback: it comes back unchanged if nothing is stored or the
// version differs.
int LoadMode(int mode)
{
    CPI::ConfigSetArchiveC archive(APP_ID, MODE_ARCHIVE);
    unsigned version = 0;
    if (archive.Load() && archive.GetVersionNumber(&version) && version == MODE_VERSION) {
        archive.Read(mode);
    }
    return mode;
}

bool SaveMode(int mode)
{
    CPI::ConfigSetArchiveC archive(APP_ID, MODE_ARCHIVE);
    archive.SetVersionNumber(MODE_VERSION);
    archive.Write(mode);
    return archive.Store();
}

}  // namespace

OCLModelC& SelectionMenuControllerC::GetOclModel() const
{
    return static_cast<OCLModelC&>(*GetModel());
}

void SelectionMenuControllerC::OnInitController()
{
    m_pMenu = new GUI::GraphMenuDialogC(StringC(APP_ID, T_OCL_HIDDEN_POINT_MODE));
    AddItem(*m_pMenu, APP_ID, "SelectionMenu/HiddenPoint", StringC(APP_ID, EPMT_HIDDEN_POINT),
            OCLModelC::MD_HiddenPoint);
    OfferAuxiliaryRod();
    // The selection is set after the items have been added, as the stored mode may be that of the
    // auxiliary rod.
    m_pMenu->SetSelection(LoadMode(GetOclModel().GetMode()));
    m_menuObserver.Attach(m_pMenu->GetSubject());
    m_configObserver.Attach(GetOclModel().GetConfig().GetSubject());
    VERIFY(AddDialog(DLG_MenuSelection, m_pMenu, true));
    ControllerC::OnInitController();
}

void SelectionMenuControllerC::OfferAuxiliaryRod()
{
    if (GetOclModel().GetSettings().m_bAuxiliaryRod) {
        AddItem(*m_pMenu, APP_ID, "SelectionMenu/HiddenPointAuxRod", StringC(APP_ID, EPMT_HIDDEN_POINT_AUX_ROD),
                OCLModelC::MD_AuxiliaryRod);
    } else {
        m_pMenu->RemoveItem(OCLModelC::MD_AuxiliaryRod);
    }
}

// The model gets the mode before the menu closes, because the survey screen that follows works
// with it.
void SelectionMenuControllerC::OnChosen(int mode)
{
    GetOclModel().SetMode(mode);
    VERIFY(SaveMode(mode));
    Close(EC_KEY_CONT);
}

void ToolsMenuControllerC::OnInitController()
{
    constexpr int pictures = 10160;
    constexpr int newBacksight = 10012, singleId = 8985, runningId = 8986;
    auto* menu = new GUI::GraphMenuDialogC(StringC(0, HT_ToolsTitle));
    if (m_bHasBacksight) {
        AddItem(*menu, pictures, "ToolsMenu/ResetBacksightPoint", StringC(0, newBacksight), MI_ResetBacksight);
    }
    // One menu item serves both directions. Its text depends on the current point id mode, while
    // MI_IndividualId stays the same.
    const bool isIndividual = static_cast<OCLModelC&>(*GetModel()).GetPointIdMode() == 1;
    AddItem(*menu, pictures, "ToolsMenu/IndividualPointIDRun", StringC(0, isIndividual ? runningId : singleId),
            MI_IndividualId);
    m_menuObserver.Attach(menu->GetSubject());
    VERIFY(AddDialog(DLG_Tools, menu, true));
    SetKey(SHIFT_F1, StringC());  // the application's settings would not reach the measuring screen below
    ControllerC::OnInitController();
}

}  // namespace OCL
