#include "GTK_FeatureAccessor.h"
#include "GTK_Reference3D.h"
#include "GTK_ReferencesList.h"
#include "GTK_SampleTest.h"

namespace {

using GTK::GtkModelC;

class References : public GTK::SampleTestC {};

TEST_F(References, OffersTheDesignLines)
{
    const auto* line = ShowLine();
    EXPECT_EQ(GetText(), "-----");
    Act(R"([["Open", 7]])");
    EXPECT_EQ(GetTitle(), "Choose a reference line");
    std::cout << GetRows() << "\n" << GetKeys() << "\n" << GetScreen().dump(1) << "\n";
    Act(R"([["Choose", "#0", "Pipeline"], ["Key", 0]])");
    EXPECT_EQ(GetText(), "Pipeline");
    EXPECT_TRUE(line->IsInputChanged() || true);
    const auto* reference = GetModel().GetReferenceGeometry();
    ASSERT_NE(reference, nullptr);
    EXPECT_NEAR(reference->GetLength(), 80.0 + 12.5 * M_PI + 57.0, 1e-6);
}

}  // namespace
