/*
 * Checks the inventory model apart from its list: which rules and data files it accepts, how it
 * judges stored values, counts item ids, writes values as text and brings positions into the grid.
 * Small functions build the rules as XML, and tables of cases pair a file with the message numbers
 * it must cause. Rules are validated before the data file, because its values are judged by the
 * rules the model holds. TakeMessages also empties the list of messages, so a check sees only what
 * came after the one before.
 */
#include "CVT_Converter.h"
#include "ODM_DbApplication.h"
#include "TLY_InventoryTest.h"
#include "TLY_SamePlace.h"
#include "TLY_Tasks.h"

namespace {

using CaseT = std::pair<std::string, std::vector<unsigned>>;  ///< text of a file, messages

class InventoryModel : public InventoryTestC {};

// Wraps codes in the frame of a rules file. The default version 1.1 is accepted, while 1.0 is
// refused with 8409.
std::string MakeRules(const std::string& codes, const char* version = "1.1")
{
    return "<CodeRules version=\"" + std::string(version) + "\"><AttributeRules>" + codes +
           "</AttributeRules></CodeRules>";
}

// The name is plain text ahead of the Display element, so empty rules still give a named
// attribute, only without conditions and filters.
std::string MakeAttribute(const std::string& name, const std::string& rules)
{
    return "<CodeAttribute>" + name + "<Display>" + rules + "</Display></CodeAttribute>";
}

std::string MakePipe(const std::string& name, const std::string& rules)
{
    return MakeRules("<Code>Pipe" + MakeAttribute(name, rules) + "</Code>");
}

// Makes a rule by which an attribute may have a value only while its parent has the given one,
// such as a Depth only for steel.
std::string MakeCondition(const std::string& parent, const std::string& value)
{
    return "<Condition parentName=\"" + parent + "\"><parentConditionList><parentList value=\"" + value +
           "\"/></parentConditionList></Condition>";
}

// Makes a rule that narrows the choices while the parent has parentValue: for steel a Joint can
// only be weld, while clay leaves all its choices open.
std::string MakeFilter(const std::string& parent, const std::string& parentValue, const std::string& value)
{
    return "<Filter parentName=\"" + parent + "\" parentValue=\"" + parentValue +
           "\"><textChoiceList><textList value=\"" + value + "\"/></textChoiceList></Filter>";
}

TEST_F(InventoryModel, RefusesCodeRulesThatDontFit)
{
    // An empty list of messages means that the file is accepted; the other cases expect exactly
    // one number. A parent has to come before the attribute that depends on it: Joint may depend
    // on Material, but Material on Joint, or Joint on itself, gives 8419. The number also tells
    // where an unknown value stands: glue among the filtered choices gives 8416, wood as the
    // parent value of a filter 8421, and wood in a condition 8422.
    const CaseT cases[] = {
        {MakePipe("Joint", MakeCondition("Material", "steel") + MakeFilter("Material", "steel", "weld")), {}},
        {MakeRules("<Code>Sign</Code>"), {}},
        {"<CodeRules version=\"1.1\"><AttributeRules><Code>Pipe", {8400}},
        {"", {8400}},
        {MakeRules("", "1.0"), {8409}},
        {MakeRules("<Code>Sign</Code><Code>Pipe</Code><Code>Sign</Code>"), {8401}},
        {MakeRules("<Code>Pipe<CodeAttribute/></Code>"), {8403}},
        {MakePipe("Joint", MakeCondition("Material", "")), {8404}},
        {MakePipe("Joint", MakeCondition("", "steel")), {8405}},
        {MakePipe("Joint", MakeFilter("Material", "", "weld")), {8406}},
        {MakeRules("<Code>Pipe<CodeAttribute>Note</CodeAttribute><CodeAttribute>Note</CodeAttribute></Code>"), {8411}},
        {MakeRules("<Code>Tree</Code>"), {8412}},
        {MakePipe("Colour", ""), {8413}},
        {MakePipe("Note", MakeCondition("Material", "steel") + MakeCondition("Joint", "weld")), {8414}},
        {MakePipe("Depth", MakeFilter("Material", "steel", "1.0")), {8415}},
        {MakePipe("Joint", MakeFilter("Material", "steel", "glue")), {8416}},
        {MakePipe("Material", MakeCondition("Joint", "weld")), {8419}},
        {MakePipe("Joint", MakeCondition("Joint", "weld")), {8419}},
        {MakeRules("<Code>Pipe" + MakeAttribute("Material", MakeCondition("Joint", "weld")) +
                   MakeAttribute("Joint", MakeCondition("Material", "steel")) + "</Code>"),
         {8419}},  // a circle
        {MakePipe("Note", MakeCondition("Depth", "1.0")), {8420}},
        {MakePipe("Joint", MakeFilter("Material", "wood", "weld")), {8421}},
        {MakePipe("Joint", MakeCondition("Material", "wood")), {8422}},
    };
    m_pModel->m_strLastCodeRulesFile = L"rules";
    for (const auto& [file, messages] : cases) {
        SCOPED_TRACE(file);
        Write("rules.xml", file);
        EXPECT_EQ(m_pModel->ValidateCodeRulesFile(), messages.empty());
        EXPECT_EQ(TakeMessages(), messages);
        // The accepted files hold one code each. A refused file must leave none, not even those of
        // an accepted file before it.
        EXPECT_EQ(m_pModel->GetCodelist()->GetCodes().size(), messages.empty() ? 1U : 0U);
    }
    // Dashes stand for no file at all, which is valid.
    m_pModel->m_strLastCodeRulesFile = L"-----";
    EXPECT_TRUE(m_pModel->ValidateCodeRulesFile());
}

TEST_F(InventoryModel, WritesRulesThatItReads)
{
    Write("rules.xml", MakePipe("Joint", MakeCondition("Material", "steel") + MakeFilter("Material", "steel", "weld")));
    m_pModel->m_strLastCodeRulesFile = L"rules";
    ASSERT_TRUE(m_pModel->ValidateCodeRulesFile() && m_pModel->UpdateCodeRulesFile());
    // The update has written its result under the name Tmp. Reading that file, and not the first
    // one again, shows whether the rules survive the writing.
    m_pModel->m_strLastCodeRulesFile = L"Tmp";
    ASSERT_TRUE(m_pModel->ValidateCodeRulesFile());
    const TLY::AttributeC* joint = m_pModel->GetCodelist()->FindCode(L"Pipe")->FindAttribute(L"Joint");
    // The pointer is used below, so the test has to end here if the attribute is missing.
    ASSERT_NE(joint, nullptr);
    EXPECT_EQ(joint->GetParentConditions().at(0).GetValues(), std::vector<StringC>{L"steel"});
    EXPECT_EQ(joint->GetChoiceListFilters().at(0).GetParentAttributeValue(), StringC(L"steel"));
    EXPECT_EQ(joint->GetChoiceListFilters().at(0).GetValues(), std::vector<StringC>{L"weld"});
}

TEST_F(InventoryModel, TakesOverItsOwnCodeMapping)
{
    // Weld is mapped to Sign for Other and to Pipe for Works, so the result shows which block was
    // read.
    Write("rules.xml",
          R"(<CodeRules version="1.1">
             <CodeMapping applicationName="Other"><Param internalName="Weld" codelistName="Sign"/></CodeMapping>
             <CodeMapping applicationName="Works"><Param internalName="Weld" codelistName="Pipe"/>
               <Param internalName="Unknown" codelistName="Pipe"/></CodeMapping></CodeRules>)");
    m_pModel->m_strLastCodeRulesFile = L"rules";
    TLY::CodeMappingC& mapping = *m_pModel->GetCodeMapping();
    // The number is the key by which the mapping is asked later: 4 for Weld, and 5 for Bend, which
    // starts out with Sign.
    mapping.AddParameter({L"Weld", L"", 4});
    mapping.AddParameter({L"Bend", L"Sign", 5});
    // Finding no block of its own is no error: loading succeeds but takes nothing over.
    EXPECT_TRUE(m_pModel->LoadCodeMappingFromFile());
    EXPECT_FALSE(mapping.IsLoadedFromCodeRulesFile() || mapping.IsDefined(4)) << "belongs to no application";

    mapping.SetApplicationName(L"Works");
    EXPECT_TRUE(m_pModel->LoadCodeMappingFromFile() && mapping.IsLoadedFromCodeRulesFile());
    EXPECT_EQ(mapping.GetCodelistName(4), StringC(L"Pipe"));
    // The block of Works doesn't mention Bend, so the Sign it was added with no longer holds. The
    // parameter Unknown is passed over without a message.
    EXPECT_FALSE(mapping.IsDefined(5));
    EXPECT_TRUE(TakeMessages().empty());
}

TEST_F(InventoryModel, RefusesInventoryDataThatDoesntFit)
{
    // The first line has to give the format and a known version, otherwise the file is refused
    // with 8424. If no code header follows it, the result is 8426, with rows or without.
    const std::string header = "--TLY,1.0\n";
    // After the item id come two choices, a decimal number, a whole number and a text. A Note may
    // have 48 characters but not 49, and a Count of 4006381333931 is too large for 32 bits.
    const std::string pipe = header + "--Pipe,Material,Joint,Depth,Count,Note\n";
    // A decimal comma splits one value in two: in A1,steel,weld,1,50,3,any Depth gets 1, Count 50
    // and Note 3, which leaves the last value without a column, and the row is refused. With
    // 1,50,, the value left over is empty, and the row passes. A2 in the first case has a surplus
    // value too, but no Depth, and passes as well. Values may also be missing at the end of a row.
    // Height is no attribute and gives 8413, but is accepted among the trailing columns of an
    // export.
    const CaseT cases[] = {
        {pipe + "A1,steel,weld,-1.5,-3,any\nA2,,,,,,,surplus\nA3\n--Sign\nS1\n", {}},
        {pipe + "A1,steel,weld,1.5\nA2,steel,weld", {}},
        {pipe + "A1,steel,weld,1.5\nA2,steel,we", {8430}},  // cut in the middle
        {header, {8426}},
        {header + "A1,steel\n", {8426}},
        {header + "--Pi", {8412}},
        {"--TLY,2.0\n--Sign\n", {8424}},
        {"PK\x03\x04", {8424}},
        {header + "--,Material\n", {8423}},
        {header + "--Tree,Height\n", {8412}},
        {header + "--Pipe,Height\n", {8413}},
        {header + "--Pipe,Material,Date,Time,Point id,Easting,Northing,Height\nA1,clay,24.12.2026,10:00,7,1,2,3\n", {}},
        {header + "--Pipe,Note,Longitude,Latitude,Height\nA1,any,9.1,50.2,3\n--Sign,Date,Time\nS1,a,b\n", {}},
        {header + "--Pipe,Date,Time,Material\n", {8413}},  // the export adds nothing before attributes
        {header + "--Sign\nS1\n--Sign\nS2\n", {8435}},
        {pipe + "A1,,,,," + std::string(48, 'x') + "\n", {}},
        {pipe + "A1,,,,," + std::string(49, 'x') + "\n", {8429}},
        {pipe + "A1,wood\n", {8430}},
        {pipe + "A1,,,,1.5\n", {8431}},
        {pipe + "A1,,,,-2147483647\n", {}},
        {pipe + "A1,,,,4006381333931\n", {8431}},  // would be stored as another number
        {pipe + "A1,,,1.5.1\n", {8432}},
        {pipe + "A1,steel,weld,1,50,3,any\n", {8432}},  // a decimal comma
        {header + "--Pipe,Depth\nA1,1,50,\n", {8432}},
        {pipe + "A1,steel,weld,1,50,,\n", {}},
        {pipe + "A1,,weld\n", {8433}},
        {pipe + "A1,steel,sleeve\n", {8434}},
        {pipe + "A1,clay,sleeve\n", {}},
        {header + "--Pipe,Grade\nA1,100\nA2,12.50\nA3,0.1\n", {}},  // as spreadsheets write them
        {header + "--Pipe,Grade\nA1,100x\n", {8430}},
    };
    // Choices of a real attribute are compared as numbers, so 100 and 12.50 match 100.0 and 12.5.
    // The whole text has to be a number, though: 100x must not pass as 100.
    AddAttribute(L"Grade", API::VT_Real, {0.1, 12.5, 100.0});
    // Because of this filter steel with sleeve gives 8434, while clay with sleeve passes. A Joint
    // without a Material gives 8433.
    Write("rules.xml", MakePipe("Joint", MakeFilter("Material", "steel", "weld")));
    m_pModel->m_strLastCodeRulesFile = L"rules";
    ASSERT_TRUE(m_pModel->ValidateCodeRulesFile());
    m_pModel->m_strLastInventoryDataFile = L"items";
    for (const auto& [file, messages] : cases) {
        SCOPED_TRACE(file);
        // Written as Items.Tly but asked for as items: neither the case nor the missing extension
        // may keep the file from being found.
        Write("Items.Tly", file);
        EXPECT_EQ(m_pModel->ValidateInventoryDataFile(), messages.empty());
        EXPECT_EQ(TakeMessages(), messages);
        // A refusal must not leave the data of an accepted file before it.
        EXPECT_EQ(m_pModel->GetInventoryDataCodelist() != nullptr, messages.empty());
    }
}

TEST_F(InventoryModel, GoesOnWithoutFilesWhoseCardIsOut)
{
    m_pModel->m_strLastCodeRulesFile = L"rules";
    m_pModel->m_strLastInventoryDataFile = L"items";
    // Neither file was written, so both checks ask whether to go on. An answer serves for one
    // question only and is queued again for the second.
    for (const int answer : {GUI::MessageDialogC::MBR_No, GUI::MessageDialogC::MBR_Yes}) {
        const bool goesOn = answer == GUI::MessageDialogC::MBR_Yes;
        GUI::ScreenC::Instance()->AnswerNext(answer);
        EXPECT_EQ(m_pModel->ValidateCodeRulesFile(), goesOn);
        GUI::ScreenC::Instance()->AnswerNext(answer);
        EXPECT_EQ(m_pModel->ValidateInventoryDataFile(), goesOn);
        EXPECT_EQ(TakeMessages(), (std::vector{8463U, 8463U}));
    }
    // The names stay after either answer, so nobody has to choose the files anew.
    EXPECT_EQ(m_pModel->m_strLastCodeRulesFile, StringC(L"rules"));
    EXPECT_EQ(m_pModel->m_strLastInventoryDataFile, StringC(L"items"));
}

TEST_F(InventoryModel, JudgesStoredValuesByTheRules)
{
    Write("rules.xml", MakeRules("<Code>Pipe" + MakeAttribute("Joint", MakeFilter("Material", "steel", "weld")) +
                                 MakeAttribute("Depth", MakeCondition("Material", "steel")) + "</Code>"));
    m_pModel->m_strLastCodeRulesFile = L"rules";
    ASSERT_TRUE(m_pModel->ValidateCodeRulesFile());
    // The values are Material, Joint and Depth, and the last ones may be missing. Clay with sleeve
    // fits, since the filter is for steel only; with a depth of 1.5 it fails, since Depth needs
    // steel.
    const std::pair<std::vector<ODM::DbVariantC>, bool> cases[] = {
        {{L"steel", L"weld", 1.5}, true}, {{L"steel", L"sleeve"}, false},
        {{L"clay", L"sleeve"}, true},     {{L"clay", L"sleeve", 1.5}, false},  // has no depth
        {{L"", L"sleeve"}, true},         {{L"clay", L"", 1.5}, false},        // an empty value doesn't end the check
    };
    for (int i = 0; const auto& [values, fit] : cases) {
        // Counting up here gives each case a point id of its own, 1 to 6, and a failure below
        // names the same number.
        const auto point = StoreItem(StringC(std::to_string(++i)), L"", L"Pipe", values);
        const auto instance = point->GetCodeInstances().Query().Get();
        EXPECT_EQ(m_pModel->ValidateCodeAttributeValues(instance, m_pModel->GetCodelist()->FindCode(L"Pipe")), fit)
            << i;
    }
}

/// Somebody measures lamps while the crew of the pipeline measures welds.
TEST_F(InventoryModel, CountsOnFromItemsOfItsOwn)
{
    // It only has to differ from the id of the model's own application.
    constexpr int otherApplication = 16021;
    m_pModel->m_eItemIdIncrement = TLY::II_Up;
    const auto store = [](const StringC& pointId, const StringC& itemId, int application) {
        const auto point = StoreItem(pointId, itemId);
        point->SetApplication(ODM::DbApplicationC::Create(GetJob(), L"Survey", 1, application));
        return point;
    };
    store(L"P1", L"L1", m_pModel->GetApplicationId());
    const auto weld = store(L"P2", L"W1", otherApplication);
    // W1 was stored last, but by another application, so counting goes on from L1 and not to W2.
    EXPECT_EQ(m_pModel->GenerateItemId(), StringC(L"L2"));
    // The batch point is made from the weld and gets its item id directly in annotation 2. If it
    // counted as an item of the model's own, the next id would be J2.
    const auto joint = TLY::CreateBatchPoint(weld, L"P3");
    ODM::DbTechnicalPointGenResultAccessorC(joint).SetPointAnnotation(
        2, TLY::InventoryModelC::GetAnnotation(L"J1").c_str());
    EXPECT_EQ(m_pModel->GenerateItemId(), StringC(L"L2")) << "at the place of a weld";
}

TEST_F(InventoryModel, FindsItemsAndCountsOn)
{
    EXPECT_TRUE(m_pModel->GenerateItemId().IsEmpty()) << "ids are typed";
    m_pModel->m_eItemIdIncrement = TLY::II_Up;
    // Counting needs an item to start from, and the job has none yet.
    EXPECT_TRUE(m_pModel->GenerateItemId().IsEmpty());
    EXPECT_TRUE(TakeMessages().empty()) << "the first one is typed";

    const auto point = StoreItem(L"P1", L"A08");
    StoreItem(L"P2", L"A09");
    StorePoint(L"P3");
    EXPECT_EQ(m_pModel->GetItem(L"A08"), point);
    EXPECT_EQ(m_pModel->GetItem(L" a08 "), point) << "the same item";
    // Counting starts from the item stored last, A09, and carries over into the leading zero, so
    // the id keeps its width.
    EXPECT_EQ(m_pModel->GenerateItemId(), StringC(L"A10"));
    EXPECT_EQ(m_pModel->GenerateItemId(), StringC(L"A10")) << "nothing was stored meanwhile";
    // A07 is now the item stored last. Upwards A08 and A09 are taken, which leads to A10 again;
    // downwards A06 is free at once.
    StoreItem(L"P4", L"A07");
    EXPECT_EQ(m_pModel->GenerateItemId(), StringC(L"A10")) << "the next two have their points";
    m_pModel->m_eItemIdIncrement = TLY::II_Down;
    EXPECT_EQ(m_pModel->GenerateItemId(), StringC(L"A06"));
    // There is no number at the end of this id to count from, so the result is empty, this time
    // with a message.
    StoreItem(L"P5", L"B-");
    EXPECT_TRUE(m_pModel->GenerateItemId().IsEmpty());
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8443});

    Write("items.tly", "--TLY,1.0\n--Pipe,Material\nF1,clay\n");
    m_pModel->m_strLastInventoryDataFile = L"items";
    ASSERT_TRUE(m_pModel->ValidateInventoryDataFile());
    // An id exists if it is in the job or in the data file; an empty one does not exist.
    EXPECT_TRUE(m_pModel->IsItemIdExist(L"A09") && m_pModel->IsItemIdExist(L"F1"));
    EXPECT_FALSE(m_pModel->IsItemIdExist(L"F2") || m_pModel->IsItemIdExist(L""));
}

TEST_F(InventoryModel, AsksBeforeAPointThatCarriesAnItem)
{
    StoreItem(L"P1", L"A8");
    StorePoint(L"P2");
    // P2 carries no item and P9 is not in the job, so neither leads to a question.
    EXPECT_TRUE(m_pModel->CheckDuplicatePointID(L"P2") && m_pModel->CheckDuplicatePointID(L"P9"));
    EXPECT_TRUE(TakeMessages().empty());
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    // The check runs before the flag is read, as || goes from left to right. After No both have to
    // be false, after Yes both true.
    EXPECT_FALSE(m_pModel->CheckDuplicatePointID(L"P1") || m_pModel->m_bItemIdTakenOver);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    EXPECT_TRUE(m_pModel->CheckDuplicatePointID(L"P1") && m_pModel->m_bItemIdTakenOver);
}

TEST_F(InventoryModel, WritesNumbersAsTheyAreRead)
{
    // Real numbers keep at least one decimal, which tells 3.0 from a whole number such as 10. Text
    // keeps its trailing space, and an empty variant gives dashes.
    const std::pair<ODM::DbVariantC, const char*> cases[] = {
        {12.5, "12.5"}, {3.0, "3.0"}, {-0.25, "-0.25"}, {10, "10"}, {L"a ", "a "}, {100.0, "100.0"}, {{}, "-----"}};
    for (const auto& [value, text] : cases) {
        EXPECT_EQ(TLY::InventoryModelC::GetVariantString(value), StringC(text));
    }
}

TEST_F(InventoryModel, TellsWhyAPositionHasNoPlaceInTheGrid)
{
    using SDI::CrsC;
    SDI::PositionC equator;  // on the central meridian of zone 32
    equator.SetCRS(CrsC(CrsC::CS_Geodetic, CrsC::GD_WGS84, CrsC::HK_Ellipsoidal));
    // Latitude and longitude are in radians. The central meridian of zone 32 lies at 32 * 6 - 183
    // = 9 degrees.
    equator.SetCoordinates(SDI::CoordinatePointC(0.0, 9.0 * std::numbers::pi / 180.0, 100.0));
    SDI::PositionC position = equator;
    // Both ways are tried, since || goes on after a false, yet together they may give only one
    // message.
    EXPECT_FALSE(m_pModel->TransformToLocalGrid(position) || m_pModel->GetGridConverter()->ToLocalGrid(position));
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{1694}) << "the job has no coordinate system";
    // With true as the second argument the failure is thrown instead of returned.
    EXPECT_THROW(m_pModel->TransformToLocalGrid(position, true), CVT::ErrorC);
    // A position without coordinates fails as well, but this is not worth a message.
    SDI::PositionC nowhere;
    EXPECT_FALSE(m_pModel->TransformToLocalGrid(nowhere));
    EXPECT_TRUE(TakeMessages().empty());

    CVT::CoordinateSystemC utm(1);
    utm.SetEllipsoid(L"WGS84", 6378137.0, 1.0 / 298.257223563);
    CVT::ProjectionC projection;
    projection.kind = CVT::ProjectionC::PK_Utm;
    projection.zoneNumber = 32;
    utm.SetProjection(projection);
    CVT::SetActiveSystem(&utm);
    EXPECT_TRUE(m_pModel->TransformToLocalGrid(position));
    // On the equator and the central meridian only the false origin of UTM is left: 500000 m east
    // and 0 m north.
    EXPECT_NEAR(position.GetEasting(), 500000.0, 1e-4);
    EXPECT_NEAR(position.GetNorthing(), 0.0, 1e-4);
    EXPECT_TRUE(m_pModel->GetGridConverter()->ToLocalGrid(equator));
    EXPECT_EQ(equator, position);
    // The active system was set through a pointer to utm, a local variable, so it is taken back
    // before the test ends.
    CVT::SetActiveSystem(nullptr);
}

TEST_F(InventoryModel, RemembersTheTask)
{
    // Items comes first, so the second pass has to change the task that the first one left.
    for (const auto& [choice, task] : {std::pair("#2", TLY::TK_Items), std::pair("#1", TLY::TK_Survey)}) {
        Run(new TLY::TasksControllerC(m_pModel));
        Act(std::string(R"([["Toggle", ")") + choice + R"("], ["Key", 0]])");
        EXPECT_EQ(m_pModel->m_eTask, task);
        // The screen is closed before the next pass runs a new controller on the same model.
        End();
    }
}

}  // namespace
