/*
 * Holds the inputs of a builder twice: as model items, whose changes observers hear of, and as
 * slots with the point's id, database, name and coordinates. Points reach a slot through SetItem,
 * which refuses one without complete coordinates, so a filled slot always has a position. Slots
 * are written before their items, because an observer may read the slot as soon as the item
 * changes.
 */
#include "PCC_PrimitiveBuilderModel.h"

#include "ABL_DBCommonFunctions.h"
#include "ABL_PointPlace.h"
#include "API_Assert.h"
#include "GMP_Undefined.h"
#include "OBS_Observer.h"

namespace PCC {

namespace {

/// Empty for a point without height: it would give a shape that lies nowhere.
ItemPoint MakeItemPoint(const ODM::DbTechnicalPointRefC& point, ODM::DbDatabaseC* database)
{
    GMP::Point3DC position;
    if (!ABL::DBCommonFunctionsC::MapPosition2GeoPoint(ABL::GetPlace(point, ABL::FindMeasuredAt(point)), position) ||
        GMP::IsNAN(position.GetZ())) {
        return {};
    }
    return {point.GetUniqueId(), database, ABL::DBCommonFunctionsC::GetPointName(point), new GMP::Point3DC(position)};
}

}  // namespace

ItemPoint FindItemPoint(unsigned uniqueId, ODM::DbDatabaseC* database)
{
    const ODM::DbTechnicalPointRefC point = ODM::DbTechnicalPointExtentC(database).Find(uniqueId);
    return point.IsNull() ? ItemPoint() : MakeItemPoint(ABL::FindPlaceOfTap(point), database);
}

PrimitiveBuilderModel::PrimitiveBuilderModel()
{
    VERIFY(AddItem(MI_SelectedItemId, VT_Long));
    SetSelectedItemId(-1);
}

int PrimitiveBuilderModel::AddPointItem(const StringC& label)
{
    // Ids count up from MI_Points, so the third point has id 4 and index 2. Point and label are
    // added together, which lets one id lead to both; ids from 50 on belong to the distances.
    const int itemId = MI_Points + static_cast<int>(m_points.size());
    VERIFY(itemId < MI_Distances);
    VERIFY(AddItem(itemId, VT_WString));
    m_points.emplace_back();
    m_labels.push_back(label);
    return itemId;
}

int PrimitiveBuilderModel::AddDistanceItem()
{
    int itemId = MI_Distances;
    while (itemId < MI_Last && HasItem(itemId)) {
        ++itemId;
    }
    VERIFY(itemId < MI_Last);
    VERIFY(AddItem(itemId, VT_Real));
    return itemId;
}

void PrimitiveBuilderModel::SetSelectedItemId(int id)
{
    // Set before the item value, because observers that hear of the new selection ask for
    // GetPointItemId. A distance or -1 leaves it on the point selected before.
    m_iPointItemId = ItemPointExist(id) ? id : m_iPointItemId;
    VERIFY(SetItemVal(MI_SelectedItemId, id));
}

int PrimitiveBuilderModel::GetSelectedItemId() const
{
    int selectedItemId = -1;
    VERIFY(GetItemVal(MI_SelectedItemId, selectedItemId));
    return selectedItemId;
}

int PrimitiveBuilderModel::GetNextItemId() const
{
    const int nextItemId = GetPointItemId() + 1;
    return ItemPointExist(nextItemId) ? nextItemId : int{MI_Points};
}

bool PrimitiveBuilderModel::ItemPointExist(int itemId) const
{
    return itemId >= MI_Points && itemId - MI_Points < static_cast<int>(m_points.size());
}

bool PrimitiveBuilderModel::SetItemPoint(int itemId, const ODM::DbTechnicalPointRefC& point, ODM::DbDatabaseC* database)
{
    return VERIFY(!point.IsNull()) && SetItem(itemId, MakeItemPoint(point, database));
}

bool PrimitiveBuilderModel::ReadItemPoint(int itemId, unsigned uniqueId, ODM::DbDatabaseC* database)
{
    return SetItem(itemId, FindItemPoint(uniqueId, database));
}

bool PrimitiveBuilderModel::SetItem(int itemId, const ItemPoint& item)
{
    if (!VERIFY(ItemPointExist(itemId)) || item.uniqueId == 0) {
        return false;
    }
    m_points[static_cast<std::size_t>(itemId - MI_Points)] = item;
    return VERIFY(SetItemVal(itemId, item.name));
}

unsigned PrimitiveBuilderModel::GetLastingId(int itemId) const
{
    const ItemPoint& item = GetItemPoint(itemId);
    const ODM::DbTechnicalPointExtentC records(item.database);
    const ODM::DbTechnicalPointRefC record = records.Find(item.uniqueId);
    if (record.IsNull()) {
        return 0;
    }
    const unsigned point = record->GetAbstractPoint().GetUniqueId();
    // The id of the point itself is given only if looking it up leads back to this very record.
    // Otherwise the id of the record is needed to find the same position again.
    return ABL::FindPlaceOfTap(records.Find(point)) == record ? point : item.uniqueId;
}

void PrimitiveBuilderModel::ReadPointsAgain()
{
    for (int itemId = MI_Points; ItemPointExist(itemId); ++itemId) {
        // A reference into the vector, so SetItemPoint below renews this same slot. The loop adds
        // no points, which keeps the reference valid.
        ItemPoint& slot = m_points[static_cast<std::size_t>(itemId - MI_Points)];
        if (slot.uniqueId == 0) {
            continue;
        }
        const ODM::DbTechnicalPointRefC point = ODM::DbTechnicalPointExtentC(slot.database).Find(slot.uniqueId);
        // A deleted point may still be found in the database with only a status bit set, so
        // finding it isn't enough.
        const bool isThere = !point.IsNull() && (point->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) == 0;
        // SetItemPoint keeps the old point when the new position lacks a height. That would leave
        // outdated coordinates here, so the slot is emptied just as for a deleted point.
        if (!isThere || !SetItemPoint(itemId, ABL::FindPlaceOfTap(point), slot.database)) {
            slot = {};
            VERIFY(SetItemEmpty(itemId));
        }
    }
}

bool PrimitiveBuilderModel::SetItemDistance(int itemId, double distance)
{
    return VERIFY(SetItemVal(itemId, distance));
}

double PrimitiveBuilderModel::GetDistance(int index) const
{
    double distance = 0.0;
    VERIFY(GetItemVal(MI_Distances + index, distance));
    return distance;
}

void PrimitiveBuilderModel::ObserveItems(OBS::ObserverC& observer)
{
    for (int itemId = MI_Points; ItemPointExist(itemId); ++itemId) {
        observer.Attach(GetItemSubject(itemId));
    }
    for (int itemId = MI_Distances; HasItem(itemId); ++itemId) {
        observer.Attach(GetItemSubject(itemId));
    }
    observer.Attach(GetItemSubject(MI_SelectedItemId));
}

}  // namespace PCC
