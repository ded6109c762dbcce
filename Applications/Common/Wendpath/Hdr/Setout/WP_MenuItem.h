#pragma once

#include "API_String.h"

namespace WP {

/// A tool of a setout method's menu.
struct MenuItemT {
    static constexpr int SKIPPED = 5000;

    MenuItemT() = default;
    MenuItemT(int command, int second, int third, unsigned fourth, StringC name)
        : m_iCommandId(command), m_iSecond(second), m_iThird(third), m_uFourth(fourth), m_strName(std::move(name))
    {
    }

    /// "tbd" for a tool without picture.
    StringC GetIcon() const;
    StringC GetIconFocus() const;  ///< of the focused entry

    int m_iCommandId = 0;  ///< from 5001
    int m_iSecond = 65535;
    int m_iThird = 65535;
    unsigned m_uFourth = 0;
    StringC m_strName;
};

}  // namespace WP
