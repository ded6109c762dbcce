#pragma once

#include "API_Export.h"

namespace ODM {

/// Order of a query. Equal records come in the order of storing.
class VELLOR_EXPORT DbSortCriterionC {
public:
    enum KeyT {
        SC_Storing = 0,
        SC_Name = 1,  ///< point id, role
        SC_Time = 2,
        SC_Code = 3,
        SC_Distance = 4,  ///< from the place of a position filter
    };

    constexpr DbSortCriterionC(int descending = 0, int key = SC_Storing) : m_bDescending(descending != 0), m_iKey(key)
    {
    }

    bool IsDescending() const { return m_bDescending; }
    int GetKey() const { return m_iKey; }

private:
    bool m_bDescending;
    int m_iKey;
};

/// What was stored last stands first.
inline constexpr DbSortCriterionC NEWEST_FIRST(1);

using DbTechnicalPointSortCriterionC = DbSortCriterionC;
using DbImgImageInstanceSortCriterionC = DbSortCriterionC;
using DbCodeAttributeInstanceSortCriterionC = DbSortCriterionC;

}  // namespace ODM
