/*
 * Runs the free-space command inside a temporary root: it must succeed for a file in an existing
 * folder, and fail with exactly one message that contains the file name when the folder is
 * missing.
 */
#include "UTLEx_CheckFreeSpace.h"

#include "CPI_Sensor.h"
#include "GUI_Screen.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

TEST(CheckFreeSpace, TellsWhenNothingCanBeWritten)
{
    const TST::TempFolderC folder;
    CPI::Sensor()->SetRoot(StringC(folder.GetPath().string()));
    StringC data;
    ASSERT_EQ(CPI::Sensor()->GetPath(CPI::SensorC::DE_Internal, CPI::SensorC::ftUserAscii, data), CPI::RC_OK);
    auto& screen = *GUI::ScreenC::Instance();
    screen.SetAnswerAll(true);
    EXPECT_TRUE(UTLEx::CmdCheckFreeSpace(data + "Report.html", 1000).Execute());
    EXPECT_TRUE(screen.TakeMessages().empty());

    // Nothing creates the folder "none", so the same size fails here.
    EXPECT_FALSE(UTLEx::CmdCheckFreeSpace(data + "none/Report.html", 1000).Execute());
    const auto messages = screen.TakeMessages();
    ASSERT_EQ(messages.size(), 1U);
    EXPECT_NE(messages[0].m_strText.Find("Report.html"), -1);
    screen.SetAnswerAll(false);
}
