#pragma once

#include "API_String.h"

#include <vector>

namespace ABL {

/// Orders of the code buttons by name, kept for the controller. The one without a name is in use.
class CodeTemplatesC {
public:
    CodeTemplatesC();  ///< reads them

    std::vector<StringC> GetNames() const;
    bool Save(const StringC& name);  ///< the order in use
    bool Use(const StringC& name);

    /// The job's point codes: first those of the order in use, then the others.
    std::vector<StringC> GetCodes() const;

private:
    struct TemplateT {
        StringC m_strName;
        std::vector<StringC> m_codes;
    };
    std::vector<StringC>& Find(const StringC& name);
    bool Store() const;

    std::vector<TemplateT> m_templates;
};

}  // namespace ABL
