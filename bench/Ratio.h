#pragma once

// Speed as a ratio, which holds on any machine: the time of some work over the time of a plain baseline.
//
//     void Something(benchmark::State& a_rState)
//     {
//         MeasureRatio(a_rState, 2.0, [&] { engine.Do(); }, [&] { DoPlainly(); });
//     }
//     BENCHMARK(Something)->UseManualTime();

#include "core/CKTypes.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <type_traits>
#include <vector>

// Work that prepares or tidies up beside what counts times that part itself, and returns the seconds.
template <class Work>
f64 MeasureSeconds(Work&& a_Work)
{
    if constexpr (std::is_void_v<std::invoke_result_t<Work>>)
    {
        const auto start = std::chrono::steady_clock::now();
        a_Work();
        return std::chrono::duration<f64>(std::chrono::steady_clock::now() - start).count();
    }
    else
        return a_Work();
}

// The two take turns, so that a busy machine slows both; the median of the turns is printed beside the limit.
template <class Work, class Baseline>
void MeasureRatio(benchmark::State& a_rState, f64 a_fLimit, Work&& a_Work, Baseline&& a_Baseline)
{
    std::vector<f64> afRatios;
    for (auto _ : a_rState)
    {
        const f64 fSeconds = MeasureSeconds(a_Work);
        a_rState.SetIterationTime(fSeconds);
        afRatios.push_back(fSeconds / MeasureSeconds(a_Baseline));
    }
    std::ranges::sort(afRatios);
    const f64 fRatio = afRatios[afRatios.size() / 2];
    a_rState.counters["ratio"] = fRatio;
    a_rState.counters["limit"] = a_fLimit;
    a_rState.SetLabel(fRatio <= a_fLimit ? "within the limit" : "TOO SLOW");
}
