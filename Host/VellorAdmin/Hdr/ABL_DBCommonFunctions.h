#pragma once

#include "API_Export.h"
#include "GMP_Polycurve.h"
#include "ODM_DbFeature.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"

#include <array>
#include <vector>

namespace GMP {
class TerrainModelC;
}

namespace ABL {

enum DeleteResultT { OD_DeleteSuccess = 0, OD_DeleteFailed = 1 };

/// Run inside the caller's transaction or open their own.
class VELLOR_EXPORT DBCommonFunctionsC {
public:
    /// Easting, northing, height of both ends.
    using EdgeT = std::array<double, 6>;

    /// Position in the job's grid. False without plan coordinates or when it does not convert; with `withHeight` 1 also
    /// without height, for callers that test for the largest double and not for NaN.
    static bool GetPoint3dFromTechPointRef(const ODM::DbTechnicalPointRefC& point, GMP::Point3DC& out, int,
                                           int withHeight);
    /// False for an empty position, `out` then stays as it is.
    static bool MapPosition2GeoPoint(const SDI::PositionC& position, GMP::Point3DC& out);

    /// OD_DeleteSuccess, or nothing was deleted. The point's results go with it, its id and code with the last point of
    /// that id. The mean of its id becomes that of the measurements that are left; with a single one it goes too.
    static int DeletePoint(ODM::DbDatabaseC* job, const ODM::DbTechnicalPointRefC& point, bool = true);
    static int DeletePoint(ODM::DbDatabaseC* job, unsigned uniqueId, bool = true);
    /// With its id and code; null when refused.
    static ODM::DbTechnicalPointRefC CopyPoint(ODM::DbDatabaseC* from, ODM::DbDatabaseC* to,
                                               const ODM::DbTechnicalPointRefC& point);
    /// False, after telling the user, for an empty or too long id or one with characters that no id may have.
    static bool IsPointIdUsable(const StringC& id, ODM::DbDatabaseC* job = nullptr);
    static StringC GetPointName(const ODM::DbTechnicalPointRefC& point);

    /// Geometry of the job line with this name; null when there is none.
    static GMP::RefCountPtrC<GMP::PolycurveC> FindLine(ODM::DbDatabaseC* job, const StringC& id);
    /// The line last chosen in the data job; null without a choice.
    static ODM::DbFeatureRefC GetDataJobLine();
    /// Brings a line or area up to date when points that it runs through were edited; true when it changed.
    static bool UpdateFeature(const ODM::DbFeatureRefC& feature, ODM::DbDatabaseC* job);

    // Cuts between two plan points; nothing when the job has none.
    /// @param chosen null for the terrain model in use; edges of another one are black
    static void GetDtmCut(double x1, double y1, double x2, double y2, std::vector<EdgeT>& edges,
                          std::vector<unsigned>& colours, const GMP::TerrainModelC* chosen = nullptr);
    static void GetCadMeshCut(double x1, double y1, double x2, double y2, std::vector<EdgeT>& edges,
                              std::vector<unsigned>& colours);
    static void GetCadLineCrossings(double x1, double y1, double x2, double y2,
                                    std::vector<std::array<double, 3>>& points, std::vector<unsigned>& colours);
};

}  // namespace ABL
