/*
 * Runs the tests with a reporter that turns an assertion report into a test failure, unless a
 * living ExpectedReportC claims it by a part of its expression. These objects share one list,
 * which they join when made and leave when destroyed.
 */
#include "API_Assert.h"
#include "TST_ExpectedReport.h"

#include <gtest/gtest.h>

#include <ranges>

namespace TST {
namespace {

std::vector<ExpectedReportC*>& Expected()
{
    static std::vector<ExpectedReportC*> expected;
    return expected;
}

}  // namespace

void Report(const char* expression, const char* source, int line)
{
    // Newest first, and one report counts for one object only: of two that match, the outer still
    // needs a report of its own.
    for (ExpectedReportC* expected : Expected() | std::views::reverse) {
        if (std::string_view(expression).find(expected->m_strPart) != std::string_view::npos) {
            ++expected->m_iCount;
            return;
        }
    }
    ADD_FAILURE_AT(source, line) << "unexpected report: " << expression;
}

ExpectedReportC::ExpectedReportC(std::string expressionPart) : m_strPart(std::move(expressionPart))
{
    Expected().push_back(this);
}

ExpectedReportC::~ExpectedReportC()
{
    std::erase(Expected(), this);
    EXPECT_GT(m_iCount, 0) << "no report of: " << m_strPart;
}

}  // namespace TST

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);
    API::SetAssertionReporter(TST::Report);
    const int result = RUN_ALL_TESTS();
    API::SetAssertionReporter({});
    return result;
}
