#pragma once

#include "ABL_QuickCodeHandler.h"
#include "ABL_TilebayDlgHelper.h"
#include "GUI_TabbedDialog.h"
#include "OBS_Subject.h"

namespace WP {

/// Frame of the stake pages: page keys, codes that are typed, and the page of code buttons.
class RoadTabbedDialogC : public GUI::TabbedDialogC {
public:
    static constexpr int TILEBAY_TAB = 3;

    explicit RoadTabbedDialogC(ABL::SurveyModelC* surveyModel);

    /// (0, 0) when a code was completed; it stands in the survey model.
    OBS::SubjectC* GetQuickCodeSubject() { return &m_quickCodeSubject; }
    ABL::TilebayDlgHelperC& GetTilebayDlgHelper() { return m_tilebay; }
    void SetTilebayPageIcon(const StringC& icon);

    void OnDialogActivated() override;
    bool OnKeyDown(int code) override;
    void OnTabChange(int entered, int left) override;
    void OnF5Pressed() override;
    void OnF6Pressed() override;

private:
    void StepPage(int step);
    void UpdateAutoSurvey();

    ABL::QuickCodeHandlerC m_quickCodes;
    OBS::SubjectC m_quickCodeSubject;
    ABL::TilebayDlgHelperC m_tilebay;
};

/// Address of a picture of the road library.
StringC GetRoadIcon(const char* name);

}  // namespace WP
