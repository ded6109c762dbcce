/*
 * Checks a triangle terrain model and a file of geometry records against inputs small enough to
 * work out by hand. The terrain test builds one grid with deliberate defects and puts point,
 * height and line queries to it, using the point search to cross-check the line search. The file
 * test writes two records, reads them back in order, then shortens the file and expects it to be
 * refused.
 */
#include "GMP_GeometryFile.h"
#include "GMP_Line.h"
#include "GMP_TerrainModel.h"
#include "GMP_Undefined.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <filesystem>

namespace {

using namespace GMP;

TEST(TerrainModel, FindsHeightsAndHoles)
{
    // A slope of 1 : 10 towards the east, 20 by 20 squares of 5 m, with one square missing.
    std::vector<double> coordinates;
    std::vector<unsigned> corners{0, 1, 2};  // three vertices on a line cover nothing
    for (unsigned row = 0; row <= 20; ++row) {
        for (unsigned column = 0; column <= 20; ++column) {
            coordinates.insert(coordinates.end(), {600000.0 + 5 * column, 5200000.0 + 5 * row, 100.0 + 0.5 * column});
        }
    }
    for (unsigned row = 0; row < 20; ++row) {
        for (unsigned column = 0; column < 20; ++column) {
            // A row has 21 vertices, so +1 is the eastern neighbour, +21 the northern and +22 the
            // one across the diagonal. Row 3, column 4 would start at 67 and use 68, 89 and 88.
            const unsigned first = row * 21 + column;
            if (row != 3 || column != 4) {
                corners.insert(corners.end(), {first, first + 1, first + 22, first, first + 22, first + 21});
            }
        }
    }
    corners.insert(corners.end(), {0, 1, 99999});  // a vertex that is not there
    const TerrainModelC model(coordinates, corners);

    double height = 7;
    EXPECT_TRUE(model.GetHeight(600012.5, 5200061.0, height));
    // 12.5 m east at 1 : 10 is 1.25 above the 100 of the western edge.
    EXPECT_NEAR(height, 101.25, 1e-9);
    EXPECT_TRUE(model.GetHeight(600012.0, 5200000.0, height)) << "behind the triangle without area";
    EXPECT_FALSE(model.GetHeight(600022.5, 5200017.5, height)) << "the hole";
    EXPECT_EQ(model.FindTriangle(599999, 5200000), -1);
    EXPECT_EQ(model.FindTriangle(UNDEFINED, 0), -1);
    // Both triangles of the last square share this corner, so either index would be a correct
    // answer.
    const int triangle = model.FindTriangle(600100, 5200100);
    EXPECT_GE(triangle, 0) << "the last corner";
    EXPECT_EQ(model.FindTriangle(600099.95, 5200099.9, triangle), triangle);
    // From end to end, across the hole, along a border between squares, and beside the terrain.
    for (const auto& [x1, y1, x2, y2, most] : std::vector<std::array<double, 5>>{{-50, 120, 130, -10, 300},
                                                                                 {12, 99, 13, 1, 150},
                                                                                 {2, 17.5, 97, 17.5, 150},
                                                                                 {0, 50, 100, 50, 200},
                                                                                 {-9, 0, -9, 100, 0}}) {
        const auto along = model.FindTrianglesAlong(600000 + x1, 5200000 + y1, 600000 + x2, 5200000 + y2);
        EXPECT_LE(along.size(), most);
        // With less_equal equal neighbours count as unsorted, so this also rules out duplicates.
        EXPECT_TRUE(std::ranges::is_sorted(along, std::less_equal()));
        for (double part = 0.0; part <= 1.0; part += 0.001) {
            const int met = model.FindTriangle(600000 + std::lerp(x1, x2, part), 5200000 + std::lerp(y1, y2, part));
            // Samples in the hole or outside give -1 and are skipped; the test for it must precede
            // the cast to unsigned.
            EXPECT_TRUE(met < 0 || std::ranges::binary_search(along, static_cast<unsigned>(met))) << x1 << " " << part;
        }
    }
    TriangleC missing;
    // The triangle with vertex 99999 was added last and still counts: had it been dropped, this
    // index would belong to a sound one.
    EXPECT_FALSE(model.GetTriangle(model.GetTriangleCount() - 1, missing));
}

TEST(GeometryFile, RefusesWhatWasCut)
{
    const TST::TempFolderC folder;
    const std::filesystem::path path = folder.GetPath() / "zones.dat";
    // Declared after the folder, so destroyed before it, even when an ASSERT ends the test early.
    GeometryFileC file;
    ASSERT_TRUE(file.Open(StringC(path.string())));
    EXPECT_FALSE(file.OpenRecords()) << "nothing in it yet";
    const int field = 5;
    ASSERT_TRUE(file.AddRecord(3, LineC({1, 2, 3}, {4, 5, 6}), &field, sizeof field));
    ASSERT_TRUE(file.AddRecord(4, "ab", 2));
    ASSERT_TRUE(file.OpenRecords());
    GeometryRecordC record;
    ASSERT_TRUE(file.GetNextRecord(record));
    LineC line;
    int read = 0;
    // The line is loaded before the value because the extra bytes follow the geometry.
    EXPECT_TRUE(record.GetKind() == 3 && line.Load(record) == S_OK && record.ReadValue(read) && read == field);
    ASSERT_TRUE(file.GetNextRecord(record));
    EXPECT_FALSE(file.GetNextRecord(record));
    file.Close();

    // One byte less is enough: Open still succeeds, but OpenRecords refuses the whole file, not
    // just its last record.
    std::filesystem::resize_file(path, std::filesystem::file_size(path) - 1);
    EXPECT_TRUE(file.Open(StringC(path.string())));
    EXPECT_FALSE(file.OpenRecords());
}

}  // namespace
