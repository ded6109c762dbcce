#include "ABL_CodeAttributeLine.h"
#include "ABL_PointCode.h"
#include "GUI_ComboBoxCtrl.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeGroup.h"
#include "TST_Job.h"

namespace ABL {
namespace {

using AttributeT = ODM::DbCodeAttributeDescriptorC;

TEST(AttributeValueTest, ShowsValues)
{
    const std::pair<ODM::DbVariantC, const char*> cases[] = {{0.0, "0.0"},           {100.0, "100.0"}, {-0.25, "-0.25"},
                                                             {0.123456, "0.123456"}, {42, "42"},       {L"Oak", "Oak"},
                                                             {{}, "-----"}};
    for (const auto& [value, text] : cases) {
        EXPECT_EQ(FormatAttributeValue(value), StringC(text));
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
    EXPECT_EQ(GetPointCode(point)->GetUniqueId(), first);
    for (const auto& instance : GetPointCode(point)->GetAttributeInstances()) {
        EXPECT_TRUE(instance->GetValue().IsNull());
    }
    EXPECT_EQ(width->GetStatus() & AttributeT::CAS_HasLastValue, 0U);

    StorePointCode(point, "CABLE", {});
    EXPECT_EQ(GetPointCode(point)->GetCode()->GetGroup()->GetName(), StringC("Lines"));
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
    line.SetChoices({"200", "300"});
    EXPECT_EQ(line.GetAttributeValue(), ODM::DbVariantC(200));
    line.SetChoices({"100"});
    EXPECT_TRUE(line.GetAttributeValue().IsNull());
    EXPECT_FALSE(line.IsMissing());
    line.SetMandatory(true);
    EXPECT_TRUE(line.IsMissing());
}

}  // namespace
}  // namespace ABL
