/*
 * Checks the resection, its results model and the storing of a station against measurements
 * computed from a known true station. The fixture activates a wrong old setup; AddTarget derives
 * angles and distances from the true one, and the tests expect the computation to find it again.
 * UseAs has to come before AddTarget, as it creates the resection that takes the targets.
 * CalculateResults then computes, GetItem reads numbers back through the model, and Accept stores
 * and activates the station.
 */
#include "PWZ_Resection.h"

#include "GMAT_Constants.h"
#include "GMAT_DateTime.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbResectionPointResultAccessor.h"
#include "ODM_DbResectionResultAccessor.h"
#include "PWZ_ResectionResultsModel.h"
#include "SDI_ImgImage.h"
#include "TBL_OptJobContext.h"
#include "TBL_SurveyModel.h"
#include "TPI_Correction.h"
#include "TPI_InstrumentSetup.h"
#include "TST_ExpectedReport.h"
#include "TST_Job.h"

#include <cmath>
#include <fstream>

namespace {

using PWZ::ResectionTarget;

// Station ids are cut to 12 characters and get a counter of three digits: S1 becomes S1#001. The
// last try of 999 is the highest that fits three digits, which keeps the id within 16 characters.
const PWZ::ResectionUserT MONITORING = {.m_iApplicationId = 2299,
                                        .m_szRecordName = "TM_Setup",
                                        .m_szLogChannel = "FWT_OptMonitoring",
                                        .m_szStationIdFormat = "%.12s#%.03d",
                                        .m_iLastStationIdTry = 999,
                                        .m_bKeepsHeightInForce = true,
                                        .m_iLeastHelmertHeights = 2,
                                        .m_iLeastForScale = 3,
                                        .m_bSelectsWithoutSolution = true,
                                        .m_bStoresLastCount = true};
// The counter is hexadecimal here, so 255 gives ff and the id stays within 13 + 1 + 2 = 16
// characters. Fields left out take their default values.
const PWZ::ResectionUserT SETUP = {.m_iApplicationId = 15031,
                                   .m_szRecordName = "Placewise",
                                   .m_szLogChannel = "PWZ_Placewise",
                                   .m_szStationIdFormat = "%.13s_%x",
                                   .m_iLastStationIdTry = 255,
                                   .m_bKeepsHeightInForce = false,
                                   .m_iLeastHelmertHeights = 1};

constexpr double TRUE_EAST = 1000.0;
constexpr double TRUE_NORTH = 2000.0;
constexpr double TRUE_HEIGHT = 100.0;
constexpr double INSTRUMENT_HEIGHT = 1.5;
constexpr double TRUE_TURN = 0.7;  ///< what the old orientation lacks

/// An instrument that believes to stand on OLD, and stands 1 km away.
class ResectionTest : public TST::JobTestC {
protected:
    ResectionTest()
    {
        TPI::InstrumentSetupC old;
        old.SetStationId("OLD");
        old.SetStationPosition(MakePosition(50.0, 60.0, 7.0));
        old.SetInstrumentHeight(static_cast<float>(INSTRUMENT_HEIGHT));
        EXPECT_TRUE(old.Activate());
    }

    // Takes east before north, while CoordinatePointC is given north first. An undefined height
    // also drops the height system, so the position is declared as one in plan only.
    static SDI::PositionC MakePosition(double east, double north, double height)
    {
        SDI::PositionC position;
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local,
                                  GMP::IsNAN(height) ? SDI::CrsC::HK_None : SDI::CrsC::HK_Orthometric));
        position.SetCoordinates(SDI::CoordinatePointC(north, east, height));
        return position;
    }

    /// A control point, and the measurement to a prism that stands `off` metres east of it.
    std::shared_ptr<ResectionTarget> AddTarget(const char* id, double east, double north, double height,
                                               double off = 0.0)
    {
        // The prism is displaced, the known coordinates set below are not, so `off` becomes the
        // misfit of this target.
        const double dE = east + off - TRUE_EAST;
        const double dN = north - TRUE_NORTH;
        // Counted from the telescope, not from the ground: A at 104 gives 104 - 100 - 1.5 = 2.5. A
        // point without height is measured as if it lay at the height of the station.
        const double dH = (GMP::IsNAN(height) ? TRUE_HEIGHT : height) - TRUE_HEIGHT - INSTRUMENT_HEIGHT;
        SDI::OPTMeasDataC measurement;
        // The bearing counts clockwise from north, hence east comes first in atan2. Taking off the
        // turn gives what the wrongly oriented instrument reads: for A 0.785 - 0.7 = 0.085. The
        // remainder keeps it between -pi and pi.
        measurement.SetHz(std::remainder(std::atan2(dE, dN) - TRUE_TURN, 2 * GMAT::PI));
        measurement.SetV(std::atan2(std::hypot(dE, dN), dH));
        measurement.SetSlopeDistance(std::hypot(dE, dN, dH));
        measurement.SetValidity(15);
        measurement.SetTime(GMAT::Now());

        SDI::PositionC position = MakePosition(east, north, height);
        position.SetCoordinateClass(SDI::PositionC::CC_Control);
        const auto target = ResectionTarget::Create();
        target->SetPointId(id);
        target->SetMeasurement(measurement, SDI::PositionC());
        target->SetSourcePosition(position);
        target->SetTechPointSource(
            ODM::DbTechnicalPointC::Create(m_pControl, ODM::DbAbstractPointC::Create(m_pControl, id), position));
        m_resection->Targets()->Add(target);
        return target;
    }

    // One point in each quadrant around the true station, for instance A 50 m east and 50 m north
    // of it, so the position is well determined.
    void AddSquare()
    {
        AddTarget("A", 1050, 2050, 104);
        AddTarget("B", 1040, 1930, 99);
        AddTarget("C", 920, 1960, 101);
        AddTarget("D", 960, 2080, 108);
    }

    // Targets and tolerances go with the former resection and must be set again after this call.
    // The model lives on and is given the new resection at once, since the old one has been
    // destroyed.
    void UseAs(const PWZ::ResectionUserT& user)
    {
        m_resection = std::make_unique<PWZ::Resection>(user);
        m_model.SetResection(m_resection.get());
        m_model.SetWeightingRobust(false);
        m_model.SetStationId("S1");
    }

    bool Accept()
    {
        m_model.PrepareComputedSetup();
        return m_model.Store() && m_model.ActivateComputedSetup();
    }

    // Declared before m_pControl, which is initialised from it. A test that replaces the job must
    // set m_pControl again, or AddTarget would go on using the former one.
    std::shared_ptr<ODM::DbDatabaseC> m_pControlJob =
        ODM::DbDatabaseC::Create(GetJobsFolder(), ODM::DbDatabaseInfoC("Control"));
    ODM::DbDatabaseC* m_pControl = m_pControlJob.get();
    PWZ::ResectionResultsModel m_model;
    std::unique_ptr<PWZ::Resection> m_resection;
};

// The value stays undefined if the model supplies none, and a comparison by EXPECT_NEAR then fails
// instead of passing by chance.
double GetItem(const GUI::GModelC& model, int item)
{
    double value = GMP::UNDEFINED;
    model.GetItemVal(item, value);
    return value;
}

TEST_F(ResectionTest, FindsTheStation)
{
    for (const bool helmert : {false, true}) {
        UseAs(SETUP);
        m_pControlJob = ODM::DbDatabaseC::Create(
            GetJobsFolder(), ODM::DbDatabaseInfoC(helmert ? "Control for Helmert" : "Control for free station"));
        m_pControl = m_pControlJob.get();
        AddSquare();
        m_model.SetUseHelmert(helmert);
        m_model.CalculateResults();
        EXPECT_NEAR(GetItem(m_model, m_model.MI_Easting), TRUE_EAST, 1e-5);
        EXPECT_NEAR(GetItem(m_model, m_model.MI_Northing), TRUE_NORTH, 1e-5);
        EXPECT_NEAR(GetItem(m_model, m_model.MI_Height), TRUE_HEIGHT, 1e-5);
        EXPECT_NEAR(m_resection->GetOrientationCorrection(), TRUE_TURN, 1e-7);
        EXPECT_TRUE(m_resection->Results()->IsPositionWithinTolerance(0.01));
        EXPECT_FALSE(m_resection->Results()->IsPositionWithinTolerance(0.0001));
    }
}

TEST_F(ResectionTest, TheOrientationFollowsTheInstrumentIntoTheNewStation)
{
    UseAs(SETUP);
    AddSquare();
    m_model.CalculateResults();
    // 0.25 is a reading in the old orientation, so the model adds the correction: 0.25 + 0.7 =
    // 0.95. After Accept the instrument itself reads 0.95, and adding the correction a second time
    // would give 1.65.
    m_model.SetNewOrientation(0.25);
    EXPECT_NEAR(GetItem(m_model, m_model.MI_NewOrientation), 0.25 + TRUE_TURN, 1e-7);
    ASSERT_TRUE(Accept());
    m_model.SetNewOrientation(0.25 + TRUE_TURN);  // now the telescope reads it itself
    EXPECT_NEAR(GetItem(m_model, m_model.MI_NewOrientation), 0.25 + TRUE_TURN, 1e-7);
}

TEST_F(ResectionTest, TargetsThatCannotServeSpoilNothing)
{
    UseAs(SETUP);
    const auto unknown = ResectionTarget::Create();
    m_resection->Targets()->Add(unknown);  // measured, and on no known point
    const auto flat = AddTarget("Flat", 1100, 2000, GMP::UNDEFINED);
    AddSquare();
    for (int i = 0; i < 8; ++i) {
        AddTarget(("M" + std::to_string(i)).c_str(), 1010.0 + 9 * i, 2100.0, 100.0 + i);
    }
    m_model.CalculateResults();
    // Of the 14 targets 13 have a known position and 12 a known height, yet both counts come out
    // as 10, so not all that could serve are used.
    EXPECT_EQ(m_resection->Results()->GetPositionObservationCount(), 10);
    EXPECT_EQ(m_resection->Results()->GetHeightObservationCount(), 10);
    EXPECT_NEAR(GetItem(m_model, m_model.MI_Easting), TRUE_EAST, 1e-5);
    EXPECT_NEAR(GetItem(m_model, m_model.MI_Height), TRUE_HEIGHT, 1e-5);

    const auto residuals = m_resection->Results()->GetResiduals(*flat);
    EXPECT_NEAR(residuals.m_distance.value, 0.0, 1e-6);
    EXPECT_TRUE(GMP::IsNAN(residuals.m_height.value));
    EXPECT_TRUE(GMP::IsNAN(m_resection->Results()->GetResiduals(*unknown).m_distance.value));
}

TEST_F(ResectionTest, AListShowsAndDeletesTargets)
{
    UseAs(SETUP);
    AddSquare();
    const auto list = m_resection->Targets()->CreateIterator();
    EXPECT_TRUE(list->Search("C"));
    EXPECT_EQ(list->GetCurrentItem(), m_resection->Targets()->Get("C"));
    // Deleting C through the list takes it out of the resection as well, and the list steps back
    // to the one before, B.
    EXPECT_TRUE(list->Delete());
    EXPECT_FALSE(m_resection->Targets()->Exist("C"));
    EXPECT_EQ(list->GetElementStr(), "B");
}

TEST_F(ResectionTest, ImagesAreSteppedThrough)
{
    PWZ::DbImageCollection images;
    SDI::ImgImageC picture;
    picture.SetExtension("jpg");
    for (const char* const name : {"T1", "T2"}) {
        picture.SetName(name);
        images.Add(ODM::DbImgImageC::Create(m_pControl, picture));
    }
    const auto list = images.CreateIterator();
    EXPECT_TRUE(list->Advance());
    EXPECT_EQ(list->GetCurrentItem(), images.GetAll().back());

    // The path is noted before DeleteImages, which removes the file on disk too. The temporary
    // stream below closes the file at the end of its statement.
    const std::filesystem::path file = images.GetAll().back()->GetFile();
    std::ofstream(file) << "picture";
    images.DeleteImages();
    EXPECT_FALSE(std::filesystem::exists(file));
}

// Targets at the front of the list are left out, so the number of an observation in the
// computation can differ from that of its target. Residuals must still come back under the right
// target.
TEST_F(ResectionTest, ResidualsStayWithTheirTarget)
{
    UseAs(SETUP);
    AddSquare();
    const auto wrong = AddTarget("Wrong", 1100, 2000, 103, 0.05);
    const auto last = AddTarget("E", 1000, 1900, 103);
    m_resection->Targets()->Get("A")->SetUsage(ResectionTarget::TU_None);
    m_resection->Targets()->Get("B")->SetUsage(ResectionTarget::TU_Height);
    // Robust weighting lowers the pull of the wrong target, so its 0.05 shows up nearly whole in
    // its own residual instead of spreading over the others.
    m_model.SetWeightingRobust(true);
    m_model.CalculateResults();

    const PWZ::ResectionResults& results = *m_resection->Results();
    // C, D, Wrong and E give the position; B joins them for the height, and A serves for nothing.
    EXPECT_EQ(results.GetPositionObservationCount(), 4);
    EXPECT_EQ(results.GetHeightObservationCount(), 5);
    EXPECT_NEAR(results.GetResiduals(*wrong).m_dEasting, 0.05, 0.01);
    EXPECT_TRUE(results.IsTargetOutlier(*wrong));
    EXPECT_FALSE(results.IsTargetOutlier(*last));
    EXPECT_TRUE(GMP::IsNAN(results.GetResiduals(*m_resection->Targets()->Get("B")).m_distance.value));
    EXPECT_NEAR(results.GetResiduals(*m_resection->Targets()->Get("B")).m_height.value, 0.0, 0.001);

    wrong->SetUsage(ResectionTarget::TU_None);
    EXPECT_EQ(m_resection->Calculate(), PWZ::ResectionResults::RE_None);
    m_model.UpdateResults();
    EXPECT_NEAR(GetItem(m_model, m_model.MI_Easting), TRUE_EAST, 1e-5);
}

// One target leaves the position open, as the station could be anywhere on a circle around it, and
// the easting is empty. Its zenith angle and distance still give the height, so a failed position
// must not discard that.
TEST_F(ResectionTest, TooFewTargets)
{
    UseAs(SETUP);
    AddTarget("A", 1050, 2050, 104);
    m_model.CalculateResults();
    EXPECT_EQ(m_resection->Results()->GetPositionError(), PWZ::ResectionResults::RE_BadDistribution);
    EXPECT_TRUE(m_model.IsItemEmpty(m_model.MI_Easting));
    EXPECT_NEAR(GetItem(m_model, m_model.MI_Height), TRUE_HEIGHT, 1e-5);

    // With the position held, one direction gives the orientation.
    TPI::InstrumentSetupC known;
    // Get takes over the setup in force, and only its position is replaced. The correction is
    // therefore still counted from the old orientation and comes out as 0.7.
    known.Get();
    known.SetStationPosition(MakePosition(TRUE_EAST, TRUE_NORTH, TRUE_HEIGHT));
    m_resection->SetSetupOld(known);
    m_resection->SetComputePosition(false);
    EXPECT_EQ(m_resection->Calculate(), PWZ::ResectionResults::RE_None);
    EXPECT_NEAR(m_resection->GetOrientationCorrection(), TRUE_TURN, 1e-7);
}

TEST_F(ResectionTest, EitherOfTwoSolutions)
{
    // A distance to the far target, and the near one seen through leaves: it may as well stand behind.
    UseAs(SETUP);
    AddTarget("Far", 1050, 2050, 101);
    const auto near = AddTarget("Near", 1020, 2030, 101);
    // Only angles are left to Near. It lies 36 m from Far, the station 71 m, and the angle between
    // them is about 11 degrees: two triangles fit that, with the station at different places on
    // the circle around Far.
    near->GetMeasurement().SetSlopeDistance(0.0);
    near->GetMeasurement().SetValidity(SDI::OPTMeasDataC::VF_Hz | SDI::OPTMeasDataC::VF_V);
    m_model.CalculateResults();
    ASSERT_TRUE(m_resection->Results()->HasSecondSolution());

    const double first = GetItem(m_model, m_model.MI_Easting);
    m_resection->SelectSolutionTwo();
    m_model.UpdateResults();
    const double second = GetItem(m_model, m_model.MI_Easting);
    EXPECT_GT(std::abs(first - second), 1.0);
    EXPECT_LT(std::min(std::abs(first - TRUE_EAST), std::abs(second - TRUE_EAST)), 1e-4);
}

TEST_F(ResectionTest, TellsTheOneThatWasMoved)
{
    for (const StringC id : {"A", "B", "C", "D", "helmert A", "helmert B", "helmert C", "helmert D"}) {
        UseAs(SETUP);
        m_pControlJob = ODM::DbDatabaseC::Create(GetJobsFolder(), ODM::DbDatabaseInfoC("Control " + id));
        m_pControl = m_pControlJob.get();
        AddSquare();
        m_resection->SetTolerances(0.025, 0.025);
        const auto moved = m_resection->Targets()->Get(id.Mid(id.GetLength() - 1));
        // The known coordinates are shifted after the measurement was made, so the two disagree by
        // 6 cm in east and in height, more than twice the tolerance of 0.025.
        SDI::PositionC position = moved->GetSourcePosition();
        position.SetEasting(position.GetEasting() + 0.06);
        position.SetHeight(position.GetHeight() - 0.06);
        moved->SetSourcePosition(position);
        m_model.SetUseHelmert(id.GetLength() > 1);
        m_model.CalculateResults();
        for (const auto& target : m_resection->Targets()->GetAll()) {
            const auto residuals = m_resection->Results()->GetResiduals(*target);
            // A shift to the east shows in direction or distance depending on where the point
            // lies, so either flag counts. The others must stay unmarked although the adjustment
            // spreads part of the misfit over them.
            EXPECT_EQ(residuals.m_direction.outlier + residuals.m_distance.outlier > 0, target == moved) << id;
            EXPECT_EQ(residuals.m_height.outlier != 0, target == moved) << id << target->GetPointId();
        }
    }
}

/// Two that are left always fit with a scale of their own.
TEST_F(ResectionTest, TellsTheOneOfThreeThatWasMovedWhileTheScaleIsComputed)
{
    for (const StringC moved : {"A", "B", "C"}) {
        SCOPED_TRACE(moved);
        UseAs(MONITORING);
        m_pControlJob = ODM::DbDatabaseC::Create(GetJobsFolder(), ODM::DbDatabaseInfoC("Control " + moved));
        m_pControl = m_pControlJob.get();
        AddTarget("A", 1050, 2050, 104, moved == "A" ? 0.06 : 0.0);
        AddTarget("B", 1040, 1930, 99, moved == "B" ? 0.06 : 0.0);
        AddTarget("C", 920, 1960, 101, moved == "C" ? 0.06 : 0.0);
        m_resection->SetTolerances(0.025, 0.025);
        // Three targets give six observations in plan for four unknowns: east, north, orientation
        // and scale. With one left out, four remain for four unknowns and fit whichever it was, so
        // the fit of the other two cannot tell which one moved.
        m_resection->SetComputeScale(true);
        m_model.SetApplyComputedScale(true);
        m_model.CalculateResults();
        for (const auto& target : m_resection->Targets()->GetAll()) {
            EXPECT_EQ(m_resection->Results()->IsTargetOutlier(*target), target->GetPointId() == moved)
                << target->GetPointId();
        }
        // Three targets suffice for applying the scale, two do not: m_iLeastForScale is 3 for this
        // user. The scale was asked for above, but the model no longer applies it once a target is
        // removed.
        EXPECT_TRUE(m_model.WantApplyComputedScale());
        m_resection->Targets()->Remove(m_resection->Targets()->Get(moved));
        m_model.CalculateResults();
        EXPECT_FALSE(m_model.WantApplyComputedScale());
        EXPECT_NEAR(GetItem(m_model, m_model.MI_Easting), TRUE_EAST, 1e-5);
    }
}

struct StoreCaseT {
    const char* m_szName;
    const PWZ::ResectionUserT& m_user;
    bool m_bHeight;
    const char* m_szSecondId;
    double m_dHeight;  ///< of the station in force; undefined for none
};

TEST_F(ResectionTest, StoresAllOfAStation)
{
    // The order counts. Each round finds S1 and the ids of the rounds before taken, and so gets
    // the next number: S1_1, S1_2, then S1#001, S1#002. The last round also keeps the height that
    // the one before it put in force.
    const StoreCaseT cases[] = {
        {"setup", SETUP, true, "S1_1", TRUE_HEIGHT},
        {"setup in plan", SETUP, false, "S1_2", GMP::UNDEFINED},
        {"monitoring", MONITORING, true, "S1#001", TRUE_HEIGHT},
        {"monitoring keeps the height", MONITORING, false, "S1#002", TRUE_HEIGHT},
    };
    UseAs(SETUP);
    AddSquare();
    m_model.CalculateResults();
    ASSERT_TRUE(Accept());
    // A copy, because UseAs destroys the resection; the shared pointers keep the targets alive for
    // the next rounds.
    const auto targets = m_resection->Targets()->GetAll();
    for (const StoreCaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        UseAs(c.m_user);
        for (const auto& target : targets) {
            m_resection->Targets()->Add(target);
        }
        m_model.SetApplyComputedHeight(c.m_bHeight);
        m_model.CalculateResults();
        ASSERT_TRUE(Accept());

        TPI::InstrumentSetupC inForce;
        ASSERT_TRUE(inForce.Get());
        EXPECT_EQ(inForce.GetStationId(), StringC(c.m_szSecondId));
        EXPECT_NEAR(inForce.GetStationPosition().GetEasting(), TRUE_EAST, 1e-5);
        EXPECT_EQ(inForce.GetStationPosition().GetNumOfDimensions(), GMP::IsNAN(c.m_dHeight) ? 2 : 3);
        if (!GMP::IsNAN(c.m_dHeight)) {
            EXPECT_NEAR(inForce.GetStationPosition().GetHeight(), c.m_dHeight, 1e-5);
        }

        ODM::DbApplicationRefC record;
        for (auto run = ODM::DbApplicationExtentC(GetJob()).Query(); !run.IsAtEnd(); run.Next()) {
            record = run.Get();
        }
        EXPECT_EQ(record->GetName(), StringC(c.m_user.m_szRecordName));
        EXPECT_EQ(record->GetSetup()->GetStationPoint()->GetName(), inForce.GetStationId());
        // Lists and exports look at the value alone.
        EXPECT_EQ(GMP::IsNAN(record->GetSetup()->GetStationPoint()->GetPosition().GetHeight()),
                  GMP::IsNAN(c.m_dHeight));
        EXPECT_EQ(TBL::OptJobContextC::Get(GetJob())->GetSetup(), record->GetSetup());

        const ODM::DbResectionResultAccessorC result(record->GetGenericResult());
        // Targets are counted from 1: 4 is D, 5 is past the end and has no usage, and 2 is B.
        EXPECT_EQ(result.GetTargetCount(), 4);
        EXPECT_EQ(result.GetTargetUsage(4), ODM::DbResectionResultAccessorC::RU_3D);
        EXPECT_EQ(result.GetTargetUsage(5), ODM::DbResectionResultAccessorC::RU_None);
        const auto point = result.GetTargetComputed(2);
        EXPECT_EQ(point->GetName(), StringC("B"));
        EXPECT_NEAR(point->GetPosition().GetEasting(), 1040, 1e-5);
        EXPECT_NEAR(point->GetPosition().GetNorthing(), 1930, 1e-5);
        // Seen from the new station, its direction is the bearing.
        EXPECT_NEAR(point->GetMeasurement()->GetMeasData().GetHz(), std::atan2(40.0, -70.0), 1e-6);
        EXPECT_EQ(point->GetMeasurement()->GetSetup(), record->GetSetup());
        auto pointResult = record->GetPointResults().Query();
        pointResult.Next();
        EXPECT_STREQ(pointResult.Get()->GetRoleName(), "Target 2");
        const ODM::DbResectionPointResultAccessorC residuals(pointResult.Get()->GetGenericResult());
        EXPECT_EQ(residuals.GetKnownPoint(), result.GetTargetSource(2));
        EXPECT_NEAR(residuals.GetDistance(), 0.0, 1e-6);
    }
}

/// Whoever looks for the point would find the station.
TEST_F(ResectionTest, AStationLeavesItsIdToAPointElsewhere)
{
    const auto store = [](const char* id, double east, int coordinateClass) {
        SDI::PositionC position = MakePosition(east, TRUE_NORTH, TRUE_HEIGHT);
        position.SetCoordinateClass(coordinateClass);
        StorePoint(id)->SetPosition(position);
    };
    // Pillar lies 1 cm from the computed station and may share its id. The two that are 5 m away
    // are other points, so the station gets a suffix, whether the point is a control point or a
    // measured one.
    store("Pillar", TRUE_EAST + 0.01, SDI::PositionC::CC_Control);
    store("Known", TRUE_EAST + 5.0, SDI::PositionC::CC_Control);
    store("Measured", TRUE_EAST + 5.0, SDI::PositionC::CC_Measured);
    UseAs(SETUP);
    AddSquare();
    for (const auto& [id, stored] : {std::pair("Pillar", "Pillar"), {"Known", "Known_1"}, {"Measured", "Measured_1"}}) {
        m_model.SetStationId(id);
        m_model.CalculateResults();
        ASSERT_TRUE(Accept());
        EXPECT_EQ(m_resection->GetSetupComputed().GetStationId(), StringC(stored));
    }
}

TEST_F(ResectionTest, WhatWasNotedWithAMeasurementIsStoredWithIt)
{
    UseAs(SETUP);
    AddSquare();
    auto* const survey = new TBL::SurveyModelC;
    m_model.SetSurveyModel(survey);
    const auto target = m_resection->Targets()->Get("B");
    survey->SetCurrentMeasurement(target->GetMeasurement());
    survey->SetResult("Prism", 1);
    survey->GetResult()->SetField("Note", ODM::DbVariantC(StringC("iced over")));
    // This overload takes over the measurement together with the result that holds the note;
    // storing must carry both on to the computed point.
    target->SetMeasurement(*survey);
    m_model.CalculateResults();
    ASSERT_TRUE(Accept());

    ODM::DbVariantC note;
    EXPECT_TRUE(target->GetTechPointComputed()->GetMeasurement()->GetGenericResult()->GetField("Note", note));
    EXPECT_EQ(StringC(note.GetWStringVal()), StringC("iced over"));
}

TEST_F(ResectionTest, ComputedScaleIsAppliedOnce)
{
    constexpr double scale = 1.0001;

    UseAs(SETUP);
    AddSquare();
    // Distances shortened by the scale imitate an instrument that measures too short; the
    // computation has to find (1.0001 - 1) * 1e6 = 100 ppm.
    m_resection->Targets()->ScaleDistances(1.0 / scale);
    m_resection->SetComputeScale(true);
    m_model.CalculateResults();
    EXPECT_NEAR(GetItem(m_model, m_model.MI_ComputedScalePpm), 100.0, 0.1);
    m_model.SetApplyComputedScale(true);
    ASSERT_TRUE(Accept());

    TPI::CorrectionC correction;
    correction.Get();
    EXPECT_NEAR(correction.GetPpm(SDI::OPTCorrectionC::PPM_Individual), 100.0, 0.1);
    const auto target = m_resection->Targets()->Get("A");
    // A is 50 m east of the station, where 100 ppm make 5 mm. Applying the scale twice or not at
    // all would miss the limit of 0.1 mm.
    EXPECT_NEAR(target->GetTechPointComputed()->GetPosition().GetEasting(), 1050, 1e-4);
    EXPECT_NEAR(target->GetTechPointComputed()->GetMeasurement()->GetCorrection()->GetCorrection().GetPpm(0), 100, 0.1);

    // The instrument now measures longer distances: those before are brought to the same scale.
    const double distance = target->GetMeasurement().GetSlopeDistance();
    // value_or makes a missing factor fail the comparison. The second call below returns nothing,
    // so the distances are not scaled twice.
    EXPECT_NEAR(m_model.OnCurrentScaleChanged().value_or(0.0), scale, 1e-7);
    EXPECT_NEAR(target->GetMeasurement().GetSlopeDistance(), distance * scale, 1e-5);
    EXPECT_FALSE(m_model.OnCurrentScaleChanged());
}

TEST_F(ResectionTest, TheScaleLeavesTheHeightAsItIs)
{
    constexpr double scale = 1.0001;

    UseAs(SETUP);
    // The points lie about 100 m above the station, where a scale of 1.0001 amounts to 1 cm in
    // height. That is a hundred times the allowed 1e-4, so an influence of the scale would show.
    AddTarget("A", 1050, 2050, 204);
    AddTarget("B", 1040, 1930, 199);
    AddTarget("C", 920, 1960, 201);
    m_resection->Targets()->ScaleDistances(1.0 / scale);
    m_resection->SetComputeScale(true);
    for (const bool helmert : {false, true}) {
        m_model.SetUseHelmert(helmert);
        for (const bool isApplied : {false, true}) {
            SCOPED_TRACE(testing::Message() << helmert << isApplied);
            m_model.SetApplyComputedScale(isApplied);
            m_model.CalculateResults();
            EXPECT_NEAR(GetItem(m_model, m_model.MI_Height), TRUE_HEIGHT, 1e-4);
        }
    }
}

TEST_F(ResectionTest, NothingStaysOfAStoreThatFailed)
{
    UseAs(SETUP);
    AddSquare();
    m_resection->Targets()->ScaleDistances(0.9999);
    m_resection->SetComputeScale(true);
    m_model.SetApplyComputedScale(true);
    m_model.CalculateResults();
    // Added after the computation and then stripped of its source point, it leaves the results as
    // they are but makes storing fail.
    const auto last = AddTarget("Lost", 1000, 1900, 103);
    const auto source = m_resection->Targets()->Get("A")->GetTechPointSource();
    last->SetTechPointSource({});

    {
        TST::ExpectedReportC report("GetTechPointSource");
        EXPECT_FALSE(Accept());
    }
    // Job, targets and instrument are each checked for traces: no points, no record, the former
    // source of A, no scale and still the station OLD.
    EXPECT_EQ(CountPoints(), 0);
    EXPECT_TRUE(ODM::DbApplicationExtentC(GetJob()).IsEmpty());
    EXPECT_EQ(m_resection->Targets()->Get("A")->GetTechPointSource(), source);
    TPI::CorrectionC correction;
    correction.Get();
    EXPECT_EQ(correction.GetPpm(SDI::OPTCorrectionC::PPM_Individual), 0.0);
    TPI::InstrumentSetupC inForce;
    inForce.Get();
    EXPECT_EQ(inForce.GetStationId(), StringC("OLD"));

    // The cause is gone, and the same model stores.
    m_resection->Targets()->Remove(last);
    EXPECT_TRUE(Accept());
}

TEST_F(ResectionTest, InstrumentHeightCorrectedAfterwards)
{
    UseAs(SETUP);
    auto* const survey = new TBL::SurveyModelC;
    TPI::InstrumentSetupC inForce;
    inForce.Get();
    survey->SetSetup(inForce);
    m_model.SetSurveyModel(survey);
    AddSquare();
    m_model.CalculateResults();

    // The same sights from a telescope 0.1 higher put the ground point 0.1 lower, at 99.9.
    m_model.SetInstrumentHeight(static_cast<float>(INSTRUMENT_HEIGHT + 0.1));
    m_resection->Calculate();
    m_model.UpdateResults();
    EXPECT_NEAR(GetItem(m_model, m_model.MI_Height), TRUE_HEIGHT - 0.1, 1e-5);
}

}  // namespace
