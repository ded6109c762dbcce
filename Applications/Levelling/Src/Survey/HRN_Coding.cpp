/*
 * Edits the code, the code attributes and the annotations of the model's item point. The dialog
 * builds a line for each attribute of the chosen code and fills it from the point, while the
 * controller maps the function keys to the dialog and opens the annotations as a controller of its
 * own. Annotations travel through the model: they are read from the job at the start, edited there
 * and written back only if that editor was left with F1. F1 checks the mandatory attributes first,
 * then stores code and annotations in a single StoreInJob call.
 */
#include "HRN_Coding.h"

#include "ABL_CodeAttributeLine.h"
#include "ABL_CommonSurveyModel.h"
#include "ABL_CreateCtrl.h"
#include "ABL_PointCode.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ExitCode.h"
#include "HRN_Annotations.h"
#include "HRN_Model.h"
#include "HRN_Texts.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"

namespace HRN {

CodingDialogC::CodingDialogC(ModelC& model) : StandardDialogC(Text(99)), m_model(model) {}

void CodingDialogC::OnInitDialog()
{
    auto* pointId = new GUI::ComboLineCtrlC(LN_PointId, m_model.GetCodingPointLabel(), GUI::IC_String);
    pointId->SetCtrlState(GUI::CS_FocusUnable);
    pointId->SetText(m_model.GetItemPoint()->GetName());
    AddCtrl(pointId);

    const auto code = ABL::GetPointCode(m_model.GetItemPoint());
    // Stays empty for a point without a code, so an offered last code counts as a change: with
    // TREE offered, Store compares TREE with an empty text and writes it although nothing was
    // typed.
    m_strInitialCode = code.IsNull() ? StringC() : code->GetCode()->GetName();
    const StringC offered = m_strInitialCode.IsEmpty() ? m_model.GetLastCode() : m_strInitialCode;
    auto* codeModel = new ABL::CommonSurveyModelC;
    m_codeModel.SetModel(codeModel);
    codeModel->SetCode(offered);
    GUI::BaseCtrlC* codeLine = ABL::CreateCtrl(ABL::SMC_TYP_PointCode, codeModel);
    VERIFY(AddCtrl(codeLine, LN_Code));
    m_codeObserver.Attach(codeLine->GetSubject());
    m_bCodeOnEntry = !offered.IsEmpty();
    RebuildAttributeLines();
    StandardDialogC::OnInitDialog();
}

/// A known code waits for its attributes.
void CodingDialogC::OnDialogActivated()
{
    StandardDialogC::OnDialogActivated();
    const auto open = std::ranges::find_if(m_vecCodeAttributeCombolines, &GUI::CtrlC::AcceptsFocus);
    // The first activation clears the flag whether or not a line takes the focus, so later
    // activations leave the focus alone.
    if (std::exchange(m_bCodeOnEntry, false) && open != m_vecCodeAttributeCombolines.end()) {
        (*open)->SetFocus();
    }
}

StringC CodingDialogC::GetCode() const
{
    return static_cast<const ABL::SurveyModelC&>(*m_codeModel.GetModel()).GetCodeName();
}

void CodingDialogC::RebuildAttributeLines()
{
    // The list is emptied before its lines are deleted, so it holds no dangling pointers if the
    // code is unknown and the method returns early, or if the database fails. Each line leaves the
    // dialog before it is deleted.
    for (ABL::CodeAttributeLineC* line : std::exchange(m_vecCodeAttributeCombolines, {})) {
        RemoveCtrl(line);
        delete line;
    }
    try {
        const auto code = ODM::DbCodeDescriptorC::Find(m_model.GetMeasJobDatabase(), GetCode());
        if (code.IsNull()) {
            return;
        }
        const auto present = ABL::GetPointCode(m_model.GetItemPoint());
        // Stored values belong to the stored code only. For another code the values stay empty and
        // each line starts with an empty variant.
        const bool isSameCode = !present.IsNull() && present->GetCode() == code;
        const auto values =
            isSameCode ? present->GetAttributeInstances() : std::vector<ODM::DbCodeAttributeInstanceRefC>();
        for (const auto& attribute : code->GetAttributeDescriptors()) {
            const auto value =
                std::ranges::find_if(values, [&](const auto& one) { return one->GetDescriptor() == attribute; });
            auto* line = new ABL::CodeAttributeLineC(attribute,
                                                     value != values.end() ? (*value)->GetValue() : ODM::DbVariantC());
            m_vecCodeAttributeCombolines.push_back(line);
            // Attribute lines get the ids 1, 2 and so on, because the size is read after
            // push_back.
            AddCtrl(line, static_cast<int>(m_vecCodeAttributeCombolines.size()));
        }
        if (!m_vecCodeAttributeCombolines.empty()) {
            VERIFY(Group(m_vecCodeAttributeCombolines.front(), m_vecCodeAttributeCombolines.back()));
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    }
}

// The first line that lacks a mandatory value gets the focus; a code without attributes passes at
// once.
bool CodingDialogC::CheckMandatoryAttributes()
{
    const auto missing = std::ranges::find_if(m_vecCodeAttributeCombolines, &ABL::CodeAttributeLineC::IsMissing);
    if (missing == m_vecCodeAttributeCombolines.end()) {
        return true;
    }
    ShowInfoText(StringC(0, HT_ValueMissing));
    (*missing)->SetFocus();
    return false;
}

void CodingDialogC::FillLastValues()
{
    std::ranges::for_each(m_vecCodeAttributeCombolines, &ABL::CodeAttributeLineC::EnterLastValue);
}

void CodingDialogC::FillDefaultValues()
{
    std::ranges::for_each(m_vecCodeAttributeCombolines, &ABL::CodeAttributeLineC::EnterDefaultValue);
}

void CodingDialogC::Store() const
{
    const StringC code = GetCode();
    // Code and attributes are written together, so one changed attribute is enough to write all
    // values, the unchanged ones included.
    if (code == m_strInitialCode &&
        std::ranges::none_of(m_vecCodeAttributeCombolines, &ABL::CodeAttributeLineC::IsInputChanged)) {
        return;
    }
    ABL::AttributeValuesT values;
    for (const ABL::CodeAttributeLineC* line : m_vecCodeAttributeCombolines) {
        values.emplace_back(line->GetAttribute(), line->GetAttributeValue());
    }
    ABL::StorePointCode(m_model.GetItemPoint(), code, values);
}

CodingControllerC::CodingControllerC(ModelC* model) : m_model(*model)
{
    VERIFY(SetModel(model));
    SetApplicationId(APPLICATION_ID);
}

void CodingControllerC::OnInitController()
{
    // Replaces the model's annotations by those of this point before F3 can show them.
    ReadAnnotations();
    SetKey(F1, StringC(0, HT_Store));
    SetKey(F3, StringC(0, HT_Notes));
    SetKey(F4, StringC(0, HT_Last));
    SetKey(F5, StringC(0, HT_Default));
    m_pCodingDialog = new CodingDialogC(m_model);
    VERIFY(AddDialog(1, m_pCodingDialog, true));
}

void CodingControllerC::ReadAnnotations()
{
    try {
        const ODM::DbTechnicalPointGenResultAccessorC point(*m_model.GetItemPoint());
        for (int i = 0; i < ModelC::ANNOTATION_COUNT; ++i) {
            StringC text;
            point.GetPointAnnotation(i, text);
            m_model.SetAnnotation(i, text);
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    }
}

void CodingControllerC::StoreAnnotations() const
{
    ODM::DbTechnicalPointGenResultAccessorC point(*m_model.GetItemPoint());
    for (int i = 0; i < ModelC::ANNOTATION_COUNT; ++i) {
        point.SetPointAnnotation(i, m_model.GetAnnotation(i).c_str());
    }
}

void CodingControllerC::OnF1Pressed()
{
    if (!m_pCodingDialog->CheckMandatoryAttributes()) {
        return;
    }
    const bool isStored = m_model.StoreInJob([this] {
        m_pCodingDialog->Store();
        if (m_bAnnotationsEdited) {
            StoreAnnotations();
        }
    });
    if (isStored) {
        // The last code is remembered and the controller closed only after a successful store;
        // otherwise the dialog stays open with its input.
        m_model.SetLastCode(m_pCodingDialog->GetCode());
        Close(EC_KEY_CONT);
    }
}

void CodingControllerC::OnF3Pressed()
{
    AddController(CTL_Annotations, new AnnotationsControllerC(&m_model));
    VERIFY(SetActiveController(CTL_Annotations, true));
}

void CodingControllerC::OnF4Pressed()
{
    m_pCodingDialog->FillLastValues();
}

void CodingControllerC::OnF5Pressed()
{
    m_pCodingDialog->FillDefaultValues();
}

void CodingControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    // Once the editor was left with F1 the flag stays set, even if a later visit is cancelled.
    // Without it OnF1Pressed leaves the annotations in the job untouched.
    if (id == CTL_Annotations && exitCode == EC_KEY_CONT) {
        m_bAnnotationsEdited = true;
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

}  // namespace HRN
