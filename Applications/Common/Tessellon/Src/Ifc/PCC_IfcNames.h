#pragma once

#include <span>

namespace PCC {

// Names in files; null for a number without one.
const char* GetIfcElementTypeName(int type);
const char* GetIfcProfileKindName(int kind);

struct IfcParameterT {
    int m_iId;
    const char* m_szName;
};
/// In the order in which files list them.
std::span<const IfcParameterT> GetIfcParameters();

}  // namespace PCC
