/*
 * Keeps the entries of a menu in the order in which derived classes append them; code outside the
 * hierarchy can only read them.
 */
#pragma once

#include "WP_MenuItem.h"

#include <vector>

namespace WP {

/// The tools menu of a setout method.
class MenuConfigC {
public:
    MenuConfigC() = default;
    MenuConfigC(const MenuConfigC&) = delete;
    MenuConfigC& operator=(const MenuConfigC&) = delete;
    virtual ~MenuConfigC() = default;

    unsigned short GetItemCount() const { return static_cast<unsigned short>(m_items.size()); }
    // The pointer goes stale when a later AddItem makes the vector reallocate.
    const MenuItemT* GetItem(unsigned short index) const { return index < m_items.size() ? &m_items[index] : nullptr; }

protected:
    void AddItem(const MenuItemT& item) { m_items.push_back(item); }

private:
    std::vector<MenuItemT> m_items;
};

}  // namespace WP
