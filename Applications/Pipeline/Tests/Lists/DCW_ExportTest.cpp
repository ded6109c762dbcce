/*
 * Runs the point export through scripted screen input, then compares the file left under
 * Internal/Data/Inventory with expected text or reads it back through the model. Each test fills
 * the model, lends it a local point iterator and sets the export options before the controller
 * runs. Answers to the controller's questions are set up before key 0 is pressed.
 */
#include "DCW_Export.h"

#include "DCW_KnownItem.h"
#include "DCW_PipelineTest.h"
#include "GMAT_Length.h"
#include "TLY_PointList.h"
#include "UTL_UtilitySettings.h"

#include <sstream>

namespace DCW {
namespace {

using ExportTestC = PipelineTestC;

/// Offices read the columns by their places, and a weld may lack its cover and a joint its length.
TEST_F(ExportTestC, AttributesOfTheJointAheadKeepTheirColumns)
{
    StoreItem("1", 1000.0, "W1", "WELD", {L"Main line", L"J100", L"J5"});
    StoreItem("2", 1012.0, "W2", "WELD", {L"Main line", L"J5", L"J101", 1.6});
    StoreItem("3", 1006.0, "J5", "JOINT", {ODM::DbVariantC(), L"H1"});
    TLY::PointListIteratorC points(&m_model);
    m_model.m_pPointListIter = &points;
    m_model.m_lExportSelection = TLY::EF_NorthFirst;
    m_model.m_bExportJointAhead = true;
    Run(new ExportControllerC(&m_model));
    Act(R"([["Enter", "#3", "Welds"]])");
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Key", 0]])");
    // The iterator dies with this scope while the fixture's model lives on, so the pointer is
    // cleared first.
    m_model.m_pPointListIter = nullptr;
    std::ostringstream text;
    text << std::ifstream(m_folder.GetPath() / "Internal/Data/Inventory/Welds.csv").rdbuf();
    // W1 ends at J5, whose length is null, so its row closes with an empty cover, an empty length
    // and H1. W2 keeps its own 1.6 and takes 12.05 and H7 from J101, which this test does not
    // store.
    EXPECT_EQ(text.str(),
              "1,978.000,1000.000,98.500,WELD,Main line,J100,J5,,,H1\r\n"
              "2,978.000,1012.000,98.500,WELD,Main line,J5,J101,1.6,12.05,H7\r\n"
              "3,978.000,1006.000,98.500,JOINT,,H1\r\n");
}

TEST_F(ExportTestC, WithAllColumnsServesItsJobAsInventoryData)
{
    StoreItem("1", 1000.0, "W1", "WELD", {L"Main line", L"J100", L"J5"});
    TLY::PointListIteratorC points(&m_model);
    m_model.m_pPointListIter = &points;
    m_model.m_bExportOption2 = m_model.m_bExportIncludePosition = m_model.m_bExportChainage = true;
    Run(new ExportControllerC(&m_model));
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Enter", "#3", "Welds"], ["Key", 0]])");
    m_model.m_pPointListIter = nullptr;
    // Drops what the export reported, so the empty list below speaks for validation alone.
    TakeMessages();
    m_model.m_strLastInventoryDataFile = L"Welds";
    EXPECT_TRUE(m_model.ValidateInventoryDataFile());
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>());
    EXPECT_TRUE(m_model.IsItemIdExist(L"W1"));
}

/// A crew reads feet, and its tally is in metres: both files become one. Text is for people, in their own unit.
TEST_F(ExportTestC, InventoryDataIsInTheUnitOfInventoryData)
{
    UTL::UtilitySettingsC::Get().SetDistanceUnit(2);
    m_model.m_eDataFileUnit = GMAT::LU_Metre;
    StoreItem("1", 1000.0, "J102", "JOINT", {ToAttribute(11.98), L"H8"});
    // 39.3045 ft is 11.98 m, so both joints must reach the inventory file as 11.98.
    StoreItem("2", 1000.0, "J103", "JOINT", {39.3045, L"H9"});  // stored before lengths had a unit
    TLY::PointListIteratorC points(&m_model);
    m_model.m_pPointListIter = &points;
    const auto write = [this](int format, const std::string& file) {
        m_model.m_lExportSelection = format;
        Run(new ExportControllerC(&m_model));
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        Act(R"([["Enter", "#3", "Joints"], ["Key", 0]])");
        std::ostringstream text;
        text << std::ifstream(m_folder.GetPath() / "Internal/Data/Inventory" / file).rdbuf();
        // Cuts off whatever precedes the first joint. If the file is missing or lacks J102, find
        // gives npos and substr throws, which fails the test.
        return text.str().substr(text.str().find("J102"));
    };
    m_model.m_bExportIncludePosition = true;
    EXPECT_EQ(write(TLY::EF_InventoryData, "Joints.tly"),
              "J102,11.98,H8,1,1000.000,978.000,98.500\r\nJ103,11.98,H9,2,1000.000,978.000,98.500\r\n");
    m_model.m_bExportOption1 = true;
    EXPECT_NE(write(TLY::EF_NorthFirst, "Joints.csv").find("JOINT,39.3045,H8\r\n"), std::string::npos);
    m_model.m_pPointListIter = nullptr;
    // The settings object outlives this test, so later ones must not inherit unit 2.
    UTL::UtilitySettingsC::Get().SetDistanceUnit(0);
}

}  // namespace
}  // namespace DCW
