#pragma once

#include "PCC_Point.h"

#include <initializer_list>

namespace PCC {

class PointCloudI;
class ReferenceI;

/// What a reference tells about one point. Values that it doesn't compute stay NOT_SET.
struct ProjectionData {
    /// The values as scalar fields of a point cloud.
    enum ScalarT {
        S_Distance = 0,
        S_ProjectionX = 1,
        S_ProjectionY = 2,
        S_ProjectionZ = 3,
        S_DistAlongLine = 4,
        S_DistA = 5,
        S_DistB = 6,
        S_DistC = 7,
        S_Chainage = 8,
        S_OffsetHz = 9,
        S_OffsetVt = 10,
        S_Child = 11,  ///< no value of the record: which part of a composite has answered
    };

    double ProjectionX = NOT_SET;  ///< the nearest point of the reference
    double ProjectionY = NOT_SET;
    double ProjectionZ = NOT_SET;
    double Distance = NOT_SET;       ///< signed; each reference has a positive side
    double DistAlongLine = NOT_SET;  ///< from the start of an axis
    double DistA = NOT_SET;          ///< of the projected point to the sides of a triangle
    double DistB = NOT_SET;
    double DistC = NOT_SET;
    double Chainage = NOT_SET;
    double OffsetHz = NOT_SET;
    double OffsetVt = NOT_SET;

    /// Place of the point in its cloud, -1 until the caller sets it.
    int GetPointIdx() const { return m_iPointIdx; }
    void SetPointIdx(int index) { m_iPointIdx = index; }
    /// The part of a composite that gave the values, else null.
    ReferenceI* GetReference() const { return m_pReference; }
    void SetReference(ReferenceI* reference) { m_pReference = reference; }

    bool IsValid() const { return !IsUndefined(Distance); }
    double GetChainage() const { return Chainage; }

    Point GetProjectedPoint() const { return {ProjectionX, ProjectionY, ProjectionZ}; }
    void SetProjectedPoint(const Point& point);

private:
    int m_iPointIdx = -1;
    ReferenceI* m_pReference = nullptr;
};

using Projection = ProjectionData;

// For ReferenceI::Compare and GetProjection: each kind of reference has its own fields.

/// Appends these values to the scalars of the record's point.
void AppendScalars(PointCloudI* cloud, const ProjectionData& projection, std::initializer_list<int> fields);
ProjectionData ReadScalars(const PointCloudI& cloud, unsigned pointIndex, std::initializer_list<int> fields);

}  // namespace PCC
