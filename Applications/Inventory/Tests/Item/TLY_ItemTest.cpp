/*
 * Checks the dialog in which an item gets its id, code and attribute values, and what of that
 * reaches the job. The fixture sets the model up, Edit opens the dialog for a point, and scripted
 * entries play the user. Describe then reads the stored point and not the screen, so a test can
 * tell a shown value from a saved one. Further tests cover several items at one place, results of
 * points that were reached from others, and the mean of a point.
 */
#include "TLY_Item.h"

#include "ABL_IdGenerator.h"
#include "ABL_PointCode.h"
#include "ABL_PointIdModel.h"
#include "GUI_MessageDialog.h"
#include "ODM_DbPointResult.h"
#include "TLY_HiddenPointResult.h"
#include "TLY_InventoryTest.h"
#include "TLY_SamePlace.h"

namespace {

// The numbers by which the scripts address the lines. Attributes count from 1 in the order of the
// code, so Depth is 3 and Count 4.
enum LineT { LN_ItemId = 102, LN_Code = 104, LN_Material = 1, LN_Joint = 2, LN_Note = 5 };

class ItemScreen : public InventoryTestC {
protected:
    ItemScreen()
    {
        m_pModel->m_bUseItemId = true;
        // No test writes a file of this name, so ids are looked up in the job alone until a test
        // sets another one.
        m_pModel->m_strLastInventoryDataFile = L"None";
    }

    /// Weld and flange need steel, and only a pipe of steel has a note.
    void AddRules() const
    {
        TLY::CodeC pipe(L"Pipe");
        pipe.AddAttribute(TLY::AttributeC(L"Material", TLY::AVT_Text));
        TLY::AttributeC joint(L"Joint", TLY::AVT_Text);
        // Ties sleeve to the material clay, so a weld chosen for steel has to go when the material
        // changes.
        TLY::AttributeChoiceListFilterC filter;
        filter.SetParentAttributeName(L"Material");
        filter.SetParentAttributeValue(L"clay");
        filter.AddValue(L"sleeve");
        joint.AddAttributeChoiceListFilter(filter);
        joint.SetMandatory(true);
        pipe.AddAttribute(joint);
        TLY::AttributeC note(L"Note", TLY::AVT_Text);
        TLY::AttributeParentConditionC condition;
        condition.SetParentAttributeName(L"Material");
        condition.AddValue(L"steel");
        note.AddAttributeParentCondition(condition);
        pipe.AddAttribute(note);
        m_pModel->GetCodelist()->AddCode(pipe);
    }

    static void AnswerYes() { GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes); }

    // The model must know task and point before the dialog starts, since the controller gets
    // nothing else. TK_Survey stands for a point just measured, where id and code may be
    // suggested.
    void Edit(const ODM::DbTechnicalPointRefC& point, int task = TLY::TK_Items)
    {
        m_pModel->m_eTask = task;
        m_pModel->m_refItemTP = point;
        Run(new TLY::ItemControllerC(m_pModel, nullptr));
    }

    /// Item id, code and values of a point.
    static std::string Describe(const ODM::DbTechnicalPointRefC& point)
    {
        std::string text = TLY::InventoryModelC::GetItemId(point).ToUtf8();
        const auto code = ABL::GetPointCode(point);
        if (!code.IsNull()) {
            text += " " + code->GetCode()->GetName().ToUtf8();
            for (const auto& value : code->GetAttributeInstances()) {
                // Empty values still get their bar, so a Pipe shows five: "A1 Pipe|clay|sleeve|||"
                // has no depth, count or note.
                text += "|" + (value->GetValue().IsNull() ? "" : ABL::FormatAttributeValue(value->GetValue()).ToUtf8());
            }
        }
        return text;
    }
};

TEST_F(ItemScreen, AttributesFollowTheirParent)
{
    AddRules();
    const auto point = StorePoint(L"1");
    Edit(point, TLY::TK_Survey);
    Act(R"([["Enter", 102, "A1"], ["Enter", 104, "Pipe"]])");
    // The code has brought its attributes along, and the first of them is ready for input.
    EXPECT_EQ(GetCtrl(LN_Material)["focus"], true);
    Act(R"([["Choose", 1, "steel"], ["Choose", 2, "weld"]])");
    Act(R"([["Enter", 5, "a, b"], ["Choose", 1, "clay"]])");
    EXPECT_EQ(GetText(LN_Joint), "-----") << "no weld in clay";
    EXPECT_EQ(GetText(LN_Note), "hidden");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages().size(), 1U) << "the joint is missing";
    Act(R"([["Choose", 2, "sleeve"], ["Key", 0]])");
    // The note was typed while the material was steel. Hidden by clay, it must not be stored.
    EXPECT_EQ(Describe(point), "A1 Pipe|clay|sleeve|||");
}

TEST_F(ItemScreen, AValueWhoseChoicesDependOnAnotherOneIsChangedAlone)
{
    AddRules();
    const auto point = StoreItem(L"1", L"A1", L"Pipe", {L"steel", L"weld"});
    Edit(point);
    Act(R"([["Choose", 2, "flange"], ["Key", 0]])");
    EXPECT_EQ(Describe(point), "A1 Pipe|steel|flange|||");

    // A swipe from the edge of a phone leaves, too.
    Edit(point);
    TakeMessages();
    std::string error;
    // Leaving with a change that isn't stored is refused with a message. The next key still works,
    // which shows that the dialog has stayed open.
    EXPECT_FALSE(GUI::ScreenC::Instance()->Act(R"([["Choose", 2, "weld"], ["Escape"]])", error));
    EXPECT_EQ(TakeMessages(), std::vector{20071U});
    Act(R"([["Key", 0]])");
    EXPECT_EQ(Describe(point), "A1 Pipe|steel|weld|||");
    Edit(point);
    TakeMessages();
    // Key 2 opens the notes and key 0 leads back from them. That alone stores nothing, so leaving
    // is still refused.
    Act(R"([["Key", 2], ["Enter", 1, "leans"], ["Key", 0]])");
    EXPECT_FALSE(GUI::ScreenC::Instance()->Act(R"([["Escape"]])", error));
    EXPECT_EQ(TakeMessages(), std::vector{20071U}) << "the note isn't stored either";
    Act(R"([["Key", 0]])");
    Edit(point);
    // Looking at the notes without changing them is no reason to refuse.
    Act(R"([["Key", 2], ["Key", 0], ["Escape"]])");
}

TEST_F(ItemScreen, AnItemThatIsFoundMovesToTheNewPoint)
{
    const auto before = StoreItem(L"1", L"A1", L"Pipe", {L"steel", L"weld", 1.5, 7, L"a, b"});
    const auto point = StorePoint(L"2");
    Edit(point, TLY::TK_Survey);
    Act(R"([["Enter", 102, "A1"]])");
    EXPECT_EQ(GetText(LN_Note), "a, b");
    Act(R"([["Enter", 102, "A9"]])");
    EXPECT_EQ(GetText(LN_Note), "") << "nobody knows A9, and what belongs to A1 must not stay";
    // Entering the id that is already there must not fetch the values again, or "bent" would turn
    // back into "a, b".
    Act(R"([["Enter", 102, "A1"], ["Enter", 5, "bent"], ["Enter", 102, "A1"]])");
    EXPECT_EQ(GetText(LN_Note), "bent") << "it is the same item, and known better now";
    Act(R"([["Enter", 102, "A9"]])");
    EXPECT_EQ(GetText(LN_Note), "bent") << "that was typed for this one";
    EXPECT_EQ(GetText(LN_Material), "-----") << "and that wasn't";
    // Coming back from A9 loads the values of A1 afresh, the note included. No answer is queued
    // for the question, so neither point changes.
    Act(R"([["Enter", 102, "A1"], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector{8439U});
    EXPECT_EQ(Describe(before), "A1 Pipe|steel|weld|1.5|7|a, b");
    EXPECT_EQ(Describe(point), "");
    AnswerYes();
    // With a yes the item leaves point 1 and goes to point 2. An item has one point at a time.
    Act(R"([["Key", 0]])");
    EXPECT_EQ(Describe(before), "");
    EXPECT_EQ(Describe(point), "A1 Pipe|steel|weld|1.5|7|a, b");
}

TEST_F(ItemScreen, AnItemOfTheDataFileReplacesTheStoredValues)
{
    Write("Site.tly", "--TLY,1.0\n--Sign\nS1\n--Pipe,Material,Depth\nA1,clay,2\n");
    m_pModel->m_strLastInventoryDataFile = L"Site";
    // Comes after the file is written and its name is set, as the model reads the file here.
    ASSERT_TRUE(m_pModel->ValidateInventoryDataFile());
    const auto point = StoreItem(L"1", L"", L"Pipe", {L"steel", L"weld", 1.5});
    Edit(point);
    EXPECT_EQ(GetText(LN_Joint), "weld");
    Act(R"([["Enter", 102, "A1"], ["Key", 0]])");
    // The file has no column for the joint, so the stored weld is cleared and not mixed with the
    // new values. The depth of 2 reads 2.0 because the attribute is a real number.
    EXPECT_EQ(Describe(point), "A1 Pipe|clay||2.0||");
}

/// Typed ones are refused at once.
TEST_F(ItemScreen, ValuesOfTheDataFileKeepTheRangeOfTheirField)
{
    const auto depth = m_pipe->GetAttributeDescriptors()[2];
    depth->SetMinimum(0.5);
    depth->SetMaximum(5.0);
    depth->SetStatus(AttributeT::CAS_HasRange, 0);
    Write("Site.tly", "--TLY,1.0\n--Pipe,Depth\nA1,9\n");
    m_pModel->m_strLastInventoryDataFile = L"Site";
    ASSERT_TRUE(m_pModel->ValidateInventoryDataFile());
    const auto point = StorePoint(L"1");
    Edit(point, TLY::TK_Survey);
    // The 9 from the file lies above the maximum of 5.0. Saving stops at the Depth line and leaves
    // the point without id and code.
    Act(R"([["Enter", 102, "A1"], ["Key", 0]])");
    EXPECT_EQ(Describe(point), "");
    EXPECT_EQ(GetCtrl(3)["focus"], true);
    Act(R"([["Enter", 3, "4.5"], ["Key", 0]])");
    EXPECT_EQ(Describe(point), "A1 Pipe|||4.5||");
}

/// No job would take the export.
TEST_F(ItemScreen, AsksBeforeAValueWithoutItsParent)
{
    AddRules();
    const auto point = StorePoint(L"1");
    Edit(point, TLY::TK_Survey);
    // The weld is chosen while the material is still empty, so no filter can object yet. The
    // question comes on saving, and a no leads to the material.
    Act(R"([["Enter", 102, "A1"], ["Enter", 104, "Pipe"], ["Choose", 2, "weld"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector{8464U});
    EXPECT_EQ(GetCtrl(LN_Material)["focus"], true);
    Act(R"([["Choose", 1, "steel"], ["Key", 0]])");
    EXPECT_EQ(Describe(point), "A1 Pipe|steel|weld|||");
}

/// An event has its time there.
TEST_F(ItemScreen, AsksBeforeAnIdReplacesTheThirdNote)
{
    const auto point = StorePoint(L"1");
    // The third note has index 2, the place where the item id is kept with a mark in front.
    ODM::DbTechnicalPointGenResultAccessorC(point).SetPointAnnotation(2, L"14:03:05.250");
    const auto getNote = [&point] {
        StringC note;
        ODM::DbTechnicalPointGenResultAccessorC(point).GetPointAnnotation(2, note);
        return note.ToUtf8();
    };
    Edit(point, TLY::TK_Items);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "A1"], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector{8465U});
    // Without an id there is nothing to put into the note, so the code can be saved without a
    // question.
    Act(R"([["Enter", 102, ""], ["Key", 0]])");
    EXPECT_EQ(getNote(), "14:03:05.250");
    Edit(point, TLY::TK_Items);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Enter", 102, "A1"], ["Key", 0]])");
    EXPECT_EQ(getNote(), "@TLY@A1");
}

TEST_F(ItemScreen, ATypingErrorMakesNoCodeWithoutAQuestion)
{
    // Marked as stored by this application, which makes it the item to continue from. T1 comes
    // later but lacks the mark, so its Pipe isn't suggested.
    StoreItem(L"1", L"A1", L"Sign")
        ->SetApplication(*ODM::DbApplicationC::Create(GetJob(), L"Inventory", 2, m_pModel->GetApplicationId()));
    StoreItem(L"T1", L"", L"Pipe");  // by another application
    m_pModel->m_eItemIdIncrement = TLY::II_Up;
    const auto point = StorePoint(L"2");
    Edit(point, TLY::TK_Survey);
    EXPECT_EQ(GetText(LN_ItemId) + " " + GetText(LN_Code), "A2 Sign") << "as the one before, also after a restart";
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Act(R"([["Enter", 104, "Sing"], ["Key", 0]])");
    EXPECT_EQ(TakeMessages().size(), 1U);
    // The refused name must leave no trace, neither a new code in the job nor anything at the
    // point.
    EXPECT_TRUE(ODM::DbCodeDescriptorC::Find(GetJob(), L"Sing").IsNull());
    EXPECT_EQ(Describe(point), "");
}

TEST_F(ItemScreen, WhoConfirmsTheIdOrPutsItRightKeepsWhatHeHasChosen)
{
    const auto point = StoreItem(L"1", L"A1", L"");
    Edit(point);
    // The point itself has this id already, so confirming it must not replace Pipe and clay by
    // what is stored.
    Act(R"([["Enter", 104, "Pipe"], ["Choose", 1, "clay"], ["Enter", 102, "A1"], ["Key", 0]])");
    EXPECT_EQ(Describe(point), "A1 Pipe|clay||||");
    Edit(point);
    // A11 is unknown and A1 belongs to this very point, so neither entry may bring the stored clay
    // back over the chosen steel.
    Act(R"([["Choose", 1, "steel"], ["Enter", 102, "A11"], ["Enter", 102, "A1"], ["Key", 0]])");
    EXPECT_EQ(Describe(point), "A1 Pipe|steel||||") << "a slip, put right";
}

/// Not each thing has a number, and the next one belongs to something else.
TEST_F(ItemScreen, AnItemThatHasNoIdGetsNoneWhenItIsMeasuredAgain)
{
    StoreItem(L"1", L"A1", L"Pipe");
    m_pModel->m_eItemIdIncrement = TLY::II_Up;
    const auto point = StoreItem(L"2", L"", L"Sign");
    // Counting up would offer A2. The point already has a code, though, so its empty id is taken
    // as meant.
    Edit(point, TLY::TK_Survey);
    Act(R"([["Key", 0]])");
    // The leading blank comes from the empty id in front of the code.
    EXPECT_EQ(Describe(point), " Sign");
}

TEST_F(ItemScreen, AnIdInOtherLettersIsTheSameItem)
{
    Write("Site.tly", "--TLY,1.0\n--Pipe,Material\nL2,clay\nL?,clay\n");
    m_pModel->m_strLastInventoryDataFile = L"Site";
    ASSERT_TRUE(m_pModel->ValidateInventoryDataFile());
    StoreItem(L"1", L"A1", L"Sign");
    StoreItem(L"2", L"B1", L"Sign");
    StoreItem(L"3", L"b1", L"Pipe");
    // The dialog takes over the spelling that is stored: "a1 " becomes A1. Where both b1 and B1
    // exist, the exact one is chosen. The file has "?" for a letter it can't write, so "lł" finds
    // L? but stays as typed.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"a1 ", "A1", "Sign"}, {" l2", "L2", "Pipe"}, {"b1", "b1", "Pipe"}, {"B1", "B1", "Sign"}, {"lł", "lł", "Pipe"},
    };
    Edit(StorePoint(L"4"), TLY::TK_Survey);
    for (const auto& [typed, id, code] : cases) {
        Act(std::string(R"([["Enter", 102, ")") + typed + R"("]])");
        EXPECT_EQ(GetText(LN_ItemId) + " " + GetText(LN_Code), std::string(id) + " " + code) << typed;
    }
    Act(R"([["Enter", 102, "a1"], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector{8439U}) << "it has its point already";
}

TEST_F(ItemScreen, TheDataFileKnowsNamesThatItCantWrite)
{
    // Names are compared in the form the file can hold: the comma as a semicolon, the letter as
    // "?". What is stored are the job's own names, and "grey; rough" has to find the second
    // choice, not the shorter "grey".
    const auto box = ODM::DbCodeDescriptorC::Create(GetJob(), L"Box, š", ODM::DbCodeGroupC());
    const auto finish = AttributeT::Create(box, L"Finish, colour", API::VT_WString);
    finish->SetChoices({L"grey", L"grey, rough"});
    finish->SetStatus(AttributeT::CAS_HasChoiceList, 0);
    Write("Site.tly", "--TLY,1.0\n--Box; ?,Finish; colour\nB1,grey; rough\n");
    m_pModel->m_strLastInventoryDataFile = L"Site";
    ASSERT_TRUE(m_pModel->ValidateInventoryDataFile());
    const auto point = StorePoint(L"1");
    Edit(point, TLY::TK_Survey);
    Act(R"([["Enter", 102, "B1"], ["Key", 0]])");
    EXPECT_EQ(Describe(point), "B1 Box, š|grey, rough");
}

TEST_F(ItemScreen, StoresNothingWhenTheJobFails)
{
    const auto before = StoreItem(L"1", L"A1", L"Sign");
    const auto point = StoreItem(L"2", L"", L"Pipe", {L"steel"});
    Edit(point);
    Act(R"([["Enter", 102, "A1"], ["Choose", 104, "Pipe"], ["Choose", 1, "clay"]])");
    // Deletes the point behind the open dialog, so that storing fails after the move of A1 has
    // been confirmed.
    point->Delete();
    AnswerYes();
    Act(R"([["Key", 0]])");
    EXPECT_EQ(Describe(before), "A1 Sign") << "the item has not left its point";
    // The dialog stays open when storing fails.
    EXPECT_EQ(GetTitle(), "Item");
}

TEST_F(ItemScreen, SeveralItemsAtOnePlaceHaveTheirOwnPoints)
{
    const auto base = StorePoint(L"7");
    StoreItem(L"8", L"A9");
    ABL::PointIdModelC ids;
    ABL::IdGeneratorC generator(ABL::PointIdModelC::IK_Measured, &ids);
    m_pModel->m_eItemIdIncrement = TLY::II_Up;
    m_pModel->m_refBatchBaseTP = base;
    m_pModel->m_strBatchPointId = L"7";
    // The model gets the address of a local object, which is valid until the end of this test.
    m_pModel->m_pBatchPointIdGenerator = &generator;
    Run(new TLY::ItemControllerC(m_pModel, nullptr));
    Act(R"([["Enter", 102, "A8"], ["Choose", 104, "Sign"], ["Key", 0]])");
    // Saving stores a point and goes straight on to the next item. After A8 comes A9, which point
    // 8 has, and counting on from A9 gives B0.
    EXPECT_EQ(GetText(LN_ItemId), "B0") << "A9 has its point already";
    Act(R"([["Choose", 104, "Pipe"], ["Choose", 1, "clay"], ["Key", 0], ["Escape"]])");

    // Point ids 7 and 8 are taken, so the new points are 9 and 10. Together that makes the four
    // counted below.
    const auto first = ODM::DbTechnicalPointC::Find(GetJob(), L"9");
    const auto second = ODM::DbTechnicalPointC::Find(GetJob(), L"10");
    EXPECT_EQ(Describe(first), "A8 Sign");
    EXPECT_EQ(Describe(second), "B0 Pipe|clay||||");
    EXPECT_EQ(second->GetPosition(), base->GetPosition());
    ODM::DbVariantC origin;
    // Each new point lies at the position of the base and records in its result which point that
    // was.
    EXPECT_TRUE(second->GetPointResults().Query().Get()->GetGenericResult()->GetField("_Aux_Point", origin));
    EXPECT_EQ(origin.GetPointVal(), base);
    EXPECT_EQ(CountPoints(), 4);
}

TEST_F(ItemScreen, APointKnowsTheTwoPointsItWasReachedFrom)
{
    const auto left = StorePoint(L"1");
    const auto right = StorePoint(L"2");
    const auto hidden = TLY::CreateBatchPoint(left, L"3");
    TLY::HiddenPointResultAccessorC record;
    record.Attach(*hidden->GetPointResults().Query().Get());
    // Defaults come first, as they would overwrite values set before. Fields that aren't set
    // below, such as _Bearing, must be found with these defaults.
    record.InitDefaults();
    record.SetAuxPoint1(left);
    record.SetAuxPoint2(right);
    record.SetHorizDist1(3.25);
    record.SetHorizDist2(4.5);
    record.SetDistKind1(1);
    record.SetDistKind2(2);
    // Above 127, so the value would turn negative if it passed through a signed byte.
    record.SetLocation(200);

    using V = ODM::DbVariantC;
    const std::pair<const char*, V> expected[] = {
        {"_Aux_Point", ODM::DbTechnicalPointRefC()},
        {"_Bearing", {0.0, V::VU_Angle}},
        {"_BrngKind", static_cast<unsigned char>(0)},
        {"_DistKind", static_cast<unsigned char>(0)},
        {"_HorizDist", {0.0, V::VU_Length}},
        {"_Aux_Point1", left},
        {"_Aux_Point2", right},
        {"_DistKind1", static_cast<unsigned char>(1)},
        {"_DistKind2", static_cast<unsigned char>(2)},
        {"_HorizDist1", {3.25, V::VU_Length}},
        {"_HorizDist2", {4.5, V::VU_Length}},
        {"_Location", static_cast<unsigned char>(200)},
    };
    // Finds the point again by its id and reads the fields by name, which checks the stored names,
    // types and units apart from the accessor.
    const auto stored = ODM::DbTechnicalPointC::Find(GetJob(), L"3")->GetPointResults().Query().Get();
    for (const auto& [key, value] : expected) {
        V found;
        EXPECT_TRUE(stored->GetGenericResult()->GetField(key, found)) << key;
        EXPECT_EQ(found, value) << key;
    }
}

TEST_F(ItemScreen, TheMeanOfAPointCarriesItsItem)
{
    const auto first = StoreItem(L"1", L"A1", L"Sign");
    // The three entries share one abstract point: the first measurement, its mean and a second
    // measurement.
    const auto mean = ODM::DbTechnicalPointC::Create(GetJob(), first->GetAbstractPoint(), first->GetPosition());
    mean->SetCoordinateClass(SDI::PositionC::CC_Averaged);
    const auto again = ODM::DbTechnicalPointC::Create(GetJob(), first->GetAbstractPoint(), first->GetPosition());
    for (const int task : {TLY::TK_Survey, TLY::TK_Items}) {
        // Opening the dialog is enough to move the id from the first measurement to the mean,
        // whether the point is measured again or the mean itself is edited.
        Edit(task == TLY::TK_Survey ? again : mean, task);
        EXPECT_EQ(GetText(LN_ItemId), "A1");
        EXPECT_EQ(Describe(mean), "A1 Sign");
        EXPECT_EQ(TLY::InventoryModelC::GetItemId(first), StringC());
        Act(R"([["Escape"]])");
        // Puts the id back where it was, so that the second pass starts from the same state.
        ODM::DbTechnicalPointGenResultAccessorC(*first).SetPointAnnotation(2, L"@TLY@A1");
        ODM::DbTechnicalPointGenResultAccessorC(*mean).SetPointAnnotation(2, L"");
    }
}

}  // namespace
