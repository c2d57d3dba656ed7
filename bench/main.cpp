// Ends with an error when something is slower than its limit, or allocates where it counts that.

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
        {
            if (const auto ratio = rRun.counters.find("ratio"); ratio != rRun.counters.end())
                m_bWasteful |= ratio->second > rRun.counters.at("limit");
            if (const auto allocations = rRun.counters.find("allocations"); allocations != rRun.counters.end())
                m_bWasteful |= allocations->second != 0.0;
        }
    }

    bool m_bWasteful = false;
};
} // namespace

int main(int a_i32Count, char** a_aszArguments)
{
    benchmark::Initialize(&a_i32Count, a_aszArguments);
    if (benchmark::ReportUnrecognizedArguments(a_i32Count, a_aszArguments))
        return EXIT_FAILURE;
    Judge judge;
    benchmark::RunSpecifiedBenchmarks(&judge);
    return judge.m_bWasteful ? EXIT_FAILURE : EXIT_SUCCESS;
}
