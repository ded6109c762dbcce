/*
 * Stores welds, a loose end and bend points, lets the map read the bends and draw them, and then
 * searches the view for the dashed lines that came of it. The map gets its view first, since the
 * drawn items are read back from there.
 */
#include "DCW_PipelineMap.h"

#include "DCW_PipelineTest.h"
#include "DCW_WeldList.h"
#include "GSV_GeospatialViewCtrl.h"

namespace DCW {
namespace {

class PipelineMapTestC : public PipelineTestC {
protected:
    static void StoreBendPoint(const StringC& pointId, double east, const StringC& bendId)
    {
        // The bend is named twice, in the values of the item and as the bend item ID of its
        // record.
        AddRecord(StoreItem(pointId, east, "", "BEND POINT", {bendId})).SetBendItemID(bendId);
    }
};

/// Also when the points were measured against the direction of the pipe.
TEST_F(PipelineMapTestC, ABendRunsFromTheWeldBehindItToTheOneAhead)
{
    StoreItem("1", 1000.0, "W1", "WELD", {L"Main line", L"J1", L"B1"});
    StoreItem("2", 1010.0, "W2", "WELD", {L"Main line", L"B1", L"B2"});
    StoreItem("3", 1020.0, "E1", "LOOSE END", {L"Main line", L"B2"});
    StoreItem("8", 1040.0, "X1", "WELD", {L"Tie-in", L"J1", L"B1"});  // joints of the same names
    // B1 is measured against the pipe, 1006 before 1003, and B2 along it, 1013 before 1016.
    StoreBendPoint("4", 1006.0, "B1");
    StoreBendPoint("5", 1013.0, "B2");
    StoreBendPoint("6", 1003.0, "B1");
    StoreBendPoint("7", 1016.0, "B2");
    const WeldListIteratorC welds(m_model);
    GSV::GeospatialViewCtrlC view;
    GUI::ControllerC screen;
    PipelineMapC map(m_model, screen);
    map.SetMap(view);
    map.ReadBends();
    map.Draw();

    std::vector<std::vector<double>> bends;
    for (const int id : view.GetAppDataManager()->GetItemIds()) {
        GSV::AppDataItemC item;
        if (view.GetAppDataManager()->GetItem(id, item) && item.lineStyle == GSV::LS_Dashed) {
            auto& easts = bends.emplace_back();
            for (const GSV::CoordPntC& point : item.points) {
                easts.push_back(point.GetEasting());
            }
        }
    }
    // B1 runs from W1 at 1000 to W2 at 1010, and B2 from W2 to the loose end at 1020. The weld at
    // 1040 must not appear, though it joins J1 and B1 too.
    EXPECT_EQ(bends,
              (std::vector<std::vector<double>>{{1000.0, 1003.0, 1006.0, 1010.0}, {1010.0, 1013.0, 1016.0, 1020.0}}));
}

}  // namespace
}  // namespace DCW
