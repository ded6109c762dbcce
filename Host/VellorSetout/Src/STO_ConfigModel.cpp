#include "STO_ConfigModel.h"

namespace STO {

ConfigModelC::ConfigModelC() = default;

ConfigModelC::~ConfigModelC() = default;

bool ConfigModelC::UsesHeights() const
{
    constexpr short on = 0;
    return m_nHeightUse == on || m_nHeightValueUse == on || m_nHgtCheckUse == on ||
           (m_nBeepUse == on && m_nDistType == DT_Height);
}

StringC ConfigModelC::GetOrientationReference(int orientation) const
{
    return orientation >= OT_Point && orientation <= OT_MeasLine
               ? m_references[static_cast<std::size_t>(orientation - OT_Point)]
               : StringC();
}

void ConfigModelC::SetOrientationReference(int orientation, const StringC& name)
{
    if (orientation >= OT_Point && orientation <= OT_MeasLine) {
        m_references[static_cast<std::size_t>(orientation - OT_Point)] = name;
    }
}

}  // namespace STO
