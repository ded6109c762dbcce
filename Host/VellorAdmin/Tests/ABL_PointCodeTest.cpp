/*
 * Exercises how a point gets a code and attribute values, from parsing a text up to whole dialogs.
 * The first tests call StorePointCode and CodeAttributeLineC directly; the screen tests run a
 * controller, feed it key strokes as JSON through Act, and read back either field texts or the
 * values stored in the job. On those screens the attribute lines are fields 1, 2 and 3 in the
 * order in which the attributes were created, and field 104 takes the code. Codes and their
 * attributes are therefore created before the screen runs, and Key 0 has to come before the job is
 * read.
 */
#include "ABL_CodeAttributeLine.h"
#include "ABL_CodeControllerConfig.h"
#include "ABL_PointCode.h"
#include "ABL_PointCodeController.h"
#include "ABL_PointCodeDialog.h"
#include "GUI_ComboBoxCtrl.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeGroup.h"
#include "TST_Screen.h"

namespace ABL {
namespace {

using AttributeT = ODM::DbCodeAttributeDescriptorC;

TEST(AttributeValueTest, ShowsValues)
{
    // The type decides the text: 0.0 is a double and shows "0.0", while 42 is an integer and shows
    // "42". The last pair holds the null variant, which shows as five hyphens.
    const std::pair<ODM::DbVariantC, const char*> cases[] = {{0.0, "0.0"},           {100.0, "100.0"}, {-0.25, "-0.25"},
                                                             {0.123456, "0.123456"}, {42, "42"},       {L"Oak", "Oak"},
                                                             {{}, "-----"}};
    for (const auto& [value, text] : cases) {
        EXPECT_EQ(FormatAttributeValue(value), StringC(text));
        // The way back needs the type as well, since a text alone doesn't say which kind of
        // variant it was. With the type of the null variant, the hyphens become null again.
        EXPECT_EQ(ParseAttributeValue(text, value.GetValueType()), value);
    }
}

class PointCodeTest : public TST::JobTestC {};

TEST_F(PointCodeTest, ChangesAValueOrTheCode)
{
    const auto pipe = ODM::DbCodeDescriptorC::Create(GetJob(), L"PIPE", ODM::DbCodeGroupC::Create(GetJob(), L"Lines"));
    const auto width = AttributeT::Create(pipe, L"Width", ODM::DbVariantC::VT_Long);
    const auto point = StorePoint("1");

    StorePointCode(point, "PIPE", {{width, 200}});
    const unsigned first = GetPointCode(point)->GetUniqueId();
    StorePointCode(point, "PIPE", {{width, {}}});
    // The same id means that the code record was changed in place and not replaced by a new one.
    EXPECT_EQ(GetPointCode(point)->GetUniqueId(), first);
    // Whether an emptied attribute keeps an instance or has none is left open here; a leftover 200
    // would fail.
    for (const auto& instance : GetPointCode(point)->GetAttributeInstances()) {
        EXPECT_TRUE(instance->GetValue().IsNull());
    }
    // Storing an empty value must not leave the attribute marked as having a last value.
    EXPECT_EQ(width->GetStatus() & AttributeT::CAS_HasLastValue, 0U);

    // No descriptor "CABLE" was created above, so storing it has to make one, and that one must
    // land in the group "Lines".
    StorePointCode(point, "CABLE", {});
    EXPECT_EQ(GetPointCode(point)->GetCode()->GetGroup()->GetName(), StringC("Lines"));
    // An empty code name takes the code off the point.
    StorePointCode(point, "", {});
    EXPECT_TRUE(GetPointCode(point).IsNull());
}

TEST_F(PointCodeTest, ChoicesDependOnAnotherAttribute)
{
    const auto pipe = ODM::DbCodeDescriptorC::Create(GetJob(), L"PIPE", ODM::DbCodeGroupC::Create(GetJob(), L"Lines"));
    const auto width = AttributeT::Create(pipe, L"Width", ODM::DbVariantC::VT_Long);
    width->SetChoices({100, 200, 300});
    width->SetStatus(AttributeT::CAS_HasChoiceList, 0);

    CodeAttributeLineC line(width, 200);
    // The choices are texts but the value is a number, so "200" has to be matched with 200 for the
    // value to survive.
    line.SetChoices({"200", "300"});
    EXPECT_EQ(line.GetAttributeValue(), ODM::DbVariantC(200));
    // 200 is not among the new choices and is dropped. An empty line counts as missing only once
    // it is mandatory, which the last checks show on the same empty line.
    line.SetChoices({"100"});
    EXPECT_TRUE(line.GetAttributeValue().IsNull());
    EXPECT_FALSE(line.IsMissing());
    line.SetMandatory(true);
    EXPECT_TRUE(line.IsMissing());
}

TEST_F(PointCodeTest, AFixedAttributeHasItsDefaultOrKeepsItsValue)
{
    const auto pipe = ODM::DbCodeDescriptorC::Create(GetJob(), L"PIPE", ODM::DbCodeGroupC::Create(GetJob(), L"Lines"));
    // Pairs of the default and the value expected for a line that comes with "Ours". A text as
    // default wins; null, or the number 7 for an attribute of texts, is no usable default, and
    // "Ours" stays.
    const std::pair<ODM::DbVariantC, const wchar_t*> cases[] = {{L"Works", L"Works"}, {{}, L"Ours"}, {7, L"Ours"}};
    for (const auto& [preset, shown] : cases) {
        const auto owner = AttributeT::Create(pipe, L"Owner", ODM::DbVariantC::VT_WString);
        owner->SetStatus(AttributeT::CAS_Fixed | AttributeT::CAS_HasDefault, 0);
        owner->SetDefaultValue(preset);
        EXPECT_EQ(CodeAttributeLineC(owner, L"Ours").GetAttributeValue(), ODM::DbVariantC(shown));
    }
}

/// The diameters of a pipe depend on its material, and only a pipe of steel has a coating.
class PipeDialogC : public PointCodeDialogC {
public:
    using PointCodeDialogC::PointCodeDialogC;

protected:
    // Returns whether the line is shown. The material is read from the front line, so "Material"
    // must be the first attribute created. While it is empty, the pipe counts as not of steel.
    bool AdaptAttribute(CodeAttributeLineC& line) override
    {
        const bool isSteel = GetAttributeLines().front()->GetAttributeValue() == ODM::DbVariantC(L"Steel");
        if (line.GetLabel() == StringC("Diameter")) {
            // "100" is in both lists and outlasts a change of material; "80" goes with steel
            // alone, and "150" with the other materials.
            line.SetChoices(isSteel ? std::vector<StringC>{"80", "100"} : std::vector<StringC>{"100", "150"});
        }
        return isSteel || line.GetLabel() != StringC("Coating");
    }
};

class PointCodeScreenTest : public TST::ScreenTestC {
protected:
    // Joins the stored values in the order of their instances, each followed by a blank, which is
    // why the expected texts end with one. The point must exist and have a code, as both are used
    // without a check.
    static StringC GetValues(const char* point)
    {
        StringC values;
        for (const auto& value : GetPointCode(ODM::DbTechnicalPointC::Find(GetJob(), point))->GetAttributeInstances()) {
            values = values + FormatAttributeValue(value->GetValue()) + " ";
        }
        return values;
    }
};

TEST_F(PointCodeScreenTest, AttributesDependOnEachOther)
{
    const auto pipe = ODM::DbCodeDescriptorC::Create(GetJob(), L"PIPE", ODM::DbCodeGroupC::Create(GetJob(), L"Lines"));
    // The order of the calls decides the field numbers: Material becomes 1, Diameter 2 and Coating
    // 3.
    const auto add = [&](const wchar_t* name, int type, const std::vector<ODM::DbVariantC>& choices) {
        const auto attribute = AttributeT::Create(pipe, name, type);
        attribute->SetChoices(choices);
        attribute->SetStatus(AttributeT::CAS_HasChoiceList | AttributeT::CAS_Mandatory, 0);
    };
    add(L"Material", ODM::DbVariantC::VT_WString, {L"Steel", L"Clay"});
    add(L"Diameter", ODM::DbVariantC::VT_Long, {80, 100, 150});
    add(L"Coating", ODM::DbVariantC::VT_WString, {L"Zinc", L"Tar"});
    StringC lastCode = "PIPE";

    Run(new PointCodeControllerC(new PipeDialogC("Code", StorePoint("1"), lastCode)));
    // No material is chosen yet, so AdaptAttribute returns false for the coating.
    EXPECT_EQ(GetText(3), "hidden");
    // 80 fits steel but not clay, whose choices are 100 and 150, so the last step empties the
    // diameter.
    Act(R"([["Choose", 1, "Steel"], ["Choose", 2, "80"], ["Choose", 3, "Tar"], ["Choose", 1, "Clay"]])");
    EXPECT_EQ(GetText(2), "-----") << "clay has no such diameter";
    EXPECT_EQ(GetText(3), "hidden");
    // Going back to steel must restore both values, so what the change to clay took off the lines
    // may not be forgotten.
    Act(R"([["Choose", 1, "Steel"]])");
    EXPECT_EQ(GetText(2), "80") << "it was steel after all";
    EXPECT_EQ(GetText(3), "Tar");
    // The diameter is empty again and mandatory: Key 0 brings one message instead of storing.
    Act(R"([["Choose", 1, "Clay"], ["Key", 0]])");
    EXPECT_EQ(TakeMessages().size(), 1U);
    // The coating is mandatory, too, but a hidden line doesn't hold up the store and is written as
    // empty.
    Act(R"([["Choose", 2, "150"], ["Key", 0]])");
    EXPECT_EQ(GetValues("1"), StringC("Clay 150 ----- "));

    // The last values come in their order, as the first decides what the others may be.
    Run(new PointCodeControllerC(new PipeDialogC("Code", StorePoint("2"), lastCode)));
    // Key 3 fills in the last values, here those just stored for point 1.
    Act(R"([["Key", 3], ["Key", 0]])");
    EXPECT_EQ(GetValues("2"), StringC("Clay 150 ----- "));
}

TEST_F(PointCodeScreenTest, WhoTakesTheWrongCodeFindsHisValuesWithTheRightOne)
{
    const auto group = ODM::DbCodeGroupC::Create(GetJob(), L"G");
    const auto tree = ODM::DbCodeDescriptorC::Create(GetJob(), L"TREE", group);
    AttributeT::Create(tree, L"Kind", ODM::DbVariantC::VT_WString);
    AttributeT::Create(tree, L"Planted", ODM::DbVariantC::VT_Long);
    AttributeT::Create(ODM::DbCodeDescriptorC::Create(GetJob(), L"HEDGE", group), L"Kind", ODM::DbVariantC::VT_WString);
    const auto point = StorePoint("1");
    StorePointCode(point, "TREE", {{tree->GetAttributeDescriptors()[0], L"Oak"}});
    StringC lastCode;
    Run(new PointCodeControllerC(new PointCodeDialogC("Code", point, lastCode)));
    // The kind of the tree is emptied and a year typed before the code changes, so the dialog has
    // unsaved values of TREE to keep.
    Act(R"([["Enter", 1, ""], ["Enter", 2, "1990"], ["Enter", 104, "HEDGE"]])");
    EXPECT_EQ(GetText(1), "") << "that one has a kind of its own";
    // "Beech" belongs to the Kind of HEDGE, another descriptor of the same name. Back at TREE, its
    // own Kind is still empty and 1990 is still there.
    Act(R"([["Enter", 1, "Beech"], ["Enter", 104, "TREE"], ["Key", 0]])");
    EXPECT_EQ(GetValues("1"), "----- 1990 ");

    CodeControllerConfigC page;
    Run(page.CreatePage(nullptr, point));
    // Going to another code and back ends at what is stored, so the page must not count as
    // changed.
    Act(R"([["Choose", 104, "HEDGE"], ["Choose", 104, "TREE"]])");
    EXPECT_EQ(GetText(2), "1990");
    EXPECT_FALSE(page.IsChanged());
    // Both codes are stored through one page, so Store must leave it usable for the next change.
    for (const char* const code : {"HEDGE", "TREE"}) {
        Act(std::string(R"([["Choose", 104, ")") + code + R"("]])");
        page.Store(point);
        EXPECT_EQ(GetPointCode(point)->GetCode()->GetName(), StringC(code)) << "the page may stay open";
    }
}

TEST_F(PointCodeScreenTest, AsksOnlyForWhatIsNotStored)
{
    const auto group = ODM::DbCodeGroupC::Create(GetJob(), L"G");
    ODM::DbCodeDescriptorC::Create(GetJob(), L"HEDGE", group);
    const auto tree = ODM::DbCodeDescriptorC::Create(GetJob(), L"TREE", group);
    const auto kind = AttributeT::Create(tree, L"Kind", ODM::DbVariantC::VT_WString);
    kind->SetDefaultValue(L"Oak");
    kind->SetStatus(AttributeT::CAS_HasDefault, 0);
    const auto point = StorePoint("1");
    StorePointCode(point, "TREE", {{kind, L"Oak"}});
    // Each row holds the steps before Escape and whether leaving then asks. What counts is the
    // state at the end: "Ash" put back to "Oak" asks nothing, while "Ash" that survives the detour
    // over HEDGE does. Key 4 leads back to "Oak", which is both the default and the stored value.
    const std::pair<const char*, bool> cases[] = {
        {R"(["Key", 4])", false},
        {R"(["Enter", 1, "Ash"], ["Key", 4])", false},
        {R"(["Enter", 1, "Ash"], ["Enter", 1, "Oak"], ["Enter", 104, "HEDGE"], ["Enter", 104, "TREE"])", false},
        {R"(["Enter", 1, "Ash"], ["Enter", 104, "HEDGE"], ["Enter", 104, "TREE"])", true},
        {R"(["Enter", 104, "HEDGE"])", true},
    };
    for (const auto& [turns, isAsked] : cases) {
        SCOPED_TRACE(turns);
        StringC lastCode;
        Run(new PointCodeControllerC(new PointCodeDialogC("Code", point, lastCode)));
        // Clears what earlier turns left, so that the count below belongs to this turn.
        TakeMessages();
        if (isAsked) {
            // The answer has to wait before Act, because the question comes up while Act is
            // running.
            GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        }
        Act(std::string("[") + turns + R"(, ["Escape"]])");
        EXPECT_EQ(TakeMessages().size(), isAsked ? 1U : 0U);
    }
}

TEST_F(PointCodeScreenTest, AWholeNumberThatTheJobCannotKeepIsRefused)
{
    // A VT_Long has 32 bits. This number has 13 digits and gives null rather than a truncated
    // value.
    EXPECT_TRUE(ParseAttributeValue("4006381333931", ODM::DbVariantC::VT_Long).IsNull());
    const auto tree = ODM::DbCodeDescriptorC::Create(GetJob(), L"TREE", ODM::DbCodeGroupC::Create(GetJob(), L"G"));
    AttributeT::Create(tree, L"Planted", ODM::DbVariantC::VT_Long);
    StringC lastCode = "TREE";
    Run(new PointCodeControllerC(new PointCodeDialogC("Code", StorePoint("1"), lastCode)));
    // 2147483647 is the largest signed 32-bit number; one more must be refused, and the largest
    // itself is stored.
    ActRefused(R"([["Enter", 1, "2147483648"]])");
    Act(R"([["Enter", 1, "2147483647"], ["Key", 0]])");
    EXPECT_EQ(GetValues("1"), "2147483647 ");
}

/// The page of screens that store points themselves has the same lines.
TEST_F(PointCodeScreenTest, EveryPageForCodesOffersTheChoices)
{
    const auto lamp = ODM::DbCodeDescriptorC::Create(GetJob(), L"LAMP", ODM::DbCodeGroupC::Create(GetJob(), L"G"));
    const auto pole = AttributeT::Create(lamp, L"Pole", ODM::DbVariantC::VT_WString);
    pole->SetChoices({L"Wood", L"Steel"});
    pole->SetDefaultValue(L"Wood");
    pole->SetStatus(AttributeT::CAS_HasChoiceList, 0);
    CodeControllerConfigC page;
    // The page gets no point: it collects code and values first, and the point follows in Store.
    Run(page.CreatePage(nullptr, {}));
    // An unknown code stays as it was typed, in either case. "lamp" matches the existing code
    // regardless of case and takes over its spelling.
    for (const auto& [typed, shown] : {std::pair("oak", "oak"), {"OAK", "OAK"}, {"lamp", "LAMP"}}) {
        Act(std::string(R"([["Enter", 104, ")") + typed + R"("]])");
        EXPECT_EQ(GetText(104), shown);
    }
    EXPECT_EQ(GetText(1), "Wood") << "or each point would have to get it by hand";
    ActRefused(R"([["Choose", 1, "banana"]])");
    Act(R"([["Choose", 1, "Steel"]])");
    const auto point = StorePoint("1");
    // CheckAndStore takes no point and has to accept the entries before Store writes them to one.
    EXPECT_TRUE(page.CheckAndStore() && page.Store(point));
    EXPECT_EQ(GetValues("1"), "Steel ");
}

TEST_F(PointCodeScreenTest, ThePageOpensWhereAValueIsMissing)
{
    const auto tree = ODM::DbCodeDescriptorC::Create(GetJob(), L"TREE", ODM::DbCodeGroupC::Create(GetJob(), L"G"));
    AttributeT::Create(tree, L"Kind", ODM::DbVariantC::VT_WString);
    AttributeT::Create(tree, L"Planted", ODM::DbVariantC::VT_Long)->SetStatus(AttributeT::CAS_Mandatory, 0);
    CodeControllerConfigC page;
    GUI::ControllerC* const screen = page.CreatePage(nullptr, {});
    page.SetCode("TREE");
    // The check fails before the page is ever shown, and the page has to remember where. Kind may
    // stay empty, so the focus belongs on field 2, Planted.
    EXPECT_FALSE(page.CheckAndStore());
    Run(screen);
    EXPECT_TRUE(screen->GetDialog(1)->GetCtrl(2)->HasFocus());
}

TEST_F(PointCodeScreenTest, LastValuesLeaveAFixedAttributeAsItIs)
{
    const auto pipe = ODM::DbCodeDescriptorC::Create(GetJob(), L"PIPE", ODM::DbCodeGroupC::Create(GetJob(), L"Lines"));
    const auto owner = AttributeT::Create(pipe, L"Owner", ODM::DbVariantC::VT_WString);
    owner->SetLastValue(L"Works");
    owner->SetDefaultValue(L"Ours");
    owner->SetStatus(AttributeT::CAS_Fixed | AttributeT::CAS_HasDefault | AttributeT::CAS_HasLastValue, 0);
    StringC lastCode = "PIPE";
    Run(new PointCodeControllerC(new PointCodeDialogC("Code", StorePoint("1"), lastCode)));
    // Key 3 would bring "Works", the last value, but a fixed attribute keeps its default.
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetText(1), "Ours");
}

}  // namespace
}  // namespace ABL
