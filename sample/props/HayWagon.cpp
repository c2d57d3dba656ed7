#include "mechanisms/push/CKHkPushObstacle.h"
#include "sample/levels/Workshop.h"
#include "sample/props/HayBales.h"
#include "sample/props/Palette.h"
#include "sample/props/Wheel.h"
#include "sample/sound/Noises.h"
#include "sample/sound/People.h"

#include <cmath>

// A hay wagon with two handles behind, for those who push.

namespace
{
constexpr f32 k_fHigh = 3.0f, k_fBed = 0.75f, k_fWheel = 0.54f;
constexpr CKVector3 k_avAxles[] = {{0, k_fWheel, 0.45f}, {0, k_fWheel, -0.45f}};

// Hay bulges over its rails.
Model MakeWagon()
{
    constexpr f32 k_fX = 1.3f, k_fZ = 0.92f;
    Model wagon;
    wagon.AddBox(k_Planks, {0, k_fBed, 0}, {2.0f * k_fX - 0.5f, 0.14f, 2.0f * k_fZ});
    for (const f32 side : {-1.0f, 1.0f})
    {
        wagon.AddBeam(k_Timber, {side * (k_fX - 0.25f), k_fBed, -k_fZ}, {side * (k_fX - 0.25f), k_fBed, k_fZ}, 0.12f);
        for (const f32 end : {-1.0f, 1.0f})
            wagon.AddBeam(k_Timber, {side * (k_fX - 0.3f), k_fBed, end * k_fZ}, {side * k_fX, 2.1f, end * k_fZ}, 0.1f);
        wagon.AddBeam(k_Timber, {side * k_fX, 1.7f, -k_fZ}, {side * k_fX, 1.7f, k_fZ}, 0.08f);
        wagon.AddBeam(k_Timber, {side * 1.0f, 0.9f, -k_fZ + 0.2f}, {side * 1.0f, 1.1f, -k_fZ - 0.42f},
                      0.09f); // handles
        wagon.AddBeam({Stuff::Plain, k_Red}, {side * 1.0f, 1.07f, -k_fZ - 0.3f}, {side * 1.0f, 1.1f, -k_fZ - 0.44f},
                      0.11f);
    }
    const auto getHay = [](f32 a_fAround, f32 a_fUp)
    {
        const CKVector3 vRound = GetBearing(360.0f * a_fAround);
        const f32 square = std::pow(std::pow(std::abs(vRound.x), 5.0f) + std::pow(std::abs(vRound.z), 5.0f), -0.2f);
        const f32 size = std::pow(std::max(1.0f - std::pow(std::abs(1.7f * a_fUp - 0.7f), 4.0f), 0.0f), 0.5f);
        const f32 tuft = 1.0f + 0.05f * std::sin(31.0f * a_fAround + 9.0f * a_fUp);
        return CKVector3{vRound.x * k_fX * 1.08f, 0, vRound.z * k_fZ * 1.06f} * (square * size * tuft) +
               k_vUpwards * std::lerp(k_fBed + 0.1f, k_fHigh, a_fUp);
    };
    wagon.AddRound(k_Straw, 16, 6, getHay);
    return wagon;
}

Model MakeWheels()
{
    Model wheels;
    for (const f32 side : {-1.0f, 1.0f})
        AddWheel(wheels, {side * 1.2f, 0, 0}, k_fWheel);
    wheels.AddBeam(k_Timber, {-1.2f, 0, 0}, {1.2f, 0, 0}, 0.1f);
    return wheels;
}
} // namespace

CKHkPushObstacle& HayBales::AddWagon(const Place& a_rPlace, bool a_bBothWays)
{
    CKHkPushObstacle& rWagon = *m_apWagons.emplace_back(&AddHeavyBlock(
        m_rShop.m_Stage, a_rPlace,
        {.m_aModels = {MakeWagon(), MakeWheels(), MakeWheels()},
         .m_avAxles = {std::begin(k_avAxles), std::end(k_avAxles)},
         .m_fWheel = k_fWheel,
         .m_fHeight = k_fHigh,
         .m_bBothWays = a_bBothWays,
         .m_apHeroClips = m_apHeroClips,
         .m_pIcon = m_pGrabIcon,
         .m_pSounds = m_rShop.m_Sounds.AddList(
             {MakeThud(0.6f, 60.0f, 0.8f), MakeRolling(), MakeThud(0.8f, 50.0f, 1.0f), MakeCreak()}, 4.0f, 40.0f),
         .m_pDust = m_pTrail}));
    rWagon.m_fGrabReach = 4.0f; // a friend who stands at its other end comes, too
    rWagon.m_pPromptSet = m_pPrompts;
    rWagon.m_pSekensLauncher = m_rShop.m_rLevel.m_Speech.AddLines(
        {{k_Orla, {u"Joss, take the other side!", u"Joss, prends l'autre côté !"}}, // by who is missing
         {k_Joss, {u"Orla, take the other side!", u"Orla, prends l'autre côté !"}}},
        {.m_fCoolDown = 15.0f});
    return rWagon;
}
