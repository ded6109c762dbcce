/*
 * Keeps a point cloud in memory, with one list of scalar values per point. m_points and m_scalars
 * run in parallel: AddPoint extends both, and the methods that swap or clear scalars keep the two
 * equally long. A scalar is looked up by searching its point's list for the field, where the first
 * match counts. The iterators refer to the cloud's own vectors, so they must not outlive it.
 */
#include "PCC_VectorPointCloud.h"

#include "API_Assert.h"

#include <algorithm>
#include <utility>

namespace PCC {

namespace {

using ScalarListT = std::vector<ScalarValue>;

auto HasField(int field)
{
    return [field](const ScalarValue& scalar) { return scalar.m_iField == field; };
}

/// The first value of the field; null when the point doesn't carry it.
template <class ListT>
auto FindScalar(ListT& scalars, int field)
{
    const auto found = std::find_if(scalars.begin(), scalars.end(), HasField(field));
    return found == scalars.end() ? nullptr : &found->m_dValue;
}

class VectorPointIterator : public PointIteratorI {
public:
    explicit VectorPointIterator(const std::vector<Point>& points) : m_points(points) {}

    void Reset() override { m_uPosition = 0; }
    // Stops one past the last point, where GetCurrent throws; further calls stay there and return
    // false.
    bool Next() override
    {
        m_uPosition = std::min(m_uPosition + 1, m_points.size());
        return m_uPosition < m_points.size();
    }
    const Point& GetCurrent() const override { return m_points.at(m_uPosition); }

private:
    const std::vector<Point>& m_points;
    size_t m_uPosition = 0;
};

// Visits the points that carry the field and passes over the others. The current value is held by
// pointer into a point's list, so call Reset after scalars were added or removed.
class VectorScalarIterator : public ScalarIteratorI {
public:
    VectorScalarIterator(const std::vector<ScalarListT>& scalars, int field) : m_scalars(scalars), m_iField(field)
    {
        Reset();
    }

    void Reset() override
    {
        // m_uNext is the point to search next, not the current one; Next moves from there to the
        // first value.
        m_uNext = 0;
        Next();
    }

    // Walks the whole cloud on each call. A point counts once however often it carries the field,
    // and a stored NOT_SET counts too.
    unsigned GetTotalCount() const override
    {
        return static_cast<unsigned>(std::count_if(m_scalars.begin(), m_scalars.end(), [this](const auto& scalars) {
            return FindScalar(scalars, m_iField) != nullptr;
        }));
    }

    bool Next() override
    {
        m_pValue = nullptr;
        while (m_pValue == nullptr && m_uNext < m_scalars.size()) {
            m_pValue = FindScalar(m_scalars[m_uNext++], m_iField);
        }
        return m_pValue != nullptr;
    }

    double GetValue() const override { return m_pValue != nullptr ? *m_pValue : NOT_SET; }

private:
    const std::vector<ScalarListT>& m_scalars;
    int m_iField;
    size_t m_uNext = 0;
    const double* m_pValue = nullptr;
};

// Values that are not set are passed over, so that the marker isn't negated or shifted into
// something that looks like a measurement.
template <class OperationT>
void ChangeSetValues(std::vector<ScalarListT>& cloud, int field, OperationT operation)
{
    for (auto& scalars : cloud) {
        double* value = FindScalar(scalars, field);
        if (value != nullptr && !IsUndefined(*value)) {
            *value = operation(*value);
        }
    }
}

}  // namespace

void VectorPointCloud::Reserve(unsigned pointCount)
{
    m_points.reserve(pointCount);
    m_scalars.reserve(pointCount);
}

void VectorPointCloud::AddPoint(const Point& point)
{
    m_points.push_back(point);
    m_scalars.emplace_back();
}

unsigned VectorPointCloud::GetPointCount() const
{
    return static_cast<unsigned>(m_points.size());
}

const Point& VectorPointCloud::GetPoint(unsigned index) const
{
    return m_points.at(index);
}

std::unique_ptr<PointIteratorI> VectorPointCloud::CreatePointIterator() const
{
    return std::make_unique<VectorPointIterator>(m_points);
}

// The ids form a list of their own: nothing here ties their number or order to the points.
void VectorPointCloud::AddId(unsigned id)
{
    m_ids.push_back(id);
}

unsigned VectorPointCloud::GetIdCount() const
{
    return static_cast<unsigned>(m_ids.size());
}

unsigned VectorPointCloud::GetId(unsigned index) const
{
    return m_ids.at(index);
}

int VectorPointCloud::FindId(unsigned id) const
{
    const auto found = std::find(m_ids.begin(), m_ids.end(), id);
    return found == m_ids.end() ? -1 : static_cast<int>(found - m_ids.begin());
}

// Appends without looking for an earlier value of the field. A second one stays hidden behind the
// first until RemoveScalarField takes out both.
void VectorPointCloud::AddScalar(unsigned pointIndex, const ScalarValue& scalar)
{
    constexpr std::size_t usualCount = 4;

    if (!VERIFY(pointIndex < m_scalars.size())) {
        return;
    }
    ScalarListT& scalars = m_scalars[pointIndex];
    if (scalars.empty()) {
        scalars.reserve(usualCount);  // a distance and the projected point; clouds are big
    }
    scalars.push_back(scalar);
}

unsigned VectorPointCloud::GetScalarCount(int field) const
{
    return VectorScalarIterator(m_scalars, field).GetTotalCount();
}

double VectorPointCloud::GetScalar(int field, unsigned pointIndex) const
{
    if (!VERIFY(pointIndex < m_scalars.size())) {
        return NOT_SET;
    }
    const double* value = FindScalar(m_scalars[pointIndex], field);
    return value != nullptr ? *value : NOT_SET;
}

// Replaces a value the point already carries; a missing one is reported by VERIFY and not added.
void VectorPointCloud::SetScalar(int field, unsigned pointIndex, double value)
{
    if (!VERIFY(pointIndex < m_scalars.size())) {
        return;
    }
    double* stored = FindScalar(m_scalars[pointIndex], field);
    if (VERIFY(stored != nullptr)) {
        *stored = value;
    }
}

bool VectorPointCloud::HasScalarField(int field) const
{
    return std::any_of(m_scalars.begin(), m_scalars.end(),
                       [field](const auto& scalars) { return FindScalar(scalars, field) != nullptr; });
}

void VectorPointCloud::NegateScalarField(int field)
{
    ChangeSetValues(m_scalars, field, [](double value) { return -value; });
}

void VectorPointCloud::OffsetScalarField(int field, double offset)
{
    ChangeSetValues(m_scalars, field, [offset](double value) { return value + offset; });
}

std::unique_ptr<ScalarIteratorI> VectorPointCloud::CreateScalarIterator(int field) const
{
    return std::make_unique<VectorScalarIterator>(m_scalars, field);
}

void VectorPointCloud::Clear()
{
    m_points.clear();
    m_scalars.clear();
    m_ids.clear();
}

// Empties the lists but keeps one per point, as AddScalar and GetScalar index them by point.
void VectorPointCloud::ClearScalars()
{
    for (auto& scalars : m_scalars) {
        scalars.clear();
    }
}

// Moves the results out without copying and leaves an empty list for each point, so the cloud can
// be filled anew at once.
PointCloudI::ResultsT VectorPointCloud::TakeScalars()
{
    return std::exchange(m_scalars, ResultsT(m_points.size()));
}

void VectorPointCloud::PutBackScalars(ResultsT scalars)
{
    // Results of another point count are dropped, for instance when points were added since
    // TakeScalars; they would no longer match the points by index.
    if (scalars.size() == m_points.size()) {
        m_scalars = std::move(scalars);
    }
}

void VectorPointCloud::RemoveScalarField(int field)
{
    for (auto& scalars : m_scalars) {
        std::erase_if(scalars, HasField(field));
    }
}

}  // namespace PCC
