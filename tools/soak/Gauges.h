#pragma once

// What a long run watches: the memory in use, and the main thread's work in each frame.

#include "core/CKTypes.h"

#include <array>
#include <map>
#include <string>
#include <vector>

class MemoryGauge
{
public:
    // At moments that are alike, such as the same place in every lap. Prints what it reads.
    void Read();
    // False when all of the last third of the readings lie above all of the first.
    bool IsFlat() const;

private:
    std::vector<std::array<u64, 4>> m_aReadings;
};

// Goes by the thread's processor time, which other programs don't lengthen.
class FrameGauge
{
public:
    void BeginFrame();
    void EndFrame(const std::string& a_sKind);
    void Print();

private:
    f64 m_fBegin = 0.0;
    std::map<std::string, std::vector<f32>> m_Milliseconds; // by the kind of frame
};
