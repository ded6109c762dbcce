/*
 * Checks that a borrowed state is given back once, by its borrower or by the next start, and stays
 * owed while that isn't possible. The kind registered here appends what it gets to a string, which
 * thus shows what came back and in which order.
 */
#include "CPI_Borrowed.h"
#include "CPI_Sensor.h"
#include "OS_EventLoop.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <optional>
#include <stdexcept>

namespace {

std::string given;
bool isPossible = true;

bool PutBack(const std::string& before)
{
    if (before == "damaged") {
        throw std::runtime_error("unreadable");
    }
    if (isPossible) {
        given += before;
    }
    return isPossible;
}

// Runs before main; the variable exists for the sake of the call.
[[maybe_unused]] const bool isRegistered = CPI::BorrowedC::Register("Test", PutBack);

class BorrowedTest : public testing::Test {
protected:
    BorrowedTest()
    {
        CPI::Sensor()->SetRoot(StringC(m_folder.GetPath().string()));
        given.clear();
        isPossible = true;
    }

    /// What the next start of the program gives back.
    static std::string StartAgain()
    {
        // Without this the files would still be there and the same state would come back twice.
        OS::EventLoopC::Get().ProcessPending();  // what was given back is forgotten there
        given.clear();
        CPI::BorrowedC::GiveBackAll();
        return given;
    }

    TST::TempFolderC m_folder;
};

TEST_F(BorrowedTest, ReturnsOnceWhoeverDoesIt)
{
    {
        CPI::BorrowedC first("Test"), second("Test");
        first.Borrow("A");
        // Has no effect, as the first state is still borrowed.
        first.Borrow("changed already");
        second.Borrow("B");
        EXPECT_EQ(StartAgain(), "BA") << "the first state comes last, and counts";
        EXPECT_EQ(StartAgain(), "");
        given.clear();
    }
    // Destroyed in reverse order: second gives back B, then first A.
    EXPECT_EQ(given, "BA") << "whoever is still alive does it himself";

    CPI::BorrowedC again("Test");
    again.Borrow("C");
    EXPECT_TRUE(again.GiveBack() && again.GiveBack());
    again.Borrow("D");
    // Drops the debt without giving back, so D appears nowhere.
    again.Keep();
    EXPECT_EQ(given, "BAC");
    EXPECT_EQ(StartAgain(), "");
}

TEST_F(BorrowedTest, WhatADamagedCardHasSpoiltEndsNoStart)
{
    CPI::BorrowedC first("Test"), second("Test");
    first.Borrow("A");
    second.Borrow("damaged");
    EXPECT_EQ(StartAgain(), "A");
    // Otherwise its destructor would hand over the damaged state once more.
    second.Keep();
    EXPECT_EQ(StartAgain(), "");
}

TEST_F(BorrowedTest, StaysOwedWhileItsCardIsOut)
{
    std::optional<CPI::BorrowedC> borrowed(std::in_place, "Test");
    borrowed->Borrow("A");
    isPossible = false;
    EXPECT_FALSE(borrowed->GiveBack());
    EXPECT_TRUE(borrowed->IsBorrowed());
    // Its end can't give back either, but the file remains for a later start.
    borrowed.reset();
    EXPECT_EQ(StartAgain(), "");
    isPossible = true;
    EXPECT_EQ(StartAgain(), "A");
}

}  // namespace
