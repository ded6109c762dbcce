/*
 * Feeds a reader many randomly damaged copies of one valid file. ReadDamagedCopies writes each
 * copy to the same path and calls the reader on it; Damage makes the copy with one to four faults,
 * drawn from the generator that the loop passes on from copy to copy. Assertion reports are
 * silenced for the run and the former reporter is put back after it.
 */
#include "TST_Damage.h"

#include "API_Assert.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdlib>
#include <fstream>

namespace TST {
namespace {

constexpr std::array<std::string_view, 12> surprises{
    "-1",  "0",  "4294967296", "99999999999999999999", "1e308", "nan",
    "inf", "\n", "\xff\xfe",   "(((((((((((((((((((",  "$",     "#1=IFCWALL(#1,#1,#1);"};

}  // namespace

std::string Damage(std::string content, std::mt19937& random)
{
    const auto choose = [&random](std::size_t count) { return count == 0 ? 0 : random() % count; };
    for (std::size_t faults = 1 + choose(4); faults > 0; --faults) {
        const std::size_t place = choose(content.size() + 1);
        // Usually 1 to 12 bytes, in one of eight cases up to 2000, cut at the end of the content.
        // With 10 bytes and place 8 at most 2 are left; at place 10 the length is 0, which the
        // calls below accept.
        const std::size_t length = std::min(1 + choose(choose(8) == 0 ? 2000 : 12), content.size() - place);
        switch (choose(7)) {
            case 0:
                // Truncates in one of eight cases only, otherwise the size stays and this fault
                // changes nothing.
                content.resize(choose(8) == 0 ? place : content.size());
                break;
            case 1:
                std::generate_n(content.begin() + place, length, [&random] { return static_cast<char>(random()); });
                break;
            case 2:
                content.erase(place, length);
                break;
            case 3:
                content.insert(place, content.substr(place, length));
                break;
            case 4:
                content.insert(choose(content.size() + 1), content.substr(place, length));
                break;
            default:
                // Taken for 5 and 6, so twice as often as another case. A factor of 0 inserts the
                // surprise, 1 overwrites the chosen bytes with it.
                content.replace(place, choose(2) * length, surprises[choose(surprises.size())]);
        }
    }
    return content;
}

void ReadDamagedCopies(const std::string& content, const std::string& path, const std::function<void()>& read)
{
    using ClockT = std::chrono::steady_clock;
    const char* const seconds = std::getenv("SECONDS");
    const auto end = ClockT::now() + std::chrono::seconds(seconds != nullptr ? std::atoi(seconds) : 0);
    // Without SECONDS the fixed seed gives the same 500 copies on each run; with it the seed
    // differs and time sets the end.
    std::mt19937 random(seconds != nullptr ? std::random_device{}() : 1);
    constexpr int copies = 500;
    // Damaged files may well be reported; here only crashes and endless loops count.
    const API::AssertionReporterT reporter = API::SetAssertionReporter({});
    int files = 0;
    for (; (seconds != nullptr ? ClockT::now() < end : files < copies) && !::testing::Test::HasFailure(); ++files) {
        // The temporary stream closes at the end of this statement, so the reader finds the whole
        // file. After a failure the loop stops and the file that caused it stays at the path.
        std::ofstream(path, std::ios::binary) << Damage(content, random);
        const auto start = ClockT::now();
        read();
        EXPECT_LT(ClockT::now() - start, std::chrono::seconds(5)) << path;
    }
    API::SetAssertionReporter(reporter);
    std::printf("%d files like %s\n", files, path.c_str());
}

}  // namespace TST
