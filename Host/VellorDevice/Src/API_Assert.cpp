#include "API_Assert.h"

#include "API_Log.h"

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
    try {
        if (Reporter()) {
            Reporter()(expression, source, line);
        } else {
            Log(nullptr, 4, "Failed: %s (%s:%d)", expression, source, line);
        }
    } catch (...) {  // out of memory, for one; the caller goes on with its failure path
    }
}

AssertionReporterT SetAssertionReporter(AssertionReporterT reporter)
{
    return std::exchange(Reporter(), std::move(reporter));
}

}  // namespace API
