#include "TST_Screen.h"

#include "GUI_Message.h"

#include <gtest/gtest-spi.h>

namespace {

class ScreenTestTest : public TST::ScreenTestC {};

/// It would wait for ever, and nobody would learn for what.
TEST_F(ScreenTestTest, AMessageThatNobodyExpectsFailsWithItsText)
{
    EXPECT_NONFATAL_FAILURE(GUI::Ask(8001, L"End it?"), "End it?");
}

}  // namespace
