/*
 * Checks the commands behind the tasks by their numbers, colours, messages and stored records,
 * without opening the task screens. Each test chooses columns at given places, and most then run a
 * command and read the outcome from the shared model, the map or the newest record. The order of
 * choosing matters: the first two columns are a pair, a line or base and top, and the third is the
 * one checked against the line. A position is compared as design minus measured, so a column too
 * far east gives a negative value.
 */
#include "GRD_CheckTest.h"
#include "GRD_ColumnAlignmentGenerallyController.h"
#include "GRD_ColumnInclinationController.h"
#include "GRD_ColumnPositionAtBaseController.h"
#include "GRD_ColumnSpacingController.h"

namespace GRD {
namespace {

class ChecksTest : public CheckTest {
protected:
    // Values are in metres and have to agree to a thousandth of a millimetre.
    void ExpectItem(int item, double expected) const
    {
        EXPECT_NEAR(m_appModel.GetNumber(item), expected, 1e-6) << item;
    }
};

struct HallT {
    const char* m_szName;
    Point m_measured[3];
    Point m_design[3];
    double m_toDesign[2];  ///< of the first column, east and north
    double m_tooShort[2];  ///< from the first to the second
    // The distance has no sign: in the first hall the third column lies to the right of the line
    // from the first to the second, in the second hall to the left, and both values are positive.
    double m_dOffLine;     ///< the third, off the line through the others
    double m_lean[3];      ///< from the first to the second, as if they were base and top: east, north, height
};

TEST_F(ChecksTest, AgreeWithAComputationApart)
{
    // In the first hall the design columns are 7.399 - 4.759 = 2.640 m apart in east and the
    // measured ones 7.402 - 4.776 = 2.626 m, so 0.014 m are missing. The third hall runs to the
    // south-west: 95.750 m of design less 95.748 m measured still gives plus 0.002, as the spacing
    // is counted in the direction of the design. The lean keeps the sign of its coordinates, as
    // -95.748 shows.
    const HallT halls[] = {
        {"near the zero point",
         {{4.776, 10.886, 1.556}, {7.402, 12.108, 2.822}, {12.519, 1.302, 3.834}},
         {{4.759, 10.885}, {7.399, 12.078}, {12.514, 1.311}},
         {-0.017, -0.001},
         {0.014, -0.029},
         11.956040,
         {2.626, 1.222, 1.266}},
        {"seven digits",
         {{612341.219, 5234565.085, 415.547}, {612346.943, 5234564.187, 417.193}, {612345.916, 5234565.373, 417.273}},
         {{612341.205, 5234565.079}, {612346.944, 5234564.185}, {612345.930, 5234565.371}},
         {-0.014, -0.006},
         {0.015, -0.004},
         1.012497,
         {5.724, -0.898, 1.646}},
        {"a long hall, from north-east to south-west",
         {{4214.242, 7276.327, 80.816}, {4118.494, 7240.296, 82.617}, {4133.381, 7280.671, 83.043}},
         {{4214.239, 7276.330}, {4118.489, 7240.273}, {4133.386, 7280.676}},
         {-0.003, 0.003},
         {0.002, 0.026},
         32.544800,
         {-95.748, -36.031, 1.801}},
    };
    for (const HallT& hall : halls) {
        SCOPED_TRACE(hall.m_szName);
        m_appModel.ClearSelectedColumns();
        for (int i = 0; i < 3; ++i) {
            Choose(hall.m_measured[i], hall.m_design[i]);
        }
        ColumnPositionAtBaseCmd position;
        ASSERT_TRUE(Run(position));
        ExpectItem(AppModel::MI_Delta1, hall.m_toDesign[0]);
        ExpectItem(AppModel::MI_Delta2, hall.m_toDesign[1]);
        ColumnSpacingCmd spacing;
        ASSERT_TRUE(Run(spacing));
        ExpectItem(AppModel::MI_Delta1, hall.m_tooShort[0]);
        ExpectItem(AppModel::MI_Delta2, hall.m_tooShort[1]);
        ColumnAlignmentGenerallyCmd alignment;
        ASSERT_TRUE(Run(alignment));
        ExpectItem(AppModel::MI_Delta1, hall.m_dOffLine);
        ColumnInclinationGenerallyECmd inclination;
        ASSERT_TRUE(Run(inclination));
        ExpectItem(AppModel::MI_Delta1, hall.m_lean[0]);
        ExpectItem(AppModel::MI_Delta2, hall.m_lean[1]);
        ExpectItem(AppModel::MI_Delta3, hall.m_lean[2]);
    }
}

TEST_F(ChecksTest, AColumnBesideItsGridLineIsOffOnEitherSide)
{
    // The design tells which direction counts as positive. With the design 6 mm north and the
    // column 6 mm south, 0.006 - (-0.006) gives 0.012 too short, where the difference of the bare
    // distances would be 0. With the design at 0.0 a column on either side is 6 mm too far away.
    const struct {
        double m_dDesign, m_dBuilt, m_dTooShort;  ///< north of the first column
    } cases[] = {{0.006, -0.006, 0.012}, {-0.006, 0.006, 0.012}, {0.006, 0.010, -0.004},
                 {0.0, 0.006, -0.006},   {0.0, -0.006, -0.006},  {-12.0, -11.99, 0.010}};
    for (const auto& c : cases) {
        m_appModel.ClearSelectedColumns();
        Choose({0.0, 0.0, 100.0}, {0.0, 0.0});
        Choose({6.0, c.m_dBuilt, 100.0}, {6.0, c.m_dDesign});
        ColumnSpacingCmd spacing;
        ASSERT_TRUE(Run(spacing));
        ExpectItem(AppModel::MI_Delta2, c.m_dTooShort);
        // The measured distance itself is given without a sign.
        ExpectItem(AppModel::MI_Northing, std::abs(c.m_dBuilt));
    }
}

TEST_F(ChecksTest, KnowTheirTolerances)
{
    const ColumnSpacingCmd spacing;
    const ColumnBuildingLengthCmd building;
    const ColumnInclinationGenerallyECmd storey;
    const ColumnInclinationPortalFrameCmd portal;
    // The values for spacing fit 9 mm plus 0.2 mm per metre, but at least 10 mm: 55 m give 9 + 11
    // = 20 mm. Those for a building fit 0.25 mm for each metre of length plus 50 m, at least 20
    // mm, and from 250 m on 50 mm plus 0.1 mm per metre. Both rules give 75 mm at 250 m, and the
    // row with 249.999 watches this joint. A storey has the same tolerance for a height of 4 m and
    // of -4 m.
    const struct {
        const TaskCmd& m_command;
        double m_dValue, m_dTolerance;
    } cases[] = {
        {spacing, 0.0, 0.010},    {spacing, 5.0, 0.010},
        {spacing, 10.0, 0.011},   {spacing, 55.0, 0.020},
        {building, 10.0, 0.020},  {building, 30.0, 0.020},
        {building, 50.0, 0.025},  {building, 249.999, 0.07499975},
        {building, 250.0, 0.075}, {building, 500.0, 0.100},
        {storey, 4.0, 4.0 / 300}, {storey, -4.0, 4.0 / 300},
        {portal, 4.0, 4.0 / 150}, {ColumnPositionAtBaseCmd(), 7.0, 0.010},
    };
    for (const auto& each : cases) {
        EXPECT_NEAR(each.m_command.GetToleranceFor(each.m_dValue), each.m_dTolerance, 1e-12) << each.m_dValue;
    }
    // A deviation that equals the tolerance still passes, and a negative one counts by its size; a
    // hundredth of a millimetre more fails.
    EXPECT_TRUE(spacing.IsInTolerance(10.0, -0.011));
    EXPECT_FALSE(spacing.IsInTolerance(10.0, -0.01101));
}

TEST_F(ChecksTest, SayByHowMuchAToleranceIsExceeded)
{
    // 10.2 mm would round to 0.010 and read like the tolerance itself, so a fourth decimal is
    // expected in the message and on the map.
    Choose({1000.0102, 2000.0, 100.0}, {1000.0, 2000.0, 100.0});
    ColumnPositionAtBaseCmd command;
    ASSERT_TRUE(Run(command));
    // The answer has to be waiting before ValidateBeforeStore asks its question; No makes it
    // return false.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    EXPECT_FALSE(command.ValidateBeforeStore());
    const std::string text = GUI::ScreenC::Instance()->TakeMessages().at(0).m_strText.ToUtf8();
    EXPECT_NE(text.find("east -0.0102 m, tolerance 0.010 m"), std::string::npos) << text;
    EXPECT_EQ(GetPanel(m_map), "↔ 0.0102 m; ΔN 0.000 m; ΔE −0.0102 m; H 100.000 m; ");
}

TEST_F(ChecksTest, ShowAndStoreThePosition)
{
    // 8 mm too far east, which is allowed, and 12 mm too far south.
    Choose({1000.008, 1999.988, 100.0}, {1000.0, 2000.0, 100.0});
    ColumnPositionAtBaseCmd command;
    ASSERT_TRUE(Run(command));
    // East comes before north here: 8 mm are within the 10 mm, 12 mm are not. The point is red
    // although only one of the two is.
    EXPECT_EQ(GetColours(), "green red");
    EXPECT_EQ(GetColours(GSV::ADK_Point), "red") << "seen from afar";
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    EXPECT_FALSE(command.ValidateBeforeStore());
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    EXPECT_TRUE(command.ValidateBeforeStore());
    ASSERT_TRUE(command.StoreResults());
    constexpr const char* record = "GirderonColPositionAtBase";
    EXPECT_NEAR(GetStored(record, "DeltaE").GetDoubleVal(), -0.008, 1e-9);
    EXPECT_NEAR(GetStored(record, "DeltaN").GetDoubleVal(), 0.012, 1e-9);
    EXPECT_STREQ(GetStored(record, "DesignName").GetStringVal(), "M1");

    // Without a design there is nothing to say, and nothing to store.
    m_appModel.ClearSelectedColumns();
    // Emptying the model leaves the map alone. It still tells the old position, with 0.014 as the
    // root of the squares of 0.008 and 0.012, until the next Run fails and empties the panel.
    m_appModel.SetResultsEmpty();
    EXPECT_EQ(GetPanel(m_map), "↔ 0.014 m; ΔN 0.012 m; ΔE −0.008 m; H 100.000 m; ");
    Choose({1000.0, 2000.0, 100.0});
    EXPECT_FALSE(Run(command));
    EXPECT_FALSE(command.ValidateBeforeStore());
    EXPECT_EQ(GetPanel(m_map), "");
}

TEST_F(ChecksTest, TellTheSpacingAlsoWithoutADesign)
{
    Choose({1000.0, 2000.0, 100.0}, {1000.0, 2000.0});
    const ColumnPtrT second = Choose({1006.5, 2000.02, 100.0});
    ColumnSpacingCmd command;
    ASSERT_TRUE(Run(command));
    ExpectItem(AppModel::MI_Easting, 6.5);
    // 9 mm + 6.5 x 0.2 mm = 10.3 mm. The tolerance needs only the measured distance, while the
    // difference stays empty without a second design point.
    ExpectItem(AppModel::MI_Tolerance1, 0.0103);
    EXPECT_TRUE(m_appModel.IsItemEmpty(AppModel::MI_Delta1));
    EXPECT_EQ(GetColours(), "#a0a0a0 #a0a0a0");
    EXPECT_TRUE(command.ValidateBeforeStore());
    ASSERT_TRUE(command.StoreResults());
    EXPECT_NEAR(GetStored("GirderonColSpacing", "MeasSpacingE").GetDoubleVal(), 6.5, 1e-9);
    EXPECT_TRUE(GetStored("GirderonColSpacing", "DeltaSpacingE").IsNull());
    EXPECT_TRUE(GetStored("GirderonColSpacing", "DesignName2").IsNull());

    // Each distance has the colour of its own check: 6.5 m east are right, the 20 mm north are not.
    second->SetCenterDesign(AddPoint(GetDesign(), "D2", {1006.5, 2000.0, 100.0}));
    // The model shares the column object, so the new design point counts without choosing the
    // column again. North comes first in the drawing here, unlike for the position.
    ASSERT_TRUE(Run(command));
    EXPECT_EQ(GetColours(), "red green");
}

TEST_F(ChecksTest, FindTheColumnThatLeans)
{
    Choose({1018.15, 1022.15, 100.0});
    Choose({1018.17, 1022.15, 104.0});
    ColumnInclinationGenerallyECmd storey;
    ASSERT_TRUE(Run(storey));
    // The top is 20 mm off in east over 4 m of height, and a storey allows 4000 / 300 = 13.3 mm.
    EXPECT_EQ(GetColours(), "red green");
    ColumnInclinationPortalFrameCmd portal;
    ASSERT_TRUE(Run(portal));
    EXPECT_EQ(GetColours(), "green green") << "20 mm of 26.7 allowed";

    // A point of the design has no place among the references of this job.
    ASSERT_TRUE(portal.StoreResults());
    EXPECT_EQ(GetStored("GirderonColInclPortalFrame", "Base").GetPointVal()->GetName(), StringC("M1"));
    const auto design = AddPoint(GetDesign(), "C5", {1018.15, 1022.15, 100.0});
    m_appModel.ClearSelectedColumns();
    m_appModel.AddSelectedColumn(Column::Create(Column::MT_Design, "#C5", design, GetPlace(design)));
    Choose({1018.17, 1022.15, 104.0});
    ASSERT_TRUE(Run(portal));
    ASSERT_TRUE(portal.StoreResults());
    EXPECT_TRUE(GetStored("GirderonColInclPortalFrame", "Base").IsNull());
    EXPECT_STREQ(GetStored("GirderonColInclPortalFrame", "DesignName1").GetStringVal(), "C5");

    m_appModel.ClearSelectedColumns();
    Choose({1018.15, 1022.15, 100.0});
    // A point of two coordinates has no height, so the lean has nothing to be measured over.
    Choose({1018.15, 1022.15});
    EXPECT_FALSE(Run(storey)) << "a top without a height";
    m_appModel.ClearSelectedColumns();
    // Choose has selected the column already, so the same one is offered as base and as top.
    m_appModel.AddSelectedColumn(Choose({1018.15, 1022.15, 100.0}));
    EXPECT_FALSE(Run(storey)) << "a column that stands on itself never leans";
}

}  // namespace
}  // namespace GRD
