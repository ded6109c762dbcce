/*
 * Lets the user edit the code of a point and the attributes of that code, with one line for each
 * attribute. Entering another code makes the lines anew from its descriptor and puts back values
 * typed before where the attribute matches. The value of one line can decide what later lines may
 * have, so lines are adapted from first to last. Two comparisons are kept apart: IsChanged goes by
 * what the point has stored, ConfirmLeaving by the inputs remembered in m_before. Without a point,
 * codes come from the measurement job.
 */
#include "ABL_PointCodeDialog.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_CodeAttributeLine.h"
#include "ABL_CommonSurveyModel.h"
#include "ABL_CreateCtrl.h"
#include "ABL_PointCode.h"
#include "ABL_PointRow.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_CheckInputs.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbError.h"

#include <algorithm>

namespace ABL {

PointCodeDialogC::PointCodeDialogC(const StringC& title, const ODM::DbTechnicalPointRefC& point, StringC& lastCode)
    : StandardDialogC(title), m_point(point), m_strLastCode(lastCode)
{
    auto* id = new GUI::ComboLineCtrlC(LN_PointId, StringC(0, HT_PointId), GUI::IC_String);
    id->SetCtrlState(GUI::CS_FocusUnable);
    id->SetText(point.IsNull() ? StringC() : point->GetName());
    AddCtrl(id);

    auto* codeModel = new CommonSurveyModelC;
    m_codeModel.SetModel(codeModel);
    GUI::BaseCtrlC* code = CreateCtrl(SMC_TYP_PointCode, codeModel);
    VERIFY(AddCtrl(code, LN_Code));
    m_codeObserver.Attach(code->GetSubject());
}

void PointCodeDialogC::OnInitDialog()
{
    const StringC stored = GetStoredCode();
    // A point without a code is offered the last one used.
    ShowCode(stored.IsEmpty() ? m_strLastCode : stored);
    m_bOpening = true;
    StandardDialogC::OnInitDialog();
}

void PointCodeDialogC::OnDialogActivated()
{
    StandardDialogC::OnDialogActivated();
    // True only for the first activation after OnInitDialog. On a later one, such as the return
    // from another dialog, the focus must stay where it was, and remembering the inputs again
    // would hide changes made since.
    if (std::exchange(m_bOpening, false)) {
        FocusFirstInput();
        RememberInputs();
    }
}

void PointCodeDialogC::FocusFirstAttribute()
{
    const auto open = std::ranges::find_if(m_attributeLines, &GUI::CtrlC::AcceptsFocus);
    if (open != m_attributeLines.end()) {
        (*open)->SetFocus();
    }
}

StringC PointCodeDialogC::GetCode() const
{
    return static_cast<const SurveyModelC&>(*m_codeModel.GetModel()).GetCodeName();
}

StringC PointCodeDialogC::GetStoredCode() const
{
    return m_point.IsNull() ? StringC() : GetCodeName(m_point);
}

void PointCodeDialogC::ShowCode(const StringC& code)
{
    // Values typed earlier belong to what was shown before and must not turn up under this code.
    m_valuesOfOtherCodes.clear();
    static_cast<SurveyModelC&>(*m_codeModel.GetModel()).SetCode(code);
    RebuildAttributeLines();
}

void PointCodeDialogC::OnCodeEntered()
{
    // Has to happen before the lines are deleted. Values are appended, so a value typed under one
    // code comes back when that code is entered again after another.
    std::ranges::copy(GetEnteredValues(), std::back_inserter(m_valuesOfOtherCodes));
    RebuildAttributeLines();
    EnterValues(m_valuesOfOtherCodes);
    FocusFirstAttribute();  // the next Enter would store without them
}

AttributeValuesT PointCodeDialogC::GetEnteredValues() const
{
    AttributeValuesT values;
    for (const CodeAttributeLineC* line : m_attributeLines) {
        if (line->AcceptsFocus() && line->IsInputChanged()) {  // what is measured is filled in, and fixed
            values.emplace_back(line->GetAttribute(), line->GetAttributeValue());
        }
    }
    return values;
}

void PointCodeDialogC::EnterValues(const AttributeValuesT& values)
{
    for (CodeAttributeLineC* line : m_attributeLines) {
        line->Show(AdaptAttribute(*line));  // those before decide about it
        // All pairs are tried without stopping, so the latest one wins: if 3 was kept first and 4
        // later for the same attribute, the line ends with 4.
        for (const auto& [attribute, value] : values) {
            if (attribute == line->GetAttribute() && line->AcceptsFocus()) {
                line->EnterValue(value);
            }
        }
    }
}

void PointCodeDialogC::RebuildAttributeLines()
{
    // The list is emptied before the first line is deleted, so that nothing called on the way
    // meets a deleted line through it.
    for (CodeAttributeLineC* line : std::exchange(m_attributeLines, {})) {
        RemoveCtrl(line);
        delete line;
    }
    try {
        ODM::DbDatabaseC* job = m_point.IsNull() ? GetMeasurementJob() : m_point.GetDatabase();
        const auto code = ODM::DbCodeDescriptorC::Find(job, GetCode());
        const auto attributes =
            code.IsNull() ? std::vector<ODM::DbCodeAttributeDescriptorRefC>() : code->GetAttributeDescriptors();
        for (const auto& attribute : attributes) {
            auto* line = new CodeAttributeLineC(attribute, GetPresentValue(attribute));
            // The line is added to the list first, so its size gives the number of the control,
            // starting with 1.
            m_attributeLines.push_back(line);
            AddCtrl(line, static_cast<int>(m_attributeLines.size()));
            m_attributeObserver.Attach(line->GetSubject());
        }
    } catch (const ODM::DbErrorC& error) {
        // After an error the lines made so far remain, and the steps below still run for them.
        constexpr int jobDataError = 9997;
        ReportDbError(error, 3, jobDataError);
    }
    AdaptAttributes();
    // Without attributes there is no first or last line to form a group.
    if (!m_attributeLines.empty()) {
        VERIFY(Group(m_attributeLines.front(), m_attributeLines.back()));
    }
    OnCodeChanged();
}

ODM::DbVariantC PointCodeDialogC::GetPresentValue(const ODM::DbCodeAttributeDescriptorRefC& attribute) const
{
    const auto code = m_point.IsNull() ? ODM::DbCodeInstanceRefC() : GetPointCode(m_point);
    if (!code.IsNull()) {
        // Finds nothing when the point has another code, since its values then belong to other
        // descriptors.
        for (const auto& value : code->GetAttributeInstances()) {
            if (value->GetDescriptor() == attribute) {
                return value->GetValue();
            }
        }
    }
    return {};
}

void PointCodeDialogC::AdaptAttributes()
{
    for (CodeAttributeLineC* line : m_attributeLines) {
        line->Show(AdaptAttribute(*line));
    }
}

bool PointCodeDialogC::CheckMandatoryAttributes()
{
    const auto missing = std::ranges::find_if(m_attributeLines, &CodeAttributeLineC::IsMissing);
    if (missing == m_attributeLines.end()) {
        // Asked only when nothing is missing, so that the user does not confirm a new code and is
        // then sent back to a line.
        return ConfirmNewCode(m_point.IsNull() ? GetMeasurementJob() : m_point.GetDatabase(), GetCode());
    }
    ShowInfoText(GUI::GetMissingText(**missing));
    (*missing)->SetFocus();
    return false;
}

void PointCodeDialogC::FillLastValues()
{
    FillValues(&CodeAttributeLineC::EnterLastValue);
}

void PointCodeDialogC::FillDefaultValues()
{
    FillValues(&CodeAttributeLineC::EnterDefaultValue);
}

/// One after the other, because the value of one decides what the next may have.
void PointCodeDialogC::FillValues(void (CodeAttributeLineC::*enter)())
{
    for (CodeAttributeLineC* line : m_attributeLines) {
        AdaptAttribute(*line);
        // Lines that cannot take the focus keep their value, as their content is not the user's to
        // change.
        if (line->GetCtrlState() != GUI::CS_FocusUnable) {
            (line->*enter)();
        }
    }
    // The loop does not use the result of AdaptAttribute; which lines are shown is settled here,
    // once all values are in.
    AdaptAttributes();
}

bool PointCodeDialogC::IsChanged() const
{
    // A last code merely offered counts as a change here, because the point does not have it yet.
    // It gets stored on confirmation, although leaving at once asks nothing.
    return GetCode() != GetStoredCode() || std::ranges::any_of(m_attributeLines, &CodeAttributeLineC::IsInputChanged);
}

/// Values are compared, not lines: another code makes them anew.
std::vector<StringC> PointCodeDialogC::GetInputs() const
{
    std::vector<StringC> inputs{GetCode()};
    std::ranges::transform(m_attributeLines, std::back_inserter(inputs), [](const CodeAttributeLineC* line) {
        return FormatAttributeValue(line->GetAttributeValue());
    });
    return inputs;
}

bool PointCodeDialogC::ConfirmLeaving(bool isChangedThere) const
{
    const bool isChanged = isChangedThere || GetInputs() != m_before;
    return !isChanged || GUI::ConfirmLeaving(*this, true);
}

void PointCodeDialogC::ForgetChanges()
{
    // Both records of change are reset: the remembered inputs for ConfirmLeaving and the marks of
    // the lines for IsChanged.
    RememberInputs();
    for (CodeAttributeLineC* line : m_attributeLines) {
        line->SetInputChanged(false);
    }
}

void PointCodeDialogC::Store(const ODM::DbTechnicalPointRefC& point)
{
    m_valuesOfOtherCodes.clear();  // the dialog may stay open, and the point have other values then
    // Comes before the early return, so that the code is remembered even if the point already has
    // it.
    m_strLastCode = GetCode();
    if (!IsChanged()) {
        return;
    }
    AttributeValuesT values;
    // Takes every line, unlike GetEnteredValues: a new code instance starts without values, so
    // unchanged and fixed ones are needed too.
    for (const CodeAttributeLineC* line : m_attributeLines) {
        values.emplace_back(line->GetAttribute(), line->GetAttributeValue());
    }
    StorePointCode(point, GetCode(), values);
}

}  // namespace ABL
