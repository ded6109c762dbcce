/*
 * Puts display mask pages, and optionally a coding page, into a tabbed dialog and keeps the mask
 * pages in step with the display settings. Page ids are registered first with AddDisplayMask;
 * AddPagesToDialog then binds dialog and model, inserts the pages and starts observing
 * AppSystemInfoC. A display change leads through OnEvent to UpdatePages, which rebuilds the mask
 * pages in place. RemovePagesFromDialog undoes the binding and forgets the ids, so they must be
 * registered again before the next AddPagesToDialog.
 */
#include "ABLEx_SurveyMaskPagesBuilder.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DisplayMaskDialog.h"
#include "ABL_DisplayMasks.h"
#include "ABL_SurveyModel.h"
#include "ABL_TilebayDlgHelper.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_Ctrl.h"
#include "GUI_Resource.h"
#include "GUI_TabbedDialog.h"

#include <algorithm>

namespace ABLEx {
namespace {

using ABL::DisplayMasksC;

bool HasMap(const GUI::TabbedDialogC& dialog)
{
    for (GUI::CtrlC* ctrl = dialog.GetFirstCtrl(); ctrl != nullptr; ctrl = dialog.GetNextCtrl(ctrl)) {
        if (dynamic_cast<GSV::GeospatialViewCtrlC*>(ctrl) != nullptr) {
            return true;
        }
    }
    return false;
}

}  // namespace

DisplayMaskPagesBuilder::DisplayMaskPagesBuilder(int applicationId)
    : m_iApplicationId(applicationId),
      m_settingsObserver([this](int event, int parameter) { OnEvent(event, parameter); }),
      m_pTilebay(std::make_unique<ABL::TilebayDlgHelperC>())
{
}

DisplayMaskPagesBuilder::~DisplayMaskPagesBuilder() = default;

// The order of calls decides the mask: the first id belongs to mask 0, the second to mask 1. Once
// MASK_COUNT ids are held, further ones are refused.
bool DisplayMaskPagesBuilder::AddDisplayMask(int pageId)
{
    if (m_maskPageIds.size() >= DisplayMasksC::MASK_COUNT) {
        return false;
    }
    m_maskPageIds.push_back(pageId);
    return true;
}

int DisplayMaskPagesBuilder::GetDisplayMaskId(short mask) const
{
    const auto index = static_cast<std::size_t>(mask);
    return mask >= 0 && index < m_maskPageIds.size() ? m_maskPageIds[index] : -1;
}

ABL::SurveyModelC* DisplayMaskPagesBuilder::GetSurveyModel() const
{
    return dynamic_cast<ABL::SurveyModelC*>(m_model.GetModel());
}

// Serves one dialog at a time: a second call fails until RemovePagesFromDialog has run. A call
// that returns false has changed nothing.
bool DisplayMaskPagesBuilder::AddPagesToDialog(GUI::TabbedDialogC* tabbedDialog, GUI::ModelC* model)
{
    auto* survey = dynamic_cast<ABL::SurveyModelC*>(model);
    VERIFY(tabbedDialog != nullptr);
    VERIFY(m_TabbedDialog == nullptr);
    VERIFY(survey != nullptr);
    if (tabbedDialog == nullptr || m_TabbedDialog != nullptr || survey == nullptr) {
        return false;
    }
    m_TabbedDialog = tabbedDialog;
    // Must precede the insertions, because InsertMaskPage and InsertCodingPage fetch the survey
    // model from here.
    m_model.SetModel(survey);

    const int firstPage = m_iInsertIndex < 0 ? tabbedDialog->GetPageCount() : m_iInsertIndex;
    int index = firstPage;
    for (short mask = 0; mask < DisplayMasksC::MASK_COUNT; ++mask) {
        const int pageId = GetDisplayMaskId(mask);
        if (pageId >= 0 && DisplayMasksC::IsInUse(mask, 0, survey->GetDisplayMaskKey()) &&
            InsertMaskPage(mask, pageId, index)) {
            API::Log("Bolk_Lib", 3, "Add page %S", DisplayMasksC::GetName(mask, survey->GetDisplayMaskKey()));
            ++index;
        }
    }
    // The coding page goes behind the first mask page. With three pages present, a negative
    // m_iInsertIndex and three masks in use, the masks take 3, 4 and 5; the coding page then takes
    // 4 and moves the later two on.
    if (m_iCodingPageId > 0) {
        API::Log("Bolk_Lib", 3, "Insert Tagsprint page");
        InsertCodingPage(firstPage + 1);
    }
    m_settingsObserver.Attach(ABL::AppSystemInfoC::Instance()->GetSubject());
    return true;
}

bool DisplayMaskPagesBuilder::InsertMaskPage(int mask, int pageId, int index)
{
    ABL::SurveyModelC* survey = GetSurveyModel();
    auto page = std::make_unique<ABL::DisplayMaskDialogC>(mask, 0, survey, survey->GetDisplayMaskKey(),
                                                          ABL::TilebayDlgHelperC::IsOn());
    page->SetId(pageId);
    const int last = m_TabbedDialog->GetPageCount();
    const bool taken = index < last ? m_TabbedDialog->InsertPage(index, page.get(), page->GetTitle(), page->GetIcon())
                                    : m_TabbedDialog->AddPage(page.get(), page->GetTitle(), page->GetIcon());
    VERIFY(taken);
    // The dialog owns the page only after taking it; otherwise the unique_ptr deletes it on
    // return.
    if (taken) {
        page.release();
    }
    return taken;
}

void DisplayMaskPagesBuilder::InsertCodingPage(int index)
{
    if (!ABL::TilebayDlgHelperC::IsOn()) {
        return;
    }
    const auto getIcon = [this](const char* name) {
        // The scale placeholder is passed on as it stands: "TilebayPage" becomes
        // "TabIcons/TilebayPage_$SCALEFACTOR$.png".
        return GUI::GetAppResourceUrl(m_iApplicationId, StringC("TabIcons/") + name + "_$SCALEFACTOR$.png");
    };
    ABL::SurveyModelC* survey = GetSurveyModel();
    m_pTilebay = std::make_unique<ABL::TilebayDlgHelperC>(survey, m_TabbedDialog, index, getIcon("AutoSurveyPausePage"),
                                                          getIcon("AutoSurveyRunPage"));
    const bool hasMap = HasMap(*m_TabbedDialog);
    VERIFY(hasMap);
    if (!hasMap) {
        return;
    }
    std::unique_ptr<GUI::DialogC> page(m_pTilebay->CreatePage(survey->GetDisplayMaskKey(), false));
    page->SetId(m_iCodingPageId);
    const StringC title(0, TT_TILEBAY_TOK);
    const StringC icon = getIcon("TilebayPage");
    const bool taken = index < m_TabbedDialog->GetPageCount()
                           ? m_TabbedDialog->InsertPage(index, page.get(), title, icon)
                           : m_TabbedDialog->AddPage(page.get(), title, icon);
    VERIFY(taken);
    if (taken) {
        page.release();
    }
}

void DisplayMaskPagesBuilder::OnEvent(int event, int)
{
    VERIFY(m_TabbedDialog != nullptr);
    if (event == ABL::AppSystemInfoC::EV_DisplayChanged && m_TabbedDialog != nullptr) {
        // The index is kept, not the page: if 5 was active and only four pages remain, page 3
        // becomes active.
        const int active = m_TabbedDialog->GetActivePage();
        UpdatePages();
        m_TabbedDialog->SetActivePage(std::min(active, m_TabbedDialog->GetPageCount() - 1));
    }
}

void DisplayMaskPagesBuilder::UpdatePages()
{
    const int key = GetSurveyModel()->GetDisplayMaskKey();
    int index = std::max(m_iInsertIndex, 0);
    for (short mask = 0; mask < DisplayMasksC::MASK_COUNT; ++mask) {
        const int pageId = GetDisplayMaskId(mask);
        if (pageId <= 0) {
            continue;
        }
        // Looked up before the insertion, since afterwards the old and the new page carry the same
        // id.
        const int old = m_TabbedDialog->FindPage(pageId);
        if (!DisplayMasksC::IsInUse(mask, 0, key)) {
            VERIFY(old < 0 || m_TabbedDialog->RemovePage(old));
        } else if (InsertMaskPage(mask, pageId, old < 0 ? index : old)) {
            // The new page took the old one's place and pushed it one further. With the old page
            // at 3, the new one is now at 3, the old one is removed at 4, and a page that newly
            // appears next goes to 4.
            VERIFY(old < 0 || m_TabbedDialog->RemovePage(old + 1));
            index = (old < 0 ? index : old) + 1;
        }
    }
}

void DisplayMaskPagesBuilder::RemovePage(int pageId)
{
    // A registered mask that is not in use has no page, so a negative index is no error. The
    // removal itself runs inside VERIFY, which must therefore evaluate its argument in every
    // build.
    const int index = m_TabbedDialog->FindPage(pageId);
    VERIFY(index < 0 || m_TabbedDialog->RemovePage(index));
}

bool DisplayMaskPagesBuilder::RemovePagesFromDialog()
{
    VERIFY(m_TabbedDialog != nullptr);
    if (m_TabbedDialog == nullptr) {
        return false;
    }
    for (const int pageId : m_maskPageIds) {
        RemovePage(pageId);
    }
    if (m_iCodingPageId != -1) {
        RemovePage(m_iCodingPageId);
        m_iCodingPageId = -1;
    }
    m_maskPageIds.clear();
    m_model.SetModel(nullptr);
    m_settingsObserver.Detach();
    m_TabbedDialog = nullptr;
    return true;
}

}  // namespace ABLEx
