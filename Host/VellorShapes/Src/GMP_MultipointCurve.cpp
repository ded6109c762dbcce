/*
 * Treats a row of straight pieces as one curve and, apart from that, thickens a list of points
 * into a smooth spline. GetVertex numbers the start, the points in m_between and the end as one
 * row, so length, place, foot and extent walk the same n + 1 pieces for n points between.
 * Distances along are plan distances; heights take no part in them. InterpolateCurve uses no state
 * of the class: it runs GetSplinePoint over four neighbouring points at a time and doubles the
 * number of steps until the chords fit the tolerance.
 */
#include "GMP_MultipointCurve.h"

#include "GMP_Extent.h"
#include "GMP_GeometryRecord.h"
#include "GMP_Movement.h"

#include <algorithm>
#include <array>

namespace GMP {

// Clearing comes first, so a refused call leaves the curve empty and not with its earlier
// geometry.
HRESULT MultipointCurveC::Create(const Point3DC& from, const Point3DC& to)
{
    Clear();
    if (from.IsEmpty() || to.IsEmpty()) {
        return E_UNEXPECTED;
    }
    m_from = from;
    m_to = to;
    return S_OK;
}

HRESULT MultipointCurveC::AddPoint(const Point3DC& point)
{
    if (point.IsEmpty()) {
        return E_UNEXPECTED;
    }
    m_between.push_back(point);
    return S_OK;
}

HRESULT MultipointCurveC::GetPoint(unsigned index, Point3DC& point) const
{
    if (index >= m_between.size()) {
        return E_UNEXPECTED;
    }
    point = m_between[index];
    return S_OK;
}

void MultipointCurveC::Clear()
{
    SegmentC::Clear();
    m_between.clear();
}

// With two points between, 0 is the start, 1 and 2 are those points, and 3 or more gives the end.
// The index is not checked further, so loops over pieces must stop at m_between.size().
const Point3DC& MultipointCurveC::GetVertex(std::size_t index) const
{
    return index == 0 ? m_from : index <= m_between.size() ? m_between[index - 1] : m_to;
}

double MultipointCurveC::GetLength() const
{
    double length = 0.0;
    for (std::size_t i = 0; i <= m_between.size(); ++i) {
        length += PlanDistance(GetVertex(i), GetVertex(i + 1));
    }
    return length;
}

// Walks the pieces and takes off their lengths until the rest fits. With pieces of 3 and 4, 5 lies
// 2 into the second. A negative value stays on the first piece with length and 9 runs 6 along the
// second, so both ends go on straight.
PlaceT MultipointCurveC::GetPlace(double along) const
{
    std::size_t piece = 0;
    double alongPiece = along;
    for (std::size_t i = 0; i <= m_between.size(); ++i) {
        const double length = PlanDistance(GetVertex(i), GetVertex(i + 1));
        if (length == 0.0) {
            continue;  // a double vertex has no direction
        }
        // Remembered before the length is taken off, so that a value past the end still has the
        // last piece with length and its distance from that piece's start.
        piece = i;
        alongPiece = along;
        if (along <= length) {
            break;
        }
        along -= length;
    }
    const Point3DC& from = GetVertex(piece);
    const Point3DC& to = GetVertex(piece + 1);
    const double direction = std::atan2(to.GetY() - from.GetY(), to.GetX() - from.GetX());
    return {from.GetX() + alongPiece * std::cos(direction), from.GetY() + alongPiece * std::sin(direction), direction};
}

// Finds the nearest place piece by piece and returns its distance from the start of the curve. On
// a tie the earlier piece wins, since only a smaller distance replaces the best.
double MultipointCurveC::FindFoot(double x, double y) const
{
    double best = 0.0;
    double nearest = std::numeric_limits<double>::infinity();
    double start = 0.0;
    for (std::size_t i = 0; i <= m_between.size(); ++i) {
        const Point3DC& from = GetVertex(i);
        const Point3DC& to = GetVertex(i + 1);
        const double length = PlanDistance(from, to);
        if (length > 0.0) {
            const double dx = (to.GetX() - from.GetX()) / length;
            const double dy = (to.GetY() - from.GetY()) / length;
            const double along = (x - from.GetX()) * dx + (y - from.GetY()) * dy;
            // Only the first and the last piece go on beyond their ends.
            const double inside = std::clamp(along, i == 0 ? std::min(along, 0.0) : 0.0,
                                             i == m_between.size() ? std::max(along, length) : length);
            const double distance = std::hypot(x - from.GetX() - inside * dx, y - from.GetY() - inside * dy);
            if (distance < nearest) {
                nearest = distance;
                best = start + inside;
            }
        }
        start += length;
    }
    return best;
}

bool MultipointCurveC::Move(const MovementT& movement)
{
    for (Point3DC& point : m_between) {
        movement.Apply(point);
    }
    return SegmentC::Move(movement);
}

// The pieces are straight, so the vertices alone bound the curve; SegmentC's search for bends is
// not needed.
void MultipointCurveC::AddTo(ExtentC& extent) const
{
    for (std::size_t i = 0; i <= m_between.size() + 1; ++i) {
        GetVertex(i).AddTo(extent);
    }
}

void MultipointCurveC::Write(GeometryRecordC& record) const
{
    SegmentC::Write(record);
    record.WriteValue(static_cast<unsigned>(m_between.size()));
    for (const Point3DC& point : m_between) {
        point.Write(record);
    }
}

// Takes the values in the order of Write: ends, count, points. A failure half way leaves the
// points read so far in the curve.
bool MultipointCurveC::Read(GeometryRecordC& record)
{
    unsigned count = 0;
    if (!SegmentC::Read(record) || !record.ReadValue(count)) {
        return false;
    }
    m_between.clear();
    for (unsigned i = 0; i < count; ++i) {
        if (!m_between.emplace_back().Read(record)) {
            return false;
        }
    }
    return true;
}

namespace {

using SpaceT = std::array<double, 3>;

SpaceT ToSpace(const Point3DC& point)
{
    return {point.GetX(), point.GetY(), point.GetZ()};
}

/// Point of the piece between b and c of a centripetal spline through a, b, c, d.
SpaceT GetSplinePoint(const SpaceT (&p)[4], double share)
{
    // Knots lie apart by the square root of the distance. For x = 0, 1, 5, 6 they are 0, 1, 3, 4,
    // and share 0.5 means knot 2, which gives x = 3. The minimum step of 1e-6 keeps double points
    // from causing a division by zero. A missing height leaves the distance to the plan and makes
    // only the resulting height undefined.
    double t[4] = {};
    for (int i = 1; i < 4; ++i) {
        const double rise = p[i][2] - p[i - 1][2];
        const double distance = std::hypot(p[i][0] - p[i - 1][0], p[i][1] - p[i - 1][1], IsNAN(rise) ? 0.0 : rise);
        t[i] = t[i - 1] + std::max(std::sqrt(distance), 1e-6);
    }
    const double at = t[1] + share * (t[2] - t[1]);
    SpaceT result;
    for (std::size_t axis = 0; axis < 3; ++axis) {
        const auto mix = [&](double from, double to, double a, double b) {
            return (a * (to - at) + b * (at - from)) / (to - from);
        };
        // Three straight blends between neighbours are blended twice more. At share 0 the result
        // is p[1] and at share 1 it is p[2], so the spline passes through the given points.
        const double a1 = mix(t[0], t[1], p[0][axis], p[1][axis]);
        const double a2 = mix(t[1], t[2], p[1][axis], p[2][axis]);
        const double a3 = mix(t[2], t[3], p[2][axis], p[3][axis]);
        result[axis] = mix(t[1], t[2], mix(t[0], t[2], a1, a2), mix(t[1], t[3], a2, a3));
    }
    return result;
}

}  // namespace

// Fills out with the points after in[0], which is itself left out. Two points give just the second
// one. On false, out may hold part of the curve.
bool InterpolateCurve(const std::vector<Point3DC>& in, double tolerance, unsigned maximum, std::vector<Point3DC>& out)
{
    out.clear();
    if (in.size() < 2) {
        return false;
    }
    for (std::size_t i = 0; i + 1 < in.size(); ++i) {
        // Beyond the ends the curve is thought to go on as it began.
        SpaceT p[4] = {ToSpace(in[i > 0 ? i - 1 : 0]), ToSpace(in[i]), ToSpace(in[i + 1]),
                       ToSpace(in[std::min(i + 2, in.size() - 1)])};
        for (std::size_t axis = 0; axis < 3; ++axis) {
            if (i == 0) {
                p[0][axis] = 2.0 * p[1][axis] - p[2][axis];
            }
            if (i + 2 == in.size()) {
                p[3][axis] = 2.0 * p[2][axis] - p[1][axis];
            }
        }
        int pieces = 1;
        if (in.size() > 2) {
            // Largest gap between the middle of a chord and the spline at half its parameter step.
            // Without heights the gap is measured in plan.
            const auto getSag = [&p](int count) {
                double sag = 0.0;
                for (int piece = 0; piece < count; ++piece) {
                    const SpaceT a = GetSplinePoint(p, double(piece) / count);
                    const SpaceT b = GetSplinePoint(p, (piece + 0.5) / count);
                    const SpaceT c = GetSplinePoint(p, (piece + 1.0) / count);
                    const double rise = b[2] - (a[2] + c[2]) / 2.0;
                    sag = std::max(sag, std::hypot(b[0] - (a[0] + c[0]) / 2.0, b[1] - (a[1] + c[1]) / 2.0,
                                                   IsNAN(rise) ? 0.0 : rise));
                }
                return sag;
            };
            while (getSag(pieces) > tolerance) {
                pieces *= 2;
                // This interval adds as many points as it has pieces. The limit also ends the
                // doubling when the tolerance cannot be reached.
                if (out.size() + static_cast<std::size_t>(pieces) > maximum) {
                    return false;
                }
            }
        }
        for (int piece = 1; piece < pieces; ++piece) {
            const SpaceT point = GetSplinePoint(p, double(piece) / pieces);
            out.emplace_back(point[0], point[1], point[2]);
        }
        out.push_back(in[i + 1]);
        // The check above runs only when pieces are doubled; this one covers intervals left in one
        // piece.
        if (out.size() > maximum) {
            return false;
        }
    }
    return true;
}

}  // namespace GMP
