/*
 * Answers which triangle of a terrain lies under a place, how high the ground is there and which
 * triangles lie near a line. Vertices stand as x, y, z in one flat array, and three corner numbers
 * make a triangle. BuildIndex sorts the usable triangles into square cells, and the searches then
 * look only into the cells concerned. The index depends on both arrays, so it has to be rebuilt
 * after each change to them, as the constructor, Move and Read do.
 */
#include "GMP_TerrainModel.h"

#include "GMP_Extent.h"
#include "GMP_GeometryRecord.h"
#include "GMP_Movement.h"

#include <algorithm>

namespace GMP {

// The points are copied even when the triangle is invalid; only the result tells whether they may
// be used.
bool TriangleC::GetVertices(Point3DC vertices[3]) const
{
    std::ranges::copy(m_vertices, vertices);
    return m_bValid;
}

TerrainModelC::TerrainModelC(const std::vector<double>& coordinates, const std::vector<unsigned>& corners)
    : m_coordinates(coordinates), m_corners(corners)
{
    BuildIndex();
}

// The triangle number must be below GetTriangleCount. The corner's range is tested first, because
// GetVertex may read the coordinates only after that. An undefined height is let through, as plan
// searches do without it.
bool TerrainModelC::HasVertices(unsigned triangle) const
{
    for (unsigned corner = 3 * triangle; corner < 3 * triangle + 3; ++corner) {
        if (m_corners[corner] >= m_coordinates.size() / 3 || IsNAN(GetVertex(corner)[0]) ||
            IsNAN(GetVertex(corner)[1])) {
            return false;
        }
    }
    return true;
}

// Leaves the output untouched when it returns false.
bool TerrainModelC::GetTriangle(unsigned index, TriangleC& triangle) const
{
    if (index >= GetTriangleCount() || !HasVertices(index)) {
        return false;
    }
    const auto getPoint = [this, index](unsigned corner) {
        const double* vertex = GetVertex(3 * index + corner);
        return Point3DC(vertex[0], vertex[1], vertex[2]);
    };
    triangle = TriangleC(getPoint(0), getPoint(1), getPoint(2));
    return true;
}

// A place on an edge gives zero there and counts for neither side, so two neighbours both cover
// their common edge. For corners (0,0), (4,0), (0,4) the place (1,1) gives 4, 8 and 4: covered.
// The three values add up to twice the triangle's area, so on a flat one they are all zero or of
// both signs.
bool TerrainModelC::Covers(unsigned triangle, double x, double y) const
{
    // On the same side of all three edges, whichever way round the corners go.
    bool hasLeft = false;
    bool hasRight = false;
    for (unsigned i = 0; i < 3; ++i) {
        const double* a = GetVertex(3 * triangle + i);
        const double* b = GetVertex(3 * triangle + (i + 1) % 3);
        const double side = (b[0] - a[0]) * (y - a[1]) - (b[1] - a[1]) * (x - a[0]);
        hasLeft = hasLeft || side > 0.0;
        hasRight = hasRight || side < 0.0;
    }
    return hasLeft != hasRight;  // neither: the triangle is flat and covers nothing
}

// Goes over the triangles three times: for extent and cell size, to count the entries of each
// cell, and to fill them in. Without a usable triangle both arrays stay empty, which the searches
// take as "nothing here".
void TerrainModelC::BuildIndex()
{
    m_cellStarts.clear();
    m_cellTriangles.clear();
    const auto getBox = [this](unsigned triangle) {
        ExtentC box;
        for (unsigned corner = 3 * triangle; corner < 3 * triangle + 3; ++corner) {
            box.Add(GetVertex(corner)[0], GetVertex(corner)[1], UNDEFINED);
        }
        return box;
    };
    // Of the triangles: one unused vertex at the origin would put all of them into the same cell.
    ExtentC extent;
    double boxes = 0.0;
    for (unsigned triangle = 0; triangle < GetTriangleCount(); ++triangle) {
        if (HasVertices(triangle)) {
            const ExtentC box = getBox(triangle);
            extent.Add(box);
            boxes += (box.GetMax(0) - box.GetMin(0)) * (box.GetMax(1) - box.GetMin(1));
        }
    }
    if (extent.IsEmpty()) {
        return;
    }
    // By area, 200 triangles on 100 x 100 m get cells of sqrt(10000 * 2 / 200) = 10 m. The other
    // bounds keep a side to about 20000 cells and the cell size above zero when all corners
    // coincide.
    constexpr double trianglesForACell = 2.0;
    const double width = extent.GetMax(0) - extent.GetMin(0);
    const double height = extent.GetMax(1) - extent.GetMin(1);
    m_dLeft = extent.GetMin(0);
    m_dBottom = extent.GetMin(1);
    // Cells smaller than the usual triangle would hold long ones thousands of times.
    m_dCell = std::max({std::sqrt(width * height * trianglesForACell / GetTriangleCount()),
                        std::sqrt(boxes / GetTriangleCount()), std::max(width, height) / 20000.0, 1e-6});
    // One more than the quotient, so that the right border has a column: 100 m in cells of 10 m
    // ends in column 10, the eleventh.
    m_iColumns = static_cast<int>(width / m_dCell) + 1;
    m_iRows = static_cast<int>(height / m_dCell) + 1;

    // Visits the cells that the triangle's box touches, not just those under the triangle. No
    // clamping is needed, as each box lies within the extent that sized the grid.
    const auto forEachCell = [&](unsigned triangle, auto&& visit) {
        const ExtentC box = getBox(triangle);
        const int right = static_cast<int>((box.GetMax(0) - m_dLeft) / m_dCell);
        const int top = static_cast<int>((box.GetMax(1) - m_dBottom) / m_dCell);
        for (int row = static_cast<int>((box.GetMin(1) - m_dBottom) / m_dCell); row <= top; ++row) {
            for (int column = static_cast<int>((box.GetMin(0) - m_dLeft) / m_dCell); column <= right; ++column) {
                visit(static_cast<std::size_t>(row) * m_iColumns + column);
            }
        }
    };
    // One entry more than there are cells. Counts go one place further on, so after summing, a
    // cell's triangles run from its own entry up to the next: counts 2, 0, 3 become starts 0, 2,
    // 2, 5.
    m_cellStarts.assign(static_cast<std::size_t>(m_iColumns) * m_iRows + 1, 0);
    for (unsigned triangle = 0; triangle < GetTriangleCount(); ++triangle) {
        if (HasVertices(triangle)) {
            forEachCell(triangle, [this](std::size_t cell) { ++m_cellStarts[cell + 1]; });
        }
    }
    for (std::size_t cell = 1; cell < m_cellStarts.size(); ++cell) {
        m_cellStarts[cell] += m_cellStarts[cell - 1];
    }
    m_cellTriangles.resize(m_cellStarts.back());
    // A copy that moves on while the cells fill up; m_cellStarts itself must keep the starts. This
    // pass has to visit the same triangles and cells as the counting pass, or the entries would
    // not fit.
    std::vector<unsigned> next(m_cellStarts.begin(), m_cellStarts.end() - 1);
    for (unsigned triangle = 0; triangle < GetTriangleCount(); ++triangle) {
        if (HasVertices(triangle)) {
            forEachCell(triangle, [&](std::size_t cell) { m_cellTriangles[next[cell]++] = triangle; });
        }
    }
}

// A valid start is tried before the grid, which pays when successive places lie close together; a
// negative one means no hint. On a common edge the hint can decide which neighbour is returned.
// The result is -1 where no triangle covers the place.
int TerrainModelC::FindTriangle(double x, double y, int start) const
{
    if (start >= 0 && static_cast<unsigned>(start) < GetTriangleCount() && HasVertices(static_cast<unsigned>(start)) &&
        Covers(static_cast<unsigned>(start), x, y)) {
        return start;
    }
    const double column = (x - m_dLeft) / m_dCell;
    const double row = (y - m_dBottom) / m_dCell;
    // Written as a negated "inside", so that NaN is refused as well, before the conversion to
    // whole cells.
    if (m_cellStarts.empty() || !(column >= 0.0 && column < m_iColumns && row >= 0.0 && row < m_iRows)) {
        return -1;
    }
    const std::size_t cell = static_cast<std::size_t>(row) * m_iColumns + static_cast<std::size_t>(column);
    // Being listed in a cell only means that the box touches it, hence the exact test.
    for (unsigned i = m_cellStarts[cell]; i < m_cellStarts[cell + 1]; ++i) {
        if (Covers(m_cellTriangles[i], x, y)) {
            return static_cast<int>(m_cellTriangles[i]);
        }
    }
    return -1;
}

// Returns candidates in ascending order, each once: a triangle from a touched cell need not meet
// the line itself.
std::vector<unsigned> TerrainModelC::FindTrianglesAlong(double x1, double y1, double x2, double y2) const
{
    struct CellPlaceT {
        double column;
        double row;
    };
    CellPlaceT from{(x1 - m_dLeft) / m_dCell, (y1 - m_dBottom) / m_dCell};
    CellPlaceT to{(x2 - m_dLeft) / m_dCell, (y2 - m_dBottom) / m_dCell};
    // The loop below climbs through the rows, so the lower end has to come first.
    if (from.row > to.row) {
        std::swap(from, to);
    }
    // One NaN or infinite coordinate is enough to make the sum non-finite.
    if (m_cellStarts.empty() || !std::isfinite(from.column + from.row + to.column + to.row)) {
        return {};
    }
    const double rise = to.row - from.row;
    const auto getColumn = [&](double row) {
        return rise > 0.0 ? std::lerp(from.column, to.column, std::clamp((row - from.row) / rise, 0.0, 1.0))
                          : from.column;
    };
    constexpr double margin = 1e-6;  // in cells: a place on their border counts for both
    // Clamped before the conversion, as a double beyond the range of int has no defined result.
    // The values -1 and count stand for outside and are cut off by the loops' limits.
    const auto toCell = [](double place, int count) { return static_cast<int>(std::clamp(place, -1.0, 1.0 * count)); };

    std::vector<unsigned> found;
    const int lastRow = std::min(toCell(std::floor(to.row + margin), m_iRows), m_iRows - 1);
    for (int row = std::max(toCell(std::floor(from.row - margin), m_iRows), 0); row <= lastRow; ++row) {
        // Columns where the line enters and leaves this row. From column 0.5, row 0.5 to column
        // 4.5, row 2.5 it enters row 1 at 1.5 and leaves it at 3.5, so columns 1 to 3 are read. A
        // level line spans both ends at once.
        const double enters = getColumn(row - margin);
        const double leaves = rise > 0.0 ? getColumn(row + 1 + margin) : to.column;
        // Both arguments need names, because std::minmax returns references to them.
        const auto [left, right] = std::minmax(enters, leaves);
        const int lastColumn = std::min(toCell(std::floor(right + margin), m_iColumns), m_iColumns - 1);
        for (int column = std::max(toCell(std::floor(left - margin), m_iColumns), 0); column <= lastColumn; ++column) {
            const std::size_t cell = static_cast<std::size_t>(row) * m_iColumns + column;
            found.insert(found.end(), m_cellTriangles.begin() + m_cellStarts[cell],
                         m_cellTriangles.begin() + m_cellStarts[cell + 1]);
        }
    }
    std::ranges::sort(found);
    found.erase(std::unique(found.begin(), found.end()), found.end());
    return found;
}

// Interpolates linearly between the corners. With heights 10, 14, 18 at (0,0), (4,0), (0,4), the
// place (1,1) has shares of 0.25 for b and c, hence 10 + 1 + 2 = 13.
bool TerrainModelC::GetHeight(double x, double y, double& height) const
{
    const int triangle = FindTriangle(x, y);
    if (triangle < 0) {
        return false;
    }
    const auto first = static_cast<unsigned>(3 * triangle);
    const double* a = GetVertex(first);
    const double* b = GetVertex(first + 1);
    const double* c = GetVertex(first + 2);
    const double area = (b[0] - a[0]) * (c[1] - a[1]) - (c[0] - a[0]) * (b[1] - a[1]);
    const double shareB = ((x - a[0]) * (c[1] - a[1]) - (c[0] - a[0]) * (y - a[1])) / area;
    const double shareC = ((b[0] - a[0]) * (y - a[1]) - (x - a[0]) * (b[1] - a[1])) / area;
    const double found = a[2] + shareB * (b[2] - a[2]) + shareC * (c[2] - a[2]);
    // A corner may have no height, which shows only here; the caller's value then stays as it was.
    if (!std::isfinite(found)) {
        return false;
    }
    height = found;
    return true;
}

void TerrainModelC::Clear()
{
    *this = TerrainModelC();
}

// Any movement will do, since the vertices move one by one and there is no shape to keep.
bool TerrainModelC::Move(const MovementT& movement)
{
    for (std::size_t i = 0; i + 2 < m_coordinates.size(); i += 3) {
        Point3DC point(m_coordinates[i], m_coordinates[i + 1], m_coordinates[i + 2]);
        movement.Apply(point);
        m_coordinates[i] = point.GetX();
        m_coordinates[i + 1] = point.GetY();
        m_coordinates[i + 2] = point.GetZ();
    }
    BuildIndex();
    return true;
}

// Counts unused vertices too, unlike the extent in BuildIndex.
void TerrainModelC::AddTo(ExtentC& extent) const
{
    for (std::size_t i = 0; i + 2 < m_coordinates.size(); i += 3) {
        extent.Add(m_coordinates[i], m_coordinates[i + 1], m_coordinates[i + 2]);
    }
}

// The counts are of numbers, not of points or triangles: one triangle with its own vertices stores
// 9 and 3. The index is left out, as Read builds it anew.
void TerrainModelC::Write(GeometryRecordC& record) const
{
    record.WriteValue(static_cast<unsigned>(m_coordinates.size()));
    record.WriteValue(static_cast<unsigned>(m_corners.size()));
    record.Write(m_coordinates.data(), static_cast<unsigned>(m_coordinates.size() * sizeof(double)));
    record.Write(m_corners.data(), static_cast<unsigned>(m_corners.size() * sizeof(unsigned)));
}

bool TerrainModelC::Read(GeometryRecordC& record)
{
    unsigned coordinates = 0;
    unsigned corners = 0;
    // Compared with the record's length before anything is allocated, so a damaged count cannot
    // ask for a huge array. Corner numbers are not checked here; HasVertices passes over triangles
    // that point beyond the vertices.
    if (!record.ReadValue(coordinates) || !record.ReadValue(corners) || coordinates % 3 != 0 || corners % 3 != 0 ||
        std::size_t{coordinates} * sizeof(double) + std::size_t{corners} * sizeof(unsigned) > record.GetLength()) {
        return false;
    }
    m_coordinates.resize(coordinates);
    m_corners.resize(corners);
    if (!record.Read(m_coordinates.data(), static_cast<unsigned>(coordinates * sizeof(double))) ||
        !record.Read(m_corners.data(), static_cast<unsigned>(corners * sizeof(unsigned)))) {
        return false;
    }
    BuildIndex();
    return true;
}

}  // namespace GMP
