#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <vector>

namespace TLY {

struct CodeMappingParameterT {
    enum KindT { CMK_Code = 0, CMK_Attribute = 1 };

    StringC m_strInternalName;  ///< fixed, as in the code-rules file
    StringC m_strCodelistName;  ///< the user's code or attribute; host text 5056 for none
    int m_iId = -1;
    int m_iKind = CMK_Code;  ///< an attribute belongs to the code before it
};

/// What the codes and attributes that an application needs are called in the user's codes. Of two parameters with the
/// same id or name the first counts.
class VELLOR_EXPORT CodeMappingC {
public:
    StringC GetApplicationName() const { return m_strApplicationName; }
    void SetApplicationName(const StringC& name) { m_strApplicationName = name; }
    bool IsLoadedFromCodeRulesFile() const { return m_bLoadedFromCodeRulesFile; }
    void SetLoadedFromCodeRulesFile(bool loaded) { m_bLoadedFromCodeRulesFile = loaded; }

    void AddParameter(const CodeMappingParameterT& parameter) { m_parameters.push_back(parameter); }
    const std::vector<CodeMappingParameterT>& GetParameters() const { return m_parameters; }
    const CodeMappingParameterT* GetParameter(int id) const;  ///< null when there is none

    StringC GetCodelistName(int id) const;  ///< empty when there is no such parameter
    bool IsDefined(int id) const;           ///< it has a name, and that isn't "none"
    /// An empty name becomes "none". False when there is no such parameter.
    bool SetCodelistName(int id, const StringC& name);
    bool SetCodelistName(const StringC& internalName, const StringC& name);
    void Reset();  ///< all names become "none"

private:
    StringC m_strApplicationName;
    std::vector<CodeMappingParameterT> m_parameters;
    bool m_bLoadedFromCodeRulesFile = false;
};

}  // namespace TLY
