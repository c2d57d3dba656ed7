// The mill's yard. Under heaps of hay lie the plates that open the granary's gate, and a bottle of elder fizz stands
// there for whoever wants to be rid of the hay.

#include "authoring/Scripts.h"
#include "camera/CKCameraFollow.h"
#include "camera/CKCameraSector.h"
#include "camera/CKSrvCamera.h"
#include "engine/CKMessages.h"
#include "game/CKGameMessages.h"
#include "levelobjects/CKHkQ4PotionSpawner.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "mechanisms/CKHkDoor.h"
#include "sample/figures/HeroEffects.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/ElderFizz.h"
#include "sample/levels/valleys/Mill.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Furniture.h"
#include "sample/props/Hay.h"
#include "sample/props/Layout.h"
#include "sample/props/PlateGate.h"

namespace
{
// Heaps that cover nothing but pennies.
constexpr CKVector3 k_avIdleHay[] = {{-5.2f, 0, -5.6f}, {5.8f, 0, 5.8f}, {5.9f, 0, -5.2f}};
constexpr f32 k_fHalf = 0.5f * k_fMillYardSize;
constexpr f32 k_afWayIn[] = {-4.6f, 2.3f}; // so wide that whoever leaps off the mill runs through to the gorge
constexpr f32 k_fWayOut = 5.0f;            // beside the corner towards it

// A low fence with flags, a way in from the mill's path, and one out towards the gorge.
void PutYard(Stage& a_rStage, const Place& a_rYard)
{
    a_rStage.m_Ground.AddPatch({a_rYard, {k_fMillYardSize, k_fMillYardSize}, Rgb(0xE0C484), 1.6f});
    const auto putFence = [&](std::initializer_list<CKVector2> a_avCorners)
    {
        std::vector<CKVector3> avCorners;
        for (const CKVector2& v : a_avCorners)
            avCorners.push_back(a_rYard.At(v.x, v.y).m_vPoint);
        PutFence(a_rStage, avCorners);
    };
    putFence({{-k_fHalf, k_afWayIn[1]},
              {-k_fHalf, k_fHalf},
              {k_fHalf, k_fHalf},
              {k_fHalf, -k_fHalf},
              {k_fHalf + 1.7f, -k_fHalf - 2.2f}}); // and on to the road, or one would stand in the corner behind it
    putFence(
        {{k_fHalf - k_fWayOut, -k_fHalf}, {-k_fHalf - 3.0f, -k_fHalf}, {-k_fHalf, k_afWayIn[0]}}); // askew: it leads in
    for (const f32 z : {k_afWayIn[0] - 0.3f, k_afWayIn[1] + 0.3f}) // beside whoever comes in
        a_rStage.Put(MakeFlagpole(2.7f, z < 0.0f ? k_Yellow : k_Red), a_rYard.At(-k_fHalf, z));

    const CKVector3 vFork = GetMill().At(-0.6f, 14.0f).m_vPoint;
    PutFootpath(a_rStage, vFork, a_rYard.At(-k_fHalf, 0).m_vPoint);
    PutFootpath(a_rStage, GetMill().At(0, 9).m_vPoint, GetGranaryGate().At(0, 4).m_vPoint);
    for (const CKVector2& v : {CKVector2{-6.5f, 10.0f}, {-3.4f, 10.6f}, {14.0f, 7.0f}})
        a_rStage.Put(MakeHaystack(), a_rYard.At(v.x, v.y));
}

} // namespace

void AddMillYard(Workshop& a_rShop)
{
    PutBorderFence(a_rShop.m_Stage, GetMill().At(4.5f, 0), 80.0f, 280.0f, 16.0f); // behind the mill
    PutYard(a_rShop.m_Stage, GetMillYard());
}

// One row leads to the granary, one along the way up, and one lies under the hay that covers nothing else.
static void PutMillPennies(Stage& a_rStage)
{
    constexpr f32 k_fRoof = k_fMillGallery + 0.15f;
    const Place mill = a_rStage.m_Land.Drop(GetMill()), yard = a_rStage.m_Land.Drop(GetMillYard());
    std::vector<CKVector3> avPath, avWayUp, avYard;
    for (const f32 share : {0.0f, 0.2f, 0.4f, 0.6f, 0.8f, 1.0f})
        avPath.push_back(
            a_rStage.m_Land.Drop(MixVector3(mill.At(0.5f, 9).m_vPoint, mill.At(8.8f, 5.2f).m_vPoint, share)));
    for (const CKVector3& v : {CKVector3{9, 1.2f, -0.5f},
                               {9, 2.7f, -0.5f},
                               {9, 4.2f, -0.5f},
                               {11.6f, 4.6f, -0.4f},
                               {6.2f, k_fRoof, -0.4f},
                               {4.9f, k_fRoof, 1.4f},
                               {4.9f, k_fRoof, 3.2f},
                               {-4.9f, k_fRoof, 1.4f},
                               {-4.9f, k_fRoof, -0.4f}})
        avWayUp.push_back(mill.ToWorld(v));
    for (const CKVector3& v : k_avIdleHay)
        for (const f32 side : {-0.35f, 0.35f})
            avYard.push_back(yard.ToWorld({v.x + side, 0, v.z}));
    for (const std::vector<CKVector3>& ravPlaces : {avPath, avWayUp, avYard})
        PutBonuses(a_rStage, CKQ4GameManager::k_Coin, ravPlaces);
}

// It looks down more than elsewhere, on what lies flat on the ground.
static void AddYardView(Workshop& a_rShop)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto* pCamera = rLevel.New<CKCameraFollow>();
    pCamera->m_fDistance = 7.4f;
    pCamera->m_fHeight = 4.7f;
    pCamera->m_fLookHeight = 1.5f;
    pCamera->m_fBlendTime = 1.6f;
    pCamera->m_Lens = a_rShop.MakeLens(66.0f);
    auto* pSector = rLevel.New<CKCameraSector>();
    SetBoxFromCentre(pSector->m_Box, a_rShop.m_Stage.m_Land.Drop(GetMillYard()).m_vPoint,
                     {0.5f * k_fMillYardSize, 4.0f, 0.5f * k_fMillYardSize});
    pSector->m_apCameras = {pCamera};
    rLevel.GetService<CKSrvCamera>()->m_apSectors.push_back(pSector);
}

void AddGranaryGate(Workshop& a_rShop)
{
    constexpr f32 k_fSeconds = 25.0f;
    constexpr u32 k_ui32Crumbled = 1, k_ui32Enabled = 1;
    Stage& rStage = a_rShop.m_Stage;
    const Place yard = GetMillYard();
    const Place aPlates[] = {yard.At(-0.5f, 5.4f), yard.At(5.6f, 1.0f), yard.At(0.5f, -5.4f)};
    const Gateway gateway = {GetGranaryGate(), k_fGranaryGateWidth, 0.5f * k_fGranaryGateWidth}; // into the walls
    PlateGate gate = AddPlateGate(a_rShop.m_rWorld, rStage, "hammer head granary", gateway, aPlates, k_fSeconds);
    gate.m_pDoor->m_pSounds = a_rShop.m_Sounds.AddDoor();
    gate.Answer(*AddPress(a_rShop.m_rLevel, a_rShop.m_Sounds));

    CKExplosionFxData* pBurst = AddStrawBurst(a_rShop.m_rLevel, a_rShop.m_Sounds);
    CKSoundList* pRustle = a_rShop.m_Sounds.AddHay();
    std::vector<Place> aHeaps(std::begin(aPlates), std::end(aPlates));
    for (const CKVector3& v : k_avIdleHay)
        aHeaps.push_back(yard.At(v.x, v.z, 55.0f * v.x));
    std::vector<CKHkCrumblyZone*> apHeaps;
    for (const Place& rPlace : aHeaps)
    {
        apHeaps.push_back(&AddHayHeap(rStage, rPlace, pBurst, pRustle));
        gate.m_pTask->m_aChanges.push_back({apHeaps.back(), k_ui32Crumbled, 0, 1});
    }
    if (CKHkQ4PotionSpawner* pFizz = AddElderFizz(a_rShop, yard.At(-4.6f, 0.0f)))
    {
        // Nobody needs it any more, nor its buttons in the picture.
        gate.m_Opens.Send(*pFizz, k_MsgSwitchOn, false).Send(*a_rShop.m_rLevel.m_pGameManager, k_MsgEndPotion);
        gate.m_pTask->m_aChanges.push_back({pFizz, k_ui32Enabled, 1, 0});
    }
    PutMillPennies(a_rShop.m_Stage);
    AddYardView(a_rShop);
    AddMillScenes(a_rShop, gate, apHeaps);
    AddClimbersHelp(a_rShop);
}
