/*
 * Collects the attributes of shapes under names cut to column length, and numbers repeats so that
 * equal names stay apart.
 */
#include "SHP_Attributes.h"

#include <algorithm>
#include <cmath>

namespace SHP {

std::string CutUtf8(const std::string& text, std::size_t size)
{
    if (text.size() <= size) {
        return text;
    }
    // Steps back over continuation bytes to the start of a character: "aé" has three bytes, and
    // cut to two it becomes "a".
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
    const std::string column = CutUtf8(name, MAX_FIELD_NAME);
    // Counted after the cut, so long names that have become equal get 0, 1, 2 within their owner.
    const auto repeat = std::ranges::count_if(m_attributes, [&](const AttributeT& attribute) {
        return attribute.m_strName == column && attribute.m_strOwner == m_strOwner;
    });
    m_attributes.push_back({column, m_strOwner, static_cast<int>(repeat), kind, std::move(value)});
}

}  // namespace SHP
