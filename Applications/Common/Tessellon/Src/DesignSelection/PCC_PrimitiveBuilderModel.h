#pragma once

#include "ABL_JobHelper.h"
#include "GMP_Point3D.h"
#include "GMP_RefCountPtr.h"
#include "GUI_GModel.h"
#include "ODM_DbTechnicalPoint.h"

#include <vector>

namespace OBS {
class ObserverC;
}

namespace PCC {

/// The job point chosen for one input.
struct ItemPoint {
    unsigned uniqueId = 0;  ///< 0 while none is chosen
    ODM::DbDatabaseC* database = nullptr;
    StringC name;
    GMP::RefCountPtrC<GMP::Point3DC> point;
};

/// Where the point is that has this id, or a record with it. Empty without complete coordinates.
ItemPoint FindItemPoint(unsigned uniqueId, ODM::DbDatabaseC* database);

/// The inputs of a primitive builder: job points, distances, and which input is selected.
class PrimitiveBuilderModel : public GUI::GModelC {
public:
    enum ItemT {
        MI_SelectedItemId = 1,
        MI_Points = 2,      ///< the first point; its item holds the point id
        MI_Distances = 50,  ///< the first distance
        MI_Last = 100,
    };

    PrimitiveBuilderModel();

    void SetJob(const ABL::JobHelperC& job) { m_job = job; }
    const ABL::JobHelperC& GetJob() const { return m_job; }

    // Add an item behind those of its kind and give its id.
    int AddPointItem(const StringC& label);
    int AddDistanceItem();

    void SetSelectedItemId(int id);
    int GetSelectedItemId() const;
    /// What the map fills: the point that is selected, or was before a distance.
    int GetPointItemId() const { return m_iPointItemId; }
    /// The point behind it, the first after the last.
    int GetNextItemId() const;

    bool ItemPointExist(int itemId) const;
    // For a point that exists; else std::out_of_range.
    const ItemPoint& GetItemPoint(int itemId) const
    {
        return m_points.at(static_cast<std::size_t>(itemId - MI_Points));
    }
    const StringC& GetItemLabel(int itemId) const { return m_labels.at(static_cast<std::size_t>(itemId - MI_Points)); }
    /// False, and the input keeps its point, for one without complete coordinates.
    bool SetItemPoint(int itemId, const ODM::DbTechnicalPointRefC& point, ODM::DbDatabaseC* database);
    /// The same with what FindItemPoint finds.
    bool ReadItemPoint(int itemId, unsigned uniqueId, ODM::DbDatabaseC* database);
    /// For ReadItemPoint another day. A point outlives its records, but one of them may lie elsewhere than the point.
    unsigned GetLastingId(int itemId) const;

    /// Points may have been corrected or deleted since they were chosen; a deleted one leaves its input empty.
    void ReadPointsAgain();

    bool ItemDistanceExist(int itemId) const { return itemId >= MI_Distances && HasItem(itemId); }
    bool SetItemDistance(int itemId, double distance);
    double GetDistance(int index) const;  ///< from 0; 0.0 when empty

    /// Items added later are not observed.
    void ObserveItems(OBS::ObserverC& observer);

private:
    bool SetItem(int itemId, const ItemPoint& item);

    ABL::JobHelperC m_job;
    std::vector<ItemPoint> m_points;
    int m_iPointItemId = MI_Points;
    std::vector<StringC> m_labels;
};

}  // namespace PCC
