#pragma once

#include "API_String.h"
#include "GUI_ModelHandler.h"
#include "OBS_Observer.h"

#include <memory>
#include <vector>

namespace ABL {
class SurveyModelC;
class TilebayDlgHelperC;
}  // namespace ABL
namespace GUI {
class BaseDialogC;
class TabbedDialogC;
}  // namespace GUI

namespace ABLEx {

/// Gives a measuring dialog a page for each display mask in use, and the page of code buttons. The pages follow the
/// user's settings until they are removed. Ids are registered anew before each attaching.
class DisplayMaskPagesBuilder {
public:
    explicit DisplayMaskPagesBuilder(int applicationId);  ///< whose icons the code page has
    virtual ~DisplayMaskPagesBuilder();
    DisplayMaskPagesBuilder(const DisplayMaskPagesBuilder&) = delete;
    DisplayMaskPagesBuilder& operator=(const DisplayMaskPagesBuilder&) = delete;

    bool AddDisplayMask(int pageId);  ///< for mask 0, 1 and 2
    void SetCodingPageId(int pageId) { m_iCodingPageId = pageId; }
    /// Where the mask pages go; -1 behind all others.
    void SetInsertIndex(int index) { m_iInsertIndex = index; }

    bool AddPagesToDialog(GUI::TabbedDialogC* tabbedDialog, GUI::ModelC* model);
    bool RemovePagesFromDialog();

    ABL::TilebayDlgHelperC* GetTilebayDlgHelper() const { return m_pTilebay.get(); }

    virtual void OnEvent(int event, int);

private:
    int GetDisplayMaskId(short mask) const;
    ABL::SurveyModelC* GetSurveyModel() const;
    bool InsertMaskPage(int mask, int pageId, int index);
    void InsertCodingPage(int index);
    void RemovePage(int pageId);
    void UpdatePages();

    int m_iApplicationId;
    GUI::TabbedDialogC* m_TabbedDialog = nullptr;
    GUI::ModelHandlerC m_model;
    std::vector<int> m_maskPageIds;
    int m_iCodingPageId = -1;
    int m_iInsertIndex = -1;
    OBS::ObserverC m_settingsObserver;
    std::unique_ptr<ABL::TilebayDlgHelperC> m_pTilebay;
};

}  // namespace ABLEx
