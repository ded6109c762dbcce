/*
 * Keeps the names of a set's master reflectors as a list without duplicates, changes them one by
 * one, and turns the list into one comma-separated text and back. SetMasterReflects adds through
 * SetMaster, so a text obeys the same rules as single names: no empty ones, none twice and no more
 * than MAX_MASTERS.
 */
#include "FWT_MonitoringSet.h"

#include "API_Assert.h"

#include <algorithm>

namespace FWT {

void MonitoringSet::SetMaster(const StringC& positionName, bool master)
{
    if (!VERIFY(!positionName.IsEmpty())) {
        return;
    }
    const auto found = std::ranges::find(m_MasterCollection, positionName);
    if (!master) {
        if (found != m_MasterCollection.end()) {
            m_MasterCollection.erase(found);
        }
    } else if (found == m_MasterCollection.end() && VERIFY(m_MasterCollection.size() < MAX_MASTERS)) {
        m_MasterCollection.push_back(positionName);
    }
}

bool MonitoringSet::IsMasterReflector(const StringC& positionName) const
{
    return std::ranges::find(m_MasterCollection, positionName) != m_MasterCollection.end();
}

StringC MonitoringSet::GetMasterReflects() const
{
    StringC names;
    for (const StringC& name : m_MasterCollection) {
        names += names.IsEmpty() ? name : "," + name;
    }
    return names;
}

void MonitoringSet::SetMasterReflects(const StringC& names)
{
    m_MasterCollection.clear();
    // Empty parts are skipped: "A,,B" leaves ",B" after A, then an empty name and "B", so that A
    // and B become masters.
    for (StringC rest = names; !rest.IsEmpty();) {
        const int comma = rest.Find(",");
        const StringC name = comma < 0 ? rest : rest.Left(comma);
        if (!name.IsEmpty()) {
            SetMaster(name, true);
        }
        rest = comma < 0 ? StringC() : rest.Mid(comma + 1);
    }
}

void MonitoringSet::DropMissingMasters()
{
    std::erase_if(m_MasterCollection, [this](const StringC& name) { return !GetCollection()->Contains(name); });
}

}  // namespace FWT
