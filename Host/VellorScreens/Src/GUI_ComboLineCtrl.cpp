#include "GUI_ComboLineCtrl.h"

#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_CtrlHolder.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace GUI {

namespace {

bool IsNumeric(int kind)
{
    return kind != IC_String && kind != IC_ComboBox && kind != IC_ComboBoxDyn;
}

BaseCtrlC* CreateInput(int kind)
{
    switch (kind) {
        case IC_String:
            return new EditStringCtrlC;
        case IC_ComboBox:
            return new ComboBoxCtrlC;
        case IC_ComboBoxDyn:
            return new ComboBoxDynCtrlC;
        default:
            return new EditValueCtrlC(kind);
    }
}

}  // namespace

/// Stands between the input and the dialog: for both, the line is the control.
class ComboLineCtrlC::InputHolderC final : public CtrlHolderI {
public:
    explicit InputHolderC(ComboLineCtrlC& line) : m_line(line) {}

    void ForgetCtrl(CtrlC*) override
    {
        // Its maker deleted the input. A line always has one.
        m_line.m_pInput = nullptr;
        m_line.SetInputCtrl(CreateInput(m_line.m_iKind), m_line.m_iKind);
    }

    void HandleCtrlEvent(CtrlC*, int event, const std::function<void()>& notify) override
    {
        const auto notifyBoth = [notify, notifyLine = m_line.MakeNotification(event)] {
            notify();
            notifyLine();
        };
        if (m_line.GetCtrlHolder() != nullptr) {
            m_line.GetCtrlHolder()->HandleCtrlEvent(&m_line, event, notifyBoth);
        } else {
            notifyBoth();
        }
    }

    bool FocusCtrl(CtrlC*) override { return m_line.SetFocus(); }
    bool HasCtrlFocus(const CtrlC*) const override { return m_line.HasFocus(); }
    std::vector<std::vector<CtrlC*>> GetBlocks(const CtrlC*) const override { return {}; }
    BaseDialogC* GetHolderDialog() const override
    {
        return m_line.GetCtrlHolder() != nullptr ? m_line.GetCtrlHolder()->GetHolderDialog() : nullptr;
    }

private:
    ComboLineCtrlC& m_line;
};

ComboLineCtrlC::ComboLineCtrlC(int kind) : m_pInputHolder(std::make_unique<InputHolderC>(*this)), m_iKind(kind)
{
    SetInputCtrl(CreateInput(kind), kind);
}

ComboLineCtrlC::ComboLineCtrlC(int id, const StringC& label, int kind) : ComboLineCtrlC(kind)
{
    SetId(id);
    SetLabel(label);
}

ComboLineCtrlC::~ComboLineCtrlC()
{
    DeleteInput();
}

void ComboLineCtrlC::DeleteInput()
{
    if (m_pInput != nullptr) {
        m_pInput->SetCtrlHolder(nullptr);
        delete m_pInput;
    }
}

bool ComboLineCtrlC::SetInputCtrl(BaseCtrlC* input, int kind)
{
    if (input == nullptr || input->IsAdded()) {
        return false;
    }
    if (m_bInitialised && m_pInput != nullptr) {
        m_pInput->ExitCtrl();
    }
    DeleteInput();
    m_pInput = input;
    m_iKind = kind;
    input->SetCtrlHolder(m_pInputHolder.get());
    input->SetId(GetId());
    if (m_bInitialised) {
        input->InitCtrl();
    }
    return true;
}

bool ComboLineCtrlC::SetInputInputControlType(int kind)
{
    if (kind == m_iKind) {
        return true;
    }
    if (EditValueCtrlC* value = IsNumeric(kind) ? GetValueInputCtrl() : nullptr) {
        value->SetKind(kind);
        m_iKind = kind;
        return true;
    }
    const CtrlStateT state = GetCtrlState();
    const bool isEmptyAllowed = IsEmptyAllowed();
    SetInputCtrl(CreateInput(kind), kind);
    SetEmptyAllowed(isEmptyAllowed);
    return SetCtrlState(state);
}

EditStringCtrlC* ComboLineCtrlC::GetStringInputCtrl() const
{
    return dynamic_cast<EditStringCtrlC*>(m_pInput);
}

ComboBoxCtrlC* ComboLineCtrlC::GetComboBoxInputCtrl() const
{
    return dynamic_cast<ComboBoxCtrlC*>(m_pInput);
}

ComboBoxDynCtrlC* ComboLineCtrlC::GetComboBoxDynInputCtrl() const
{
    return dynamic_cast<ComboBoxDynCtrlC*>(m_pInput);
}

EditValueCtrlC* ComboLineCtrlC::GetValueInputCtrl() const
{
    return dynamic_cast<EditValueCtrlC*>(m_pInput);
}

EditValueCtrlC* ComboLineCtrlC::GetValueInputCtrl(std::initializer_list<int> kinds) const
{
    const bool isOneOf = std::find(kinds.begin(), kinds.end(), m_iKind) != kinds.end();
    return isOneOf ? GetValueInputCtrl() : nullptr;
}

EditValueCtrlC* ComboLineCtrlC::GetIntInputCtrl() const
{
    return GetValueInputCtrl({IC_Int});
}

EditValueCtrlC* ComboLineCtrlC::GetFloatInputCtrl() const
{
    return GetValueInputCtrl({IC_Float});
}

EditValueCtrlC* ComboLineCtrlC::GetTimeInputCtrl() const
{
    return GetValueInputCtrl({IC_Time});
}

EditValueCtrlC* ComboLineCtrlC::GetDateInputCtrl() const
{
    return GetValueInputCtrl({IC_Date});
}

EditValueCtrlC* ComboLineCtrlC::GetSubDistanceInputCtrl() const
{
    return GetValueInputCtrl({IC_SubDistance});
}

EditValueCtrlC* ComboLineCtrlC::GetDistanceInputCtrl() const
{
    return GetValueInputCtrl({IC_Distance, IC_Chainage});
}

EditValueCtrlC* ComboLineCtrlC::GetChainageInputCtrl() const
{
    return GetValueInputCtrl({IC_Chainage});
}

EditValueCtrlC* ComboLineCtrlC::GetAngleInputCtrl() const
{
    return GetValueInputCtrl({IC_Angle, IC_Azimuth});
}

EditValueCtrlC* ComboLineCtrlC::GetAngleHzInputCtrl() const
{
    return GetValueInputCtrl({IC_AngleHz});
}

EditValueCtrlC* ComboLineCtrlC::GetAngleVInputCtrl() const
{
    return GetValueInputCtrl({IC_AngleV});
}

EditValueCtrlC* ComboLineCtrlC::GetGradeInputCtrl() const
{
    return GetValueInputCtrl({IC_Grade, IC_Slope, IC_Grade2, IC_Grade3});
}

EditValueCtrlC* ComboLineCtrlC::GetSliderInputCtrl() const
{
    return GetValueInputCtrl({IC_Slider});
}

void ComboLineCtrlC::SetValue(double value)
{
    ShowNumber(value);
}

void ComboLineCtrlC::SetText(const StringC& text)
{
    if (text.IsEmpty()) {
        ShowNothing();
    } else {
        ShowText(text);
    }
}

void ComboLineCtrlC::SetEmpty()
{
    ShowNothing();
}

bool ComboLineCtrlC::HasList() const
{
    return GetComboBoxDynInputCtrl() != nullptr;
}

void ComboLineCtrlC::OpenList()
{
    if (ComboBoxDynCtrlC* box = GetComboBoxDynInputCtrl()) {
        box->OpenSelection();
    }
}

void ComboLineCtrlC::SetId(int id)
{
    BaseCtrlC::SetId(id);
    m_pInput->SetId(id);
}

bool ComboLineCtrlC::SetCtrlState(CtrlStateT state)
{
    return m_pInput->SetCtrlState(state);
}

CtrlStateT ComboLineCtrlC::GetCtrlState() const
{
    return m_pInput->GetCtrlState();
}

void ComboLineCtrlC::OnFocusGot()
{
    BaseCtrlC::OnFocusGot();
    m_pInput->OnFocusGot();
}

void ComboLineCtrlC::OnFocusLost()
{
    m_pInput->OnFocusLost();
    BaseCtrlC::OnFocusLost();
}

bool ComboLineCtrlC::IsInputChanged() const
{
    return m_pInput->IsInputChanged();
}

void ComboLineCtrlC::SetInputChanged(bool changed)
{
    m_pInput->SetInputChanged(changed);
}

InputValidationC* ComboLineCtrlC::GetInputValidation() const
{
    return dynamic_cast<InputValidationC*>(m_pInput);
}

void ComboLineCtrlC::SetEmptyAllowed(bool allowed)
{
    if (InputValidationC* input = GetInputValidation()) {
        input->SetEmptyAllowed(allowed);
    }
}

bool ComboLineCtrlC::IsEmptyAllowed() const
{
    const InputValidationC* input = GetInputValidation();
    return input == nullptr || input->IsEmptyAllowed();
}

bool ComboLineCtrlC::IsEmpty() const
{
    const InputValidationC* input = GetInputValidation();
    return input != nullptr && input->IsEmpty();
}

int ComboLineCtrlC::Validate()
{
    InputValidationC* input = GetInputValidation();
    return input != nullptr ? input->Validate() : 0;
}

bool ComboLineCtrlC::CheckRange()
{
    return m_pInput->CheckRange();
}

void ComboLineCtrlC::RaiseEvent(int code)
{
    m_pInput->RaiseEvent(code);
}

void ComboLineCtrlC::InitCtrl()
{
    m_bInitialised = true;
    m_pInput->InitCtrl();
}

void ComboLineCtrlC::ExitCtrl()
{
    m_pInput->ExitCtrl();
    m_bInitialised = false;
}

void ComboLineCtrlC::Refresh()
{
    m_pInput->Refresh();
}

void ComboLineCtrlC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    m_pInput->Describe(state, firstRow, rows);
    CtrlC::Describe(state, firstRow, rows);
    state["kind"] = m_iKind;
    state["hasList"] = HasList();
}

bool ComboLineCtrlC::Operate(const std::string& call, const nlohmann::json& arguments, std::string& error)
{
    if (call != "Open" || !HasList()) {
        return m_pInput->Operate(call, arguments, error);
    }
    if (!IsWritable(error)) {
        return false;
    }
    OpenList();
    return true;
}

void ComboLineCtrlC::ShowItem(const GModelC& model, int itemId)
{
    m_pInput->ShowItem(model, itemId);
}

void ComboLineCtrlC::StoreItem(GModelC& model, int itemId) const
{
    m_pInput->StoreItem(model, itemId);
}

void ComboLineCtrlC::ShowNumber(double value)
{
    m_pInput->ShowNumber(value);
}

void ComboLineCtrlC::ShowText(const StringC& text)
{
    m_pInput->ShowText(text);
}

void ComboLineCtrlC::ShowNothing()
{
    m_pInput->ShowNothing();
}

}  // namespace GUI
