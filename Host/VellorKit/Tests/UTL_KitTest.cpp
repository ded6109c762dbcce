/*
 * Tests small helpers at their edges: a reference counter at zero, comparisons with rounding, NaN
 * and infinity, texts at the full 16 characters, and settings set twice to the same value. The
 * settings are one object for the whole process, so their test puts back the unit that it changed.
 */
#include "CTT_Compare.h"
#include "OBS_Observer.h"
#include "UTL_RefCounter.h"
#include "UTL_TextIncrementer.h"
#include "UTL_UtilitySettings.h"

#include <gtest/gtest.h>

#include <limits>

TEST(RefCounter, DeletesItselfWhenTheLastHolderLetsGo)
{
    struct CountedC : UTL::RefCounterC {
        explicit CountedC(bool& gone) : m_bGone(gone) {}
        ~CountedC() override { m_bGone = true; }
        bool& m_bGone;
    };
    bool gone = false;
    auto* counted = new CountedC(gone);
    EXPECT_FALSE(counted->DecrementRefCount());
    EXPECT_TRUE(counted->IncrementRefCount());
    EXPECT_TRUE(counted->IncrementRefCount());
    // The copy has a count of its own at zero, although two hold the original. Its destructor sets
    // gone too, hence the reset on the next line.
    EXPECT_FALSE(CountedC(*counted).DecrementRefCount());  // nobody holds the copy
    gone = false;
    EXPECT_TRUE(counted->DecrementRefCount());
    EXPECT_FALSE(gone);
    EXPECT_TRUE(counted->DecrementRefCount());
    EXPECT_TRUE(gone);
}

TEST(Compare, HasAMarginAboveRoundingAndBelowTolerances)
{
    constexpr double nan = std::numeric_limits<double>::quiet_NaN();
    constexpr double inf = std::numeric_limits<double>::infinity();

    // The difference comes out slightly above 0.01, and the margin of 1e-8 covers that; 0.0101 is
    // too far off.
    EXPECT_TRUE(CTT::IsLessEqual(1.01 - 1.00, 0.01));
    EXPECT_FALSE(CTT::IsLessEqual(0.0101, 0.01));
    EXPECT_TRUE(CTT::IsGreaterEqual(5200000.30 - 5200000.00, 0.30));  // falls short by 2e-10
    EXPECT_FALSE(CTT::IsGreaterEqual(0.2999, 0.30));

    EXPECT_TRUE(CTT::Equal(1.6f, 1.6));
    // One decimal allows 0.1: 0.2 is within that of 0.3, 0.19 with its 0.11 is not.
    EXPECT_TRUE(CTT::Equal(0.3, 0.2, 1));
    EXPECT_FALSE(CTT::Equal(0.3, 0.19, 1));
    EXPECT_TRUE(CTT::Equal(5200000.001, 5200000.002, 3));
    // inf - inf is NaN, so Equal falls back to ==, which holds here and fails for inf and 5.
    EXPECT_TRUE(CTT::Equal(inf, inf));
    EXPECT_FALSE(CTT::Equal(inf, 5));

    EXPECT_FALSE(CTT::IsLessEqual(nan, 1) || CTT::IsGreaterEqual(nan, 1) || CTT::Equal(nan, nan));
}

TEST(TextIncrementer, CountsTheNumberAtTheEnd)
{
    // Null means that Inc refuses and the text stays. Thirteen_char_99 has 16 characters and would
    // need 17 for 100, while A9999999999999_8 still fits, as only the digits behind the underscore
    // count.
    const std::tuple<const char*, int, const char*> cases[] = {
        {"Dam_01", 1, "Dam_02"},
        {"Dam_99", 1, "Dam_100"},
        {"7", 5, "12"},
        {"P", 1, nullptr},
        {"Thirteen_char_99", 1, nullptr},
        {"A9999999999999_8", 1, "A9999999999999_9"},
        {"", 1, nullptr},
        {"P1", -2, nullptr},
        {"9999999999999999", 1, nullptr},
    };
    for (const auto& [text, step, expected] : cases) {
        UTL::TextIncrementerC incrementer(text, step);
        EXPECT_EQ(incrementer.Inc(), expected != nullptr) << text;
        EXPECT_EQ(incrementer.GetText(), StringC(expected != nullptr ? expected : text));
    }
}

TEST(UtilitySettings, TellWhenSomethingChanged)
{
    auto& settings = UTL::UtilitySettingsC::Get();
    int changes = 0;
    OBS::ObserverC observer([&](int, int) { ++changes; });
    observer.Attach(settings.GetSubject());
    const int unit = settings.GetAngleUnit();
    settings.SetAngleUnit(unit + 1);
    // The same value again must not notify.
    settings.SetAngleUnit(unit + 1);
    EXPECT_EQ(changes, 1);
    settings.SetAngleUnit(unit);
}
