#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <cstddef>

namespace TPI {

/// The instrument's reflectors in a fixed order.
class VELLOR_EXPORT ReflectorConfigC {
public:
    enum TypeT {
        RT_None = 1,  ///< reflectorless
        RT_Round = 2,
        RT_360 = 3,
        RT_Mini = 4,
        RT_MiniZero = 5,
        RT_Mini360 = 6,
        RT_Foil = 7,
        RT_User1 = 8,
        RT_User2 = 9,
        RT_User3 = 10,
        RT_HDS = 11,
    };

    bool Get();
    bool First();
    bool Next();
    // Of the present one. The name is internal, not the one that users see.
    StringC GetName() const;
    int GetType() const;
    double GetConstant() const;
    /// The one in use.
    StringC GetCurrentName() const { return m_strCurrent; }

private:
    std::size_t m_uIndex = 0;
    StringC m_strCurrent;
};

}  // namespace TPI
