/*
 * Looks up and changes the codelist name assigned to each parameter of a mapping. Both setters
 * share one search, by number or by internal name. The setters and Reset write the host's HT_None
 * text where no name is given, while IsDefined takes an empty name as undefined too.
 */
#include "TLY_CodeMapping.h"

#include "API_HostTexts.h"

#include <algorithm>

namespace TLY {
namespace {

StringC NoneWhenEmpty(const StringC& name)
{
    return name.IsEmpty() ? StringC(0, HT_None) : name;
}

// The member pointer is the projection for the search. Only the first match is changed; without a
// match nothing changes and the result is false.
template <class KeyT, class MemberT>
bool SetName(std::vector<CodeMappingParameterT>& parameters, const KeyT& key, MemberT member, const StringC& name)
{
    const auto found = std::ranges::find(parameters, key, member);
    if (found == parameters.end()) {
        return false;
    }
    found->m_strCodelistName = NoneWhenEmpty(name);
    return true;
}

}  // namespace

const CodeMappingParameterT* CodeMappingC::GetParameter(int id) const
{
    const auto found = std::ranges::find(m_parameters, id, &CodeMappingParameterT::m_iId);
    // Points into m_parameters, so it must not be kept while parameters are added.
    return found != m_parameters.end() ? &*found : nullptr;
}

StringC CodeMappingC::GetCodelistName(int id) const
{
    const CodeMappingParameterT* parameter = GetParameter(id);
    return parameter != nullptr ? parameter->m_strCodelistName : StringC();
}

bool CodeMappingC::IsDefined(int id) const
{
    // An unknown id yields an empty name and so counts as undefined.
    const StringC name = GetCodelistName(id);
    return !name.IsEmpty() && name != StringC(0, HT_None);
}

bool CodeMappingC::SetCodelistName(int id, const StringC& name)
{
    return SetName(m_parameters, id, &CodeMappingParameterT::m_iId, name);
}

bool CodeMappingC::SetCodelistName(const StringC& internalName, const StringC& name)
{
    return SetName(m_parameters, internalName, &CodeMappingParameterT::m_strInternalName, name);
}

void CodeMappingC::Reset()
{
    for (CodeMappingParameterT& parameter : m_parameters) {
        parameter.m_strCodelistName = NoneWhenEmpty(StringC());
    }
}

}  // namespace TLY
