/*
 * Drives the screens for points, jobs, codes, settings and maps as a user would, and checks what
 * reaches the job and the screen. Run opens a controller, Act sends it actions as JSON, and
 * GetScreen tells what is shown; a number in an action names a control, a key or a row, and "#0" a
 * control by its place. Answers must be queued before the action that raises the question.
 * Settings that outlive a screen, such as the decimals or the active coordinate system, are put
 * back at the end of the test that changes them.
 */
#include "ABL_ApplicationCommandHandler.h"
#include "ABL_CodeControllerConfig.h"
#include "ABL_CommandRegistry.h"
#include "ABL_ControlJobs.h"
#include "ABL_CreateCtrl.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_DMPointEditController.h"
#include "ABL_DMPointNewController.h"
#include "ABL_DataManagementController.h"
#include "ABL_DataManagementPointCtrl.h"
#include "ABL_JobComboBox.h"
#include "ABL_JobManagementController.h"
#include "ABL_JobSpaceController.h"
#include "ABL_MapCommandIds.h"
#include "ABL_MemoryDeviceCtrl.h"
#include "ABL_PointCodeController.h"
#include "ABL_PointCodeDialog.h"
#include "ABL_PointListIterator.h"
#include "ABL_QuickCodeHandler.h"
#include "ABL_SurveyModel.h"
#include "ABL_TilebayDlgHelper.h"
#include "CPI_Sensor.h"
#include "CPI_SystemArchive.h"
#include "CVT_CoordinateSystem.h"
#include "GMAT_DateTime.h"
#include "GSV_ContextMenuCommand.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_MapFeed.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_Dialog.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "IfcEngine.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeGroup.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbScan.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_DbTransaction.h"
#include "OS_EventLoop.h"
#include "SDI_Scan.h"
#include "TST_Screen.h"
#include "UTL_UtilitySettings.h"

#include <filesystem>
#include <functional>
#include <numbers>

namespace {

using ABL::AppSystemInfoC;

class AdminTest : public TST::ScreenTestC {
protected:
    // Puts a space after each text, so "1 2 " stands for two rows and "" for none. The iterator is
    // reset first and left where Advance stopped, so its current row is lost to the caller.
    static std::string List(GUI::ListIteratorC& list)
    {
        std::string names;
        list.Reset();
        // Asked before the first text is read, because Advance only tells whether another row
        // follows.
        for (bool more = !list.IsEmpty(); more; more = list.Advance()) {
            names += StringC(list.GetElementStr()).ToUtf8() + " ";
        }
        return names;
    }
};

// Clearing both fields has to take the time range out of the filter. The second opening shows that
// the old dates don't come back, and closing it untouched must not switch the range on again.
TEST_F(AdminTest, AClearedDateFiltersNothing)
{
    constexpr int from = 6;
    constexpr int to = 7;
    ABL::DMPointFilterSettingC filter;
    filter.SetFilter(ABL::DMPointFilterSettingC::PF_TimeRange);
    filter.SetTimeFrom(GMAT::ComposeDateTime(2026, 5, 4, 0, 0, 0));
    filter.SetTimeTo(GMAT::ComposeDateTime(2026, 5, 5, 0, 0, 0));
    const auto open = [&filter] { Run(new ABL::DMFilterControllerC(&filter)); };
    open();
    // The date must be seen in the field first, or clearing it would prove nothing.
    EXPECT_NE(GetText(from), "");
    Act(R"([["Enter", 6, ""], ["Enter", 7, ""], ["Key", 0]])");
    EXPECT_EQ(filter.GetFilter(), 0);
    open();
    EXPECT_EQ(GetText(from) + GetText(to), "");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(filter.GetFilter(), 0);
}

// A filter with one date is open towards the other side, and the date counts as a whole day,
// whatever time it carries.
TEST_F(AdminTest, ASingleDateFiltersFromItOnOrUpToIt)
{
    StorePoint("1");
    // The day is set at both ends, and the action clears one of them. The point is stored just
    // before Now() is read, yet a range from Now() lists it, so the start is taken from the
    // beginning of that day. One day on or back puts the point outside.
    const struct {
        const char* m_szCleared;
        double m_dDay;
        const char* m_szListed;
    } cases[] = {
        {R"(["Enter", 6, ""])", GMAT::Now(), "1 "},      // until the end of today
        {R"(["Enter", 6, ""])", GMAT::Now() - 1.0, ""},  // until yesterday
        {R"(["Enter", 7, ""])", GMAT::Now(), "1 "},
        {R"(["Enter", 7, ""])", GMAT::Now() + 1.0, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szCleared);
        ABL::DMPointFilterSettingC filter;
        filter.SetTimeFrom(c.m_dDay);
        filter.SetTimeTo(c.m_dDay);
        // The second round opens the dialog with what the first has left in the filter, so a
        // single date has to survive being stored and shown again.
        for (int opened = 0; opened < 2; ++opened) {
            Run(new ABL::DMFilterControllerC(&filter));
            Act("[" + std::string(c.m_szCleared) + R"(, ["Key", 0]])");
            ABL::PointListIteratorC points(GetJob(), filter);
            EXPECT_EQ(List(points), c.m_szListed);
        }
    }
}

// Numbers inside an id are compared by value. As plain text, "1" to "10" would hold 1 and 10
// alone, and "P9" to "P10" nothing, since "P9" comes after "P10".
TEST_F(AdminTest, ARangeOfIdsIsWhatPeopleCount)
{
    for (const char* id : {"1", "2", "9", "10", "11", "100", "P9", "P10", "P10a", "P11", "Ö9", "Ö10"}) {
        StorePoint(id);
    }
    // An empty end leaves that side open. Ids that begin with a letter come after the numbers, so
    // "10" upwards takes them in and up to "9" leaves them out. P10a lies between P10 and P11.
    // Trailing spaces and case don't count, not even for Ö. The points are listed in the order of
    // storing, which here is also the order of counting.
    const struct {
        const char *m_szFrom, *m_szTo, *m_szListed;
    } cases[] = {
        {"1", "10", "1 2 9 10 "},
        {"9", "11", "9 10 11 "},
        {"10", "", "10 11 100 P9 P10 P10a P11 Ö9 Ö10 "},
        {"", "9", "1 2 9 "},
        {"P9", "P10", "P9 P10 "},
        {"P10", "P11", "P10 P10a P11 "},
        {"12", "99", ""},
        {"2 ", "10 ", "2 9 10 "},  // as keyboards on the screen type it
        {"p9", "p10A", "P9 P10 P10a "},
        {"ö9", "ö10", "Ö9 Ö10 "},
    };
    for (const auto& c : cases) {
        ABL::DMPointFilterSettingC filter;
        Run(new ABL::DMFilterControllerC(&filter));
        // Both fields are entered even when the text is empty, so that each case starts from
        // fields that were typed in.
        Act(std::string(R"([["Enter", 3, ")") + c.m_szFrom + R"("], ["Enter", 4, ")" + c.m_szTo + R"("], ["Key", 0]])");
        ABL::PointListIteratorC points(GetJob(), filter);
        EXPECT_EQ(List(points), c.m_szListed) << c.m_szFrom << " to " << c.m_szTo;
    }
}

// Checks the filter on the iterator itself, without a dialog: first order and class, then range
// and code, and last the setting that is kept in the job.
TEST_F(AdminTest, ListsPointsAsTheFilterSays)
{
    ODM::DbDatabaseC* job = GetJob();
    for (const char* id : {"3", "1", "2", "A"}) {
        StorePoint(id);
    }
    StorePoint("C", job, SDI::PositionC::CC_Control);
    const auto code = ODM::DbCodeDescriptorC::Create(job, L"TREE", ODM::DbCodeGroupC::Create(job, L"G"));
    ODM::DbCodeInstanceC::Create(code, ODM::DbTechnicalPointC::Find(job, L"A"));

    using FilterT = ABL::DMPointFilterSettingC;
    // Takes the filter by value and makes a new iterator each time, so no case sees the place or
    // order of the one before.
    const auto list = [&](FilterT filter) {
        ABL::PointListIteratorC points(job, filter);
        return List(points);
    };
    EXPECT_EQ(list(FilterT()), "3 1 2 A C ");
    EXPECT_EQ(list(FilterT(254, FilterT::PO_Id)), "1 2 3 A C ");
    EXPECT_EQ(list(FilterT(254, FilterT::PO_IdDown)), "C A 3 2 1 ");
    EXPECT_EQ(list(FilterT(SDI::PositionC::CCF_Control)), "C ");
    FilterT range(254, FilterT::PO_Id);
    range.SetFilter(FilterT::PF_IdRange);
    range.SetIdFrom(L"2");
    range.SetIdTo(L"A");
    // The range runs from a number to a letter: 2, 3 and A lie in it, 1 is below and C above.
    EXPECT_EQ(list(range), "2 3 A ");
    FilterT coded;
    coded.SetFilter(FilterT::PF_Code);
    coded.SetCode(L"TREE");
    EXPECT_EQ(list(coded), "A ");
    coded.SetCode(L"Tree");  // keyboards on the screen begin with a capital
    EXPECT_EQ(list(coded), "A ");
    coded.SetCode(L"MISSING");
    EXPECT_EQ(list(coded), "");

    // The setting in the job holds for every list.
    EXPECT_TRUE(range.WriteToJob(job));
    // The filter passed here has no range, but the one in the job still applies. The order isn't
    // taken from the job: 3 stands before 2, as they were stored, although range was sorted by id.
    EXPECT_EQ(list(FilterT()), "3 2 A ");
    FilterT read;
    EXPECT_TRUE(read.ReadFromJob(job));
    EXPECT_EQ(read.GetIdTo(), StringC(L"A"));
}

// The iterator is made before the job changes, and Reload has to bring it up to date without
// losing the current point or its mark.
TEST_F(AdminTest, ListsKeepPlaceAndMarksWhilePointsComeAndGo)
{
    for (const char* id : {"1", "2", "3"}) {
        StorePoint(id);
    }
    ABL::PointListIteratorC points(GetJob());
    ASSERT_TRUE(points.Search(L"2"));
    points.SetMarked(true);
    StorePoint("4");
    // Moves "2" from the second row to the first. An iterator that kept only the row number would
    // stand on "3" after Reload.
    EXPECT_EQ(ABL::DBCommonFunctionsC::DeletePoint(GetJob(), ODM::DbTechnicalPointC::Find(GetJob(), L"1")), 0);
    EXPECT_TRUE(points.Reload());
    EXPECT_EQ(points.GetPointRef()->GetName(), StringC(L"2"));
    EXPECT_TRUE(points.IsMarked());
    EXPECT_EQ(List(points), "2 3 4 ");
    EXPECT_FALSE(points.Search(L"1"));
    // No id begins with 25. The expected "3" is what follows it when compared as text; by value, 4
    // would be nearer.
    EXPECT_TRUE(points.Search(L"25", true));
    EXPECT_EQ(points.GetPointRef()->GetName(), StringC(L"3"));
}

/// The one that was measured at a wrong place is deleted, and the mean must not keep half of its error.
TEST_F(AdminTest, TheMeanFollowsWhenAMeasurementIsDeleted)
{
    // The fourth record below is the mean of the first three, and all share one point id, which is
    // how a deleted measurement leads to the mean that it was part of.
    const auto first = StorePoint("8");
    const auto store = [&first](double east, int coordinateClass) {
        SDI::PositionC position = first->GetPosition();
        position.SetCoordinates({5200000.0, east, 412.0});
        position.SetCoordinateClass(coordinateClass);
        return ODM::DbTechnicalPointC::Create(GetJob(), first->GetAbstractPoint(), position);
    };
    const auto second = store(600000.02, SDI::PositionC::CC_Measured);
    const auto wrong = store(600000.3, SDI::PositionC::CC_Measured);
    // The eastings end in 0, 0.02 and 0.3, whose mean is 0.32 / 3 = 0.1067. Without the wrong one
    // it is 0.02 / 2 = 0.01, as expected below.
    const auto mean = store(600000.1067, SDI::PositionC::CC_Averaged);
    EXPECT_EQ(ABL::DBCommonFunctionsC::DeletePoint(GetJob(), wrong), ABL::OD_DeleteSuccess);
    EXPECT_NEAR(mean->GetPosition().GetEasting(), 600000.01, 1e-6);

    ABL::PointListIteratorC points(GetJob());
    // Searched by the unique number, since several records go by the name "8" and a search by name
    // couldn't tell them apart.
    ASSERT_TRUE(points.SearchUnique(StringC(std::to_string(second.GetUniqueId())), false));
    EXPECT_TRUE(points.Delete());
    // Here the measurement is deleted through the list and not through DBCommonFunctionsC, and the
    // mean has to follow just the same.
    EXPECT_FALSE(mean->IsInDB()) << "a single measurement has no mean";
    EXPECT_EQ(List(points), "8 ");
}

// Goes through the entry of new points: a plan position without height, a missing coordinate, and
// an id that is already taken.
TEST_F(AdminTest, MakesAPointAndTheNextOne)
{
    auto* controller = new ABL::DMPointNewControllerC(0);
    Run(controller);
    Act(R"([["Enter", 5480, "P1"], ["Enter", 5114, "600000.1234"], ["Enter", 5113, "5200000"], ["Key", 0]])");
    const auto point = ODM::DbTechnicalPointC::Find(GetJob(), L"P1");
    ASSERT_FALSE(point.IsNull());
    EXPECT_EQ(point->GetPosition().GetEasting(), 600000.1234);
    // No height was entered, so the point is stored with two dimensions and not with a height of
    // zero.
    EXPECT_EQ(point->GetPosition().GetNumOfDimensions(), 2);

    Run(new ABL::DMPointNewControllerC(0));
    GUI::ScreenC::Instance()->AnswerNext(2);
    // Empties what earlier steps have left, so that at(0) below is the message that this entry
    // raises.
    GUI::ScreenC::Instance()->TakeMessages();
    Act(R"([["Enter", 5480, "P2"], ["Enter", 5114, "600001"], ["Key", 0]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->TakeMessages().at(0).m_strText, StringC(L"Northing is missing."));
    // The refused overwrite leaves both the stored point and the screen as they are.
    GUI::ScreenC::Instance()->AnswerNext(8);  // don't overwrite
    Act(R"([["Enter", 5480, "P1"], ["Enter", 5114, "600001"], ["Enter", 5113, "5200001"], ["Key", 0]])");
    EXPECT_EQ(point->GetPosition().GetEasting(), 600000.1234);
    // The entries are still in the fields, so the key alone asks again. This time the answer
    // agrees, and the easting changes to 600001.
    GUI::ScreenC::Instance()->AnswerNext(4);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(point->GetPosition().GetEasting(), 600001.0);
}

// Leaving a screen asks when something differs from what it began with, not merely when something
// was typed.
TEST_F(AdminTest, AHalfFilledPointIsNotThrownAwayUnasked)
{
    const auto point = StorePoint("P1");
    ABL::AnnotationsT notes;
    StringC lastCode;
    // Each screen comes with an entry and with the action that undoes it. Functions make the
    // controllers because each screen is opened twice. The notes, the last code and the point are
    // captured by reference and must outlive them. In the last case the note is entered and
    // confirmed on a page behind the code dialog, and the dialog has to count it as a change of
    // its own.
    const struct {
        const char *m_szInput, *m_szPutBack;
        std::function<GUI::ControllerC*()> m_create;
    } screens[] = {
        {R"(["Enter", 5114, "600000"])", R"(["Enter", 5114, ""])", [] { return new ABL::DMPointNewControllerC(0); }},
        {R"(["Enter", 5114, "600001"])", R"(["Enter", 5114, "600000"])",
         [&] { return new ABL::DMPointEditControllerC(new ABL::DMPointEditModelC(GetJob(), point)); }},
        {R"(["Enter", 1, "Bolt"])", R"(["Enter", 1, ""])", [&] { return new ABL::AnnotationsControllerC(notes); }},
        {R"(["Enter", 104, "OAK"])", R"(["Enter", 104, ""])",
         [&] { return new ABL::PointCodeControllerC(new ABL::PointCodeDialogC("Code", point, lastCode)); }},
        {R"(["Key", 2], ["Enter", 1, "Bolt"], ["Key", 0])", R"(["Key", 2], ["Enter", 1, ""], ["Key", 0])",
         [&] { return new ABL::PointCodeControllerC(new ABL::PointCodeDialogC("Code", point, lastCode)); }},
    };
    for (const auto& screen : screens) {
        SCOPED_TRACE(screen.m_szInput);
        Run(screen.m_create());
        GUI::ScreenC::Instance()->TakeMessages();
        // The value is put back before Escape, so the screen closes without a word.
        Act("[" + std::string(screen.m_szInput) + ", " + screen.m_szPutBack + R"(, ["Escape"]])");
        EXPECT_TRUE(GUI::ScreenC::Instance()->TakeMessages().empty());
        Run(screen.m_create());
        GUI::ScreenC::Instance()->TakeMessages();
        GUI::ScreenC::Instance()->AnswerNext(4);
        // Now the entry stays, and exactly one question comes up; the queued answer lets the
        // screen close.
        Act("[" + std::string(screen.m_szInput) + R"(, ["Escape"]])");
        EXPECT_EQ(GUI::ScreenC::Instance()->TakeMessages().size(), 1U);
    }
}

// With two decimals, 600000.003 is shown as 600000.00, just like the stored easting. A comparison
// of the shown texts would find no change and drop the 3 millimetres without asking.
TEST_F(AdminTest, MillimetresThatTheScreenRoundsAreNotThrownAwayUnasked)
{
    UTL::UtilitySettingsC::Get().SetDistanceDecimals(2);
    Run(new ABL::DMPointEditControllerC(new ABL::DMPointEditModelC(GetJob(), StorePoint("P1"))));
    GUI::ScreenC::Instance()->TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(4);
    Act(R"([["Enter", 5114, "600000.003"], ["Escape"]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->TakeMessages().size(), 1U);
    UTL::UtilitySettingsC::Get().SetDistanceDecimals(3);
}

// A child screen is opened over half-typed fields and closed again. The fields must keep their
// texts, count as changed, and be stored with the next key.
TEST_F(AdminTest, WhatWasTypedIsThereAfterALookAtAnotherScreen)
{
    const auto point = StorePoint("P1");
    for (const bool isNew : {true, false}) {
        SCOPED_TRACE(isNew);
        // The two branches have different pointer types and no common one of their own, so one of
        // them is cast to the base class.
        GUI::ControllerC* const controller =
            Run(isNew ? static_cast<GUI::ControllerC*>(new ABL::DMPointNewControllerC(0))
                      : new ABL::DMPointEditControllerC(new ABL::DMPointEditModelC(GetJob(), point)));
        Act(R"([["Enter", 5480, "P7"], ["Enter", 5114, "600002"], ["Enter", 5113, "5200003"]])");
        // A number for the child that is made here; it has to be the same in both calls below.
        constexpr int settings = 99;
        auto other = std::make_unique<GUI::ControllerC>();
        other->AddDialog(1, new GUI::StandardDialogC, true);
        controller->AddController(settings, std::move(other));
        controller->SetActiveController(settings);
        // Closes the child alone. The screen for the point is the active one again.
        Act(R"([["Escape"]])");
        GUI::ScreenC::Instance()->AnswerNext(8);
        // The answer is no, so Escape has to be turned away and the point's screen stays open.
        ActRefused(R"([["Escape"]])");  // it isn't thrown away unasked either
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        Act(R"([["Key", 0]])");
        const auto stored = ODM::DbTechnicalPointC::Find(GetJob(), L"P7");
        ASSERT_FALSE(stored.IsNull());
        EXPECT_EQ(stored->GetPosition().GetEasting(), 600002);
        EXPECT_EQ(stored->GetPosition().GetNorthing(), 5200003);
        // Frees the name P7. The second pass renames P1 to it, and a name that another point has
        // would be refused.
        stored->Delete();
    }
}

// A field that wasn't touched must not be written back, as its text holds fewer decimals than the
// stored value.
TEST_F(AdminTest, EditsOnlyWhatWasTyped)
{
    const auto point = StorePoint("P1");
    SDI::PositionC exact = point->GetPosition();
    // More decimals than the field shows. The exact comparison after the edit would fail if the
    // shown text were read back.
    exact.SetNorthing(5200000.123456789);
    point->SetPosition(exact);
    auto* model = new ABL::DMPointEditModelC(GetJob(), point);
    Run(new ABL::DMPointEditControllerC(model));
    Act(R"([["Enter", 5480, "P2"], ["Enter", 5483, "near the gate"], ["Key", 0]])");
    EXPECT_EQ(point->GetName(), StringC(L"P2"));
    EXPECT_EQ(point->GetPosition().GetNorthing(), 5200000.123456789);

    // A name that another point has is refused.
    StorePoint("P3");
    Run(new ABL::DMPointEditControllerC(new ABL::DMPointEditModelC(GetJob(), point)));
    // Even agreeing to whatever is asked doesn't let two points have the same name here, so the id
    // stays P2.
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Enter", 5480, "P3"], ["Key", 0]])");
    EXPECT_EQ(point->GetName(), StringC(L"P2"));
}

// A point may have a height alone, but once one plan coordinate is entered the other is needed
// too. The height must come through the edit.
TEST_F(AdminTest, ABenchMarkGetsAWholePlaceOrNone)
{
    const auto mark = StorePoint("BM1");
    SDI::PositionC height = mark->GetPosition();
    height.SetCoordinates({GMP::UNDEFINED, GMP::UNDEFINED, 412.0});
    mark->SetPosition(height);
    Run(new ABL::DMPointEditControllerC(new ABL::DMPointEditModelC(GetJob(), mark)));
    GUI::ScreenC::Instance()->AnswerNext(2);
    Act(R"([["Enter", 5114, "600001"], ["Key", 0]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->TakeMessages().at(0).m_strText, StringC(L"Northing is missing."));
    // The easting from the refused attempt is still in its field, so the northing completes the
    // place, and with the height of 412 that makes three dimensions.
    Act(R"([["Enter", 5113, "5200001"], ["Key", 0]])");
    EXPECT_EQ(mark->GetPosition().GetNumOfDimensions(), 3);
}

TEST_F(AdminTest, PointsWithIdsThatNobodyCanTypeAreCorrected)
{
    // Ids that came from elsewhere: with a quote, a colon, a question mark, a comma, a leading
    // space, or 17 characters long. Checking an id that nobody has touched would keep the user
    // from storing a note for such a point.
    for (const char* id : {"6\"", "A:1", "P?", " 7", "ABCDEFGHIJKLMNOPQ", "1,2"}) {
        SCOPED_TRACE(id);
        const auto point = StorePoint(id);
        Run(new ABL::DMPointEditControllerC(new ABL::DMPointEditModelC(GetJob(), point)));
        Act(R"([["Enter", 5483, "near the gate"], ["Key", 0]])");
        StringC note;
        ODM::DbTechnicalPointGenResultAccessorC(point).GetPointAnnotation(0, note);
        EXPECT_EQ(note, StringC(L"near the gate"));
        EXPECT_EQ(point->GetName(), StringC(id));
    }
}

// Stores a code three times over: from a page that wasn't looked at, after a change of the value
// alone, and after a change of the code.
TEST_F(AdminTest, APointKeepsItsCodeUntilAnotherOneIsChosen)
{
    ODM::DbDatabaseC* job = GetJob();
    const auto tree = ODM::DbCodeDescriptorC::Create(job, L"TREE", ODM::DbCodeGroupC::Create(job, L"G"));
    const auto height = ODM::DbCodeAttributeDescriptorC::Create(tree, L"Height", API::VT_Long);
    const auto point = StorePoint("P1");
    ODM::DbCodeInstanceC::Create(tree, point)->CreateAttributeInstance(height, ODM::DbVariantC(12));
    // Gives the first code and its first value, such as "TREE 12", a dash when the code has no
    // value, and an empty text when the point has no code.
    const auto getCode = [&point] {
        const auto codes = point->GetCodeInstances().Query();
        if (codes.IsAtEnd()) {
            return StringC();
        }
        const auto values = codes.Get()->GetAttributeInstances();
        return codes.Get()->GetCode()->GetName() + L" " +
               (values.empty() ? L"-" : StringC(values[0]->GetValue().GetWStringVal()));
    };

    // The point is measured again, and nobody looks at the page.
    ABL::CodeControllerConfigC untouched;
    // The page is made without a point and isn't shown, so the test holds it itself. Store then
    // has nothing new to write and must leave TREE and its 12 in place, not clear them.
    const std::unique_ptr<GUI::ControllerC> page(untouched.CreatePage(nullptr, {}));
    EXPECT_FALSE(untouched.IsChanged());
    EXPECT_TRUE(untouched.Store(point));
    EXPECT_EQ(getCode(), "TREE 12");

    // Another value alone is a change, too.
    ABL::CodeControllerConfigC edited;
    Run(edited.CreatePage(nullptr, point));
    EXPECT_FALSE(edited.IsChanged());
    // Control 1 is the field of the attribute. The code remains TREE, and the change from 12 to 15
    // has to count by itself.
    Act(R"([["Enter", 1, "15"]])");
    EXPECT_TRUE(edited.IsChanged() && edited.Store(point));
    EXPECT_EQ(getCode(), "TREE 15");

    ABL::CodeControllerConfigC preset;
    const std::unique_ptr<GUI::ControllerC> unseen(preset.CreatePage(nullptr, {}));
    // The code is set from the program and not on the page. It replaces TREE, and the value 15
    // that belonged to TREE doesn't go over to KERB, hence the dash.
    preset.SetCode(L"KERB");
    EXPECT_TRUE(preset.IsChanged() && preset.Store(point));
    EXPECT_EQ(getCode(), "KERB -");
}

// List and map are two tabs over one chosen point. The keys 1, 2 and 3 make, edit and delete, and
// have to act on the same point whichever tab the choice was made on.
TEST_F(AdminTest, ShowsAndChoosesTheDataOfAJob)
{
    for (const char* id : {"1", "2", "3"}) {
        StorePoint(id);
    }
    auto* controller = new ABL::DataManagementControllerC(GetJob());
    Run(controller);
    const auto list = GetScreen()["ctrls"][0];
    EXPECT_EQ(list["rowCount"], 3);
    EXPECT_EQ(list["marking"], false) << "Edit and Delete work on the row that is seen as chosen";
    EXPECT_EQ(list["rows"][1]["cells"][0], "2");
    GUI::ScreenC::Instance()->AnswerNext(4);
    // Row numbers begin at 0, so this is point 2. Key 3 asks first, and the answer was queued on
    // the line before.
    Act(R"([["Choose", "#0", 1], ["Key", 3]])");
    EXPECT_TRUE(ODM::DbTechnicalPointC::Find(GetJob(), L"2").IsNull());
    EXPECT_EQ(GetScreen()["ctrls"][0]["rowCount"], 2);
    // New point from here, then it is the chosen one.
    Act(R"([["Key", 1]])");
    Act(R"([["Enter", 5480, "N"], ["Enter", 5114, "600050"], ["Enter", 5113, "5200050"], ["Key", 0]])");
    EXPECT_EQ(GetScreen()["ctrls"][0]["rowCount"], 3);
    EXPECT_EQ(controller->GetModel()->GetSelectedPoint()->GetName(), StringC(L"N"));
    // Chooses point 1 in the list and goes to the map, where nothing is tapped yet.
    Act(R"([["Choose", "#0", 0], ["Tab", 1]])");
    EXPECT_EQ(GetScreen()["ctrls"][0]["class"], "GeospatialViewCtrl");
    // Keys work on the chosen row until something is tapped there, and then on that.
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetScreen()["ctrls"][0]["text"], "1");
    // Taps where N was made, so key 2 must now open N, although the list's row was point 1.
    Act(R"([["Escape"], ["Tap", "#0", 600050, 5200050], ["Key", 2]])");
    EXPECT_EQ(GetScreen()["ctrls"][0]["text"], "N");
    // Sets the row back to point 1 first. Without that, N would still be chosen, and the tap on
    // the map would prove nothing.
    Act(R"([["Escape"], ["Tab", 0], ["Choose", "#0", 0], ["Tab", 1], ["Tap", "#0", 600050, 5200050]])");
    Act(R"([["Tab", 0], ["Key", 2]])");
    EXPECT_EQ(GetScreen()["ctrls"][0]["text"], "N") << "the list has followed";
    // A point made from the map becomes the chosen one as well, so key 2 opens M without another
    // tap.
    Act(R"([["Escape"], ["Tab", 1], ["Key", 1]])");
    Act(R"([["Enter", 5480, "M"], ["Enter", 5114, "600060"], ["Enter", 5113, "5200060"], ["Key", 0]])");
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetScreen()["ctrls"][0]["text"], "M") << "new from the map";
}

/// Latitude 47.5, longitude 8.25, as a receiver measures.
SDI::PositionC MakeMeasured()
{
    // The coordinates are set in radians, with the latitude first: 47.5 degrees are about 0.829.
    constexpr double degree = std::numbers::pi / 180.0;
    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal));
    position.SetCoordinates(SDI::CoordinatePointC(47.5 * degree, 8.25 * degree, 400.0));
    return position;
}

// A stored latitude must not change because it was shown as a northing. It is edited without a
// coordinate system, then with one, first by name and at last by coordinate.
TEST_F(AdminTest, ShowsMeasuredLatitudesInTheGrid)
{
    const auto point = StorePoint("G1");
    point->SetPosition(MakeMeasured());
    // Looks the control up by its id. A control that isn't there gives "missing", which can't be
    // taken for an empty field.
    const auto getText = [](int id) {
        // The screen is held in a variable for the length of the loop; a range over the controls
        // of a temporary would outlive the object that they belong to.
        for (const auto screen = GetScreen(); const auto& ctrl : screen["ctrls"]) {
            if (ctrl["id"] == id) {
                return ctrl["text"].get<std::string>();
            }
        }
        return std::string("missing");
    };

    // Without a coordinate system there is nothing to show, and nothing that could be edited.
    Run(new ABL::DataManagementControllerC(GetJob()));
    EXPECT_EQ(GetScreen()["ctrls"][0]["rows"][0]["cells"][3], "");
    EXPECT_EQ(GetScreen()["info"], "The coordinates could not be converted. Check the job's coordinate system.");
    Run(new ABL::DMPointEditControllerC(new ABL::DMPointEditModelC(GetJob(), point)));
    EXPECT_EQ(getText(5114), "");
    EXPECT_EQ(GetScreen()["info"], "The coordinates could not be converted.");
    // The coordinate fields are empty here. Renaming the point must not take them for a cleared
    // position.
    Act(R"([["Enter", 5480, "G2"], ["Key", 0]])");
    EXPECT_TRUE(point->GetPosition() == MakeMeasured());

    CVT::ProjectionC projection;
    projection.kind = CVT::ProjectionC::PK_Utm;
    projection.zoneNumber = 32;
    CVT::CoordinateSystemC utm(1);
    utm.SetEllipsoid(L"WGS84", 6378137.0, 1 / 298.257223563);
    utm.SetProjection(projection);
    CVT::SetActiveSystem(&utm);
    Run(new ABL::DataManagementControllerC(GetJob()));
    EXPECT_EQ(GetScreen()["ctrls"][0]["rows"][0]["cells"][3], "5261002.307");
    Run(new ABL::DMPointEditControllerC(new ABL::DMPointEditModelC(GetJob(), point)));
    EXPECT_EQ(getText(5113), "5261002.307");
    Act(R"([["Enter", 5480, "G3"], ["Key", 0]])");
    // The fields showed grid values this time, and the rename still leaves the latitude and
    // longitude as measured.
    EXPECT_TRUE(point->GetPosition() == MakeMeasured());
    Run(new ABL::DMPointEditControllerC(new ABL::DMPointEditModelC(GetJob(), point)));
    Act(R"([["Enter", 5114, "443500"], ["Key", 0]])");
    // One typed coordinate turns the stored position into a grid one. The other then has to be the
    // converted northing, not the latitude that was stored before.
    EXPECT_EQ(point->GetPosition().GetEasting(), 443500.0);
    EXPECT_NEAR(point->GetPosition().GetNorthing(), 5261002.3069, 0.001);
    // The system is a local object that was passed by its address, so it must be taken out before
    // it goes out of scope.
    CVT::SetActiveSystem(nullptr);
}

/// Opens the data of a job, and reads the choice as the applications do: when the child has just closed.
class ChoosingScreenC : public GUI::ControllerC {
public:
    explicit ChoosingScreenC(ODM::DbDatabaseC* job)
    {
        AddDialog(1, new GUI::DialogC, true);
        AddController(7, new ABL::DataManagementControllerC(job), true);
    }

    void OnActiveControllerClosed(int id, int exitCode) override
    {
        // The child can still be reached by its id at this moment, with its model and the choice
        // in it.
        const auto* chooser = dynamic_cast<ABL::DataManagementControllerC*>(GetController(id));
        // Leaving by another key than the one that continues gives "-", so that it can't be
        // mistaken for a point.
        m_strChoice = exitCode == EC_KEY_CONT && chooser != nullptr ? chooser->GetModel()->GetSelectedPoint()->GetName()
                                                                    : StringC(L"-");
        // Called last, after the choice has been read from the child.
        ControllerC::OnActiveControllerClosed(id, exitCode);
    }

    StringC m_strChoice;
};

TEST_F(AdminTest, TheChoiceIsReadableWhenTheScreenHasClosed)
{
    for (const char* id : {"1", "2", "3"}) {
        StorePoint(id);
    }
    auto* screen = Run(new ChoosingScreenC(GetJob()));
    // The job gets a fourth point after the list was opened; the second row must still give point
    // 2 when the screen closes.
    StorePoint("4");  // measured meanwhile
    Act(R"([["Choose", "#0", 1], ["Key", 0]])");
    EXPECT_EQ(screen->m_strChoice, StringC(L"2"));
}

// First the control is used by itself, then on a screen where it opens the list. In both, a step
// or choice that fails must leave the shown point alone.
TEST_F(AdminTest, PointLinesStepAndOpenTheirList)
{
    for (const char* id : {"1", "2", "3"}) {
        StorePoint(id);
    }
    ABL::DataManagementPointCtrlC line(GetJob());
    EXPECT_EQ(line.GetPointId(), StringC(L"1"));
    EXPECT_TRUE(line.Next());
    EXPECT_TRUE(line.Next());
    EXPECT_FALSE(line.Next());
    EXPECT_EQ(line.GetPointId(), StringC(L"3"));
    EXPECT_FALSE(line.SelectPoint(L"9"));
    EXPECT_EQ(line.GetPointId(), StringC(L"3"));
    line.SetEmpty();
    EXPECT_TRUE(line.GetSelectedPoint().IsNull());
    // Given points replace those of the job and keep the order in which they are passed, so 3 is
    // shown first and the count is 2.
    line.SetPoints({ODM::DbTechnicalPointC::Find(GetJob(), L"3"), ODM::DbTechnicalPointC::Find(GetJob(), L"1")});
    EXPECT_EQ(line.GetPointId(), StringC(L"3"));
    EXPECT_EQ(line.GetCount(), 2U);

    auto* screen = new GUI::ControllerC;
    auto* page = new GUI::DialogC;
    auto* shown = new ABL::DataManagementPointCtrlC(GetJob());
    page->AddCtrl(shown, 7);
    screen->AddDialog(1, page, true);
    Run(screen);
    // A key of the application is visible above the field. While the list that the field opened is
    // on the screen, that key has to be gone.
    screen->GetApplication()->SetKey(GUI::SHIFT_F1, L"Settings");
    EXPECT_EQ(GetKeyLabel(GUI::SHIFT_F1), "Settings");
    Act(R"([["Open", 7]])");
    EXPECT_EQ(GetScreen()["ctrls"][0]["class"], "ListDynCtrl");
    EXPECT_EQ(GetKeyLabel(GUI::SHIFT_F1), "") << "the field may stand in them";
    Act(R"([["Choose", "#0", 1], ["Key", 0]])");
    EXPECT_EQ(shown->GetPointId(), StringC(L"2"));
    EXPECT_EQ(GetScreen()["ctrls"][0]["text"], "2");
    Act(R"([["Open", 7]])");
    // Row 2 is point 3, but Escape drops the choice, and the field keeps point 2 from the round
    // before.
    Act(R"([["Choose", "#0", 2], ["Escape"]])");
    EXPECT_EQ(shown->GetPointId(), StringC(L"2"));
    EXPECT_TRUE(shown->IsInputChanged()) << "settings store what was chosen";
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Open", 7]])");
    Act(R"([["Key", 3]])");
    // Escape drops a choice but can't bring back the deleted point, so the field must let go of it
    // instead of keeping a reference to a record that is gone.
    Act(R"([["Escape"]])");
    EXPECT_TRUE(shown->GetSelectedPoint().IsNull()) << "it was deleted";
    EXPECT_NE(GetScreen()["ctrls"][0]["text"], "2");
}

// Goes through the life of a job: made once, refused the second time, kept while it is active, and
// deleted with its folder afterwards.
TEST_F(AdminTest, MakesAndDeletesJobs)
{
    // A folder of that name without a job in it must not keep the job from being made.
    std::filesystem::create_directories((GetJobsFolder() + L"New/Images").ToUtf8());  // a start that was interrupted
    ABL::JobModelC model(AppSystemInfoC::eInternalMemory, L"New");
    model.SetDescription(L"North side");
    ASSERT_TRUE(ABL::JobManagementControllerC::CreateNewJob(&model));
    EXPECT_FALSE(ABL::JobManagementControllerC::CreateNewJob(&model));
    // Refused are an empty name, one with a path separator, one that differs from an existing job
    // only by case, one of 33 characters, and the name of the parent folder.
    for (const wchar_t* name : {L"", L"a/b", L"new", L"123456789012345678901234567890123", L".."}) {
        ABL::JobModelC wrong(AppSystemInfoC::eInternalMemory, name);
        EXPECT_FALSE(ABL::JobManagementControllerC::CreateNewJob(&wrong)) << StringC(name);
    }
    ASSERT_TRUE(Activate("New", AppSystemInfoC::JM_DataJob));
    EXPECT_EQ(GetJob(AppSystemInfoC::JM_DataJob)->GetJob()->GetComment(), StringC(L"North side"));
    // The job is the active data job here, so it stays. Once "Site" has taken its place, the same
    // call succeeds.
    EXPECT_FALSE(ABL::JobManagementControllerC::DeleteJob(&model.GetDBInfo(), AppSystemInfoC::eInternalMemory));
    ASSERT_TRUE(Activate("Site", AppSystemInfoC::JM_DataJob));
    EXPECT_TRUE(ABL::JobManagementControllerC::DeleteJob(&model.GetDBInfo(), AppSystemInfoC::eInternalMemory));
    EXPECT_FALSE(std::filesystem::exists((GetJobsFolder() + L"New").ToUtf8()));
}

// Codes are copied from the defaults job as definitions. What somebody typed last belongs to the
// old job and stays there.
TEST_F(AdminTest, ANewJobTakesTheCodesOfAnotherButNotWhatWasEnteredLast)
{
    using AttributeT = ODM::DbCodeAttributeDescriptorC;
    const auto lamp = ODM::DbCodeDescriptorC::Create(GetJob(), "LAMP", ODM::DbCodeGroupC());
    const auto owner = AttributeT::Create(lamp, L"Owner", 9);
    owner->SetLastValue(L"Works");
    // Two bits are set, and the copy may have just the mandatory one: the bit for the last value
    // has to go together with the value, or it would announce one that isn't there.
    owner->SetStatus(AttributeT::CAS_HasLastValue | AttributeT::CAS_Mandatory, 0);
    ABL::JobModelC model(AppSystemInfoC::eInternalMemory, L"New");
    const ODM::DbDatabaseInfoC site("Site");
    model.SetDefaultsJob(&site, AppSystemInfoC::eInternalMemory);
    ASSERT_TRUE(ABL::JobManagementControllerC::CreateNewJob(&model));
    ASSERT_TRUE(Activate("New", AppSystemInfoC::JM_DataJob));
    const auto copied = ODM::DbCodeDescriptorC::Find(GetJob(AppSystemInfoC::JM_DataJob), L"LAMP");
    ASSERT_FALSE(copied.IsNull());
    EXPECT_EQ(copied->GetAttributeDescriptors().front()->GetStatus(), AttributeT::CAS_Mandatory);
    EXPECT_TRUE(copied->GetAttributeDescriptors().front()->GetLastValue().IsNull());
}

// Choosing a job changes nothing by itself; key 0 activates it and closes the application, so that
// no application is left on the screen.
TEST_F(AdminTest, TheChoiceOfJobsActivatesThem)
{
    MakeJob("Other");
    auto* controller = new ABL::JobSpaceControllerC(15035);
    // Works without the second tab, so the controller must not rely on both pages being there.
    static_cast<GUI::TabbedDialogC*>(controller->GetDialog(ABL::JobSpaceControllerC::DLG_Tabs))->RemovePage(1);
    Run(controller);
    EXPECT_EQ(GetScreen()["ctrls"][0]["text"], "Site");
    Act(R"([["Choose", "#0", "Other"], ["Key", 0]])");
    EXPECT_EQ(AppSystemInfoC::Instance()->GetJobName(AppSystemInfoC::JM_MeasJob), StringC(L"Other"));
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
}

// Two reasons for a job not to be there are told apart: the user chose none, or the card that
// holds it is out.
TEST_F(AdminTest, ChoosingNoneTakesTheJobAwayButACardThatIsOutDoesNot)
{
    ASSERT_TRUE(CPI::Sensor()->SetPresent(AppSystemInfoC::eSDCard, true));
    StringC jobs;
    ASSERT_EQ(CPI::Sensor()->GetPath(AppSystemInfoC::eSDCard, CPI::SensorC::ftAddJobs, jobs), CPI::RC_OK);
    const ODM::DbDatabaseInfoC terrain("Terrain");
    // Made straight in the card's folder, as if the card had come with the job on it.
    ODM::DbDatabaseC::Create(jobs, terrain);
    auto* system = AppSystemInfoC::Instance();
    ASSERT_TRUE(system->ActivateJob(&terrain, AppSystemInfoC::eSDCard, AppSystemInfoC::JM_DtmJob));
    MakeJob("Design");
    ASSERT_TRUE(Activate("Design", AppSystemInfoC::JM_DataJob));
    // The card goes out after its job was activated, so the screen opens with a terrain job that
    // it can't find.
    ASSERT_TRUE(CPI::Sensor()->SetPresent(AppSystemInfoC::eSDCard, false));

    Run(new ABL::JobSpaceControllerC(15035));
    // Entry 0 of the second box is the choice of none. The terrain job is on the other tab and
    // isn't touched.
    Act(R"([["Choose", "#1", 0], ["Key", 0]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
    EXPECT_FALSE(system->IsJobAvailable(AppSystemInfoC::JM_DataJob));
    // The name is kept though the job can't be reached, while the job for measuring goes on as
    // before.
    EXPECT_EQ(system->GetJobName(AppSystemInfoC::JM_DtmJob), StringC("Terrain"));
    EXPECT_EQ(system->GetJobName(AppSystemInfoC::JM_MeasJob), StringC("Site"));
}

// Switching the job for measuring has to bring its own control job along. Where a job has none on
// record, what was active when ControlJobsC was made counts for it.
TEST_F(AdminTest, EachJobComesWithItsOwnControlJob)
{
    const auto getControlJob = [] { return AppSystemInfoC::Instance()->GetJobName(AppSystemInfoC::JM_DataJob); };
    MakeJob("Day 1");
    MakeJob("Net");
    MakeJob("Old site");
    ASSERT_TRUE(Activate("Net", AppSystemInfoC::JM_DataJob));  // that of all jobs, before each had its own
    CPI::SystemArchiveC former(0, 1404);                       // but for what the program before this one has kept
    for (int i = 0; i < 2; ++i) {
        // "Old site" is named in this archive and is expected with itself below. "Day 1" and
        // "Site" are not in it, so they get "Net", which is active at the time.
        former.Write(StringC("Old site"));
        former.Write(int{AppSystemInfoC::eInternalMemory});
    }
    ASSERT_TRUE(former.Store());
    // Made after the archive is stored and "Net" is active, since both are its starting point. It
    // has to live through the switches below.
    const ABL::ControlJobsC controlJobs;
    // This job comes into being while controlJobs lives, and gets itself as control job and not
    // "Net".
    MakeJob("Other site");
    // "Other site" stands at both ends, so its control job has to be the same after four other
    // jobs have been active in between.
    for (const auto& [job, control] : {std::pair("Other site", "Other site"),
                                       {"Day 1", "Net"},
                                       {"Net", "Net"},
                                       {"Old site", "Old site"},
                                       {"Site", "Net"},
                                       {"Other site", "Other site"}}) {
        ASSERT_TRUE(Activate(job, AppSystemInfoC::JM_MeasJob));
        EXPECT_EQ(getControlJob(), StringC(control)) << job;
    }

    Run(new ABL::JobSpaceControllerC(15035));
    // Choosing the job already changes the second box, although nothing has been activated yet.
    Act(R"([["Choose", "#0", "Day 1"]])");
    EXPECT_EQ(GetScreen()["ctrls"][1]["text"], "Net") << "before it is opened";
    Act(R"([["Key", 0]])");
    EXPECT_EQ(getControlJob(), StringC("Net"));
}

// The same for roads, terrain and tunnels, with the harder cases: a choice made before the job is
// changed, one that was undone, a job that had none, and a new job under an old name.
TEST_F(AdminTest, EachJobComesWithItsOwnRoad)
{
    AppSystemInfoC* const system = AppSystemInfoC::Instance();
    for (const char* job : {"High Street", "Mill Lane", "Day 1", "Day 2"}) {
        MakeJob(job);
    }
    // Active before controlJobs is made, so it becomes the road of the jobs that exist by then,
    // unless they get another one.
    ASSERT_TRUE(Activate("High Street", AppSystemInfoC::JM_RoadJob));
    const ABL::ControlJobsC controlJobs;
    ASSERT_TRUE(Activate("Day 1", AppSystemInfoC::JM_MeasJob));
    ASSERT_TRUE(Activate("Mill Lane", AppSystemInfoC::JM_RoadJob));
    ASSERT_TRUE(Activate("Mill Lane", AppSystemInfoC::JM_TunnelJob));
    // Made while "Mill Lane" is the active road, which it takes over; "Day 2", which existed
    // before, stays with "High Street".
    MakeJob("Day 3");
    for (const auto& [job, road] : {std::pair("Day 3", "Mill Lane"),
                                    {"Site", "High Street"},
                                    {"Day 1", "Mill Lane"},
                                    {"Day 2", "High Street"},
                                    {"Day 3", "Mill Lane"}}) {
        ASSERT_TRUE(Activate(job, AppSystemInfoC::JM_MeasJob));
        EXPECT_EQ(system->GetJobName(AppSystemInfoC::JM_RoadJob), StringC(road)) << job;
    }

    Run(new ABL::JobSpaceControllerC(15035));
    // The terrain is chosen on the second tab before the job on the first. Taking up the job's own
    // terrain afterwards must not overwrite what the user has just chosen.
    Act(R"([["Tab", 1], ["Choose", "#0", "Mill Lane"], ["Tab", 0], ["Choose", "#0", "Day 1"], ["Key", 0]])");
    EXPECT_EQ(system->GetJobName(AppSystemInfoC::JM_DtmJob), StringC("Mill Lane")) << "chosen before the job";
    ASSERT_TRUE(Activate("Day 2", AppSystemInfoC::JM_MeasJob));
    ASSERT_TRUE(Activate("High Street", AppSystemInfoC::JM_DtmJob));
    Run(new ABL::JobSpaceControllerC(15035));
    // The terrain goes to "Mill Lane" and back to "High Street", which was active before. That
    // counts as no choice, so "Day 1" comes with its own "Mill Lane".
    Act(R"([["Tab", 1], ["Choose", "#0", "Mill Lane"], ["Choose", "#0", "High Street"], ["Tab", 0]])");
    Act(R"([["Choose", "#0", "Day 1"], ["Key", 0]])");
    EXPECT_EQ(system->GetJobName(AppSystemInfoC::JM_DtmJob), StringC("Mill Lane")) << "put back before the job";

    // "Site" has had neither terrain nor tunnel. Both must end up empty and not stay as "Day 1" or
    // "Day 2" left them.
    ASSERT_TRUE(Activate("Site", AppSystemInfoC::JM_MeasJob));
    EXPECT_EQ(system->GetJobName(AppSystemInfoC::JM_DtmJob), StringC()) << "it had none, whatever another one has";
    EXPECT_EQ(system->GetJobName(AppSystemInfoC::JM_TunnelJob), StringC()) << "nor one when the program began";
    // The folder is removed outside the program, and a job of the same name is made. What was kept
    // for the name must not pass to it: it gets the road of "Site", which is active now, and not
    // "Mill Lane".
    std::filesystem::remove_all((GetJobsFolder() + "Day 1").ToUtf8());
    ABL::JobModelC model(AppSystemInfoC::eInternalMemory, L"Day 1");
    ASSERT_TRUE(ABL::JobManagementControllerC::CreateNewJob(&model));
    ASSERT_TRUE(Activate("Day 1", AppSystemInfoC::JM_MeasJob));
    EXPECT_EQ(system->GetJobName(AppSystemInfoC::JM_RoadJob), StringC("High Street")) << "not that of the former one";
}

/// Placewise shows none then, and takes that over when the surveyor goes on.
TEST_F(AdminTest, AJobFindsItsControlJobAgainWhenTheCardIsBack)
{
    auto* const system = AppSystemInfoC::Instance();
    ASSERT_TRUE(CPI::Sensor()->SetPresent(AppSystemInfoC::eSDCard, true));
    StringC jobs;
    ASSERT_EQ(CPI::Sensor()->GetPath(AppSystemInfoC::eSDCard, CPI::SensorC::ftAddJobs, jobs), CPI::RC_OK);
    ODM::DbDatabaseC::Create(jobs, ODM::DbDatabaseInfoC("Net"));
    MakeJob("Other site");
    const ABL::ControlJobsC controlJobs;
    // Activates a control job on the card and then none, with the card out or in, and switches to
    // the other job and back. The return type has to be void, because ASSERT_TRUE leaves the
    // lambda with a plain return.
    const auto leaveOut = [system](bool isCardOut) {
        ASSERT_TRUE(system->ActivateJob({"Net", AppSystemInfoC::eSDCard}, AppSystemInfoC::JM_DataJob));
        ASSERT_TRUE(CPI::Sensor()->SetPresent(AppSystemInfoC::eSDCard, !isCardOut));
        // The same call in both cases. Whether the card is out at this moment decides if "none" is
        // taken as the surveyor's wish.
        ASSERT_TRUE(system->ActivateJob({}, AppSystemInfoC::JM_DataJob));
        ASSERT_TRUE(CPI::Sensor()->SetPresent(AppSystemInfoC::eSDCard, true));
        ASSERT_TRUE(Activate("Other site", AppSystemInfoC::JM_MeasJob));
        ASSERT_TRUE(Activate("Site", AppSystemInfoC::JM_MeasJob));
    };
    leaveOut(true);
    EXPECT_EQ(system->GetJobName(AppSystemInfoC::JM_DataJob), StringC("Net"));
    // The card was in when none was activated, so coming back to "Site" must not bring "Net"
    // again.
    leaveOut(false);
    EXPECT_EQ(system->GetJobName(AppSystemInfoC::JM_DataJob), StringC()) << "the surveyor wants none";
}

// Both jobs lie on the card, and their names are kept for "Site" while it is out, through a change
// of jobs as well.
TEST_F(AdminTest, ARoadAndAControlJobComeBackWithTheirCard)
{
    auto* const system = AppSystemInfoC::Instance();
    ASSERT_TRUE(CPI::Sensor()->SetPresent(AppSystemInfoC::eSDCard, true));
    StringC jobs;
    ASSERT_EQ(CPI::Sensor()->GetPath(AppSystemInfoC::eSDCard, CPI::SensorC::ftAddJobs, jobs), CPI::RC_OK);
    ODM::DbDatabaseC::Create(jobs, ODM::DbDatabaseInfoC("Mill Lane"));
    MakeJob("Other site");
    const ABL::ControlJobsC controlJobs;
    // Gives the other job a road of its own, so that switching to it really takes "Mill Lane" away
    // and coming back has to restore it.
    ASSERT_TRUE(Activate("Other site", AppSystemInfoC::JM_MeasJob));
    ASSERT_TRUE(Activate("Other site", AppSystemInfoC::JM_RoadJob));
    ASSERT_TRUE(Activate("Site", AppSystemInfoC::JM_MeasJob));
    for (const auto mode : {AppSystemInfoC::JM_RoadJob, AppSystemInfoC::JM_DataJob}) {
        ASSERT_TRUE(system->ActivateJob({"Mill Lane", AppSystemInfoC::eSDCard}, mode));
    }
    // First out, then in again. The names are the same in both rounds, and availability is what
    // follows the card.
    for (const bool isCardIn : {false, true}) {
        ASSERT_TRUE(CPI::Sensor()->SetPresent(AppSystemInfoC::eSDCard, isCardIn));
        ABL::JobManagementControllerC::NotifyJobListChanged();
        EXPECT_EQ(system->GetJobName(AppSystemInfoC::JM_RoadJob), StringC("Mill Lane"));
        EXPECT_EQ(system->GetJobName(AppSystemInfoC::JM_DataJob), StringC("Mill Lane"));
        // Leaves "Site" and returns, which with the card out asks for jobs that can't be opened;
        // the switch itself still has to succeed.
        ASSERT_TRUE(Activate("Other site", AppSystemInfoC::JM_MeasJob));
        ASSERT_TRUE(Activate("Site", AppSystemInfoC::JM_MeasJob));
        EXPECT_EQ(system->IsJobAvailable(AppSystemInfoC::JM_RoadJob), isCardIn);
    }
}

// Two jobs have the same name, one inside and one on the card. A choice by name alone would always
// end at the first.
TEST_F(AdminTest, ACopyOnTheCardIsAJobOfItsOwn)
{
    ASSERT_TRUE(CPI::Sensor()->SetPresent(AppSystemInfoC::eSDCard, true));
    StringC jobs;
    ASSERT_EQ(CPI::Sensor()->GetPath(AppSystemInfoC::eSDCard, CPI::SensorC::ftAddJobs, jobs), CPI::RC_OK);
    ODM::DbDatabaseC::Create(jobs, ODM::DbDatabaseInfoC("Site"));

    Run(new ABL::JobSpaceControllerC(15035));
    EXPECT_EQ(GetScreen()["ctrls"][0]["text"], "Site");
    // The second row is the one on the card. The name is the same after the choice, so the device
    // is what proves it.
    Act(R"([["Choose", "#0", 1], ["Key", 0]])");
    EXPECT_EQ(AppSystemInfoC::Instance()->GetJobName(AppSystemInfoC::JM_MeasJob), StringC("Site"));
    EXPECT_EQ(AppSystemInfoC::Instance()->GetJobDevice(AppSystemInfoC::JM_MeasJob), AppSystemInfoC::eSDCard);
    Run(new ABL::JobSpaceControllerC(15035));
    EXPECT_EQ(GetScreen()["ctrls"][0]["text"], "Site (SD card)");
}

// The order of coordinates holds for the fields of new and edited points and for the columns of
// the list.
TEST_F(AdminTest, NorthingStandsFirstWhereTheUserWantsIt)
{
    const auto point = StorePoint("1");
    auto& settings = UTL::UtilitySettingsC::Get();
    settings.SetCoordinateOrder(1);
    constexpr int easting = 5114, northing = 5113;
    // Collects the two ids in the order in which the controls are on the screen and passes over
    // the rest, so other fields may come and go.
    const auto getLines = [] {
        std::vector<int> ids;
        for (const auto screen = GetScreen(); const auto& ctrl : screen["ctrls"]) {
            if (ctrl["id"] == easting || ctrl["id"] == northing) {
                ids.push_back(ctrl["id"]);
            }
        }
        return ids;
    };
    const std::vector<int> expected = {northing, easting};
    Run(new ABL::DMPointNewControllerC(0));
    EXPECT_EQ(getLines(), expected);
    Run(new ABL::DMPointEditControllerC(new ABL::DMPointEditModelC(GetJob(), point)));
    EXPECT_EQ(getLines(), expected);
    Run(new ABL::DataManagementControllerC(GetJob()));
    EXPECT_EQ(GetScreen()["ctrls"][0]["columns"][2]["title"], "Northing [m]");
    // The settings are shared by the whole program, so later tests would find the northing first.
    settings.SetCoordinateOrder(0);
}

// A job that can't be found must leave the box without a choice, and must not fall back to the job
// that is shown first.
TEST_F(AdminTest, AJobThatIsNotThereIsNoChoice)
{
    MakeJob("Other");
    ABL::JobComboBoxC jobs(0, true);
    EXPECT_FALSE(jobs.Select("Gone", AppSystemInfoC::eInternalMemory));
    EXPECT_EQ(jobs.GetSelectedDbInfo(), nullptr);
    EXPECT_TRUE(jobs.Select("Other", AppSystemInfoC::eInternalMemory));
    EXPECT_EQ(jobs.GetSelectedDbInfo()->GetJobName(), StringC(L"Other"));
}

// The three switches are read by different parts of the program, and each of those has to notice a
// change without being made anew.
TEST_F(AdminTest, SettingsHoldForEveryApplicationAndAfterARestart)
{
    ABL::CommandRegistryC* commands = ABL::CommandRegistryC::Instance();
    ABL::SurveyModelC model;
    const ABL::QuickCodeHandlerC quickCodes(&model, nullptr);
    EXPECT_FALSE(quickCodes.IsActive() || ABL::TilebayDlgHelperC::IsOn() || ABL::JobSpaceCheckC().IsJobSpaceNeeded());
    ASSERT_TRUE(commands->Execute(14004));
    // The command puts its page on the screen through the event loop, so this has to run before
    // the first action.
    OS::EventLoopC::Get().ProcessPending();
    Act(R"([["Toggle", 1400], ["Toggle", 1411], ["Toggle", 1412], ["Key", 0]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
    EXPECT_TRUE(quickCodes.IsActive() && ABL::TilebayDlgHelperC::IsOn() && ABL::JobSpaceCheckC().IsJobSpaceNeeded());

    ASSERT_TRUE(commands->Execute(14004));
    OS::EventLoopC::Get().ProcessPending();
    // One box is changed the second time. The other two have to come up as they were stored, or
    // closing the page would switch them off.
    Act(R"([["Toggle", 1412], ["Key", 0]])");
    EXPECT_FALSE(quickCodes.IsActive());
    EXPECT_TRUE(ABL::TilebayDlgHelperC::IsOn());
}

// A scan has a record in the job and data in its folder. Marking it without the folder gives a
// message, not an exception, and leaves it unmarked.
TEST_F(AdminTest, AScanThatCannotBeChosenWithoutTheCardSaysSo)
{
    ODM::DbScanC::Create(GetJob(), SDI::ScanC());
    ABL::ScanListIteratorC scans(GetJob());
    scans.Reset();
    const std::filesystem::path job = GetJob()->GetPath().ToUtf8();
    const std::filesystem::path away = job.string() + ".away";
    // Moving the folder away while the job is open has the same effect as pulling the card.
    std::filesystem::rename(job, away);
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    EXPECT_NO_THROW(scans.SetMarked(true));
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_EQ(TakeMessages().size(), 1U);
    // Put back before the last check, so that the folder is there again for whatever comes after
    // the test.
    std::filesystem::rename(away, job);
    EXPECT_FALSE(scans.IsMarked());
}

// The key for staking in the list depends on a handler: without one it isn't offered, and with one
// that refuses it gives a message.
TEST_F(AdminTest, AnApplicationStakesThePointChosenInTheList)
{
    // Test answers whether staking is possible, and Action notes the point's name, because the
    // handler no longer holds the point afterwards.
    struct HandlerC : ABL::ApplicationCommandHandlerC {
        HandlerC() : ApplicationCommandHandlerC(1000000) {}
        bool Test() override { return m_bCanStake; }
        bool Action() override { return m_staked = GetPoint()->GetName(), true; }
        bool m_bCanStake = false;
        StringC m_staked;
    };
    StorePoint("1");
    StorePoint("2");
    const auto showList = [] {
        ASSERT_TRUE(ABL::CommandRegistryC::Instance()->Execute(14003));
        OS::EventLoopC::Get().ProcessPending();
    };
    // There is no handler yet, so the key must be absent and not merely without effect.
    showList();
    EXPECT_TRUE(GetScreen()["keys"][4].is_null()) << "nobody stakes";
    Act(R"([["Escape"]])");

    HandlerC handler;
    showList();
    // The handler exists now, which is enough for the key to appear, but Test still returns false.
    // The list stays open, so the same key works once staking is allowed.
    Act(R"([["Choose", "#0", 1], ["Key", 4]])");
    EXPECT_EQ(GetScreen()["info"], "This function is not available.");
    handler.m_bCanStake = true;
    Act(R"([["Key", 4]])");
    EXPECT_EQ(handler.m_staked, "2");
    // The point was lent for the action alone, and the list closes behind it.
    EXPECT_TRUE(handler.GetPoint().IsNull());
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
}

// A number without a factory gives null, and the entry would be absent from the menu. The same
// goes for the kinds of lines that CreateCtrl makes.
TEST_F(AdminTest, EveryEntryOfTheMapMenuExists)
{
    // What comes back belongs to the caller, here as in the loop below, hence the unique_ptr.
    for (const int id : {1004, 1009, 1010, 1012, 1019, 1020, 1021, 1022, 1061, 4064, 4100, 4104}) {
        const std::unique_ptr<GSV::ContextMenuCommandI> command(
            ABL::CommandRegistryC::Instance()->CreateMapCommand(id));
        EXPECT_NE(command, nullptr) << id;
    }
    for (const int kind : {52, 60, 62, 63, 64, 65, 70}) {
        const std::unique_ptr<GUI::BaseCtrlC> line(ABL::CreateCtrl(kind));
        EXPECT_NE(line, nullptr) << kind;
    }
}

// A tap in a plan view gives a place on the ground. In a cross section the same two numbers mean
// something else, and the command must not turn there.
TEST_F(AdminTest, TheTelescopeTurnsToPlacesOnTheGroundOnly)
{
    GSV::GeospatialViewCtrlC map;
    const std::unique_ptr<GSV::ContextMenuCommandI> turn(ABL::CommandRegistryC::Instance()->CreateMapCommand(1010));
    turn->SetGsvCtrl(&map);
    for (const auto& [view, canTurn] : {std::pair(GSV::VT_Plan, true), {GSV::VT_CrossSection, false}}) {
        map.ShowView(view);
        // Opened before CanExecute is asked, since the command goes by the place where the menu
        // was opened.
        map.OpenContextMenu(0.5, 1.0);
        EXPECT_EQ(turn->CanExecute(), canTurn) << view;
    }
}

// The building model is looked for when an application starts, and what the user hid in it is
// remembered until the file changes.
TEST_F(AdminTest, AnApplicationStartsWithTheBuildingModelThatLiesThere)
{
    constexpr int tessellon = 15035;
    const std::filesystem::path house = TEST_DATA "/../../../Ifc/Tests/Data/house.ifc";
    const std::filesystem::path file = GetJob()->GetJobFolder() / "Building.ifc";
    GSV::MapFeedI& feed = **std::ranges::find(GSV::MapFeedI::GetFeeds(), GSV::OT_Ifc, &GSV::MapFeedI::GetOnlyType);
    // A feed has no objects while its model is still being read, as a later test shows, so
    // GetIfcEngine is called before they are counted.
    const auto countObjects = [&feed] {
        GetIfcEngine();
        std::vector<GSV::MapObjectC> objects;
        feed.GetObjects(nullptr, objects);
        return objects.size();
    };
    const auto start = [](int id) {
        auto* application = new GUI::SingleControllerAppC;
        application->SetController(new GUI::ControllerC);
        Start(application, id);
    };
    start(tessellon);
    EXPECT_EQ(countObjects(), 0U);
    std::filesystem::copy_file(house.lexically_normal(), file);
    // A second application on top of the first. The file is there by now, but the one behind is
    // still running, so the model must not appear under it.
    start(0);
    EXPECT_EQ(countObjects(), 0U) << "the application behind goes on with what it has";
    End();
    start(tessellon);
    EXPECT_EQ(countObjects(), 2U);

    GSV::GeospatialViewCtrlC map;
    // Object 30 is one of the model's two. Once it is hidden, the next start is to show the other
    // one alone.
    map.GetSelection()->Select({nullptr, GSV::OT_Ifc, 30});
    const std::unique_ptr<GSV::ContextMenuCommandI> hide(
        ABL::CommandRegistryC::Instance()->CreateMapCommand(ABL::CMD_HIDE_IFC_OBJECTS));
    hide->SetGsvCtrl(&map);
    EXPECT_TRUE(hide->Execute());
    End();
    start(tessellon);
    EXPECT_EQ(countObjects(), 1U);
    End();
    // The content stays the same and the time moves on by an hour, which is enough to count as a
    // new revision, so the hidden object is shown again.
    std::filesystem::last_write_time(file, std::filesystem::last_write_time(file) + std::chrono::hours(1));
    start(tessellon);
    EXPECT_EQ(countObjects(), 2U) << "a new revision shows all";
}

// The control exists before the card is put in, and has to take the device up when the change is
// announced, without moving the user's choice to it.
TEST_F(AdminTest, ACardPutInMeanwhileIsOffered)
{
    const ABL::MemoryDeviceCtrlC devices;
    const int before = devices.GetComboBoxInputCtrl()->GetItemCount();
    ASSERT_TRUE(CPI::Sensor()->SetPresent(CPI::SensorC::DE_SDCard, true));
    ABL::JobManagementControllerC::NotifyJobListChanged();
    EXPECT_EQ(devices.GetComboBoxInputCtrl()->GetItemCount(), before + 1);
    EXPECT_EQ(devices.GetSelectedDevice(), ABL::AppSystemInfoC::eInternalMemory);
}

// The screen of points looks for the model again when its map is opened, so a file copied after
// the start is found.
TEST_F(AdminTest, TheMapOfTheJobsPointsTakesTheBuildingModelThatCameJustNow)
{
    const std::filesystem::path house = TEST_DATA "/../../../Ifc/Tests/Data/house.ifc";
    auto* application = new GUI::SingleControllerAppC;
    application->SetController(new ABL::DataManagementControllerC(GetJob()));
    Start(application);
    EXPECT_EQ(GetIfcEngine(), nullptr);
    // Copied between the start and the opening of the map; GetIfcEngine was null up to here.
    std::filesystem::copy_file(house.lexically_normal(), GetJob()->GetJobFolder() / "Building.ifc");
    Act(R"([["Tab", 1]])");
    EXPECT_NE(GetIfcEngine(), nullptr);
}

// The model is read in the background. The map draws without it at first and learns from a changed
// revision that there is more to draw.
TEST_F(AdminTest, AMapGoesOnWhileTheBuildingModelIsRead)
{
    const auto& feeds = GSV::MapFeedI::GetFeeds();
    const auto feed = std::ranges::find(feeds, GSV::OT_Ifc, &GSV::MapFeedI::GetOnlyType);
    ASSERT_NE(feed, feeds.end());
    const auto getObjects = [&] {
        std::vector<GSV::MapObjectC> objects;
        (*feed)->GetObjects(nullptr, objects);
        return objects.size();
    };
    const std::filesystem::path house = TEST_DATA "/../../../Ifc/Tests/Data/house.ifc";
    SetIfcFile(StringC(house.lexically_normal().string()));
    // Read before the loop runs, as a starting value for the wait below. The count of 0 that
    // follows shows that setting the file didn't wait for the reading.
    const unsigned before = (*feed)->GetRevision(nullptr);
    EXPECT_EQ(getObjects(), 0U);
    // Lets pending events run until the revision differs. The objects have to be there by then,
    // both of them.
    OS::EventLoopC::Get().RunUntil([&] { return (*feed)->GetRevision(nullptr) != before; });
    EXPECT_EQ(getObjects(), 2U);
    EXPECT_TRUE((*feed)->GetNote().IsEmpty());

    // A file that can't be opened leaves no engine, and the note has to name the file so that the
    // user sees which one is meant.
    SetIfcFile("no house.ifc");
    EXPECT_EQ(GetIfcEngine(), nullptr);
    EXPECT_NE((*feed)->GetNote().Find("no house.ifc"), -1);
    // Takes the file out again, because it is kept outside this test and the next one starts from
    // having no model.
    SetIfcFile(StringC());
}

}  // namespace
