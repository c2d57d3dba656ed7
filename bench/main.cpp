// Ends with an error when something is slower than its limit.

#include <benchmark/benchmark.h>

#include <cstdlib>

namespace
{
class Judge : public benchmark::ConsoleReporter
{
public:
    void ReportRuns(const std::vector<Run>& a_raRuns) override
    {
        ConsoleReporter::ReportRuns(a_raRuns);
        for (const Run& rRun : a_raRuns)
            if (const auto ratio = rRun.counters.find("ratio"); ratio != rRun.counters.end())
                m_bTooSlow |= ratio->second > rRun.counters.at("limit");
    }

    bool m_bTooSlow = false;
};
} // namespace

int main(int a_i32Count, char** a_aszArguments)
{
    benchmark::Initialize(&a_i32Count, a_aszArguments);
    if (benchmark::ReportUnrecognizedArguments(a_i32Count, a_aszArguments))
        return EXIT_FAILURE;
    Judge judge;
    benchmark::RunSpecifiedBenchmarks(&judge);
    return judge.m_bTooSlow ? EXIT_FAILURE : EXIT_SUCCESS;
}
