#include "PLS_Event.h"

#include "ABL_CodeAttributeLine.h"
#include "ABL_CommonSurveyModel.h"
#include "ABL_CreateCtrl.h"
#include "ABL_PointCode.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbError.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_DbTransaction.h"
#include "PLS_Annotations.h"
#include "PLS_EventTime.h"
#include "PLS_Model.h"

namespace PLS {
namespace {

constexpr int JOB_DATA_ERROR = 9997;

}  // namespace

EventDialogC::EventDialogC(PulseModelC& model) : StandardDialogC(StringC(APP_ID, 4)), m_model(model)
{
    const StringC id = model.GetEventPoint()->GetName();
    const StringC count = model.GetEventAnnotation(PulseModelC::AN_EventCount);
    const auto show = [this](int line, const StringC& label, const StringC& text) {
        auto* ctrl = new GUI::ComboLineCtrlC(line, label, GUI::IC_String);
        ctrl->SetCtrlState(GUI::CS_FocusUnable);
        ctrl->SetText(text);
        AddCtrl(ctrl);
    };
    show(LN_PointId, StringC(0, HT_PointId), id);
    if (count.IsEmpty()) {
        SetTitle(id);  // measured by hand
    } else {
        show(LN_Count, StringC(APP_ID, 5), count);
        show(LN_Time, StringC(0, HT_EventTime), GetTimeOfDay(model.GetEventAnnotation(PulseModelC::AN_EventTime)));
        VERIFY(Group(LN_Count, LN_Time));
    }

    const auto code = ABL::GetPointCode(model.GetEventPoint());
    if (!code.IsNull()) {
        m_strOpeningCode = code->GetCode()->GetName();
    }
    const StringC offered = m_strOpeningCode.IsEmpty() ? model.GetLastUsedPointCode() : m_strOpeningCode;
    auto* codeModel = new ABL::CommonSurveyModelC;
    m_codeModel.SetModel(codeModel);
    codeModel->SetCode(offered);
    GUI::BaseCtrlC* codeLine = ABL::CreateCtrl(ABL::SMC_TYP_PointCode, codeModel);
    VERIFY(AddCtrl(codeLine, LN_Code));
    m_codeObserver.Attach(codeLine->GetSubject());
    m_bFocusAttribute = !offered.IsEmpty();
    RebuildAttributeLines();
}

StringC EventDialogC::GetCode() const
{
    return static_cast<const ABL::SurveyModelC&>(*m_codeModel.GetModel()).GetCodeName();
}

void EventDialogC::RebuildAttributeLines()
{
    for (ABL::CodeAttributeLineC* line : m_attributeLines) {
        RemoveCtrl(line);
        delete line;
    }
    m_attributeLines.clear();
    try {
        const auto code = ODM::DbCodeDescriptorC::Find(m_model.GetEventPoint().GetDatabase(), GetCode());
        if (code.IsNull()) {
            return;
        }
        const auto present = ABL::GetPointCode(m_model.GetEventPoint());
        const bool useExisting = !present.IsNull() && present->GetCode() == code;
        const auto values =
            useExisting ? present->GetAttributeInstances() : std::vector<ODM::DbCodeAttributeInstanceRefC>();
        for (const auto& attribute : code->GetAttributeDescriptors()) {
            const auto value =
                std::ranges::find_if(values, [&](auto& one) { return one->GetDescriptor() == attribute; });
            auto* line = new ABL::CodeAttributeLineC(attribute,
                                                     value != values.end() ? (*value)->GetValue() : ODM::DbVariantC());
            m_attributeLines.push_back(line);
            AddCtrl(line, static_cast<int>(m_attributeLines.size()));
        }
        if (!m_attributeLines.empty()) {
            VERIFY(Group(m_attributeLines.front(), m_attributeLines.back()));
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error, 3, JOB_DATA_ERROR);
    }
}

/// A known code waits for its attributes.
void EventDialogC::OnDialogActivated()
{
    StandardDialogC::OnDialogActivated();
    const auto open = std::ranges::find_if(m_attributeLines, &GUI::CtrlC::AcceptsFocus);
    if (m_bFocusAttribute && open != m_attributeLines.end()) {
        (*open)->SetFocus();
    }
    m_bFocusAttribute = false;
}

bool EventDialogC::CheckMandatoryAttributes()
{
    const auto missing = std::ranges::find_if(m_attributeLines, &ABL::CodeAttributeLineC::IsMissing);
    if (missing == m_attributeLines.end()) {
        return true;
    }
    GUI::ShowInfoText(StringC(0, HT_ValueMissing));
    (*missing)->SetFocus();
    return false;
}

void EventDialogC::FillLastValues()
{
    std::ranges::for_each(m_attributeLines, &ABL::CodeAttributeLineC::EnterLastValue);
}

void EventDialogC::FillDefaultValues()
{
    std::ranges::for_each(m_attributeLines, &ABL::CodeAttributeLineC::EnterDefaultValue);
}

bool EventDialogC::Store()
{
    const StringC code = GetCode();
    m_model.SetLastUsedPointCode(code);
    if (code == m_strOpeningCode && std::ranges::none_of(m_attributeLines, &ABL::CodeAttributeLineC::IsInputChanged)) {
        return true;
    }
    ABL::AttributeValuesT values;
    for (const ABL::CodeAttributeLineC* line : m_attributeLines) {
        values.emplace_back(line->GetAttribute(), line->GetAttributeValue());
    }
    ODM::DbTransactionC transaction;
    try {
        transaction.Begin();
        ABL::StorePointCode(m_model.GetEventPoint(), code, values);
        transaction.Commit();
        return true;
    } catch (const ODM::DbErrorC& error) {
        transaction.Abort();
        ABL::ReportDbError(error);
        return false;
    }
}

EventControllerC::EventControllerC(PulseModelC* model) : m_model(*model)
{
    VERIFY(SetModel(model));
    SetApplicationId(APP_ID);
}

void EventControllerC::OnInitController()
{
    SetKey(F1, StringC(0, HT_Store));
    SetKey(F3, StringC(0, HT_Notes));
    SetKey(F4, StringC(0, HT_Last));
    SetKey(F5, StringC(0, HT_Default));
    m_pEventDialog = new EventDialogC(m_model);
    VERIFY(AddDialog(1, m_pEventDialog, true));
}

void EventControllerC::OnF1Pressed()
{
    if (m_pEventDialog->CheckMandatoryAttributes() && m_pEventDialog->Store() &&
        (!m_bAnnotationsEdited || StoreAnnotations())) {
        Close(EC_KEY_CONT);
    }
}

void EventControllerC::OnF3Pressed()
{
    if (GetController(CTL_Annotations) == nullptr) {
        AddController(CTL_Annotations, new AnnotationsControllerC(&m_model));
    }
    VERIFY(SetActiveController(CTL_Annotations, true));
}

void EventControllerC::OnF4Pressed()
{
    m_pEventDialog->FillLastValues();
}

void EventControllerC::OnF5Pressed()
{
    m_pEventDialog->FillDefaultValues();
}

void EventControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CTL_Annotations && exitCode == EC_KEY_CONT) {
        m_bAnnotationsEdited = true;
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

/// Only the surveyor's two; the others are the receiver's.
bool EventControllerC::StoreAnnotations()
{
    ODM::DbTransactionC transaction;
    try {
        transaction.Begin();
        ODM::DbTechnicalPointGenResultAccessorC accessor(m_model.GetEventPoint());
        for (const auto index : {PulseModelC::AN_First, PulseModelC::AN_Last}) {
            VERIFY(accessor.SetPointAnnotation(index, m_model.GetEventAnnotation(index).c_str()) ==
                   ODM::DbTechnicalPointGenResultAccessorC::RARC_OK);
        }
        transaction.Commit();
        return true;
    } catch (const ODM::DbErrorC& error) {
        transaction.Abort();
        ABL::ReportDbError(error, 3, JOB_DATA_ERROR);
        return false;
    }
}

}  // namespace PLS
