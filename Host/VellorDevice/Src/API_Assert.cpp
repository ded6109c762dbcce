#include "API_Assert.h"

#include <utility>

namespace API {
namespace {

AssertionReporterT& Reporter()
{
    static auto* reporter = new AssertionReporterT;
    return *reporter;
}

}  // namespace

void ReportAssertion(const char* expression, const char* source, int line) noexcept
{
    if (Reporter()) {
        Reporter()(expression, source, line);
    }
}

AssertionReporterT SetAssertionReporter(AssertionReporterT reporter)
{
    return std::exchange(Reporter(), std::move(reporter));
}

}  // namespace API
