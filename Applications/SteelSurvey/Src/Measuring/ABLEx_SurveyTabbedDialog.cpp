/*
 * Puts the map, the display masks and the coding page together into one measuring dialog and turns
 * typed keys into codes. SetSurveyModel has to come before AddPages, as the pages are built on
 * that model, and it also creates the handler for quick codes. Keys go to that handler first; a
 * code it completes goes through OnQuickCode to the observers or to a command.
 */
#include "ABLEx_SurveyTabbedDialog.h"

#include "ABLEx_SurveyMaskPagesBuilder.h"
#include "ABL_CommandRegistry.h"
#include "ABL_QuickCodeHandler.h"
#include "ABL_SurveyModel.h"
#include "ABL_TilebayDlgHelper.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GSV_GeospatialViewDialog.h"

namespace ABLEx {

SurveyTabbedDialog::SurveyTabbedDialog(int applicationId)
    : m_pagesBuilder(std::make_unique<DisplayMaskPagesBuilder>(applicationId))
{
}

SurveyTabbedDialog::~SurveyTabbedDialog() = default;

ABL::SurveyModelC* SurveyTabbedDialog::GetSurveyModel() const
{
    return dynamic_cast<ABL::SurveyModelC*>(m_surveyModelHandler.GetModel());
}

void SurveyTabbedDialog::SetSurveyModel(ABL::SurveyModelC* surveyModel)
{
    VERIFY(m_surveyModelHandler.SetModel(surveyModel));
    m_pQuickCode = std::make_unique<ABL::QuickCodeHandlerC>(surveyModel, this);
}

void SurveyTabbedDialog::AddPages(GSV::GeospatialViewDialogC* map)
{
    if (map != nullptr) {
        map->SetId(TP_Map);
        VERIFY(InsertPage(0, map, StringC(0, HT_MapPage)));
    }
    // Without a survey model the dialog is left with the map alone, if there is one.
    if (!VERIFY(GetSurveyModel() != nullptr)) {
        return;
    }
    for (const int page : {TP_DisplayMask1, TP_DisplayMask2, TP_DisplayMask3}) {
        VERIFY(m_pagesBuilder->AddDisplayMask(page));
    }
    m_pagesBuilder->SetCodingPageId(TP_Coding);
    VERIFY(m_pagesBuilder->AddPagesToDialog(this, GetSurveyModel()));
}

// The code helper may be active only while the coding page is in front, so this runs both on
// activation and on each change of tab.
void SurveyTabbedDialog::SwitchCodePage()
{
    ABL::TilebayDlgHelperC& codes = *m_pagesBuilder->GetTilebayDlgHelper();
    codes.SetTabActive(codes.IsAvailable() && GetActivePage() == FindPage(TP_Coding));
}

void SurveyTabbedDialog::OnDialogActivated()
{
    SwitchCodePage();
    if (m_pQuickCode != nullptr) {
        m_pQuickCode->Activate();
    }
    TabbedDialogC::OnDialogActivated();
}

void SurveyTabbedDialog::OnTabChange(int entered, int left)
{
    SwitchCodePage();
    TabbedDialogC::OnTabChange(entered, left);
}

// A key that completes a code ends here. Otherwise the handler decides through passOn whether the
// dialog still gets the key; without an active handler it does.
bool SurveyTabbedDialog::OnKeyDown(int code)
{
    bool passOn = true;
    if (m_pQuickCode != nullptr && m_pQuickCode->IsActive() && m_pQuickCode->HandleKey(code, passOn)) {
        OnQuickCode();
        return false;
    }
    return passOn && TabbedDialogC::OnKeyDown(code);
}

void SurveyTabbedDialog::OnQuickCode()
{
    using CodeT = ODM::DbCodeDescriptorC;
    enum CommandT { CMD_BeginLine = 38, CMD_BeginArea = 39 };
    // Observers hear of the typed code before it is read from the model, whatever its kind and
    // even if none is found.
    m_quickCodeSubject.Notify(QE_Taken);
    const auto code = GetSurveyModel()->GetCode();
    if (code.IsNull()) {
        return;
    }
    const int kind = code->GetKind();
    if (kind == CodeT::CK_Line || kind == CodeT::CK_Area) {
        ABL::CommandRegistryC::Instance()->Execute(kind == CodeT::CK_Line ? CMD_BeginLine : CMD_BeginArea,
                                                   code->GetName());
        // The code has done its work by starting the line or area, so it is taken out of the
        // model; a point code stays there.
        GetSurveyModel()->SetCode(StringC());
    } else if (kind == CodeT::CK_Free || kind == CodeT::CK_Point) {
        m_quickCodeSubject.Notify(QE_PointCode);
    }
}

}  // namespace ABLEx
