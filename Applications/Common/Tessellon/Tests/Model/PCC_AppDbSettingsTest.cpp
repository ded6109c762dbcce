/*
 * Saves settings through one AppDbSettings and reads them back, through a second one for the same
 * job or after a change of job. Open ties the object to the active job, so it comes before saving
 * and loading.
 */
#include "PCC_AppDbSettings.h"
#include "TST_ExpectedReport.h"
#include "TST_Job.h"

namespace {

using AppDbSettingsTest = TST::JobTestC;

TEST_F(AppDbSettingsTest, FindsInTheJobWhatWasSaved)
{
    PCC::AppDbSettings settings;
    ASSERT_TRUE(settings.Open());
    settings.SavePlane(11, 12, 13);
    settings.SaveCone(21, 22, 1.5, 0.75);
    settings.m_ReferenceScanIds = {5, 6, 7};
    settings.m_CloudScanIds = {8};
    ASSERT_TRUE(settings.SaveScanSelection());
    // This list is shorter, so a save that left old entries behind would give back 5, 6 and 7 as
    // well.
    settings.m_ReferenceScanIds = {9};
    ASSERT_TRUE(settings.SaveScanSelection());

    PCC::AppDbSettings later;
    ASSERT_TRUE(later.Open());
    EXPECT_EQ(later.m_ReferenceScanIds, std::vector<unsigned>{9});
    EXPECT_EQ(later.m_CloudScanIds, std::vector<unsigned>{8});
    unsigned a = 0;
    unsigned b = 0;
    unsigned c = 0;
    EXPECT_TRUE(later.LoadPlane(a, b, c));
    EXPECT_EQ((std::vector{a, b, c}), (std::vector{11U, 12U, 13U}));
    double radiusA = 0;
    double radiusB = 0;
    EXPECT_TRUE(later.LoadCone(a, b, radiusA, radiusB));
    EXPECT_EQ((std::vector{radiusA, radiusB}), (std::vector{1.5, 0.75}));
}

TEST_F(AppDbSettingsTest, TellsMissingPoints)
{
    PCC::AppDbSettings settings;
    ASSERT_TRUE(settings.Open());
    unsigned a = 1;
    unsigned b = 1;
    double radius = 0;
    EXPECT_FALSE(settings.LoadCylinder(a, b, radius));
    // A failed load still writes its outputs: the points go from 1 to 0 and the radius to a
    // default of 1.0.
    EXPECT_EQ(a + b, 0U);
    EXPECT_EQ(radius, 1.0);
    // Point 0 counts as missing, so the load fails, though it hands out the 7.
    settings.SaveCylinder(7, 0, 2.5);
    EXPECT_FALSE(settings.LoadCylinder(a, b, radius));
    EXPECT_EQ(a, 7U);
}

TEST_F(AppDbSettingsTest, EachJobHasItsOwn)
{
    PCC::AppDbSettings settings;
    ASSERT_TRUE(settings.Open());
    settings.SavePlaneHz(17);
    MakeJob("Next");
    ASSERT_TRUE(Activate("Next", ABL::AppSystemInfoC::JM_MeasJob));
    ASSERT_TRUE(settings.Open());
    unsigned point = 1;
    EXPECT_FALSE(settings.LoadPlaneHz(point));
}

TEST_F(AppDbSettingsTest, SavesNothingWithoutARecord)
{
    PCC::AppDbSettings settings;
    settings.SavePlaneHz(17);
    unsigned point = 0;
    EXPECT_FALSE(settings.LoadPlaneHz(point));
    // Without Open the plane calls above pass quietly, whereas saving the scan selection raises
    // this report and returns false.
    const TST::ExpectedReportC report("m_ApplicationRef.IsNull() == false");
    EXPECT_FALSE(settings.SaveScanSelection());
}

}  // namespace
