/*
 * Measures how long it takes to notify many observers, to compare and sort names, and to format a
 * coordinate. Setup stays outside the timed loops, except for the copy that sorting needs.
 */
#include "API_String.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"

#include <benchmark/benchmark.h>

#include <vector>

namespace {

class LineC : public OBS::CommandC {
public:
    explicit LineC(OBS::SubjectC& subject) : m_observer(methodToParam(&LineC::OnChanged), this)
    {
        m_observer.Attach(&subject);
    }
    void OnChanged(int code, int data) { m_iSum += code + data; }

private:
    // Holds a pointer to its own line, so a line must stay at one address; the benchmark therefore
    // keeps them behind unique_ptr.
    OBS::ObserverC m_observer;
    int m_iSum = 0;
};

void Notify(benchmark::State& state)
{
    OBS::SubjectC subject;
    // Declared after the subject, so the lines are destroyed first.
    std::vector<std::unique_ptr<LineC>> lines;
    for (int i = 0; i < state.range(0); ++i) {
        lines.push_back(std::make_unique<LineC>(subject));
    }
    for (auto _ : state) {
        subject.Notify(1, 2);
    }
}
BENCHMARK(Notify)->Arg(300);

std::vector<StringC> PointNames()
{
    std::vector<StringC> names;
    for (int i = 0; i < 10000; ++i) {
        // 7919 shares no factor with 10000, so every number from 0 to 9999 appears once, in
        // scattered order.
        names.emplace_back().Format("Point_%05d", i * 7919 % 10000);
    }
    return names;
}

void CompareEqual(benchmark::State& state)
{
    const auto names = PointNames();
    const StringC wanted = "Point_05000";
    for (auto _ : state) {
        benchmark::DoNotOptimize(std::ranges::count(names, wanted));
    }
    state.SetItemsProcessed(state.iterations() * names.size());
}
BENCHMARK(CompareEqual);

void SortNames(benchmark::State& state)
{
    const auto names = PointNames();
    for (auto _ : state) {
        // A fresh copy for each pass, as otherwise all but the first would sort a sorted list. Its
        // cost is part of the time.
        auto sorted = names;
        std::ranges::sort(sorted);
        benchmark::DoNotOptimize(sorted.data());
    }
}
BENCHMARK(SortNames)->Unit(benchmark::kMillisecond);

void FormatCoordinate(benchmark::State& state)
{
    StringC text;
    for (auto _ : state) {
        text.Format("%s: %.3f", "Easting", 600123.4567);
    }
}
BENCHMARK(FormatCoordinate);

}  // namespace

BENCHMARK_MAIN();
