/*
 * Keeps stringlines in the order they were added and finds them by position or unique id. The map
 * holds positions in the list, so both must change together, as they do in AddStringline. The
 * centreline is remembered by its id, with 0 for none.
 */
#include "RCL_Layer.h"

#include <algorithm>

namespace RCL {

unsigned LayerC::GetStringlineCount(bool all) const
{
    if (all) {
        return static_cast<unsigned>(m_lines.size());
    }
    return static_cast<unsigned>(std::ranges::count_if(m_lines, [](const auto& line) { return line->IsIncluded(); }));
}

GMP::RefCountPtrC<StringlineC> LayerC::GetStringline(unsigned index) const
{
    return index < m_lines.size() ? m_lines[index] : nullptr;
}

GMP::RefCountPtrC<StringlineC> LayerC::GetStringlineById(unsigned uniqueId) const
{
    const auto found = m_indexes.find(uniqueId);
    return found != m_indexes.end() ? m_lines[found->second] : nullptr;
}

bool LayerC::AddStringline(const GMP::RefCountPtrC<StringlineC>& line)
{
    // A repeated id makes emplace fail and leaves the list alone. The size before the append is
    // the position of the new line.
    if (line.IsNull() || !m_indexes.emplace(line->GetUniqueId(), static_cast<unsigned>(m_lines.size())).second) {
        return false;
    }
    m_lines.push_back(line);
    return true;
}

bool LayerC::SetCentrelineId(unsigned uniqueId)
{
    // Clearing with 0 works at any time; other ids need their line to be added first.
    if (uniqueId != 0 && !m_indexes.contains(uniqueId)) {
        return false;
    }
    m_uCentrelineId = uniqueId;
    return true;
}

GMP::RefCountPtrC<StringlineC> LayerC::GetCentreline() const
{
    return m_uCentrelineId != 0 ? GetStringlineById(m_uCentrelineId) : nullptr;
}

}  // namespace RCL
