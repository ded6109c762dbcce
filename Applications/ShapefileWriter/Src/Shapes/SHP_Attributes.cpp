#include "SHP_Attributes.h"

#include <strings.h>
#include <algorithm>
#include <cmath>

namespace SHP {

std::string CutUtf8(const std::string& text, std::size_t size)
{
    if (text.size() <= size) {
        return text;
    }
    while (size > 0 && (static_cast<unsigned char>(text[size]) & 0xC0U) == 0x80U) {
        --size;
    }
    return text.substr(0, size);
}

void AttributesC::AddDouble(const std::string& name, double value)
{
    if (std::isfinite(value)) {
        Add(name, KindT::Double, value);
    } else {
        AddEmpty(name, KindT::Double);
    }
}

void AttributesC::Add(const std::string& name, KindT kind, decltype(AttributeT::m_value) value)
{
    m_attributes.push_back({MakeUniqueName(CutUtf8(name, MAX_FIELD_NAME)), kind, std::move(value)});
}

/// Tables tell "Width" and "width" not apart.
bool AttributesC::HasName(const std::string& name) const
{
    return std::ranges::any_of(m_attributes, [&](const AttributeT& attribute) {
        return strcasecmp(attribute.m_strName.c_str(), name.c_str()) == 0;
    });
}

std::string AttributesC::MakeUniqueName(const std::string& name) const
{
    constexpr int most = 99;

    std::string unique = name;
    for (int i = 1; i <= most && HasName(unique); ++i) {
        const std::string end = "_" + std::to_string(i);
        unique = CutUtf8(name, MAX_FIELD_NAME - end.size()) + end;
    }
    return HasName(unique) ? "_Field_" + std::to_string(m_attributes.size()) : unique;
}

}  // namespace SHP
