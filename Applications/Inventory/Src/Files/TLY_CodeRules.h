#pragma once

#include "TLY_CodeMapping.h"
#include "TLY_Codelist.h"
#include "TLY_Texts.h"

#include <vector>

namespace TLY {

/// What a code-rules file holds: the codes with the rules for their attributes, and for some applications what the
/// codes are called that they need.
struct CodeRulesT {
    static constexpr const wchar_t* VERSION = L"1.1";

    CodelistC m_codelist;
    std::vector<CodeMappingC> m_codeMappings;
};

/// Why a code-rules file was not read or written.
struct CodeRulesErrorC {
    unsigned m_uNumber;  ///< of the message
    TextT m_eText;
    StringC m_strVersion = StringC();  ///< of the file
};

// Both throw CodeRulesErrorC.
CodeRulesT ReadCodeRules(const StringC& path);
void SaveCodeRules(const StringC& path, const CodelistC& codelist);

}  // namespace TLY
