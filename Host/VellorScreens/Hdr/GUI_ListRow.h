#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <map>

namespace GUI {

/// One row of a list while it is filled.
class VELLOR_EXPORT ListRowC {
public:
    bool SetItemText(int columnId, const StringC& text);  ///< true for columns that are not in view as well
    StringC GetItemText(int columnId) const;

private:
    std::map<int, StringC> m_cells;
};

}  // namespace GUI
