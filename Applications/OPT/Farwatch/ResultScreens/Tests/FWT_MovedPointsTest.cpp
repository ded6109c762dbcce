/*
 * Checks what the page of moved points shows for one position before it is measured, after it, and
 * after a later round that misses it. The test changes the position directly and then notifies the
 * page through the subject it was given.
 */
#include "FWT_MeasuredSet.h"
#include "FWT_MovedPointsPage.h"
#include "GUI_TabbedController.h"

namespace {

class FarwatchMovedPoints : public MeasuredSet {};

TEST_F(FarwatchMovedPoints, AMovementStaysWhileThePointIsNotFound)
{
    OBS::SubjectC survey;
    auto* const controller = new GUI::TabbedControllerC;
    controller->AddPage(new FWT::MovedPointsPage(m_set, &survey), "Points");
    Run(controller);
    const auto getRow = [](int row) { return GetCtrl("#0")["rows"][row]["cells"].dump(); };
    EXPECT_EQ(getRow(1), R"(["P2","---","---","---","---"])");
    const auto measured = Find("P2");
    // Northing comes first here, but the cells start with the easting: 1000.003 against 1000 gives
    // the 0.003 m.
    measured->SetLastMeasured({1950.002, 1000.003, 99.996});
    measured->m_dLastMeasTime = m_dNoon;
    measured->m_bLastMeasured = true;
    survey.Notify(3, 0);
    EXPECT_EQ(getRow(1), R"(["P2","0.003 m","0.002 m","-0.004 m","04.05.2026 12:00:00"])") << "that was another day";
    // Coordinates and time stay as they were, so the movement remains and just the note is added.
    measured->m_bLastMeasured = false;
    survey.Notify(4, 0);
    EXPECT_EQ(getRow(1), R"(["P2","0.003 m","0.002 m","-0.004 m","04.05.2026 12:00:00, not measured since"])");
}

}  // namespace
