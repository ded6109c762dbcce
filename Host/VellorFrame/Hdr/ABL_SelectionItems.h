#pragma once

#include "API_Export.h"

#include <vector>

namespace ODM {
class DbDatabaseC;
}

namespace ABL {

/// Objects chosen on one screen and handed to another.
class VELLOR_EXPORT SelectionItemsC {
public:
    enum CommandIdT {
        CMD_None = 0,
        CMD_OpenRoadLine = 51,  ///< opens a road line in the data view
    };
    struct ItemT {
        unsigned uniqueId;
        ODM::DbDatabaseC* database;
    };

    std::vector<ItemT>& GetItems() { return m_items; }
    CommandIdT GetCommandId() const { return m_eCommandId; }
    void SetCommandId(CommandIdT id) { m_eCommandId = id; }

private:
    std::vector<ItemT> m_items;
    CommandIdT m_eCommandId = CMD_None;
};

}  // namespace ABL
