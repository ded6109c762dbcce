#include "ABL_CodeControllerConfig.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_CodeAttributeLine.h"
#include "ABL_CodeBox.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_PointCode.h"
#include "ABL_PointRow.h"
#include "API_HostTexts.h"
#include "GUI_Controller.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbDatabase.h"

#include <map>

namespace ABL {
namespace {

constexpr int LN_FirstAttribute = 1;

StringC& LastCode()
{
    static auto& code = *new StringC;
    return code;
}

}  // namespace

struct CodeControllerConfigC::StateT {
    ODM::DbDatabaseC* m_pJob = nullptr;
    using ValuesT = std::map<StringC, ODM::DbVariantC>;

    StringC m_strCode;
    ValuesT m_values;  ///< of the code's attributes
    StringC m_strFormerCode;
    ValuesT m_formerValues;            ///< as the page showed them first
    std::function<void()> m_showCode;  ///< while the page lives
    std::function<void()> m_readPage;

    std::vector<ODM::DbCodeAttributeDescriptorRefC> GetAttributes() const
    {
        const auto code =
            m_pJob != nullptr ? ODM::DbCodeDescriptorC::Find(m_pJob, m_strCode) : ODM::DbCodeDescriptorRefC();
        return code.IsNull() ? std::vector<ODM::DbCodeAttributeDescriptorRefC>() : code->GetAttributeDescriptors();
    }
};

namespace {

/// The code and a line for each of its attributes.
template <class StateT>
class PageC : public GUI::StandardDialogC {
public:
    explicit PageC(std::shared_ptr<StateT> state) : m_pState(std::move(state))
    {
        m_pCode = new CodeLineC(HT_Code);
        m_pCode->SetJob(m_pState->m_pJob);
        AddCtrl(m_pCode);
        m_pState->m_showCode = [this] { ShowCode(); };
        m_pState->m_readPage = [this] { Read(); };
        m_observer.Attach(m_pCode->GetSubject());
        ShowCode();
    }
    ~PageC() override
    {
        Read();
        m_pState->m_showCode = {};
        m_pState->m_readPage = {};
    }

private:
    void OnCodeEvent(int event)
    {
        if (event == GUI::EV_Chosen && m_pCode->GetCode() != m_pState->m_strCode) {
            const StringC left = m_pState->m_strCode;
            Read();
            m_left[left] = m_pState->m_values;
            m_pState->m_values = m_left[m_pState->m_strCode];
            ShowCode();
        }
    }

    void ShowCode()
    {
        m_pCode->SelectCode(m_pState->m_strCode);
        for (const auto& [name, line] : m_lines) {
            RemoveCtrl(line);
            delete line;
        }
        m_lines.clear();
        int id = LN_FirstAttribute;
        for (const auto& attribute : m_pState->GetAttributes()) {
            const auto present = m_pState->m_values.find(attribute->GetName());
            auto* line = new CodeAttributeLineC(
                attribute, present != m_pState->m_values.end() ? present->second : attribute->GetDefaultValue());
            AddCtrl(line, id++);
            m_lines.emplace_back(attribute->GetName(), line);
        }
    }

    void Read()
    {
        m_pState->m_strCode = m_pCode->GetCode();
        for (const auto& [name, line] : m_lines) {
            m_pState->m_values[name] = line->GetAttributeValue();
        }
    }

    std::shared_ptr<StateT> m_pState;
    CodeLineC* m_pCode;
    std::vector<std::pair<StringC, CodeAttributeLineC*>> m_lines;
    std::map<StringC, typename StateT::ValuesT> m_left;  ///< by code: the user may come back to it
    OBS::ObserverC m_observer{[this](int event, int) { OnCodeEvent(event); }};
};

}  // namespace

CodeControllerConfigC::CodeControllerConfigC() : m_pState(std::make_shared<StateT>())
{
    m_pState->m_pJob = GetMeasurementJob();
}

CodeControllerConfigC::~CodeControllerConfigC() = default;

GUI::ControllerC* CodeControllerConfigC::CreatePage(GUI::ModelC* model, const ODM::DbTechnicalPointRefC& point)
{
    if (!point.IsNull()) {
        m_pState->m_pJob = point.GetDatabase();
        m_pState->m_strCode = GetCodeName(point);
        const auto codes = point->GetCodeInstances().Query();
        if (!codes.IsAtEnd()) {
            for (const auto& attribute : codes.Get()->GetAttributeInstances()) {
                m_pState->m_values[attribute->GetDescriptor()->GetName()] = attribute->GetValue();
            }
        }
    }
    auto* controller = new GUI::ControllerC;
    controller->SetModel(model);
    controller->SetTitle(StringC(0, HT_Code));
    controller->AddDialog(1, new PageC<StateT>(m_pState), true);
    m_pState->m_readPage();
    m_pState->m_strFormerCode = m_pState->m_strCode;
    m_pState->m_formerValues = m_pState->m_values;
    return controller;
}

void CodeControllerConfigC::SetCode(const StringC& name)
{
    m_pState->m_strCode = name;
    m_pState->m_values.clear();
    if (m_pState->m_showCode) {
        m_pState->m_showCode();
    }
}

StringC CodeControllerConfigC::GetCode() const
{
    if (m_pState->m_readPage) {
        m_pState->m_readPage();
    }
    return m_pState->m_strCode;
}

bool CodeControllerConfigC::IsChanged() const
{
    if (m_pState->m_readPage) {
        m_pState->m_readPage();
    }
    return m_pState->m_strCode != m_pState->m_strFormerCode || m_pState->m_values != m_pState->m_formerValues;
}

bool CodeControllerConfigC::CheckAndStore()
{
    if (m_pState->m_readPage) {
        m_pState->m_readPage();
    }
    for (const auto& attribute : m_pState->GetAttributes()) {
        const bool isMandatory = (attribute->GetStatus() & ODM::DbCodeAttributeDescriptorC::CAS_Mandatory) != 0;
        if (isMandatory && m_pState->m_values[attribute->GetName()].IsNull()) {
            GUI::ShowHostMessage(HT_CheckInput, {attribute->GetName()});
            return false;
        }
    }
    return !IsChanged() || ConfirmNewCode(m_pState->m_pJob, m_pState->m_strCode);
}

bool CodeControllerConfigC::AcceptsPointId(const StringC& id)
{
    return DBCommonFunctionsC::IsPointIdUsable(id, m_pState->m_pJob);
}

bool CodeControllerConfigC::Store(const ODM::DbTechnicalPointRefC& point)
{
    if (point.IsNull()) {
        return false;
    }
    // A point measured again under its id keeps the code that it has, unless the user has chosen one.
    if (!IsChanged()) {
        return true;
    }
    AttributeValuesT values;
    for (const auto& attribute : m_pState->GetAttributes()) {
        values.emplace_back(attribute, m_pState->m_values[attribute->GetName()]);
    }
    StorePointCode(point, m_pState->m_strCode, values);
    LastCode() = m_pState->m_strCode;
    return true;
}

StringC CodeControllerConfigC::GetLastCode()
{
    return LastCode();
}

}  // namespace ABL
