#pragma once

#include "OS_Stream.h"

#include <vector>

namespace RCL {

/// Ordered list; copies share counted objects.
template <class T>
class CollectionC {
public:
    unsigned GetItemCount() const { return static_cast<unsigned>(m_items.size()); }
    bool IsEmpty() const { return m_items.empty(); }
    /// Past the end false, and the item stays as it was. A null pointer can be an item.
    bool GetItem(unsigned index, T& item) const
    {
        if (index >= m_items.size()) {
            return false;
        }
        item = m_items[index];
        return true;
    }
    void Add(const T& item) { m_items.push_back(item); }
    HRESULT Clear()
    {
        m_items.clear();
        return S_OK;
    }

private:
    std::vector<T> m_items;
};

}  // namespace RCL
