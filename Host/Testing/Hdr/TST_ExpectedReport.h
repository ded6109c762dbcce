#pragma once

#include <string>

namespace TST {

/// While one lives, assertion reports whose expression holds the given text are expected. Every other report fails
/// the running test, and so does an expected one that never came.
class ExpectedReportC {
public:
    explicit ExpectedReportC(std::string expressionPart);
    ~ExpectedReportC();

    ExpectedReportC(const ExpectedReportC&) = delete;
    ExpectedReportC& operator=(const ExpectedReportC&) = delete;

    int GetCount() const { return m_iCount; }

private:
    friend void Report(const char* expression, const char* source, int line);

    std::string m_strPart;
    int m_iCount = 0;
};

}  // namespace TST
