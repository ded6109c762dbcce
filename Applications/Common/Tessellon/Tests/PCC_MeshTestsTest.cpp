/*
 * Runs the mesh tests twice: first with no card folder, then with one that holds two point files.
 * Of these, the sloping grid must leave a DXF for each of five suffixes, and the file without
 * coordinates none.
 */
#include "PCC_AppModel.h"
#include "TST_Job.h"

#include <fstream>

namespace PCC {
namespace {

using MeshTestsTest = TST::JobTestC;

TEST_F(MeshTestsTest, LeaveAMeshForEachFileAndMethod)
{
    AppModel::RunMeshTests();  // without a card

    std::filesystem::create_directory(m_folder.GetPath() / "SDCard");
    StringC card;
    ASSERT_EQ(CPI::Sensor()->GetPath(CPI::SensorC::DE_SDCard, CPI::SensorC::ftRoot, card), 0);
    const auto folder = std::filesystem::path(card.ToUtf8()) / "QV_MeshTests";
    std::filesystem::create_directories(folder / "meshes");
    std::ofstream(folder / "Empty.pts") << "nothing\n";
    // Seventeen bytes under the name of a result: the size check above 100 holds only if the run
    // has replaced them.
    std::ofstream(folder / "meshes" / "Slope_PREC_1.dxf") << "of an earlier run";
    std::ofstream slope(folder / "Slope.pts");
    for (int i = 0; i < 100; ++i) {
        slope << i % 10 << ' ' << i / 10 << ' ' << 0.1 * (i % 10) << '\n';
    }
    slope.close();

    AppModel::RunMeshTests();

    for (const char* name :
         {"Slope_PREC_1.dxf", "Slope_PREC_2.dxf", "Slope_PREC_3.dxf", "Slope_PREC_4.dxf", "Slope_PREC_5.dxf"}) {
        ASSERT_TRUE(std::filesystem::exists(folder / "meshes" / name)) << name;
        EXPECT_GT(std::filesystem::file_size(folder / "meshes" / name), 100U) << name;
    }
    EXPECT_FALSE(std::filesystem::exists(folder / "meshes" / "Empty_PREC_1.dxf"));
}

}  // namespace
}  // namespace PCC
