#include "STO_ConfigModel.h"

namespace STO {

ConfigModelC::ConfigModelC() = default;

ConfigModelC::~ConfigModelC() = default;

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
