/*
 * Holds the input for cross sections and the values of the selected point as items that screens
 * can show. The constructor registers the items before it sets any of them, then fills in the
 * defaults. Range and reach are read back from the items, where an empty field leaves the proposed
 * value in place.
 */
#include "PCC_SectionsModel.h"

#include "API_Assert.h"
#include "PCC_AppModel.h"

#include <algorithm>

namespace PCC {
namespace {

using A = AppModel;

// Registering and clearing both go through this list. An item that SetPointValues is to fill must
// stand here as well, or it is neither added nor emptied.
constexpr int POINT_ITEMS[] = {A::MI_Chainage,          A::MI_DistDiff,       A::MI_OffsetHz, A::MI_OffsetVt,
                               A::MI_Easting,           A::MI_Northing,       A::MI_Height,   A::MI_ProjectedEasting,
                               A::MI_ProjectedNorthing, A::MI_ProjectedHeight};

}  // namespace

SectionsModel::SectionsModel()
{
    for (const int item : {MI_SecStartDist, MI_SecEndDist, MI_SecInterval}) {
        VERIFY(AddItem(item, VT_Real));
    }
    VERIFY(AddItem(MI_SecRemoveEmpty, VT_Boolean));
    VERIFY(AddItem(MI_SecCenterline, VT_WString));
    VERIFY(AddItem(MI_SecLayer, VT_WString));
    for (const int item : POINT_ITEMS) {
        VERIFY(AddItem(item, VT_Real));
    }
    SetDefaults();
}

// Centre line and layer are not touched, so they outlast a reset; the values of the selected point
// do not.
void SectionsModel::SetDefaults()
{
    VERIFY(SetItemVal(MI_SecStartDist, 0.0));
    VERIFY(SetItemVal(MI_SecEndDist, 30.0));
    VERIFY(SetItemVal(MI_SecInterval, 10.0));
    VERIFY(SetItemVal(MI_SecRemoveEmpty, true));
    ClearPointValues();
}

void SectionsModel::GetRange(double& start, double& end, double& interval) const
{
    // A field that the user left empty keeps what the caller proposes.
    GetItemVal(MI_SecStartDist, start);
    GetItemVal(MI_SecEndDist, end);
    GetItemVal(MI_SecInterval, interval);
}

double SectionsModel::GetReach() const
{
    constexpr double farthest = 1.0;
    constexpr double rounding = 1e-6;  // or a point halfway between two sections would be in none
    // Stands when the interval is empty, and then leads to the farthest reach: half of 2.0 is 1.0.
    double interval = 2.0 * farthest;
    GetItemVal(MI_SecInterval, interval);
    // An interval of 10 gives 1.0, the upper limit; one of 0.5 gives 0.250001, so neighbouring
    // sections overlap by a hair and leave no gap.
    return std::min(farthest, 0.5 * interval + rounding);
}

void SectionsModel::SetPointValues(const ProjectionData& projection, const Point& point)
{
    const std::pair<int, double> values[] = {{A::MI_DistDiff, projection.Distance},
                                             {A::MI_Easting, point.x},
                                             {A::MI_Northing, point.y},
                                             {A::MI_Height, point.z},
                                             {A::MI_ProjectedEasting, projection.ProjectionX},
                                             {A::MI_ProjectedNorthing, projection.ProjectionY},
                                             {A::MI_ProjectedHeight, projection.ProjectionZ},
                                             {A::MI_Chainage, projection.Chainage},
                                             {A::MI_OffsetHz, projection.OffsetHz},
                                             {A::MI_OffsetVt, projection.OffsetVt}};
    for (const auto& [item, value] : values) {
        if (IsUndefined(value)) {
            // Emptied and not skipped, or the value of the point selected before would remain on
            // the screen.
            SetItemEmpty(item);
        } else {
            SetItemVal(item, value);
        }
    }
}

void SectionsModel::ClearPointValues()
{
    for (const int item : POINT_ITEMS) {
        VERIFY(SetItemEmpty(item));
    }
}

}  // namespace PCC
