/*
 * Checks the dialog that names a calculated column and stores its centre with the record of its
 * corners. The fixture prepares a column from three corners, and each test runs the dialog on it
 * or on a clone, enters a name and looks at what the job then holds. The cases differ in what
 * already has that name: nothing, another column, a bolt or plate, a corner, or a known point.
 */
#include "GRD_DataManagementColumn.h"
#include "GRD_SteelTest.h"
#include "ODM_DbPointResult.h"

namespace GRD {
namespace {

class ColumnNewTest : public SteelTest {
protected:
    // Corners 1 and 2 are opposite, so the centre is their middle, (1012.15, 1016.15). The height
    // is the mean of all three, 100.002. Calculate comes last because it works on the corners
    // added so far.
    ColumnNewTest()
    {
        m_column->SetType(Column::MT_Corners);
        m_column->Add(AddPoint(GetJob(), "1", {1012.0, 1016.0, 100.0}));
        m_column->Add(AddPoint(GetJob(), "2", {1012.3, 1016.3, 100.004}));
        m_column->Add(AddPoint(GetJob(), "3", {1012.3, 1016.0, 100.002}));
        m_column->Calculate();
    }

    const ColumnPtrT m_column = Column::Create();
    // Members are initialised after the base class, so the jobs exist when this record is created.
    const ODM::DbApplicationRefC m_application = GUIEx::CreateDbApplication(AT_AppId, "GirderonColCalcCenterCorners");
};

TEST_F(ColumnNewTest, StoresTheCentreWithItsRecord)
{
    Run(new ColumnNewController(m_column, m_application));
    EXPECT_EQ(GetTitle(), "Store the column");
    // 5114 is the easting, 5113 the northing and 5110 the height.
    EXPECT_EQ(GetText(5114), "1012.150");
    EXPECT_EQ(GetText(5113), "1016.150");
    EXPECT_EQ(GetText(5110), "100.002");
    // The centre comes from the corners, so a typed easting is refused.
    ActRefused(R"([["Enter", 5114, "5"]])");
    Act(R"([["Enter", 5480, "A1"], ["Key", 0]])");
    EXPECT_EQ(m_column->GetName(), StringC("A1"));
    ASSERT_FALSE(m_column->GetCenterMeasured().IsNull());
    // Loaded anew from the job, so the checks see what was stored and not the object in memory.
    const ColumnVecT stored = AppDbResults().LoadColumns();
    ASSERT_EQ(stored.size(), 1U);
    EXPECT_EQ(stored[0]->GetPointCount(), 3);
    EXPECT_EQ(stored[0]->GetCenterMeasured(), m_column->GetCenterMeasured());
    EXPECT_EQ(stored[0]->GetCenterMeasured()->GetApplication(), m_application);
}

/// Measured anew under the old name, a column takes the place of the one before, corners and all.
TEST_F(ColumnNewTest, OverwritesOnlyWhenTheUserSaysSo)
{
    StoreColumn("A1", 1012.1, 1016.1);
    AppModel& model = MakeModel();
    model.Offer(AppModel::OF_Points);
    EXPECT_EQ(model.GetColumnList()->size(), 8U) << "seven corners, and the column once";
    Run(new ColumnNewController(m_column, m_application));
    // With No, nothing is stored and the dialog stays open with the name still entered. The next
    // "Key" 0 therefore asks the same question again.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Act(R"([["Enter", 5480, "A1"], ["Key", 0]])");
    EXPECT_TRUE(m_column->IsEmpty());
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(m_column->GetName(), StringC("A1"));
    // The model still lists the old A1. Adding a column of the same name replaces that entry
    // instead of making a second one.
    model.AddMeasuredColumn(m_column);
    ASSERT_EQ(model.GetMeasuredColumns().size(), 1U);
    EXPECT_EQ(model.GetMeasuredColumns()[0], m_column);
    EXPECT_EQ(model.GetColumnList()->size(), 4U);
    // Three corners and one centre. Before, there were eight points: five of the old column and
    // the three new corners.
    EXPECT_EQ(CountPoints(), 4);
    const ColumnVecT stored = AppDbResults().LoadColumns();
    ASSERT_EQ(stored.size(), 1U);
    EXPECT_EQ(stored[0]->GetPointCount(), 3);
}

// A bolt or plate may share its name with the column. The column then gets a centre point of its
// own, and the other point keeps its coordinates. No answer is prepared, since no question is
// expected.
TEST_F(ColumnNewTest, TakesTheNameOfItsBoltOrPlate)
{
    const auto bolt = AddPoint(GetJob(), "C3", {1012.16, 1016.14, 100.0});
    bolt->SetCoordinateClass(SDI::PositionC::CC_Measured);
    ODM::DbPointResultC::Create(GetJob(), "Stakeout", *m_application, *bolt);
    // The plate has only a height, as from levelling, and no place in plan.
    const auto plate = AddPoint(GetJob(), "C4", {GMP::UNDEFINED, GMP::UNDEFINED, 99.9});
    plate->SetStatus(ODM::DbTechnicalPointC::TS_Levelled, 0);
    for (const auto& other : {bolt, plate}) {
        const StringC name = other->GetName();
        // Each pass stores a clone, so the second name does not meet a column that already has a
        // centre.
        const ColumnPtrT column = m_column->Clone();
        Run(new ColumnNewController(column, m_application));
        Act(R"([["Enter", 5480, ")" + name.ToUtf8() + R"("], ["Key", 0]])");
        EXPECT_EQ(column->GetName(), name);
        EXPECT_NE(column->GetCenterMeasured(), other);
    }
    EXPECT_EQ(GetPlace(bolt).GetX(), 1012.16);
    EXPECT_EQ(plate->GetPosition().GetHeight(), 99.9);
}

/// The centre would take a corner's place, and the column another one when the job is opened again; or that of a known
/// point, which stations are set up over.
TEST_F(ColumnNewTest, LeavesCornersAndKnownPointsAlone)
{
    StoreColumn("A1", 1018.15, 1016.15);
    AddPoint(GetJob(), "S2", {1055.25, 990.12, 100.0});
    Run(new ColumnNewController(m_column, m_application));
    // A corner is refused with message 143, whether it belongs to this column ("1") or to a stored
    // one ("A1.2"). The known point S2 is refused with 65.
    for (const auto& [corner, message] : {std::pair("1", 143U), std::pair("A1.2", 143U), std::pair("S2", 65U)}) {
        SCOPED_TRACE(corner);
        const Point before = GetPlace(ODM::DbTechnicalPointC::Find(GetJob(), StringC(corner)));
        // Emptied first, so that the comparison below sees only the message of this attempt.
        TakeMessages();
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
        Act(R"([["Enter", 5480, ")" + std::string(corner) + R"("], ["Key", 0]])");
        EXPECT_EQ(TakeMessages(), std::vector{message});
        // The dialog stays open after a refusal, which lets the next pass enter another name.
        EXPECT_EQ(GetTitle(), "Store the column");
        const Point after = GetPlace(ODM::DbTechnicalPointC::Find(GetJob(), StringC(corner)));
        EXPECT_EQ(after.GetX(), before.GetX());
    }
    // A free name is still accepted after three refusals. The job then holds A1 and A2.
    Act(R"([["Enter", 5480, "A2"], ["Key", 0]])");
    EXPECT_EQ(AppDbResults().LoadColumns().size(), 2U);
}

}  // namespace
}  // namespace GRD
