/*
 * Links the survey screens to the model of the hidden point program: a tabbed dialog that offers
 * keys to the quick code input first, and a page that shows the measured values beside an editable
 * rod length. The length goes from the settings into its line on refresh and back into the
 * configuration on update. What the user changes here is reported through two callbacks, one for
 * an entered code and one for a new length.
 */
#include "OCL_SurveyGui.h"

#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "GMP_Undefined.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "OCL_Model.h"

namespace OCL {

SurveyTabbedDlgC::SurveyTabbedDlgC(OCLModelC& model, std::function<void()> onCode)
    : m_quickCode(&model, this), m_onCode(std::move(onCode))
{
}

void SurveyTabbedDlgC::OnDialogActivated()
{
    m_quickCode.Activate();
    TabbedDialogC::OnDialogActivated();
}

bool SurveyTabbedDlgC::OnKeyDown(int code)
{
    bool passOn = true;
    // When HandleKey returns true, the key ends here after m_onCode has run. Otherwise passOn,
    // which HandleKey may clear, decides whether the base dialog gets to see it.
    if (m_quickCode.IsActive() && m_quickCode.HandleKey(code, passOn)) {
        m_onCode();
        return false;
    }
    return passOn && TabbedDialogC::OnKeyDown(code);
}

HptSurveyPageDialogC::HptSurveyPageDialogC(OCLModelC& model, std::function<void()> onLength)
    : m_model(model), m_onLength(std::move(onLength))
{
    constexpr int helpId = 379;
    SetHelpId(helpId);
    m_configObserver.Attach(model.GetConfig().GetSubject());
}

void HptSurveyPageDialogC::OnInitDialog()
{
    const auto add = [this](int kind) {
        GUI::BaseCtrlC* line = ABL::CreateCtrl(kind, &m_model);
        VERIFY(AddCtrl(line));
        return line;
    };
    add(ABL::SMC_TYP_PointId)->SetLabel(StringC(APP_ID, P_OCL_AUXPTID));
    m_pRodLength = new GUI::ComboLineCtrlC(CT_RodLength, StringC(APP_ID, P_OCL_ROD_LENGTH), GUI::IC_Distance);
    m_pRodLength->GetDistanceInputCtrl()->SetRangeStd(0.0, 100.0);
    AddCtrl(m_pRodLength);
    m_lengthObserver.Attach(m_pRodLength->GetSubject());
    GUI::CtrlC* first = add(ABL::SMC_TYP_HzAngle);
    add(ABL::SMC_TYP_ZenithAngle);
    add(ABL::SMC_TYP_SlopeDistance);
    Group(first, add(ABL::SMC_TYP_HeightDifference));
    StandardDialogC::OnInitDialog();
}

void HptSurveyPageDialogC::RefreshControls()
{
    if (m_pRodLength != nullptr) {
        const double length = m_model.GetSettings().m_rod.m_dTip;
        // A length of 0.0 means that none is entered, so the line gets an undefined value.
        // UpdateData turns an empty line back into 0.0.
        m_pRodLength->SetValue(length > 0.0 ? length : GMP::UNDEFINED);  // as it was left
    }
    StandardDialogC::RefreshControls();
}

void HptSurveyPageDialogC::UpdateData()
{
    if (m_pRodLength == nullptr) {
        return;
    }
    double& length = m_model.GetConfig().m_settings.m_rod.m_dTip;
    const double entered = m_pRodLength->IsEmpty() ? 0.0 : m_pRodLength->GetDistanceInputCtrl()->GetValueStd();
    // An unchanged value must not reach m_onLength, or a plain update would count as a newly typed
    // length.
    if (entered != length) {
        length = entered;
        m_onLength();
    }
}

}  // namespace OCL
