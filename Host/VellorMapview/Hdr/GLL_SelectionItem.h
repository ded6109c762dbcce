#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GSV_AppDataManager.h"
#include "GSV_ObjectKey.h"
#include "ODM_DbTechnicalPoint.h"

namespace GLL {

/// One selected object of the map; an empty one has no job and no type.
class VELLOR_EXPORT SelectionItemC {
public:
    SelectionItemC() = default;
    explicit SelectionItemC(const GSV::ObjectKeyC& key, GSV::AppDataKindT kind = GSV::ADK_Point)
        : m_key(key), m_kind(kind)
    {
    }

    GSV::ObjectKeyC GetKey() const { return m_key; }
    ODM::DbDatabaseC* GetDatabase() const { return m_key.job; }
    /// Of an item of the application: its map item id.
    unsigned GetUniqueId() const { return m_key.id; }
    /// Of an item of the application.
    GSV::AppDataKindT GetKind() const { return m_kind; }
    /// Point id or line name; empty for the application's items.
    StringC GetName() const;
    /// Null for anything but a job point.
    ODM::DbTechnicalPointRefC GetPointRef() const;

private:
    GSV::ObjectKeyC m_key;
    GSV::AppDataKindT m_kind = GSV::ADK_Point;
};

}  // namespace GLL
