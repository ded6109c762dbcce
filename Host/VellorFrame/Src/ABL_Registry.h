#pragma once

#include "API_Assert.h"

#include <map>
#include <vector>

namespace ABL {

/// Number to maker. Static objects of plug-ins register before any code of the host runs and withdraw while libraries
/// unload, so each registry is made on first use and never destroyed.
template <class MakerT>
class RegistryT {
public:
    /// False, and reported, for a number that is taken: the first one stays.
    bool Add(int id, MakerT maker)
    {
        const bool isNew = m_makers.emplace(id, maker).second;
        return VERIFY(isNew);
    }

    /// Does nothing for a maker that was refused.
    void Remove(int id, MakerT maker)
    {
        if (Find(id) == maker) {
            m_makers.erase(id);
        }
    }

    /// An empty one when unknown.
    MakerT Find(int id) const
    {
        const auto found = m_makers.find(id);
        return found != m_makers.end() ? found->second : MakerT();
    }

    std::vector<int> GetIds() const
    {
        std::vector<int> ids;
        for (const auto& [id, maker] : m_makers) {
            ids.push_back(id);
        }
        return ids;
    }

private:
    std::map<int, MakerT> m_makers;
};

}  // namespace ABL
