#pragma once

#include "PCC_Point.h"

#include <memory>
#include <vector>

namespace PCC {

/// One value of a point's comparison. The field is one of ProjectionData::S_Distance to S_OffsetVt.
struct ScalarValue {
    int m_iField;
    double m_dValue;
};

/// Starts on the first point; ask an empty cloud for its count before. Valid while the cloud isn't changed.
class PointIteratorI {
public:
    virtual ~PointIteratorI() = default;

    virtual void Reset() = 0;
    /// False past the last point.
    virtual bool Next() = 0;
    virtual const Point& GetCurrent() const = 0;
};

/// The values of one field in the order of the points that carry it. Starts on the first value; valid while the cloud
/// isn't changed. When GetTotalCount isn't 0: GetValue, then Next and GetValue for as long as Next answers true.
class ScalarIteratorI {
public:
    virtual ~ScalarIteratorI() = default;

    virtual void Reset() {}
    virtual unsigned GetTotalCount() const { return 0; }
    virtual bool Next() { return false; }
    virtual double GetValue() const { return NOT_SET; }
};

/// Points with the results of their comparison, and the ids of the job points behind them where there are any.
class PointCloudI {
public:
    virtual ~PointCloudI() = default;

    virtual void AddPoint(const Point& point) = 0;
    virtual unsigned GetPointCount() const = 0;
    virtual const Point& GetPoint(unsigned index) const = 0;
    virtual std::unique_ptr<PointIteratorI> CreatePointIterator() const = 0;

    virtual void AddId(unsigned id) = 0;
    virtual unsigned GetIdCount() const = 0;
    virtual unsigned GetId(unsigned index) const = 0;
    /// The first position, -1 when there is none.
    virtual int FindId(unsigned id) const = 0;

    /// Appends. Where a point has a field twice, everything below works on the first.
    virtual void AddScalar(unsigned pointIndex, const ScalarValue& scalar) = 0;
    /// Number of points that carry the field. Walks through the whole cloud.
    virtual unsigned GetScalarCount(int field) const = 0;
    /// NOT_SET for a point that doesn't carry the field.
    virtual double GetScalar(int field, unsigned pointIndex) const = 0;
    virtual void SetScalar(int field, unsigned pointIndex, double value) = 0;
    virtual bool HasScalarField(int field) const = 0;
    /// These two leave values that are not set as they are.
    virtual void NegateScalarField(int field) = 0;
    virtual void OffsetScalarField(int field, double offset) = 0;
    virtual std::unique_ptr<ScalarIteratorI> CreateScalarIterator(int field) const = 0;

    virtual void Clear() = 0;
    /// Points and ids stay.
    virtual void ClearScalars() = 0;
    virtual void RemoveScalarField(int field) = 0;

    using ResultsT = std::vector<std::vector<ScalarValue>>;  ///< for each point
    /// As ClearScalars, but they can be put back, unless the cloud has another number of points by then.
    virtual ResultsT TakeScalars() = 0;
    virtual void PutBackScalars(ResultsT scalars) = 0;
};

/// False without a cloud, too.
inline bool HasPoints(const PointCloudI* cloud)
{
    return cloud != nullptr && cloud->GetPointCount() > 0;
}

/// Nobody aimed at its points. Those that were measured one by one have ids.
inline bool IsScan(const PointCloudI* cloud)
{
    return HasPoints(cloud) && cloud->GetIdCount() == 0;
}

}  // namespace PCC
