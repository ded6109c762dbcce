#pragma once

#include "GUI_ModelHandler.h"
#include "GUI_TabbedDialog.h"
#include "OBS_Subject.h"

#include <memory>

namespace ABL {
class QuickCodeHandlerC;
class SurveyModelC;
}  // namespace ABL
namespace GSV {
class GeospatialViewDialogC;
}

namespace ABLEx {

class DisplayMaskPagesBuilder;

/// The measuring screen: a map, then the pages that the user has put together. Digits typed on it choose a code.
class SurveyTabbedDialog : public GUI::TabbedDialogC {
public:
    /// Pages of the application have other ids.
    enum PageIdT { TP_DisplayMask1 = 1, TP_DisplayMask2 = 2, TP_DisplayMask3 = 3, TP_Coding = 4, TP_Map = 5 };
    /// A code was typed; then the second one when it is a code for the next point, and not one that begins a line or
    /// area.
    enum QuickCodeEventT { QE_Taken = 0, QE_PointCode = 1 };

    explicit SurveyTabbedDialog(int applicationId);
    ~SurveyTabbedDialog() override;

    void SetSurveyModel(ABL::SurveyModelC* surveyModel);
    /// Once, after the survey model is set.
    /// @param map comes first; null for none
    void AddPages(GSV::GeospatialViewDialogC* map);
    OBS::SubjectC* GetQuickCodeSubject() { return &m_quickCodeSubject; }

    void OnDialogActivated() override;
    void OnTabChange(int entered, int left) override;
    bool OnKeyDown(int code) override;

    virtual void OnQuickCode();

private:
    ABL::SurveyModelC* GetSurveyModel() const;
    void SwitchCodePage();

    GUI::ModelHandlerC m_surveyModelHandler;
    std::unique_ptr<DisplayMaskPagesBuilder> m_pagesBuilder;
    std::unique_ptr<ABL::QuickCodeHandlerC> m_pQuickCode;
    OBS::SubjectC m_quickCodeSubject;
};

}  // namespace ABLEx
