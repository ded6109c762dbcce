/*
 * Presses key 3 on three stored pieces in turn and checks how the question it raises ends, which
 * depends on the welds that have the piece on either side.
 */
#include "DCW_Items.h"

#include "DCW_PipelineTest.h"

namespace DCW {
namespace {

using ItemsTestC = PipelineTestC;

/// A piece that is deleted is missing between its welds.
TEST_F(ItemsTestC, WhoeverDeletesAPieceReadsWhichWeldsNameIt)
{
    // The lower-case j2_1 must still match the piece stored as J2_1.
    StoreItem("1", 1000.0, "W1", "WELD", {L"Main line", L"J1", L"j2_1"});
    StoreItem("2", 1010.0, "W2", "WELD", {L"Main line", L"J2_1", L"J3"});
    StoreItem("3", 1010.0, "J2_1", "PUP");
    StoreItem("4", 1010.0, "J9", "PUP");
    StoreItem("5", 1010.0, "J3", "FIELD BEND");
    m_model.SetPipelineMainTask(PMT_Items);
    Run(new ItemsControllerC(&m_model));
    const struct {
        const char* m_szPoint;
        // No weld names J9, so its question stops at the ID.
        const char* m_szEnd;
    } cases[] = {{"3", "Welds that name it: W1, W2."}, {"4", "J9."}, {"5", "Welds that name it: W2."}};
    for (const auto& c : cases) {
        // Older messages are discarded because at(0) below must be the question raised by the key.
        GUI::ScreenC::Instance()->TakeMessages();
        GUI::ScreenC::Instance()->AnswerNext(8);
        Act(R"([["Choose", "#0", ")" + std::string(c.m_szPoint) + R"("], ["Key", 3]])");
        const std::string question = GUI::ScreenC::Instance()->TakeMessages().at(0).m_strText.ToUtf8();
        EXPECT_TRUE(question.ends_with(c.m_szEnd)) << question;
    }
}

}  // namespace
}  // namespace DCW
