/*
 * Loads the code rules file and accepts its rules only if they fit the codes of the job.
 * ValidateCodeRulesFile leads the way: it clears m_codelist, reads the file through LoadCodeRules,
 * checks the code mapping, looks for names that occur twice and lets RulesCheckC compare each code
 * with its job descriptor. Only when all of that succeeds does m_codelist receive the rules.
 * LoadCodeRules also changes m_codeMapping as a side effect, which LoadCodeMappingFromFile uses
 * without keeping the rules. Reading and saving errors arrive as CodeRulesErrorC and are told by
 * ProcessError.
 */
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "IO_File.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbDatabase.h"
#include "TLY_AskJob.h"
#include "TLY_CodeRules.h"
#include "TLY_Folder.h"
#include "TLY_JobCode.h"
#include "TLY_Message.h"
#include "TLY_Model.h"

#include <algorithm>
#include <set>

namespace TLY {
namespace {

using AttributeStatusT = ODM::DbCodeAttributeDescriptorC;

/// A name that stands in the list more than once; null when each is there once.
template <class ListT>
auto FindTwice(const ListT& list) -> decltype(&*list.begin())
{
    // An insert that fails marks a name seen before: for A, B, A the result points to the third
    // element. The pointer leads into the list, which has to outlive it.
    std::set<StringC> names;
    const auto twice =
        std::ranges::find_if(list, [&names](const auto& element) { return !names.insert(element.GetName()).second; });
    return twice != list.end() ? &*twice : nullptr;
}

/// Compares the rules of one code with the job. The first thing that doesn't fit is told.
class RulesCheckC {
public:
    // The code is kept as a reference and has to outlive the check. The job's attributes are read
    // once, and their order is what FindParent relies on.
    RulesCheckC(const StringC& file, const StringC& codelist, const CodeC& code,
                const ODM::DbCodeDescriptorC& descriptor)
        : m_strFile(file), m_strCodelist(codelist), m_code(code), m_attributes(ReadJobAttributes(descriptor))
    {
    }

    bool Check() const
    {
        // Two passes, because CheckParents compares positions in the job: the first pass makes
        // sure that each attribute of the code has one. The first refusal ends both, so only one
        // message appears.
        const auto& attributes = m_code.GetAttributes();
        return std::ranges::all_of(attributes,
                                   [this](const AttributeC& attribute) { return CheckChoices(attribute); }) &&
               std::ranges::all_of(attributes, [this](const AttributeC& attribute) { return CheckParents(attribute); });
    }

private:
    // Returns false so that a check can tell the reason and fail in one expression.
    template <class... InsertsT>
    static bool Refuse(unsigned number, TextT text, const InsertsT&... inserts)
    {
        Tell(number, text, inserts...);
        return false;
    }

    auto Find(const StringC& name) const { return std::ranges::find(m_attributes, name, &JobAttributeT::m_strName); }

    bool CheckChoices(const AttributeC& attribute) const
    {
        const StringC name = attribute.GetName();
        const auto found = Find(name);
        if (found == m_attributes.end()) {
            return Refuse(8413, M_AttributeNotInJob, m_strFile, name, m_code.GetName(), m_strCodelist);
        }
        const auto& filters = attribute.GetChoiceListFilters();
        // A fixed attribute may stand in the rules, but only without filters and conditions. The
        // checks of choices below aren't needed then.
        if ((found->m_uStatus & AttributeStatusT::CAS_Fixed) != 0) {
            return (filters.empty() && attribute.GetParentConditions().empty()) ||
                   Refuse(8417, M_RulesFixedAttribute, m_strFile, m_strCodelist, name, m_code.GetName());
        }
        if (!filters.empty() && (found->m_uStatus & AttributeStatusT::CAS_HasChoiceList) == 0) {
            return Refuse(8415, M_RulesNoChoicesInJob, m_strFile, name, m_code.GetName(), m_strCodelist);
        }
        // Each value that a filter allows has to be a choice in the job: if the job has Oak and
        // Beech, a filter with Oak and Pine is refused for Pine.
        for (const AttributeChoiceListFilterC& filter : filters) {
            for (const StringC& value : filter.GetValues()) {
                if (!found->HasChoice(value)) {
                    return Refuse(8416, M_RulesChoiceNotInJob, m_strFile, name, m_code.GetName(), value, m_strCodelist);
                }
            }
        }
        return true;
    }

    bool CheckParents(const AttributeC& attribute) const
    {
        const StringC name = attribute.GetName();
        // An attribute may have one parent condition at most, though that condition can list
        // several parent values.
        if (attribute.GetParentConditions().size() > 1) {
            return Refuse(8414, M_RulesSeveralParents, m_strFile, name, m_code.GetName());
        }
        for (const AttributeParentConditionC& condition : attribute.GetParentConditions()) {
            const JobAttributeT* parent = FindParent(name, condition.GetParentAttributeName());
            if (parent == nullptr) {
                return false;
            }
            for (const StringC& value : condition.GetValues()) {
                if (!parent->HasChoice(value)) {
                    return Refuse(8422, M_RulesConditionNotInJob, m_strFile, value, name, m_code.GetName());
                }
            }
        }
        // Each filter needs a valid parent, and its parent value has to be one of the parent's
        // choices. FindParent has already told its own reason when it gives null, so Refuse is
        // called only for the value.
        return std::ranges::all_of(attribute.GetChoiceListFilters(), [&](const AttributeChoiceListFilterC& filter) {
            const JobAttributeT* parent = FindParent(name, filter.GetParentAttributeName());
            const StringC value = filter.GetParentAttributeValue();
            return parent != nullptr && (parent->HasChoice(value) || Refuse(8421, M_RulesParentValueNotInJob, m_strFile,
                                                                            value, name, m_code.GetName()));
        });
    }

    /// Parents come before what depends on them, so no attribute can depend on itself by a detour.
    const JobAttributeT* FindParent(const StringC& attribute, const StringC& parentName) const
    {
        const auto own = Find(attribute);
        const auto parent = Find(parentName);
        // Compares positions: with Kind at 0 and Species at 1, Species may depend on Kind, but not
        // the other way round. An equal position means that the attribute names itself. A parent
        // that isn't in the job gives the end position and is refused here too, so the dereference
        // below has an element.
        if (parent >= own) {
            Refuse(8419, M_RulesParentBehind, m_strFile, parentName, attribute, m_code.GetName(), m_strCodelist);
            return nullptr;
        }
        if ((parent->m_uStatus & AttributeStatusT::CAS_HasChoiceList) == 0) {
            Refuse(8420, M_RulesParentWithoutChoices, m_strFile, parentName, attribute, m_code.GetName());
            return nullptr;
        }
        // Points into m_attributes and is valid as long as this check object.
        return &*parent;
    }

    StringC m_strFile;
    StringC m_strCodelist;
    const CodeC& m_code;
    std::vector<JobAttributeT> m_attributes;
};

}  // namespace

std::optional<CodeRulesT> InventoryModelC::LoadCodeRules()
{
    try {
        CodeRulesT rules =
            ReadCodeRules(GetFilePath(m_eLastCodeRulesFilesDevice, FD_Inventory, m_strLastCodeRulesFile + L".xml"));
        for (const CodeMappingC& mapping : rules.m_codeMappings) {
            // Only a mapping with the application name of m_codeMapping is taken over. While that
            // name is empty, none is.
            if (m_codeMapping.GetApplicationName().IsEmpty() ||
                mapping.GetApplicationName() != m_codeMapping.GetApplicationName()) {
                continue;
            }
            // The old names are dropped before the parameters from the file are set. The flag
            // tells later that the mapping came from the rules file.
            m_codeMapping.Reset();
            m_codeMapping.SetLoadedFromCodeRulesFile(true);
            for (const CodeMappingParameterT& parameter : mapping.GetParameters()) {
                m_codeMapping.SetCodelistName(parameter.m_strInternalName, parameter.m_strCodelistName);
            }
        }
        return rules;
    } catch (const CodeRulesErrorC& error) {
        ProcessError(error);
        return std::nullopt;
    }
}

bool InventoryModelC::AskWithoutFile(const StringC& name)
{
    // The answer becomes the result of the validation: yes goes on without the file, no makes the
    // validation fail.
    return GUI::Ask(8463, GUI::FormatText(TEXTS, M_FileMissing, name));
}

void InventoryModelC::ProcessError(const CodeRulesErrorC& error) const
{
    Tell(error.m_uNumber, error.m_eText, m_strLastCodeRulesFile, error.m_strVersion, CodeRulesT::VERSION);
}

bool InventoryModelC::ValidateCodeRulesFile()
{
    // Cleared before anything can fail, so a refused, missing or deselected file leaves no rules
    // of an earlier one in force.
    m_codelist.Clear();
    if (!VERIFY(!m_strLastCodeRulesFile.IsEmpty())) {
        return false;
    }
    // The host's text for none stands for no file and is valid with an empty codelist.
    if (m_strLastCodeRulesFile == StringC(0, HT_None)) {
        return true;
    }
    const StringC& file = m_strLastCodeRulesFile;
    if (!IO::File::Exists(GetFilePath(m_eLastCodeRulesFilesDevice, FD_Inventory, file + L".xml"))) {
        return AskWithoutFile(file);
    }
    const std::optional<CodeRulesT> rules = LoadCodeRules();
    // LoadCodeRules has to come first, since it may replace the names in the mapping that is
    // checked here.
    if (!rules || !ValidateCodeMapping()) {
        return false;
    }
    const auto& codes = rules->m_codelist.GetCodes();
    // Names are tested for repeats before the comparison with the job, which looks attributes up
    // by name and wouldn't notice a second one.
    if (const CodeC* twice = FindTwice(codes)) {
        Tell(8401, M_RulesCodeTwice, file, twice->GetName());
        return false;
    }
    for (const CodeC& code : codes) {
        if (const AttributeC* twice = FindTwice(code.GetAttributes())) {
            Tell(8411, M_RulesAttributeTwice, file, twice->GetName(), code.GetName());
            return false;
        }
    }
    const bool fits = AskJob([&] {
        // Stops at the first code that is missing in the job or doesn't fit.
        return std::ranges::all_of(codes, [&](const CodeC& code) {
            const auto descriptor = ODM::DbCodeDescriptorC::Find(GetJob(), code.GetName());
            if (descriptor.IsNull()) {
                Tell(8412, M_CodeNotInJob, file, code.GetName(), m_strCodelistName);
                return false;
            }
            return RulesCheckC(file, m_strCodelistName, code, descriptor).Check();
        });
    });
    if (fits) {
        m_codelist = rules->m_codelist;
    }
    return fits;
}

bool InventoryModelC::LoadCodeMappingFromFile()
{
    if (!VERIFY(!m_strLastCodeRulesFile.IsEmpty())) {
        return false;
    }
    // Reset first, because LoadCodeRules sets the flag only if the file has a mapping for this
    // application. It stays false with no file chosen or no such mapping, although the result is
    // true.
    m_codeMapping.SetLoadedFromCodeRulesFile(false);
    return m_strLastCodeRulesFile == StringC(0, HT_None) || LoadCodeRules().has_value();
}

bool InventoryModelC::UpdateCodeRulesFile()
{
    if (!VERIFY(!m_strLastCodeRulesFile.IsEmpty())) {
        return false;
    }
    try {
        // The rules go to Tmp.xml in the same folder. With no file chosen nothing is written and
        // the result is still true.
        if (m_strLastCodeRulesFile != StringC(0, HT_None)) {
            SaveCodeRules(GetFilePath(m_eLastCodeRulesFilesDevice, FD_Inventory, L"Tmp.xml"), m_codelist);
        }
        return true;
    } catch (const CodeRulesErrorC& error) {
        ProcessError(error);
        return false;
    }
}

}  // namespace TLY
