/*
 * Tests the application model on jobs filled with points and stored columns: how it finds the
 * design point of a measured column, follows corners that are moved, hidden or deleted, and lists
 * points, and how the code filter and the settings are stored and brought back. A test fills the
 * job first and then makes a model, which reads it; after a later change the model is made anew or
 * told to reload. The points often differ by millimetres only, and the wrong partner is often the
 * nearer one.
 */
#include "ABL_PointMean.h"
#include "ABL_PointUse.h"
#include "GRD_ColumnListIterator.h"
#include "GRD_DbJobFilterSettings.h"
#include "GRD_SteelTest.h"
#include "GUI_MessageDialog.h"
#include "ODM_DbPointResult.h"

namespace GRD {
namespace {

using AppModelTest = SteelTest;

TEST_F(AppModelTest, MatchesMeasuredColumnsToTheDesign)
{
    AddPoint(GetDesign(), "C1", {1012.15, 1016.15, 100.0}, "COLUMN");
    AddPoint(GetDesign(), "C2", {1018.15, 1016.15, 100.0}, "COLUMN");
    AddPoint(GetDesign(), "Roof", {1012.0, 1016.0, 104.0}, "ROOF");
    AddPoint(GetDesign(), "C1 top", {1012.17, 1016.15, 104.0}, "COLUMN");
    // M1 is 12 mm from C1 but only 8 mm from its top, so the distance in plan alone would choose
    // the wrong one.
    StoreColumn("M1", 1012.162, 1016.15);
    // The nearest design point is about 22 m away.
    StoreColumn("M3", 1040.0, 1016.15);
    AppModel& model = MakeModel();

    ASSERT_EQ(model.GetDesignColumns().size(), 4U);
    EXPECT_EQ(model.GetDesignColumns()[0]->GetName(), StringC("#C1"));
    ASSERT_EQ(model.GetMeasuredColumns().size(), 2U);
    const Column& column = *model.GetMeasuredColumns()[0];
    EXPECT_EQ(column.GetType(), Column::MT_Corners);
    EXPECT_EQ(column.GetPointCount(), 4);
    ASSERT_FALSE(column.GetCenterDesign().IsNull());
    EXPECT_EQ(column.GetCenterDesign()->GetName(), StringC("C1")) << "not its top, which is nearer in plan";
    EXPECT_NEAR(column.GetCenter().GetX() - column.GetCenterDesignPt().GetX(), 0.012, 1e-6);
    EXPECT_TRUE(model.GetMeasuredColumns()[1]->GetCenterDesign().IsNull()) << "nothing within a metre";

    // Now only points with the code ROOF count. The roof point, sqrt(0.162² + 0.15²) = 0.22 m away
    // in plan, is taken once the columns are reloaded.
    EXPECT_TRUE(model.GetConfigModel()->SetItemVal(AppConfigModel::MI_UseCenterCode, true));
    EXPECT_TRUE(model.GetConfigModel()->SetItemVal(AppConfigModel::MI_CenterCode, "ROOF"));
    model.ReloadColumns();
    ASSERT_EQ(model.GetDesignColumns().size(), 1U);
    EXPECT_EQ(model.GetMeasuredColumns()[0]->GetCenterDesign()->GetName(), StringC("Roof"));
}

TEST_F(AppModelTest, MatchesABaseToACentreDesignedAtTheTop)
{
    // C1 is 3 mm from M1 in plan but 9 m higher than the bolt, which is about 0.14 m away. Height
    // decides between 8 and 12 mm, as in the test before, but must not outweigh a difference like
    // this.
    AddPoint(GetDesign(), "C1", {1012.15, 1016.15, 109.0});
    AddPoint(GetDesign(), "Bolt", {1012.25, 1016.25, 100.0});
    StoreColumn("M1", 1012.153, 1016.15);
    EXPECT_EQ(MakeModel().GetMeasuredColumns()[0]->GetCenterDesign()->GetName(), StringC("C1"));
}

TEST_F(AppModelTest, ACorrectedCornerMovesItsColumnAfterAQuestion)
{
    const ColumnPtrT column = StoreColumn("M1", 1012.15, 1016.15);
    for (const auto& corner : column->GetCorners()->GetDbPoints()) {
        // ConfirmMovePoint asks for each corner, so one answer is queued in each round.
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        EXPECT_TRUE(ABL::ConfirmMovePoint(corner));
        EXPECT_TRUE(GUI::ScreenC::Instance()->TakeMessages().back().m_strText.Find("The column \"M1\"") >= 0);
        SDI::PositionC position = corner->GetPosition();
        position.SetHeight(99.9);
        ABL::MovePoint(corner, position);
    }
    EXPECT_NEAR(MakeModel().GetMeasuredColumns()[0]->GetCenter().GetZ(), 99.9, 1e-6);
    EXPECT_NEAR(column->GetCenterMeasured()->GetPosition().GetHeight(), 99.9, 1e-6) << "also for other applications";

    for (const auto& corner : column->GetCorners()->GetDbPoints()) {  // from a station without a height
        SDI::PositionC position = corner->GetPosition();
        // CoordinatePointC takes the northing first. The corners go 10 mm east and lose their
        // height, and the stored centre has to follow in plan all the same.
        position.SetCoordinates(
            SDI::CoordinatePointC(position.GetNorthing(), position.GetEasting() + 0.01, GMP::UNDEFINED));
        corner->SetPosition(position);
    }
    // The corners were set directly, without MovePoint; the stored centre is looked at only after
    // a new model has read the job.
    MakeModel();
    EXPECT_NEAR(column->GetCenterMeasured()->GetPosition().GetEasting(), 1012.16, 1e-6);

    for (const auto& corner : column->GetCorners()->GetDbPoints()) {  // the station got it afterwards
        SDI::PositionC position = corner->GetPosition();
        position.SetHeight(99.9);
        corner->SetPosition(position);
    }
    MakeModel();
    EXPECT_NEAR(column->GetCenterMeasured()->GetPosition().GetHeight(), 99.9, 1e-6);
}

TEST_F(AppModelTest, AColumnStaysOnItsSideOfACorrectedFace)
{
    const ColumnPtrT column = StoreColumn("M1", 1012.15, 1016.15);
    // The list is copied, so index 2 still means the same corner after the first one is removed.
    const auto corners = column->GetCorners()->GetDbPoints();
    column->Remove(corners[0].GetUniqueId());
    column->Remove(corners[2].GetUniqueId());
    // Two corners alone do not tell on which side of them the column stands, so the centre known
    // so far has to decide.
    EXPECT_TRUE(AppDbResults().StoreColumn(column->GetCenterMeasured()->GetApplication(), *column));
    for (const auto& corner : column->GetCorners()->GetDbPoints()) {
        SDI::PositionC position = corner->GetPosition();
        position.SetHeight(99.9);
        corner->SetPosition(position);
    }
    AddPoint(GetDesign(), "Plate", {1012.15, 1016.0, 100.0});  // where the centre of two opposite corners would be
    const Point center = MakeModel().GetMeasuredColumns()[0]->GetCenter();
    // The height follows the corners to 99.9, while in plan the centre stays 0.15 m away from the
    // plate.
    EXPECT_LT(center.Distance3DTo({1012.15, 1016.15, 99.9}), 1e-6);
    EXPECT_LT(GetPlace(column->GetCenterMeasured()).Distance3DTo(center), 1e-6);
}

/// The list of points has the stored centre, and so have files.
TEST_F(AppModelTest, AColumnStandsWhereItIsStoredOnceACornerIsGone)
{
    const ColumnPtrT column = StoreColumn("M1", 1012.15, 1016.15);
    const auto center = column->GetCenterMeasured();
    const auto corners = column->GetCorners()->GetDbPoints();
    // SetStatus takes the flags to set first and then those to clear.
    corners[0]->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
    SDI::PositionC position = center->GetPosition();
    // This is 10 mm off the place that the corners give, so the result tells which of the two the
    // model used.
    position.SetEasting(1012.16);
    center->SetPosition(position);
    EXPECT_NEAR(MakeModel().GetMeasuredColumns()[0]->GetCenter().GetX(), 1012.16, 1e-6) << "one is hidden";
    // No model is made between bringing this corner back and deleting the other one, so the four
    // corners are never read together with the shifted centre.
    corners[0]->SetStatus(0, ODM::DbTechnicalPointC::TS_LogDeleted);
    corners[1]->Delete();
    EXPECT_NEAR(MakeModel().GetMeasuredColumns()[0]->GetCenter().GetX(), 1012.16, 1e-6) << "one is deleted";
}

/// One job for both: what the application measured itself is no design.
TEST_F(AppModelTest, TakesNoColumnForItsOwnDesign)
{
    Activate("Site", ABL::AppSystemInfoC::JM_DataJob);
    AddPoint(GetJob(), "C1", {10.0, 20.0, 1.0});
    // The stored centre of M1 is nearer to the column than C1, which is 5 mm away, and would win
    // if it counted as design.
    StoreColumn("M1", 10.005, 20.0);
    AppModel& model = MakeModel();
    ASSERT_EQ(model.GetDesignColumns().size(), 1U);
    EXPECT_EQ(model.GetMeasuredColumns()[0]->GetCenterDesign()->GetName(), StringC("C1"));
}

/// Nor when it was measured twice: the mean is nobody's record.
TEST_F(AppModelTest, TakesNoMeanOfItsOwnForTheDesign)
{
    Activate("Site", ABL::AppSystemInfoC::JM_DataJob);
    StoreColumn("M1", 10.0, 20.0);
    // C9 only lends a complete position. It stands 50 m away, so it is no partner for M1.
    SDI::PositionC place = AddPoint(GetJob(), "C9", {60.0, 20.0, 1.0})->GetPosition();
    place.SetCoordinateClass(SDI::PositionC::CC_Measured);
    place.SetEasting(10.01);
    const auto addTwice = [&place](const char* name, int application) {
        const auto id = ODM::DbAbstractPointC::Create(GetJob(), name);
        const auto by = ODM::DbApplicationC::Create(GetJob(), L"", ODM::DbApplicationC::RK_TotalStation, application);
        // Two records of one point by the same application, so that there is a mean, 10 mm from
        // M1.
        for (int i = 0; i < 2; ++i) {
            ABL::StorePointMean(ODM::DbTechnicalPointC::Create(GetJob(), id, place, *by));
        }
    };
    addTwice("Foot", AT_AppId);
    // This has to be asked before the bolt is added. The bolt stands at the same place, but as
    // another application measured it, it may serve as design.
    EXPECT_TRUE(MakeModel().GetMeasuredColumns()[0]->GetCenterDesign().IsNull());
    constexpr int anotherApplication = 15005;
    addTwice("Bolt", anotherApplication);
    EXPECT_EQ(MakeModel().GetMeasuredColumns()[0]->GetCenterDesign()->GetName(), StringC("Bolt"));
}

/// Staked in the same job, 8 mm off, then sighted for a station.
TEST_F(AppModelTest, TakesNoPegAndNoSightForTheDesign)
{
    using ApplicationT = ODM::DbApplicationC;
    Activate("Site", ABL::AppSystemInfoC::JM_DataJob);
    const auto design = AddPoint(GetJob(), "C1", {10.0, 20.0, 1.0});
    const auto addMeasured = [&](double east, int applicationId) {
        SDI::PositionC place = design->GetPosition();
        place.SetEasting(east);
        place.SetCoordinateClass(SDI::PositionC::CC_Measured);
        const auto by = ApplicationT::Create(GetJob(), L"", ApplicationT::RK_TotalStation, applicationId);
        // The record goes to the point of C1, so one point has a design, a peg and a sight.
        return ODM::DbTechnicalPointC::Create(GetJob(), design->GetAbstractPoint(), place, by);
    };
    constexpr int stakeout = 1002;
    const auto peg = addMeasured(10.008, stakeout);
    ODM::DbPointResultC::Create(GetJob(), ODM::DbTechnicalPointC::STAKEOUT, *peg->GetApplication(), *peg);
    addMeasured(10.012, ApplicationT::AT_FreeStation);
    StoreColumn("M1", 10.012, 20.0);
    // The sight is right at M1 and the peg 4 mm away, yet the design counts at 12 mm.
    EXPECT_NEAR(MakeModel().GetMeasuredColumns()[0]->GetCenterDesignPt().GetX(), 10.0, 1e-6);
}

/// The bolts as built lie nearer to their columns than the design.
TEST_F(AppModelTest, TakesAMeasuredBoltForTheDesignOnlyWhereNothingIsGiven)
{
    Activate("Site", ABL::AppSystemInfoC::JM_DataJob);
    AddPoint(GetJob(), "C1", {10.0, 20.0, 1.0}, "COLUMN");
    for (const auto& [name, east] : {std::pair("Bolt 1", 10.02), {"Bolt 2", 16.02}}) {
        const auto bolt = AddPoint(GetJob(), name, {east, 20.0, 1.0});
        SDI::PositionC place = bolt->GetPosition();
        place.SetCoordinateClass(SDI::PositionC::CC_Measured);
        bolt->SetPosition(place);
    }
    // M1 is 2 mm from Bolt 1 and 22 mm from C1, but a given point goes before a measured one. M2
    // has only Bolt 2, 2 mm away. M3 is 0.15 m from that bolt and still gets no design.
    StoreColumn("M1", 10.022, 20.0);
    StoreColumn("M2", 16.022, 20.0);
    StoreColumn("M3", 16.17, 20.0);
    AppModel& model = MakeModel();
    const ColumnVecT& columns = model.GetMeasuredColumns();
    EXPECT_EQ(columns[0]->GetCenterDesign()->GetName(), StringC("C1"));
    EXPECT_EQ(columns[1]->GetCenterDesign()->GetName(), StringC("Bolt 2"));
    EXPECT_TRUE(columns[2]->GetCenterDesign().IsNull()) << "it was measured beside this one";

    // Each point has one row, but for the design that the user doesn't want to see: nobody has measured it.
    AddPoint(GetJob(), "Axis", {13.0, 20.0, 1.0}, "AXIS");
    // The design point with the code AXIS drops out, while the measured bolts stay, though they
    // were added without the code COLUMN.
    EXPECT_TRUE(model.GetConfigModel()->SetItemVal(AppConfigModel::MI_UseCenterCode, true));
    EXPECT_TRUE(model.GetConfigModel()->SetItemVal(AppConfigModel::MI_CenterCode, "COLUMN"));
    model.ReloadColumns();
    model.Offer(AppModel::OF_Points);
    std::string rows;
    for (const ColumnPtrT& column : *model.GetColumnList()) {
        // Leaves out the measured columns, which have points of their own, and names with a dot.
        rows +=
            column->GetPointCount() == 0 && column->GetName().Find(L".") < 0 ? column->GetName().ToUtf8() + " " : "";
    }
    EXPECT_EQ(rows, "Bolt 1 Bolt 2 #C1 ");
}

/// Two taps at the foot of a column would take two of its measurements for base and top.
TEST_F(AppModelTest, OffersAPointOnceHoweverOftenItWasMeasured)
{
    using ApplicationT = ODM::DbApplicationC;
    SDI::PositionC place = AddPoint(GetJob(), "Top", {10.03, 20.0, 4.0})->GetPosition();
    place.SetCoordinateClass(SDI::PositionC::CC_Measured);
    const auto id = ODM::DbAbstractPointC::Create(GetJob(), "Base");
    for (const int application : {0, 0, static_cast<int>(ApplicationT::AT_FreeStation)}) {
        const auto by = ApplicationT::Create(GetJob(), L"", ApplicationT::RK_TotalStation, application);
        // The eastings become 10.02, 10.01 and 10.00. The last one belongs to the free station and
        // must not enter the mean, which is 10.015 and not 10.01.
        place.SetEasting(place.GetEasting() - 0.01);
        ABL::StorePointMean(ODM::DbTechnicalPointC::Create(GetJob(), id, place, *by));
    }
    AppModel& model = MakeModel();
    model.Offer(AppModel::OF_Points);
    // A reference to the model's own list, so it shows the new state after TellColumns.
    const ColumnVecT& points = *model.GetColumnList();
    ASSERT_EQ(points.size(), 2U);
    EXPECT_EQ(points[1]->GetName(), StringC("Base"));
    EXPECT_NEAR(points[1]->GetCenter().GetX(), 10.015, 1e-6);

    ColumnListIterator rows;
    rows.SetVector(model.GetColumnList());
    rows.Reset(true);
    EXPECT_TRUE(rows.Delete());
    model.TellColumns();
    EXPECT_EQ(points.size(), 1U) << "its measurements are gone, too";
}

TEST_F(AppModelTest, KeepsOneRecordForEachColumn)
{
    const ColumnPtrT first = StoreColumn("M1", 10.0, 20.0);
    const ColumnPtrT second = StoreColumn("M2", 16.0, 20.0);
    const auto application = first->GetCenterMeasured()->GetApplication();

    // Measured again with three corners.
    first->RemoveLast();
    // The column is calculated anew for the three corners that are left before it is stored.
    first->Calculate();
    // Stored under the same application, it replaces the earlier record: there are still two
    // columns, not three.
    ASSERT_TRUE(AppDbResults().StoreColumn(application, *first));
    ColumnVecT columns = AppDbResults().LoadColumns();
    ASSERT_EQ(columns.size(), 2U);
    EXPECT_EQ(columns[0]->GetPointCount(), 3);
    EXPECT_EQ(columns[1]->GetPointCount(), 4);

    // A deleted corner costs a column one point, a deleted centre the whole column.
    second->GetCorners()->GetDbPoints().front()->Delete();
    first->GetCenterMeasured()->Delete();
    columns = AppDbResults().LoadColumns();
    ASSERT_EQ(columns.size(), 1U);
    EXPECT_EQ(columns[0]->GetName(), StringC("M2"));
    EXPECT_EQ(columns[0]->GetPointCount(), 3) << "without the deleted corner";
}

TEST_F(AppModelTest, ACloneHasItsOwnPoints)
{
    const ColumnPtrT column = StoreColumn("M1", 10.0, 20.0);
    const ColumnPtrT clone = column->Clone();
    // Were the points shared, the other column would lose its fourth corner as well.
    clone->RemoveLast();
    EXPECT_TRUE(clone->Calculate());
    EXPECT_EQ(clone->GetName(), StringC("M1"));
    EXPECT_EQ(clone->GetSubType(), Column::MST_Corners3);
    EXPECT_EQ(column->GetPointCount(), 4);
    EXPECT_EQ(column->GetSubType(), Column::MST_Corners4);
}

class CodeFilterTest : public SteelTest {
protected:
    CodeFilterTest()
    {
        AddPoint(GetDesign(), "C1", {0.0, 0.0, 0.0}, "COLUMN");
        AddPoint(GetDesign(), "B1", {1.0, 0.0, 0.0}, "BOLT");
        AddPoint(GetDesign(), "X1", {2.0, 0.0, 0.0}, "OLD");
        // This code is off before a filter is set, so giving back must not turn it on.
        FindCode("OLD")->SetFlags(ODM::DbCodeDescriptorC::CF_Disabled);
    }

    static ODM::DbCodeDescriptorRefC FindCode(const char* name)
    {
        return ODM::DbCodeDescriptorC::Find(GetDesign(), name);
    }

    static std::string GetEnabled()
    {
        // Puts the state into one text: the names of the codes without flags, then the point
        // filter of the job. "COLUMNBOLT" thus means that OLD is off and no filter is set.
        std::string names;
        for (const char* name : {"COLUMN", "BOLT", "OLD"}) {
            names += FindCode(name)->GetFlags() == 0 ? name : "";
        }
        return names + GetDesign()->GetJob()->GetPointFilter().ToUtf8();
    }
};

TEST_F(CodeFilterTest, IsTakenBackAlsoAfterAPowerCut)
{
    const std::string before = GetEnabled();
    EXPECT_EQ(before, "COLUMNBOLT");
    DbJobFilterSettings lost;
    // The backup has to come before the narrowing. A second one is refused, so it cannot replace
    // the first.
    ASSERT_TRUE(lost.Backup(ABL::AppSystemInfoC::JM_DataJob));
    EXPECT_FALSE(lost.Backup(ABL::AppSystemInfoC::JM_DataJob)) << "the narrowed state is not the original";
    ASSERT_TRUE(DbJobFilterSettings::ShowOnly(GetDesign(), "COLUMN"));
    // BOLT has gone, and a point filter that begins with a bracket follows the name.
    EXPECT_EQ(GetEnabled().substr(0, 7), "COLUMN[");

    // As the next start of the program does, whichever application comes first.
    CPI::BorrowedC::GiveBackAll();
    EXPECT_EQ(GetEnabled(), before);
    // A code that the design does not have is refused and leaves the other codes as they were.
    EXPECT_FALSE(DbJobFilterSettings::ShowOnly(GetDesign(), "MISSING"));
    EXPECT_EQ(GetEnabled(), before);
}

TEST_F(CodeFilterTest, EndsWithTheModel)
{
    const std::string before = GetEnabled();
    AppModel& model = MakeModel();
    model.GetConfigModel()->SetItemVal(AppConfigModel::MI_UseCenterCode, true);
    model.GetConfigModel()->SetItemVal(AppConfigModel::MI_CenterCode, "COLUMN");
    model.ReloadColumns();
    EXPECT_NE(GetEnabled(), before);
    // Letting go of the model has to be enough to bring the codes back; the reference above is not
    // used after this.
    m_model.SetModel(nullptr);
    EXPECT_EQ(GetEnabled(), before);
}

using PersistenceTest = SteelTest;

TEST_F(PersistenceTest, BringsBackWhatWasStored)
{
    using StorageT = GUIEx::GModelJvqPersistence;
    AppModel& model = MakeModel();
    const auto point = AddPoint(GetJob(), "P1", {1.0, 2.0, 3.0});
    model.SetItemVal(AppModel::MI_UseDesignLine, false);
    model.SetItemVal(AppModel::MI_LineName, L"Größe");
    model.SetItemVal(AppModel::MI_Delta1, -0.0125);
    model.SetItemVal(AppModel::MI_Delta2, 1.0);
    // Writer and reader need the same items under the same names, so both come from here.
    const auto makeStorage = [] {
        StorageT storage(StorageT::PK_Settings);
        storage.AddItem(AppModel::MI_UseDesignLine, "UseLine")
            .AddItem(AppModel::MI_LineName, "Line")
            .AddItem(AppModel::MI_Task, "Task")
            .AddItem(AppModel::MI_Delta1, "Delta", ODM::DbVariantC::VU_Length)
            .AddItem(AppModel::MI_Delta2, "Gone", ODM::DbVariantC::VU_Length);
        return storage;
    };
    StorageT storage = makeStorage();
    storage.AddPointValue("Point", point).AddPointValue("Nothing", {}).AddRealValue("Size", 0.3);
    // This ties the storage to its record in the job, so it comes before Save and, for the reader,
    // before Load.
    ASSERT_TRUE(storage.LoadDbApplication(AT_AppId, "GirderonSettings"));
    ASSERT_TRUE(storage.Save(&model));
    model.SetItemEmpty(AppModel::MI_Delta2);
    ASSERT_TRUE(storage.Save(&model)) << "the emptied item takes its old value along";

    // After the reset, what is read back can only come from the job. The 7.0 would turn into 1.0
    // if the emptied item had kept its stored value.
    model.SetDefaults();
    model.SetItemVal(AppModel::MI_Delta2, 7.0);
    StorageT reader = makeStorage();
    ASSERT_TRUE(reader.LoadDbApplication(AT_AppId, "GirderonSettings"));
    ASSERT_TRUE(reader.Load(&model));
    // Begins with the opposite of the stored value, so a read that changes nothing is noticed.
    bool useLine = true;
    double delta = 0.0;
    EXPECT_TRUE(model.GetItemVal(AppModel::MI_UseDesignLine, useLine));
    EXPECT_FALSE(useLine);
    EXPECT_EQ(model.GetItemWStr(AppModel::MI_LineName), StringC(L"Größe"));
    EXPECT_TRUE(model.GetItemVal(AppModel::MI_Delta1, delta));
    // Compared exactly: the number must come back without rounding.
    EXPECT_EQ(delta, -0.0125);
    EXPECT_TRUE(model.GetItemVal(AppModel::MI_Delta2, delta));
    EXPECT_EQ(delta, 7.0) << "not stored, not changed";
    EXPECT_EQ(ODM::DbApplicationExtentC(GetJob()).Count(), 1) << "the next start finds the same record";
}

}  // namespace
}  // namespace GRD
