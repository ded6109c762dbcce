/*
 * Declares a cloud that keeps its points, ids and scalar values in its own members. Points and ids
 * are addressed by index, scalars by field and point index. The scalars live in one object apart
 * from the points, so they can be taken out and put back as a whole while the points stay.
 */
#pragma once

#include "PCC_PointCloud.h"

#include <vector>

namespace PCC {

/// A cloud in memory.
class VectorPointCloud : public PointCloudI {
public:
    void Reserve(unsigned pointCount);

    void AddPoint(const Point& point) override;
    unsigned GetPointCount() const override;
    const Point& GetPoint(unsigned index) const override;
    // The caller owns the iterator that it gets.
    std::unique_ptr<PointIteratorI> CreatePointIterator() const override;

    void AddId(unsigned id) override;
    unsigned GetIdCount() const override;
    unsigned GetId(unsigned index) const override;
    int FindId(unsigned id) const override;

    void AddScalar(unsigned pointIndex, const ScalarValue& scalar) override;
    unsigned GetScalarCount(int field) const override;
    double GetScalar(int field, unsigned pointIndex) const override;
    void SetScalar(int field, unsigned pointIndex, double value) override;
    bool HasScalarField(int field) const override;
    void NegateScalarField(int field) override;
    void OffsetScalarField(int field, double offset) override;
    std::unique_ptr<ScalarIteratorI> CreateScalarIterator(int field) const override;

    void Clear() override;
    void ClearScalars() override;
    void RemoveScalarField(int field) override;
    ResultsT TakeScalars() override;
    // Takes its argument by value: a caller that is done with the results can move them in.
    void PutBackScalars(ResultsT scalars) override;

private:
    std::vector<Point> m_points;
    std::vector<unsigned> m_ids;
    ResultsT m_scalars;
};

}  // namespace PCC
