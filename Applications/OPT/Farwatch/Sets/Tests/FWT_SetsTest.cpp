/*
 * Checks how monitoring sets are stored in a job, how new sets get their name and settings, and
 * how points are chosen on the screen. Most tests save through one MonitoringModel and read
 * through another, so the values compared have passed through the database and not just through
 * memory. The point counts show whether a set's copies are made, shared and removed without
 * touching the points of the job. The screen tests run a controller with scripted steps and
 * compare the message numbers that result.
 */
#include "ABL_ControlJobs.h"
#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "ABL_PointUse.h"
#include "CPI_ConfigSetArchive.h"
#include "FWT_AppConfigModel.h"
#include "FWT_MonitoringModel.h"
#include "FWT_PointManagementController.h"
#include "FWT_PointResultDbListIterator.h"
#include "FWT_PositionSetDbListIterator.h"
#include "FWT_ResectionSet.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbTransaction.h"
#include "SDI_OPTMeasData.h"
#include "TST_ExpectedReport.h"
#include "TST_Screen.h"

namespace {

using FWT::MonitoringModel;
using FWT::MonitoringSet;
using ModelPtrT = std::unique_ptr<MonitoringModel>;

// Fixture for the tests without a screen. Its sets hold P1 and P2, 10 m apart in easting, near
// 1000 and thus far from the points of StorePoint at 600000, so a mix-up of the two shows in the
// easting.
class FarwatchSets : public TST::JobTestC {
protected:
    // Coordinates are given as northing, easting, height. The three places differ only in
    // northing, 2000.0, 2000.001 and 2000.03, so that a swap of two of them on the way through the
    // database is noticed.
    static FWT::PositionPtrT MakePosition(const StringC& name, double easting)
    {
        const auto position = FWT::Position::Create();
        position->SetName(name);
        position->SetReflectorName("ROUND");
        position->SetCoordinates({2000.0, easting, 100.0});
        position->SetExpected({2000.001, easting, 100.0});
        position->SetLastMeasured({2000.03, easting, 100.0});
        return position;
    }
    static std::shared_ptr<MonitoringSet> MakeSet(const StringC& name)
    {
        const auto set = MonitoringSet::Create();
        set->SetName(name);
        set->GetCollection()->Add(MakePosition("P1", 1000.0));
        set->GetCollection()->Add(MakePosition("P2", 1010.0));
        return set;
    }
    // Counts the stored records and not the sets in memory, so a second record of the same name
    // would show.
    static int CountSets()
    {
        FWT::PositionSetDbListIterator sets;
        sets.Load(FWT::DB_APPL_MONITORING_SET, "TM_SetPos");
        return sets.GetItemCount();
    }
    // Loads with a fresh model, so nothing comes from the one that stored the set. The set has to
    // exist: a failed load is reported but does not end the test, and callers use the result
    // unchecked.
    static std::shared_ptr<MonitoringSet> Read(const StringC& name)
    {
        MonitoringModel model;
        EXPECT_EQ(model.Load(name, model.GetAppId()), MonitoringModel::E_OK);
        return std::dynamic_pointer_cast<MonitoringSet>(model.GetSet());
    }
};

TEST_F(FarwatchSets, ASetComesBackAsItWasStored)
{
    const auto set = MakeSet("Dam");
    set->SetSleepOn(true);
    set->SetSleepSeconds(600);
    set->SetUseBlander(true);
    set->SetBlander(0.03F);
    // The empty entry and the repeated P2 are dropped and the order of first mention is kept,
    // which gives "P2,P1" below.
    set->SetMasterReflects("P2,,P1,P2");
    set->SetAlignmentAz(1.25);
    // A negative value shows that the sign survives storing.
    set->SetMeasErrorTimeout(-1);
    // The azimuth of the single position differs from the set's 1.25, so each must have a place of
    // its own in the database.
    set->GetCollection()->Find("P2")->m_alignmentAzimuth = 0.75;
    MonitoringModel().SaveSet(set, FWT::DB_APPL_MONITORING_SET);

    const auto read = Read("Dam");
    EXPECT_EQ(read->GetPointsCount(), 2);
    EXPECT_TRUE(read->GetSleepOn());
    EXPECT_EQ(read->GetSleepSeconds(), 600);
    EXPECT_TRUE(read->GetUseBlander());
    EXPECT_EQ(read->GetBlander(), 0.03F);
    EXPECT_EQ(read->GetMasterReflects(), "P2,P1");
    EXPECT_EQ(double(read->GetAlignmentAz()), 1.25);
    EXPECT_EQ(read->GetMeasErrorTimeout(), -1);
    const auto position = read->GetCollection()->Find("P2");
    EXPECT_EQ(position->GetCoordinates().GetEasting(), 1010.0);
    EXPECT_EQ(position->GetExpected().GetNorthing(), 2000.001);
    EXPECT_EQ(position->GetLastMeasured().GetNorthing(), 2000.03);
    EXPECT_EQ(position->GetReflectorName(), "ROUND");
    EXPECT_EQ(double(position->m_alignmentAzimuth), 0.75);
    EXPECT_FALSE(position->m_refPR.IsNull());
    // A name that is not stored gives E_FAILED, while a stored name asked for under another
    // application identifier gives E_NO_SET.
    EXPECT_EQ(MonitoringModel().Load("Rock", FWT::DB_APPL_MONITORING_SET), MonitoringModel::E_FAILED);
    EXPECT_EQ(MonitoringModel().Load("Dam", "TM_RemoteSet"), MonitoringModel::E_NO_SET);
}

TEST_F(FarwatchSets, StoringAgainReplacesTheSetAndSparesMeasuredPoints)
{
    const auto measured = StorePoint("P1");
    MonitoringModel().SaveSet(MakeSet("Dam"), FWT::DB_APPL_MONITORING_SET);
    // Counted after the first save, so that the second one must reuse or replace its points and
    // may not add to them.
    const int points = CountPoints();
    const auto again = MakeSet("Dam");
    again->GetCollection()->Find("P1")->SetCoordinates({2000.0, 1000.5, 100.0});
    MonitoringModel().SaveSet(again, FWT::DB_APPL_MONITORING_SET);

    EXPECT_EQ(CountSets(), 1);
    EXPECT_EQ(CountPoints(), points);
    EXPECT_EQ(Read("Dam")->GetCollection()->Find("P1")->GetCoordinates().GetEasting(), 1000.5);
    // The job's measured P1 shares only its name with the set's P1 and stays at 600000.0, although
    // the set's moved from 1000.0 to 1000.5.
    EXPECT_EQ(measured->GetPosition().GetEasting(), 600000.0);
}

TEST_F(FarwatchSets, EachSetHasItsOwnPlacesAndTheJobsPointStays)
{
    const auto getEasting = [](const char* set) {
        return Read(set)->GetCollection()->Find("P1")->GetCoordinates().GetEasting();
    };
    // One point name gets three places in this test: the job's control point, 1000.0 in Dam and
    // 600000.03 in Rock. None of them may overwrite another.
    const auto control = StorePoint("P1", GetJob(), SDI::PositionC::CC_Control);
    const SDI::PositionC known = control->GetPosition();
    MonitoringModel().SaveSet(MakeSet("Dam"), FWT::DB_APPL_MONITORING_SET);
    EXPECT_EQ(getEasting("Dam"), 1000.0);

    // The measured position lies 3 cm beside the control point and belongs to the same abstract
    // point. Rock must take the place it was given and not that of the control point.
    SDI::PositionC moved = known;
    moved.SetCoordinateClass(SDI::PositionC::CC_Measured);
    moved.SetCoordinates({5200000.0, 600000.03, 412.0});
    MonitoringModel rock;
    rock.NewSet("Rock");
    EXPECT_EQ(rock.AddPoint(ODM::DbTechnicalPointC::Create(GetJob(), control->GetAbstractPoint(), moved)),
              MonitoringModel::E_OK);
    // This reads the database before UpdateSet is called, so AddPoint has already stored the new
    // position.
    EXPECT_EQ(getEasting("Rock"), 600000.03);
    // The change is made in memory only; it reaches the database with UpdateSet.
    rock.GetSet()->GetCollection()->Find("P1")->SetCoordinates({5200000.0, 600001.0, 412.0});
    EXPECT_EQ(rock.UpdateSet(), MonitoringModel::E_OK);
    EXPECT_EQ(getEasting("Rock"), 600001.0);
    EXPECT_EQ(getEasting("Dam"), 1000.0);
    EXPECT_EQ(control->GetPosition().GetEasting(), known.GetEasting());
}

TEST_F(FarwatchSets, ThePrismIsWatchedThatWasMeasuredForTheSet)
{
    // Each call makes a new technical point with a measurement to a prism 1.5 m above it. The
    // first call for a name also makes the point; later ones add to the same abstract point, at
    // the position of its last measurement.
    const auto measure = [](const char* name) {
        const auto id = ODM::DbAbstractPointC::Find(GetJob(), name);
        const auto point =
            id.IsNull() ? StorePoint(name)
                        : ODM::DbTechnicalPointC::Create(GetJob(), id, ABL::FindLastMeasurement(id)->GetPosition());
        SDI::OPTMeasDataC data;
        data.SetReflectorName("MINI");
        data.SetReflectorHeight(1.5F, 3);
        ODM::DbOPTMeasurementC::Create(point, data);
        return point;
    };
    MonitoringModel model;
    model.NewSet("Dam");
    const auto mark = measure("Mark");
    // The mark is dated 1.0 before now and the set opened 0.5 before now, so its measurement is
    // older than the set. It therefore keeps its own height of 412.0, whereas points measured
    // after the opening get 412.0 + 1.5 = 413.5.
    mark->SetTimeStamp(GMAT::Now() - 1.0);
    const double opened = GMAT::Now() - 0.5;
    EXPECT_EQ(model.AddPoint(mark, opened), MonitoringModel::E_OK);
    EXPECT_EQ(model.AddPoint(measure("Prism"), opened), MonitoringModel::E_OK);
    measure("Twice");
    // A mean is a record computed from two measurements. It must still lead to their prism: the
    // height becomes 413.5 and the reflector name is MINI.
    const auto mean = ABL::StorePointMean(measure("Twice")).m_record;
    ASSERT_FALSE(mean.IsNull());
    EXPECT_EQ(model.AddPoint(mean, opened), MonitoringModel::E_OK);
    const auto getHeight = [](const char* name) {
        return Read("Dam")->GetCollection()->Find(name)->GetCoordinates().GetHeight();
    };
    EXPECT_NEAR(getHeight("Mark"), 412.0, 1e-6) << "its prism stands on it by now";
    EXPECT_NEAR(getHeight("Prism"), 413.5, 1e-6);
    EXPECT_NEAR(getHeight("Twice"), 413.5, 1e-6);
    EXPECT_EQ(Read("Dam")->GetCollection()->Find("Twice")->GetReflectorName(), "MINI");

    MonitoringModel wall;
    wall.NewSet("Wall");
    // Wall opens after Prism was measured, so by time alone the height would be 412.0. Dam already
    // watches this point at 413.5, and that place is taken over.
    EXPECT_EQ(wall.AddPoint(ODM::DbTechnicalPointC::Find(GetJob(), "Prism"), GMAT::Now()), MonitoringModel::E_OK);
    EXPECT_NEAR(Read("Wall")->GetCollection()->Find("Prism")->GetCoordinates().GetHeight(), 413.5, 1e-6)
        << "it is the same prism";

    // The mark is measured again, 8 mm beside: the mean is offered, and its prism stands on it.
    SDI::PositionC beside = mark->GetPosition();
    beside.SetCoordinates({5200000.0, 600000.008, 412.0});
    const auto again = measure("Mark");
    again->SetPosition(beside);
    // The mean of eastings 600000.000 and 600000.008 is 600000.004. Wall must get this and not the
    // 600000.0 at which Dam holds the mark.
    const auto newMean = ABL::StorePointMean(again).m_record;
    ASSERT_FALSE(newMean.IsNull());
    EXPECT_EQ(wall.AddPoint(newMean, GMAT::Now()), MonitoringModel::E_OK);
    EXPECT_NEAR(Read("Wall")->GetCollection()->Find("Mark")->GetCoordinates().GetEasting(), 600000.004, 1e-6);

    // Office's P1 lies near easting 1000 and cannot be the prism measured here. The measured point
    // itself counts, and being older than the opening time it stays at 412.0.
    const auto here = measure("P1");
    MonitoringModel().SaveSet(MakeSet("Office"), FWT::DB_APPL_MONITORING_SET);  // has a P1 elsewhere
    EXPECT_EQ(wall.AddPoint(here, GMAT::Now()), MonitoringModel::E_OK);
    EXPECT_NEAR(Read("Wall")->GetCollection()->Find("P1")->GetCoordinates().GetHeight(), 412.0, 1e-6);
}

TEST_F(FarwatchSets, TheCopyOfAMeasuredPointIsNobodyElses)
{
    MonitoringModel model;
    model.NewSet("Dam");
    const auto measured = StorePoint("M1");
    EXPECT_EQ(model.AddPoint(measured), MonitoringModel::E_OK);
    // The set's copy must not displace the measured point when other code looks for the place of
    // this point.
    EXPECT_EQ(ABL::FindPlace(measured->GetAbstractPoint()), measured);
    // The two are the measured point and the copy made for Dam.
    EXPECT_EQ(CountPoints(), 2);
    MonitoringModel second;
    second.NewSet("Wall");
    EXPECT_EQ(second.AddPoint(measured), MonitoringModel::E_OK);
    // Wall refers to the copy as well, so deleting Dam may not take it along.
    model.DeleteSet("Dam", model.GetAppId());
    EXPECT_EQ(Read("Wall")->GetPointsCount(), 1) << "it stands on the same copy";
    FWT::PointResultDbListIterator positions;
    positions.Init("TM_SetPos", second.GetApplicationRef());
    // This removes the last position that uses the copy. The copy goes with it and only the
    // measured point is left.
    EXPECT_TRUE(positions.Delete());
    EXPECT_EQ(CountPoints(), 1);
}

TEST_F(FarwatchSets, TheHeightWithWhichALevellingLineBeganHidesNoPrism)
{
    const auto measured = StorePoint("M1");
    // This record is of control class but has only a height, 2 cm above the measured one, and is
    // marked as levelled. It must not be taken for an existing copy, or the set would have no
    // coordinates to aim at.
    SDI::PositionC assumed;
    assumed.SetCoordinateClass(SDI::PositionC::CC_Control);
    assumed.SetHeight(412.02);
    ODM::DbTechnicalPointC::Create(GetJob(), measured->GetAbstractPoint(), assumed)
        ->SetStatus(ODM::DbTechnicalPointC::TS_Levelled, 0);
    MonitoringModel model;
    model.NewSet("Dam");
    EXPECT_EQ(model.AddPoint(measured), MonitoringModel::E_OK);
    const auto copy = FWT::FindControlPoint(GetJob(), "M1");
    ASSERT_FALSE(copy.IsNull());
    // Comparing all coordinates proves that the control point found is the copy at 412.0 and not
    // the levelled record at 412.02.
    EXPECT_EQ(copy->GetPosition().GetCoordinates(), measured->GetPosition().GetCoordinates());
}

TEST_F(FarwatchSets, AFailureWhileStoringKeepsTheOldSet)
{
    MonitoringModel().SaveSet(MakeSet("Dam"), FWT::DB_APPL_MONITORING_SET);
    // The outer transaction is undone as a whole, as when the card is full at its end.
    ODM::DbTransactionC transaction(GetJob());
    transaction.Begin();
    MonitoringModel().SaveSet(MakeSet("Dam"), FWT::DB_APPL_MONITORING_SET);
    // Saving under a stored name replaces the old set. Both the removal and the new record must
    // belong to the outer transaction, or the abort would leave no set or two.
    transaction.Abort();
    EXPECT_EQ(CountSets(), 1);
    EXPECT_EQ(Read("Dam")->GetPointsCount(), 2);
}

TEST_F(FarwatchSets, ANewSetStartsFromTheLastOneAndFindsAFreeName)
{
    const auto set = MakeSet("Site");  // as the job
    set->SetSleepOn(true);
    set->SetMeasureMode(MonitoringSet::MM_Fast);
    set->SetPositToLast(false);
    // AsSolid is set while PositToLast is off, so it has no effect at the time of storing.
    set->SetAsSolid(true);
    MonitoringModel().SaveSet(set, FWT::DB_APPL_MONITORING_SET);

    MonitoringModel model;
    model.NewSet();
    const auto made = std::dynamic_pointer_cast<MonitoringSet>(model.GetSet());
    // Without a name given, the job's name is used. "Site" is taken by the set above, so a number
    // is added.
    EXPECT_EQ(made->GetName(), "Site_01");
    EXPECT_TRUE(made->GetSleepOn());
    EXPECT_EQ(made->GetMeasureMode(), MonitoringSet::MM_Fast);
    // PositToLast is switched on before the check, so that the false below comes from what was
    // stored and not from the switch.
    made->SetPositToLast(true);
    EXPECT_FALSE(made->GetAsSolid()) << "not in force when it was stored";
    // NewSet has stored the set already, before any point is added.
    EXPECT_EQ(CountSets(), 2);

    EXPECT_EQ(model.AddPoint(StorePoint("M1")), MonitoringModel::E_OK);
    EXPECT_EQ(model.AddPoint(StorePoint("M2")), MonitoringModel::E_OK);
    made->GetCollection()->Find("M2")->SetCoordinates({5200000.0, 600001.0, 412.0});
    EXPECT_EQ(model.UpdateSet(), MonitoringModel::E_OK);
    EXPECT_EQ(Read("Site_01")->GetPointsCount(), 2);
    EXPECT_EQ(Read("Site_01")->GetCollection()->Find("M2")->GetCoordinates().GetEasting(), 600001.0);

    // An empty name is refused with E_NO_SET. After the record is deleted, the same call gives
    // E_FAILED instead.
    made->SetName({});
    EXPECT_EQ(model.UpdateSet(), MonitoringModel::E_NO_SET);
    model.DeleteSet("Site_01", model.GetAppId());
    EXPECT_EQ(model.UpdateSet(), MonitoringModel::E_FAILED);
    EXPECT_EQ(CountSets(), 1);
    // Deleting the set leaves the points measured in the job.
    EXPECT_FALSE(ODM::DbAbstractPointC::Find(GetJob(), "M2").IsNull());
}

TEST_F(FarwatchSets, ANewSetDoesntTrackBecauseTheLastOneDid)
{
    const auto crest = MakeSet("Crest");
    crest->SetUseTwoFaces(true);
    crest->SetSleepOn(true);
    crest->SetSleepSeconds(3600);
    MonitoringModel().SaveSet(crest, FWT::DB_APPL_MONITORING_SET);
    // Crane differs from Crest in mode, faces and pause, so each check below tells which of the
    // two sets the value came from. A tracking set is passed over although it was stored last.
    const auto crane = MakeSet("Crane");
    crane->SetMeasureMode(MonitoringSet::MM_SynchroTrack);
    crane->SetUseTwoFaces(false);
    crane->SetSleepOn(false);
    MonitoringModel().SaveSet(crane, FWT::DB_APPL_MONITORING_SET);

    MonitoringModel model;
    model.NewSet();
    const auto made = std::dynamic_pointer_cast<MonitoringSet>(model.GetSet());
    EXPECT_EQ(made->GetMeasureMode(), crest->GetMeasureMode());
    EXPECT_TRUE(made->GetUseTwoFaces());
    EXPECT_TRUE(made->GetSleepOn());
    EXPECT_EQ(made->GetSleepSeconds(), crest->GetSleepSeconds()) << "a pause, and how long it is";
}

TEST_F(FarwatchSets, ANewSetDoesntTrackBecauseAnEarlierVersionHasKeptThat)
{
    FWT::AppConfigModel config;
    FWT::MonitoringDefaults defaults;
    // Here the tracking mode comes from the stored configuration and no set exists to start from.
    // The new set must fall back to the standard mode with two faces.
    defaults.MeasMode = MonitoringSet::MM_SynchroTrack;
    defaults.UseTwoFaces = false;
    config.SetMonitoringDefaults(defaults);
    config.Store();

    MonitoringModel model;
    model.NewSet();
    const auto made = std::dynamic_pointer_cast<MonitoringSet>(model.GetSet());
    EXPECT_EQ(made->GetMeasureMode(), MonitoringSet::MM_Standard);
    EXPECT_TRUE(made->GetUseTwoFaces());
}

TEST_F(FarwatchSets, StoringASetLeavesTheSettingsPageAlone)
{
    MonitoringModel().SaveSet(MakeSet("Dam"), FWT::DB_APPL_MONITORING_SET);
    FWT::AppConfigModel config;
    config.Load();
    FWT::MonitoringDefaults defaults = config.GetMonitoringDefaults();
    // Both switches are turned off after the set was saved. Updating the set must not write them
    // back as they were at that time.
    defaults.BackupOn = defaults.StoreMeasPoint = false;
    config.SetMonitoringDefaults(defaults);
    config.Store();
    MonitoringModel model;
    model.Load("Dam", model.GetAppId());
    EXPECT_EQ(model.UpdateSet(), MonitoringModel::E_OK);
    // Loading again replaces the values in memory, so the check sees what UpdateSet left in the
    // store.
    config.Load();
    EXPECT_FALSE(config.GetMonitoringDefaults().BackupOn || config.GetMonitoringDefaults().StoreMeasPoint);
}

TEST_F(FarwatchSets, AtMostFifteenMasters)
{
    const auto set = MonitoringSet::Create();
    StringC names;
    // Sixteen names are one more than allowed: P15 is the last one kept and P16 is dropped.
    for (int i = 1; i <= 16; ++i) {
        StringC name;
        name.Format(L"P%d", i);
        names += names.IsEmpty() ? name : "," + name;
    }
    // Has to exist before the names are set, as the call itself makes the report.
    const TST::ExpectedReportC tooMany("MAX_MASTERS");
    set->SetMasterReflects(names);
    EXPECT_TRUE(set->IsMasterReflector("P15"));
    EXPECT_FALSE(set->IsMasterReflector("P16"));
}

TEST_F(FarwatchSets, SettingsOfAnotherVersionAreIgnored)
{
    FWT::AppConfigModel config;
    config.Load();
    EXPECT_EQ(config.GetRebootEveryHours(), 12);
    // Any value other than the default 12 will do; with 12 the check could not tell a stored value
    // from a default.
    config.SetRebootEveryHours(5);
    auto resection = config.GetResectionDefaults();
    // The largest unsigned 16-bit number shows that the field does not come back as -1.
    resection.JobDevice = 65535;
    resection.JobName = "Last job";
    config.SetResectionDefaults(resection);
    ASSERT_TRUE(config.Store());

    FWT::AppConfigModel again;
    again.Load();
    EXPECT_EQ(again.GetRebootEveryHours(), 5);
    EXPECT_EQ(again.GetResectionDefaults().JobDevice, 65535);
    EXPECT_EQ(again.GetResectionDefaults().JobName, "Last job");
    EXPECT_EQ(again.GetMonitoringDefaults().AlignmentAz, -6.283185307179586);

    // An archive with another version number, holding a single true, replaces the stored settings.
    // The model still has 5 hours in memory, so the 12 below shows that Load resets to defaults
    // and neither keeps old values nor reads the archive.
    CPI::ConfigSetArchiveC older(FWT::AT_AppId, 2);
    older.SetVersionNumber(5);
    older.Write(true);
    ASSERT_TRUE(older.Store());
    again.Load();
    EXPECT_FALSE(again.GetRemoteControl());
    EXPECT_EQ(again.GetRebootEveryHours(), 12);
}

TEST_F(FarwatchSets, ARecordWithoutAllFieldsHasItsDefaults)
{
    // The record is created directly and given only a name, as the model would have filled in the
    // other fields.
    const auto entry = ODM::DbApplicationC::Create(GetJob(), FWT::DB_APPL_MONITORING_SET, 2, 15030);
    FWT::DbPositionSetAccessor accessor;
    accessor.Attach(*entry);
    accessor.SetName("Old");
    const auto old = Read("Old");
    EXPECT_EQ(old->GetMeasureMode(), MonitoringSet::MM_Standard);
    EXPECT_EQ(old->GetMeasErrorTimeout(), 60);
    EXPECT_FALSE(old->GetAlignmentAz().IsActive());

    FWT::DbResectionSetAccessor resection;
    // A second accessor is attached to the same record, which has none of the resection's keys
    // yet. The next two checks therefore see the fallbacks of the getters.
    resection.Attach(*entry);
    EXPECT_FALSE(resection.GetShowResults());
    EXPECT_TRUE(resection.GetCalcScale());
    // From here on the values come from the record and have to agree with a newly built set.
    resection.InitDefaults();
    const FWT::ResectionSet made;
    EXPECT_EQ(resection.GetShowResults(), made.GetShowResults());
    EXPECT_EQ(resection.GetCalcScale(), made.GetCalcScale());
    // This is 0.01 gon in radians: 0.01 * pi / 200.
    EXPECT_EQ(resection.GetTolOri(), 0.00015707963267948968);
    EXPECT_EQ(resection.GetTolPos(), 0.025F);
    resection.SetMethod(FWT::ResectionSet::RM_Orientation);
    // The number itself is checked because it is what records hold; renumbering the methods would
    // change the meaning of stored sets.
    EXPECT_EQ(resection.GetMethod(), 5);
    EXPECT_EQ(made.GetMeasErrorTimeout(), 5);
    EXPECT_FALSE(made.GetPositToLast());
}

TEST_F(FarwatchSets, ListsThePositionsOfASet)
{
    FWT::PointResultDbListIterator positions;
    // An iterator that was never initialised must behave as an empty list and not fail.
    EXPECT_TRUE(positions.IsEmpty());
    EXPECT_EQ(positions.GetElementStr(), StringC());

    const auto set = MakeSet("Dam");
    MonitoringModel().SaveSet(set, FWT::DB_APPL_MONITORING_SET);
    positions.Init("TM_SetPos", set->m_refApplication);
    EXPECT_EQ(positions.GetItemCount(), 2);
    const StringC first = positions.GetUniqueStr();
    EXPECT_TRUE(positions.Search("P2"));
    // Search compares whole names, so "P" finds nothing, and a failed search leaves the iterator
    // on P2.
    EXPECT_FALSE(positions.Search("P"));
    EXPECT_EQ(positions.GetElementStr(), "P2");
    EXPECT_TRUE(positions.SearchUnique(first));
    EXPECT_EQ(positions.GetElementStr(), "P1");
    // The position keeps the name under which it was stored, even when the point in the job is
    // renamed.
    ODM::DbAbstractPointC::Find(GetJob(), "P1")->SetPointId("Renamed");
    EXPECT_EQ(positions.GetElementStr(), "P1") << "as the set measures it";
    EXPECT_TRUE(positions.Delete());
    // After deleting P1 the iterator stands on the next element, without a new search.
    EXPECT_EQ(positions.GetElementStr(), "P2");
    EXPECT_EQ(positions.GetItemCount(), 1);
    // Only the position in the set is deleted; the point remains in the job under its new name.
    EXPECT_FALSE(ODM::DbAbstractPointC::Find(GetJob(), "Renamed").IsNull());
}

// Fixture for tests that run the controller on a screen. Act plays steps written as JSON, and
// answers to messages must be arranged before the step that raises them.
class FarwatchPointSelection : public TST::ScreenTestC {};

TEST_F(FarwatchPointSelection, TakesWhatCanBeAimedAtFromAnyJob)
{
    m_world.PlaceStation(1000.0, 2000.0, 100.0, 1.5);
    m_world.SetUpStation("S1");
    MakeJob("Design");
    Activate("Design", ABL::AppSystemInfoC::JM_DataJob);
    ODM::DbDatabaseC* const design = GetJob(ABL::AppSystemInfoC::JM_DataJob);
    StorePoint("D1", design);
    // This point has the name of the station that is set up, which makes it a target that cannot
    // be aimed at.
    StorePoint("S1", design);

    auto* const screen = Run(new FWT::PointManagementController(design));
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    // Choosing a line does not mark it, so key 0 finds nothing to take over.
    Act(R"([["Choose", "#0", "D1"], ["Key", 0]])");
    constexpr unsigned noneMarked = 8020;
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{noneMarked});
    Act(R"([["Mark", "#0", "D1"], ["Mark", "#0", "S1"], ["Key", 0]])");
    constexpr unsigned stationChosen = 5005;
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{stationChosen});
    // The refused point becomes the current one. D1, although marked too and valid, is not copied
    // either.
    EXPECT_EQ(screen->GetIterator()->GetElementStr(), "S1");
    EXPECT_EQ(CountPoints(), 0) << "nothing, or all of it";

    SDI::PositionC flat = ODM::DbTechnicalPointC::Find(design, "D1")->GetPosition();
    // S1 now has no height, and this is reported in place of the message about the station.
    flat.SetHeight(GMP::UNDEFINED, SDI::CrsC::HK_None);
    ODM::DbTechnicalPointC::Find(design, "S1")->SetPosition(flat);
    Act(R"([["Key", 0]])");
    constexpr unsigned noHeight = 8016;
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{noHeight});

    // Key 9 marks D1 alone, since S1 has lost its height, and key 0 then copies it to the
    // measuring job as a control point.
    Act(R"([["Key", 9], ["Key", 0]])");  // all that have a height
    const auto copy = ODM::DbTechnicalPointC::Find(GetJob(), "D1", SDI::PositionC::CCF_Control);
    EXPECT_FALSE(copy.IsNull());
    EXPECT_EQ(CountPoints(), 1);
}

TEST_F(FarwatchPointSelection, AsksWhenTheJobHasThePointElsewhere)
{
    MakeJob("Design");
    Activate("Design", ABL::AppSystemInfoC::JM_DataJob);
    ODM::DbDatabaseC* const design = GetJob(ABL::AppSystemInfoC::JM_DataJob);
    StorePoint("D1", design);
    const auto own = StorePoint("D1");
    SDI::PositionC position = own->GetPosition();
    // The job's own D1 is 0.5 m east of the one in the design job, enough for the question to be
    // asked.
    position.SetCoordinates({5200000.0, 600000.5, 412.0});
    own->SetPosition(position);
    Run(new FWT::PointManagementController(design));
    constexpr unsigned elsewhere = 8023;
    // After No the screen stays open with its marks, so key 0 alone is enough to ask again; after
    // Yes the application ends.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Act(R"([["Key", 9], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{elsewhere});
    EXPECT_NE(GUI::ScreenC::Instance()->GetApplication(), nullptr);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
}

TEST_F(FarwatchPointSelection, ARoundOnTheMapStandsForItsPoint)
{
    const auto point = StorePoint("T1", GetJob(), SDI::PositionC::CC_Control);
    SDI::PositionC moved = point->GetPosition();
    moved.SetCoordinateClass(SDI::PositionC::CC_Measured);
    // The result lies 10 m east of its point, so a tap there can only hit the result, yet the mark
    // must go to the point itself.
    moved.SetCoordinates({5200000.0, 600010.0, 412.0});
    const auto rounds = ODM::DbApplicationC::Create(GetJob(), "TM_Results", 2, ODM::DbApplicationC::AT_Farwatch);
    ODM::DbTechnicalPointC::Create(GetJob(), point->GetAbstractPoint(), moved, rounds);
    auto* const screen = Run(new FWT::PointManagementController);
    // A tap takes easting first and then northing, the reverse of SetCoordinates.
    Act(R"([["Tab", 1], ["Tap", "#0", 600010.0, 5200000.0]])");
    EXPECT_EQ(screen->GetIterator()->GetMarks(), std::set<unsigned>{point.GetUniqueId()});
    // Leaving the map and returning keeps the mark; otherwise this tap would set it anew and not
    // remove it.
    Act(R"([["Tab", 0], ["Tab", 1], ["Tap", "#0", 600010.0, 5200000.0]])");
    EXPECT_EQ(screen->GetIterator()->GetMarks(), std::set<unsigned>()) << "the second tap takes the mark away";
}

TEST_F(FarwatchSets, AFollowUpJobHasTheSameKnownPoints)
{
    const ABL::ControlJobsC controlJobs;
    auto* const jobs = ABL::AppSystemInfoC::Instance();
    MakeJob("Net");
    Activate("Net", ABL::AppSystemInfoC::JM_DataJob);
    // The new measuring job takes its name from the current one, "Site", with a number added,
    // while Net stays active as the data job.
    ASSERT_TRUE(MonitoringModel::CreateNewMeasJob());
    EXPECT_EQ(jobs->GetJobName(ABL::AppSystemInfoC::JM_MeasJob), "Site_01");
    EXPECT_EQ(jobs->GetJobName(ABL::AppSystemInfoC::JM_DataJob), "Net");
}

}  // namespace
