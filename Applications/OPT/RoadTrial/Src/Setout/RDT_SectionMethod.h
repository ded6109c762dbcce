#pragma once

#include "GMP_Line.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadSetoutMethod.h"
#include "WP_RoadStringline.h"

#include <optional>

namespace RDT {

/// What the staking of a line and of a slope share: where a line of the design lies across the road.
class SectionMethodC : public WP::RoadSetoutMethodI {
public:
    /// Answers of CalculateDefinedPoint, as those of WP::LayerSetoutMethodC.
    enum AnswerT { DP_Done = 0, DP_NoCentreline = 2, DP_NoChainage = 3, DP_NoNode = 6, DP_Failed = 11 };

    void HandleCutLayerResult() override;

protected:
    /// Undefined where the line is not met. Shifts are in it.
    struct PlaceT {
        RCL::DoubleC m_offset;  ///< from the centreline, positive to the right
        RCL::DoubleC m_height;
    };
    /// A chainage of the centreline with the way across the road there.
    struct StationT {
        GMP::Point3DC m_base;
        RCL::DoubleC m_toTheRight;
    };

    /// The line whose place decides.
    virtual WP::LineRoleT GetLineRole(const WP::ObjectWizardModelC& wizard) const = 0;

    GMP::RefCountPtrC<WP::RoadStringlineC> GetLine() const;
    static GMP::RefCountPtrC<WP::RoadStringlineC> GetCentreline();
    /// Of any point, on the centreline.
    static GMP::RefCountPtrC<RCL::Project3DResultC> FindFoot(const GMP::Point3DC& point);
    /// At the measured point.
    PlaceT GetMeasuredPlace() const;
    /// At the defined chainage; writes MVI_DefTngCtl, MVI_DefDirOff and MVI_DefPntCtl. Nothing, and an answer other
    /// than DP_Done, where the centreline has no such chainage.
    std::optional<StationT> FindDefinedStation(int& answer);
    PlaceT GetPlaceAt(const StationT& station) const;
    /// Of the road, wherever the line is shifted to. Beside one along the middle the user's own side counts.
    bool IsOnTheRight(const PlaceT& line) const;

    static GMP::Point3DC GetPoint(const StationT& station, const RCL::DoubleC& offset);
    void SetDefinedPoint(const GMP::Point3DC& plan, const RCL::DoubleC& height) const;
    void ClearDefinedPoint() const;
    /// The point to stake has this offset at the measured chainage, and lies so far above this height.
    void WriteStakeResults(const RCL::DoubleC& offset, const RCL::DoubleC& height,
                           const RCL::DoubleC& heightDifference) const;

private:
    PlaceT Shift(const PlaceT& place) const;
};

}  // namespace RDT
