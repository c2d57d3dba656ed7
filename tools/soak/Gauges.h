#pragma once

// What a long run watches: the memory in use, the main thread's work in each frame, and whether the players get on.

#include "core/CKMath.h"

#include <array>
#include <map>
#include <string>
#include <vector>

class CKBaseObject;
class CKGrpQ4Hero;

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
    f32 EndFrame(const std::string& a_sKind); // milliseconds
    void Print();

private:
    f64 m_fBegin = 0.0;
    std::map<std::string, std::vector<f32>> m_Milliseconds; // by the kind of frame
};

// Some things may last a while, but not for long.
class StuckGauge
{
public:
    // After every frame, whether or not its scene was drawn. What is wrong; null as long as all is well.
    const char* Check(f32 a_fSeconds, bool a_bDrawn);
    bool MaySomethingBeWrong() const; // something has lasted longer than it usually does
    void PrintHolders() const;        // the mechanisms that have taken a hero, and how often

private:
    enum Matter : u8
    {
        k_Place,
        k_Owner,
        k_Input,
        k_Fall,
        k_Hidden,
        k_Scene,
        k_Time,
        k_Contest,
        k_LevelMatterCount,
        k_Page = k_LevelMatterCount,
        k_Black,
        k_MatterCount
    };
    bool LastsTooLong(Matter a_eMatter, bool a_bOn, f32 a_fSeconds, f32 a_fMost);
    const char* CheckHeroes(const CKGrpQ4Hero& a_rHeroes, bool a_bScene, f32 a_fSeconds);

    std::array<f32, k_MatterCount> m_afTimes = {}; // each as a part of what would be too long
    u8 m_ui8Page = 0;
    std::array<CKVector3, 2> m_avPlaces;                // that the players' heroes haven't left
    std::array<const CKBaseObject*, 3> m_apOwners = {}; // who has a hero, friends included
    std::map<std::string, u32> m_Holders;               // by class
    bool m_bBlack = false;
    f32 m_fLook = 0.0f; // until the next look at the picture
};
