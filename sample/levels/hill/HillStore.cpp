// The second fight: they guard the barrels beside the shed, and one bats turnips from the roof over these.

#include "authoring/PathMap.h"
#include "authoring/Scripts.h"
#include "authoring/stage/Solids.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "sample/levels/hill/HillFights.h"
#include "sample/levels/hill/HillLand.h"
#include "sample/props/Furniture.h"
#include "sample/props/Palette.h"
#include "script/speech/CKSekens.h"

namespace
{
constexpr CKVector3 k_vRoof = {3.4f, 1.0f, 2.6f}; // right before it, one takes a second jump

// Answers where somebody can stand on it. There is no way up for who doesn't jump by himself.
Place AddBarrelRoof(Workshop& a_rShop, const Place& a_rPlace)
{
    constexpr f32 k_fBoards = 0.14f, k_fEaves = 0.2f, k_fPost = 0.42f, k_fHeadroom = 3.0f;
    const f32 below = k_vRoof.y - k_fBoards;
    Model roof, top;
    for (const f32 x : {-k_fPost, k_fPost})
        for (const f32 z : {-k_fPost, k_fPost})
            roof.AddBeam(k_Timber, {x * k_vRoof.x, -0.4f, z * k_vRoof.z}, {x * k_vRoof.x, below, z * k_vRoof.z}, 0.16f);
    roof.AddBox(k_Planks, {0, below, 0}, {k_vRoof.x + k_fEaves, k_fBoards, k_vRoof.z + k_fEaves});
    roof.AddBox(k_Timber, {0, 0, -k_fPost * k_vRoof.z}, {k_vRoof.x, below, 0.08f});
    for (const CKVector2& v : {CKVector2{-0.95f, 0.1f}, {0, 0.3f}, {0.95f, 0}})
        roof.Add(MakeBarrel(), Place{{v.x, 0, v.y}});
    roof.m_aSolids.clear();
    roof.AddSolidBox({}, {k_vRoof.x, below, k_vRoof.z});
    const Place place = a_rShop.m_Stage.Put(roof, a_rPlace);

    Model floor;
    floor.AddPlatform({}, k_vRoof);
    top.Add(floor, place);
    AddFloor(a_rShop.m_rLevel, top.m_aSolids.front());
    const CKVector3 vPost = place.ToWorld({0, k_vRoof.y, 0});
    a_rShop.m_aWhenBuilt.push_back( // the land's paths are cut out where things stand on it
        [&rLevel = a_rShop.m_rLevel, vPost]
        {
            constexpr CKVector3 k_vRoom = {1.5f, 0, 1.0f};
            PathMap(rLevel).AddArea(vPost - k_vRoom, vPost + k_vRoom + k_vUpwards * k_fHeadroom);
        });
    return {vPost};
}

// He has no room to walk about. Whoever leaps up to him can beat him like all others.
u8 AddGuard(ChaffFights& a_rChaff, CKGrpPoolSquad& a_rRakes)
{
    constexpr f32 k_fRest = 12.0f, k_fSpeed = 11.0f, k_fYields = 0.3f; // or he would end in a corner
    constexpr u32 k_ui32Weak = 3;                                      // hit points: it takes long enough to get there
    constexpr f32 k_fNearest = 7.5f, k_fRange = 12.0f;                 // it flies over the heads of those below him
    const u8 ui8Guard = a_rChaff.AddBatter(a_rRakes);
    CKQ4EnemyCpnt& rGuard = *a_rRakes.m_apTuningComponents[ui8Guard];
    rGuard.m_aAttacks.back().m_fLaunchSpeed = k_fSpeed;
    rGuard.m_aAttacks.back().m_fCooldown = k_fRest;
    rGuard.m_Move.m_fWalkSpeed = rGuard.m_Move.m_fJogSpeed = rGuard.m_Move.m_fRunSpeed = 0.0f;
    rGuard.m_afEngageDistances = {};
    rGuard.m_fKnockbackFactor = k_fYields;
    rGuard.m_ui32HitPoints = k_ui32Weak;
    rGuard.m_afAttackRanges[CKEnemyAttackEntry::k_ui8Lunges] = k_fNearest;
    rGuard.m_afAttackRanges[CKEnemyAttackEntry::k_ui8Throws] = k_fRange;
    return ui8Guard;
}

// The fight isn't won without him, and nobody else can get him down.
void AddRoofHint(HillFights& a_rFights, CKTriggerDomain& a_rWhile, u32 a_ui32Guard)
{
    SampleLevel& rLevel = a_rFights.m_Chaff.m_rShop.m_rLevel;
    a_rFights.AddHint(
        a_rWhile, 0, a_ui32Guard,
        *rLevel.m_Speech.Add({{{k_Joss,
                                {u"One stands on the roof of the barrels!\\nPress #$2# twice to jump up to him.",
                                 u"Il y en a un sur le toit des tonneaux !\\n#$2# deux fois, et tu es là-haut."}}}}));
}
} // namespace

void AddStoreFight(HillFights& a_rFights)
{
    constexpr f32 k_fAlong = 148.5f, k_fNet = 157.0f, k_fWidth = 6.0f;
    constexpr f32 k_fWall = 5.0f;         // so that nobody jumps over it from the roof
    constexpr f32 k_fBeforeApples = 3.0f; // whoever goes back to their rack finds the fight as he has left it
    Workshop& rShop = a_rFights.m_Chaff.m_rShop;
    const Land& rLand = rShop.m_Stage.m_Land;
    const Place middle = rLand.Drop(GetHillWay(k_fAlong));
    FightPlan aWaves[] = {
        {.m_Place = middle,
         .m_fRadius = 7.5f,
         .m_aWho = {{.m_pPool = &a_rFights.m_rRakes, .m_i16Count = 8, .m_ui8AtOnce = 3},
                    {.m_pPool = &a_rFights.m_rBarrels, .m_i16Count = 3, .m_ui8AtOnce = 1},
                    {.m_pPool = &a_rFights.m_rRakes,
                     .m_ui8Tuning = AddGuard(a_rFights.m_Chaff, a_rFights.m_rRakes),
                     .m_aPosts = {AddBarrelRoof(rShop, {{30.2f, 0, 41.9f}, 180.0f})}}},
         .m_eWhen = FightPlan::When::Camped,
         .m_eKind = CKQ4FightZoneCpnt::k_CountZone},
    };
    for (const CKVector3& v : {CKVector3{30.5f, 0, 32.8f}, {41.5f, 0, 30.5f}, {33.0f, 0, 29.6f}, {30.4f, 0, 38.4f}})
        aWaves[0].m_aEntrances.push_back(rLand.Drop(Place{v}.Facing(middle.m_vPoint)));
    const Place net = a_rFights.AddGateway(k_fNet, k_fWidth, k_fWall);
    CKTriggerDomain& rToDo = a_rFights.AddFight({.m_szTask = "castle hill store",
                                                 .m_Around = {{44.0f, 22.0f, 44.0f}, {21.0f, 4.0f, k_fBeforeApples}},
                                                 .m_Net = net,
                                                 .m_vNet = {k_fWidth, 4.2f}},
                                                aWaves);
    AddRoofHint(a_rFights, rToDo, u32(aWaves[0].m_aWho.size()) - 1);
}
