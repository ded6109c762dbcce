/*
 * Checks how columns are chosen, edited and deleted through input fields, their table and a map.
 * FieldsScreenC binds two fields over one shared list of columns to a map, so a tap fills a field
 * and an entry changes the selection on the map. The fixture stores three measured columns on top
 * of three design points, and each test then makes the model and drives the screen with scripted
 * input. Other tests use the list iterator directly, without a screen.
 */
#include "ABL_PointUse.h"
#include "GLL_SelectionItem.h"
#include "GRD_ColumnListIterator.h"
#include "GRD_DataManagementColumnCtrl.h"
#include "GRD_GsvCanvas.h"
#include "GRD_SteelTest.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_TabbedController.h"
#include "ODM_DbPointResult.h"

namespace GRD {
namespace {

/// Two fields over the same columns, and a map on a page of its own.
class FieldsScreenC : public GUI::TabbedControllerC {
public:
    FieldsScreenC(AppModel& model, ColumnVecT& columns)
    {
        SetModel(&model);
        auto* const page = new GUIEx::StandardDialog;
        // The scripts address the fields by these ids: "Enter" or "Open" with 7 means the first
        // field, with 8 the second.
        for (const int id : {7, 8}) {
            // Both fields point to the caller's vector instead of holding copies, so a column
            // deleted through one is gone for the other too. The vector has to outlive the screen.
            auto* const field = new DataManagementColumnComboLine(&columns, &model);
            page->AddCtrl(field, id);
            m_binding.AddControl(field, id == 8 ? "Now the second" : "");
            m_fields.push_back(field);
        }
        // Both fields would otherwise start on the first column. One step on gives the "M1 M2"
        // that the tests begin with.
        m_fields[1]->Next();
        AddPage(page, "Input");
        auto* const map = new GSV::GeospatialViewDialogC;
        map->SetId(5);
        AddPage(map, "Map");
        m_pMap = map->GetGsvCtrl();
        // Two fields show two columns, so the map has to hold more than one selected point.
        m_pMap->GetSelection()->SetMultiSelectionMode(true);
        // The canvas needs its map before it can draw the columns there.
        m_canvas.SetGsvCtrl(m_pMap);
        m_canvas.DrawColumns(columns);
        m_canvas.ActivateColumns(columns);
        m_binding.SetGsv(m_pMap);
        m_binding.SetOption(GUIEx::GsvDataManagementBinding::BO_FirstVisible);
    }

    std::string GetNames() const
    {
        return (m_fields[0]->GetColumn()->GetName() + L" " + m_fields[1]->GetColumn()->GetName()).ToUtf8();
    }

    /// Names of the selected points, oldest first.
    std::string GetSelected() const
    {
        std::string names;
        const GSV::SelectionC& selection = *m_pMap->GetSelection();
        for (unsigned i = 0; i < selection.GetCount(GSV::OT_Point); ++i) {
            names += (i > 0 ? " " : "") + selection.GetItem(GSV::OT_Point, i).GetName().ToUtf8();
        }
        return names;
    }

    // The fields belong to the page they were added to; these pointers only give the tests access.
    std::vector<DataManagementColumnComboLine*> m_fields;
    GSV::GeospatialViewCtrlC* m_pMap;
    GsvCanvas m_canvas;
    GUIEx::GsvDataManagementBinding m_binding;
};

class ColumnFieldsTest : public SteelTest {
protected:
    // Runs before the test body, so the columns are in the job when MakeModel loads them. Each
    // measured column stands exactly on its design point, 6 m from the next.
    ColumnFieldsTest()
    {
        for (const auto& [name, east] : {std::pair("C1", 10.0), {"C2", 16.0}, {"C3", 22.0}}) {
            AddPoint(GetDesign(), name, {east, 20.0, 100.0});
        }
        for (const auto& [name, east] : {std::pair("M1", 10.0), {"M2", 16.0}, {"M3", 22.0}}) {
            StoreColumn(name, east, 20.0);
        }
    }
};

TEST_F(ColumnFieldsTest, FollowTheMapAndLeadIt)
{
    AppModel& model = MakeModel();
    const auto* const screen = Run(new FieldsScreenC(model, model.GetMeasuredColumns()));
    EXPECT_EQ(screen->GetNames(), "M1 M2");
    Act(R"([["Tab", 1]])");
    EXPECT_EQ(screen->GetSelected(), "M1 M2");

    // Taps the centre point of a column, given by its index in the model's list: 2 is M3.
    const auto tapPoint = [&](int column) {
        const auto point = model.GetMeasuredColumns()[static_cast<std::size_t>(column)]->GetTechPoint();
        EXPECT_TRUE(screen->m_pMap->Tap({GetJob(), GSV::OT_Point, point.GetUniqueId()}));
    };
    tapPoint(2);
    EXPECT_EQ(screen->GetNames(), "M3 M2") << "into the first field";
    tapPoint(0);
    EXPECT_EQ(screen->GetNames(), "M3 M1") << "into the next one";
    tapPoint(0);
    EXPECT_EQ(screen->GetNames(), "M3 M1");
    EXPECT_EQ(screen->GetSelected(), "M3 M1") << "a second tap takes nothing away";

    // On a side of the second column, 6 m east of the first.
    EXPECT_TRUE(screen->m_pMap->Tap(16.0, 20.15));
    // The tap at north 20.15 hits the side, 0.15 m from the centre at 20.0, and still picks the
    // column. M2 replaces M1 in the second field, while the first keeps M3.
    EXPECT_EQ(screen->GetNames(), "M3 M2");
    EXPECT_EQ(screen->GetSelected(), "M3 M2");

    // The other direction: a name entered in the first field replaces M3 by M1 on the map.
    Act(R"([["Tab", 0], ["Enter", 7, "M1"]])");
    EXPECT_EQ(screen->GetSelected(), "M1 M2");
}

// Point ids are unique only within their job, so the list puts "1#" before the id of a design
// column and "0#" before that of a measured one. Without this prefix, a search could return the
// wrong column of the two.
TEST_F(ColumnFieldsTest, KeepDesignAndMeasurementApart)
{
    AppModel& model = MakeModel();
    model.Offer(AppModel::OF_Columns);
    ColumnListIterator columns;
    columns.SetVector(model.GetColumnList());
    const unsigned id = model.GetDesignColumns()[0]->GetTechPoint().GetUniqueId();
    EXPECT_EQ(StringC(columns.GetUniqueStr()), StringC("1#" + std::to_string(id)));
    // The measured job may have a point with this id as well, so finding something is allowed, as
    // long as it is not the design column.
    EXPECT_FALSE(columns.FindItem("0#" + StringC(std::to_string(id))) &&
                 columns.GetCurrentItem()->GetType() == Column::MT_Design);
    EXPECT_FALSE(columns.FindItem("0#99999"));
    // Unlike FindItem, this search does not fail on an unknown id but ends on the design column
    // "#C1".
    EXPECT_TRUE(columns.SearchUnique("0#99999", true));
    EXPECT_EQ(columns.GetCurrentItem()->GetName(), StringC("#C1"));

    // The last measured column goes with its corners; the design has points of the same numbers.
    columns.Reset(true);
    const int before = CountPoints();
    const int design = ODM::DbTechnicalPointExtentC(GetDesign()).Count();
    EXPECT_TRUE(columns.Delete());
    // Four corners and the centre.
    EXPECT_EQ(CountPoints(), before - 5);
    EXPECT_EQ(ODM::DbTechnicalPointExtentC(GetDesign()).Count(), design);
    // Three design and three measured columns, less the deleted one.
    EXPECT_EQ(columns.GetItemCount(), 5);
}

/// Some tasks offer every point, corners too.
TEST_F(ColumnFieldsTest, LeaveNoRowOfADeletedColumn)
{
    AppModel& model = MakeModel();
    model.Offer(AppModel::OF_Points);
    ColumnListIterator rows;
    rows.SetVector(model.GetColumnList());
    rows.Reset(true);
    const int before = rows.GetItemCount();
    ASSERT_EQ(rows.GetCurrentItem()->GetName(), StringC("M3"));
    EXPECT_TRUE(rows.Delete());
    // With points on offer, the corners have rows of their own. Deleting M3 has to remove its own
    // row and those of its four corners, or rows would remain for points that no longer exist.
    EXPECT_EQ(rows.GetItemCount(), before - 5);
    EXPECT_EQ(rows.GetCurrentItem()->GetName(), StringC("M2"));
    EXPECT_FALSE(rows.Search("M3"));
}

TEST_F(ColumnFieldsTest, OpenTheTableOfColumns)
{
    AppModel& model = MakeModel();
    const auto* const screen = Run(new FieldsScreenC(model, model.GetMeasuredColumns()));
    Act(R"([["Open", 7]])");
    EXPECT_EQ(GetTitle(), "Columns");
    EXPECT_EQ(GetRows(), "M1 M2 M3");
    // "Key" in the scripts counts from zero in this order: 0 continues, 1 is New, 2 Edit and 3
    // Delete.
    EXPECT_EQ(GetKeys(), "Continue New Edit Delete");

    // Deleted in one field's table, the column that another field shows goes there, too.
    Act(R"([["Choose", "#0", "M2"]])");
    // Drops earlier messages, so that the first one taken below is the question about deleting.
    TakeMessages();
    // The answer has to be set beforehand, because the question comes up while the key press is
    // still being handled.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetRows(), "M1 M3");
    const auto questions = GUI::ScreenC::Instance()->TakeMessages();
    ASSERT_FALSE(questions.empty());
    EXPECT_GE(questions.front().m_strText.Find(L"are deleted, too: 4."), 0) << questions.front().m_strText.ToUtf8();
    // The first field takes M3 from the table. The second one showed the deleted M2 and falls back
    // to the first column, M1.
    Act(R"([["Choose", "#0", "M3"], ["Key", 0]])");
    EXPECT_EQ(screen->GetNames(), "M3 M1");

    Act(R"([["Open", 7], ["Choose", "#0", "M1"], ["Escape"]])");
    EXPECT_EQ(screen->GetNames(), "M3 M1") << "as before";

    // Of a measured column only the name can be changed, as long as it has its corners.
    Act(R"([["Open", 7], ["Key", 2]])");
    EXPECT_EQ(GetTitle(), "Store the column");
    // 5114 is the easting. It follows from the corners, so an entry is refused.
    ActRefused(R"([["Enter", 5114, "1"]])");
    // The first "Key" 0 stores the new name, the second leaves the table with the column chosen.
    Act(R"([["Enter", 5480, "Tower"], ["Key", 0], ["Key", 0]])");
    EXPECT_EQ(screen->GetNames(), "Tower M1");
    EXPECT_EQ(GetText(7), "Tower");
    // After M2 was deleted, index 1 is the column now called Tower. With one of its corners gone,
    // its easting can be entered by hand.
    model.GetMeasuredColumns()[1]->GetCorners()->GetDbPoints()[0]->Delete();
    Act(R"([["Open", 7], ["Key", 2], ["Enter", 5114, "22.01"], ["Key", 0], ["Key", 0]])");
    EXPECT_NEAR(model.GetMeasuredColumns()[1]->GetCenter().GetX(), 22.01, 1e-6);
}

TEST_F(ColumnFieldsTest, OfferTheRowToBeMeasuredOnceMore)
{
    AppModel& model = MakeModel();
    model.AddSelectedColumn(model.GetMeasuredColumns()[0]);  // as a result behind the table has it
    Run(new FieldsScreenC(model, model.GetMeasuredColumns()));
    Act(R"([["Open", 7], ["Choose", "#0", "M2"], ["Key", 1]])");
    EXPECT_EQ(GetTitle(), "Girderon");
    // The row chosen in the table counts, not M1, which was selected in the model before.
    EXPECT_EQ(GetText(5), "M2");
}

TEST_F(ColumnFieldsTest, MatchAColumnToTheCorrectedDesign)
{
    // C4 lies 10 m east of the measured M4. Once the easting is corrected to 28, both stand on the
    // same place and the design can be assigned.
    AddPoint(GetDesign(), "C4", {38.0, 20.0, 100.0});  // a slip: 28
    StoreColumn("M4", 28.0, 20.0);
    AppModel& model = MakeModel();
    Run(new FieldsScreenC(model, model.GetDesignColumns()));
    Act(R"([["Open", 7], ["Choose", "#0", "#C4"], ["Key", 2], ["Enter", 5114, "28"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Columns");
    // Index 3 is M4, stored after the three columns of the fixture and before the model was made.
    ASSERT_FALSE(model.GetMeasuredColumns()[3]->GetCenterDesign().IsNull());
    EXPECT_EQ(model.GetMeasuredColumns()[3]->GetCenterDesign()->GetName(), StringC("C4"));
}

TEST_F(ColumnFieldsTest, KeepAColumnWhoseCornerIsNeeded)
{
    AppModel& model = MakeModel();
    const auto corner = model.GetMeasuredColumns()[0]->GetCorners()->GetDbPoints()[2];
    const auto set = ODM::DbApplicationC::Create(GetJob(), "Set", 1, 15030);
    ABL::PointUseAccessorC use;
    use.Attach(*set);
    use.SetText("The monitoring set measures it.");
    use.SetKeeping(true);
    // This result ties the corner to the set. Since the set is marked as keeping its points, M1
    // cannot be deleted while the corner is in use.
    ODM::DbPointResultC::Create(GetJob(), "Prism", *set, *corner);
    Run(new FieldsScreenC(model, model.GetMeasuredColumns()));
    // The answer is Ok and not Yes: what appears is a notice, not a question.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Open", 7], ["Choose", "#0", "M1"], ["Key", 3]])");
    EXPECT_EQ(GetRows(), "M1 M2 M3");
    EXPECT_TRUE(corner->IsInDB());
}

TEST_F(ColumnFieldsTest, LoseTheLastColumnTogether)
{
    AppModel& model = MakeModel();
    const auto* const screen = Run(new FieldsScreenC(model, model.GetMeasuredColumns()));
    Act(R"([["Enter", 7, "M3"], ["Enter", 8, "M3"], ["Open", 7]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 3], ["Escape"]])");
    // Both fields showed the last column, so their position lies past the end after the deletion.
    // Both go to the first column, not to the neighbour M2, and the map selects M1 once.
    EXPECT_EQ(screen->GetNames(), "M1 M1");
    EXPECT_EQ(screen->GetSelected(), "M1");
}

}  // namespace
}  // namespace GRD
