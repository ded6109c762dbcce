/*
 * Looks up positions by name in a list that keeps their order; with equal names the first one
 * counts, for finding and removing.
 */
#include "FWT_PositionSet.h"

#include <algorithm>

namespace FWT {

int PositionCollection::IndexOf(const StringC& name) const
{
    const auto found = std::ranges::find(m_positions, name, &Position::GetName);
    return found != m_positions.end() ? static_cast<int>(found - m_positions.begin()) : -1;
}

PositionPtrT PositionCollection::Find(const StringC& name) const
{
    const int index = IndexOf(name);
    // An unknown name gives a new position, not null, and that one is not in the list.
    return index >= 0 ? m_positions[static_cast<std::size_t>(index)] : Position::Create();
}

void PositionCollection::Remove(const StringC& name)
{
    if (const int index = IndexOf(name); index >= 0) {
        m_positions.erase(m_positions.begin() + index);
    }
}

std::unique_ptr<PositionListIterator> PositionCollection::CreateIterator()
{
    return std::make_unique<PositionListIterator>(&m_positions);
}

}  // namespace FWT
