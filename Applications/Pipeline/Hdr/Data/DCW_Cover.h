#pragma once

#include "API_Export.h"
#include "GMP_RefCountPtr.h"
#include "GMP_TerrainModel.h"
#include "ODM_DbTechnicalPoint.h"

#include <optional>
#include <vector>

namespace DCW {

class PipelineModelC;

/// The ground over the pipe.
struct GroundT {
    double m_dHeight = GMP::UNDEFINED;  ///< undefined when its point was measured without one
    ODM::DbTechnicalPointRefC m_point;  ///< null for a terrain model
};

/// Finds the height of the ground for each position in the way that the settings name.
class VELLOR_EXPORT CoverReferenceC {
public:
    /// Before the first position: the ground points and the terrain model in use.
    void Read(const PipelineModelC& model);
    /// A point was stored: as ground, or as something else that may have been taken for ground before.
    void Update(const ODM::DbTechnicalPointRefC& point, bool isGround);

    /// Nothing when there is none near the place, which is in the job's grid.
    /// @param pointId of what is measured there: its own ground only where there is no other
    std::optional<GroundT> Find(const PipelineModelC& model, const GMP::Point3DC& place, const StringC& pointId = {});

private:
    struct GroundPointT {
        ODM::DbTechnicalPointRefC m_point;
        StringC m_strPointId;
        GMP::Point3DC m_place;
        bool m_bMeasured;  ///< else a control point
    };
    void ReadGroundPoints(const PipelineModelC& model);
    std::optional<GroundT> FindFixedPoint(const PipelineModelC& model);

    std::vector<GroundPointT> m_groundPoints;  ///< the one measured last at the end
    GMP::RefCountPtrC<GMP::TerrainModelC> m_terrain;

    // Read again when the choice or the job has changed, not for each position.
    StringC m_strFixedPoint;
    unsigned m_uFixedPointRevision = 0;
    std::optional<GroundT> m_fixedPoint;
};

/// Puts the depth of cover of a weld, metres, into its attribute; one that was typed stays. Inside the caller's
/// transaction.
/// @param computed what it may have had before
void ReplaceCover(const PipelineModelC& model, const ODM::DbTechnicalPointRefC& item,
                  const std::vector<double>& computed, double depth);

/// The depths of cover follow the heights of welds and ground points that were corrected since they were measured.
void RenewCovers(PipelineModelC& model);

}  // namespace DCW
