#pragma once

#include "API_Export.h"
#include "ODM_DbGenericResultAccessor.h"
#include "ODM_DbTechnicalPoint.h"

#include <optional>
#include <vector>

namespace DCW {

/// Where a point lay when it was measured. What was not known is missing.
struct LineResultsT {
    std::optional<double> m_chainage;
    std::optional<double> m_offset;  ///< positive to the right of growing chainages
    std::optional<double> m_designHeight;
    std::optional<double> m_heightDifference;  ///< positive above the design
};

namespace ACS {

/// The record of a point of the pipeline.
class VELLOR_EXPORT DbPointResultAccessorC : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "PipelineDbPointResult"; }

    std::optional<double> GetChainage() const { return Get("_Chainage"); }
    std::optional<double> GetOffset() const { return Get("_Offset"); }
    std::optional<double> GetHeightDiff() const { return Get("_HeightDiff"); }
    std::optional<double> GetDepthOfCover() const { return Get("_DepthOfCover"); }
    std::optional<double> GetGroundHeight() const { return Get("_CoverRefHeight"); }
    ODM::DbTechnicalPointRefC GetGround() const { return GetPointValue("_CoverRefTP"); }

    void SetLineResults(const LineResultsT& results);
    /// @param ground the point that gave the height; null for a terrain model
    void SetCover(double groundHeight, double depth, const ODM::DbTechnicalPointRefC& ground);

    // Of the bend that the point belongs to; empty for none.
    StringC GetBendItemID() const;
    void SetBendItemID(const StringC& itemId);

private:
    std::optional<double> Get(const char* key) const;
};

/// How a run was measured, once for each.
class VELLOR_EXPORT DbApplSettingsAccessorC : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "PipelineApplSettings"; }
    void InitDefaults() override;

    void SetMethod(const char* method) { SetValue("_Method", method); }
    void SetRefLineID(const StringC& name) { SetValue("_RefLineID", name); }
    void SetCtrlJobName(const StringC& name) { SetValue("_CtrlJobName", name); }
    void SetDesignHtSource(const char* source) { SetValue("_DesignHtSource", source); }
    void SetRefChainage(double chainage) { SetValue("_RefChainage", chainage); }
};

}  // namespace ACS

/// The points with one of these codes, in the order of storing. Of several measurements of a point their mean counts,
/// or the newest. Throws ODM::DbErrorC.
std::vector<ODM::DbTechnicalPointC::ListedT> FindPointsOfCodes(ODM::DbDatabaseC* job,
                                                               const std::vector<StringC>& codes);

/// What was stored when the point was measured; nothing when the pipeline has never measured it. For a mean that has
/// none for its present place the newest measurement counts, and for an item at the place of another point that one.
/// Throws ODM::DbErrorC.
VELLOR_EXPORT std::optional<ACS::DbPointResultAccessorC> FindPointRecord(const ODM::DbTechnicalPointRefC& point);

/// All that were computed for a point, each time that it was measured. Throws ODM::DbErrorC.
std::vector<double> FindDepthsOfCover(const ODM::DbTechnicalPointRefC& point);

/// Alone or with others. Throws ODM::DbErrorC.
bool IsMeasuredForBend(const ODM::DbTechnicalPointRefC& point);

// Inside the caller's transaction.

VELLOR_EXPORT void DeletePointRecords(const ODM::DbTechnicalPointRefC& point);  ///< its own
/// What is known of a point's place, for an item there. It outlasts the point.
VELLOR_EXPORT void CopyPointRecord(const ODM::DbTechnicalPointRefC& from, const ODM::DbTechnicalPointRefC& to);

/// Of that record; empty when other coordinates were typed since.
VELLOR_EXPORT LineResultsT ReadLineResults(const ODM::DbTechnicalPointRefC& point);

}  // namespace DCW
