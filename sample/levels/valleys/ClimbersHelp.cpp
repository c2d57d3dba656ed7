// What helps those who climb up through the granary: a word when they hang there, straw that rises after them, and for
// the second player a way up once the first is there.

#include "authoring/Beacons.h"
#include "authoring/Cameras.h"
#include "authoring/Scripts.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTrackBase.h"
#include "engine/CKMessages.h"
#include "events/CKDetectedMovable.h"
#include "events/CKSrvDetect.h"
#include "fx/effects/CKExplosionFx.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "mechanisms/CKHkPlatform.h"
#include "render/CNode.h"
#include "sample/figures/HeroEffects.h"
#include "sample/levels/valleys/Mill.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/PlateGate.h"
#include "world/CKMarkerBeacon.h"

namespace
{
class ClimbersHelp
{
public:
    explicit ClimbersHelp(Workshop& a_rShop) : m_rShop(a_rShop) {}

    void AddGripHint();
    void AddStraw();
    void AddLift();
    void AddView();
    void AddShedHint();

private:
    // Around a spot beside the mill, from one height above its ground to another.
    CKBox GetBox(f32 a_fX, f32 a_fZ, f32 a_fReach, f32 a_fFrom, f32 a_fTo) const
    {
        const CKVector3 vFoot = m_Mill.ToWorld({a_fX, 0, a_fZ});
        return {vFoot + CKVector3{a_fReach, a_fTo, a_fReach}, vFoot + CKVector3{-a_fReach, a_fFrom, -a_fReach}};
    }
    CKBox GetShaft(f32 a_fFrom) const { return GetBox(9.0f, -0.4f, 2.2f, a_fFrom, k_fMillGallery - 0.2f); }
    CKDetectorEvent& AddZoneFor(u32 a_ui32Hero, const CKBox& a_rBox);

    Workshop& m_rShop;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    CKGrpHeroBase& m_rHeroes = static_cast<CKGrpHeroBase&>(*m_rLevel.m_pGameManager->m_pHeroGroup);
    const Place m_Mill = m_rShop.m_Stage.m_Land.Drop(GetMill());
    Scripts m_Scripts{m_rLevel};
    CKTriggerDomain& m_rUntilFound =
        m_Scripts.AddDomain(*m_rLevel.m_pGameStructure, GetStoryTask(m_rLevel, k_HammerHead));
};

void ClimbersHelp::AddGripHint()
{
    m_Scripts.AddTrigger(m_rUntilFound)
        .When(m_rHeroes.m_aEventLists[k_ui32TakesHold])
        .If(m_Scripts.AddZone(GetShaft(0.3f)), CKDetectorEvent::k_ui32IsOccupied)
        .Send(*::AddGripHint(m_rLevel.m_Speech), CKSekens::k_MessagePlay);
}

// From its top the third edge is as near as the first one is from the ground: a fall costs no more than a jump.
void ClimbersHelp::AddStraw()
{
    constexpr f32 k_fHalfWay = 1.95f;
    constexpr CKVector3 k_vSize = {2.0f, 1.25f, 2.7f};
    CKHkPlatform& rStraw = AddRisingBlock(m_rShop.m_Stage, m_rShop.m_Stage.m_Land.Drop(m_Mill.At(9.0f, -0.3f, 180.0f)),
                                          k_vSize, {k_Straw, k_Straw});
    rStraw.m_pSounds = m_rShop.m_Sounds.AddHay();
    m_Scripts.AddTrigger(m_Scripts.AddDomain())
        .When(m_Scripts.AddZone(GetShaft(k_fHalfWay)).m_EnteredEvents)
        .Send(rStraw, CKHkPlatform::k_MsgToEnd);
}

// It sees nobody else, and him only while a player drives him.
CKDetectorEvent& ClimbersHelp::AddZoneFor(u32 a_ui32Hero, const CKBox& a_rBox)
{
    auto* pHero = m_rLevel.New<CKDetectedMovable>();
    for (CNode* pNode : {m_rHeroes.m_apHeroNodes[a_ui32Hero], m_rHeroes.m_apDetectNodesB[a_ui32Hero]})
    {
        CKDetectedMovable::Entry& rEntry = pHero->m_aEntries.emplace_back();
        rEntry.m_pNode = pNode;
        rEntry.m_bLive = false;
    }
    m_rLevel.GetService<CKSrvDetect>()->m_apFollowed.push_back(pHero);
    CKDetectorEvent& rZone = m_Scripts.AddZone(a_rBox);
    rZone.m_pFollowed = pHero;
    return rZone;
}

// A moment after one player has got onto the roof, he pulls the other one up, and says so before. He does it again when
// the other one has fallen off. Whoever stands on the loft across has come so far by himself, and jumps over.
void ClimbersHelp::AddLift()
{
    constexpr f32 k_fMoment = 5.0f, k_fWarning = 2.5f, k_fLoft = 4.2f;
    const CKBox roofs = GetMillRoofs(m_rShop.m_Stage.m_Land);
    const CKBox below = {{roofs.maximum.x, roofs.minimum.y, roofs.maximum.z}, roofs.minimum - k_vUpwards * 5.0f};
    CKDetectorEvent& rRoof = m_Scripts.AddZone(roofs);
    CKTimeCounter& rMoment = m_Scripts.AddTimer(k_fMoment, 0);
    m_Scripts.AddTrigger(m_rUntilFound).When(rRoof.m_EnteredEvents).Send(rMoment, CKCounterBase::k_MsgRunReset);
    ScriptTrigger allUp = m_Scripts.AddTrigger(m_rUntilFound);
    allUp.When(rRoof.m_EnteredEvents)
        .If(rRoof, CKDetectorEvent::k_ui32IsOccupied)
        .Send(*AddRoofHint(m_rLevel.m_Speech), CKSekens::k_MessagePlay);

    // Beside whoever stands there already.
    constexpr CKVector3 k_avSpots[] = {{6.9f, k_fMillGallery, 0.7f}, {6.9f, k_fMillGallery, -1.3f}};
    CKDetectorEvent& rTaken = m_Scripts.AddZone(CKSphere{m_Mill.ToWorld(k_avSpots[0]), 1.0f});
    CKExplosionFxData& rStraw = *AddStrawBurst(m_rLevel, m_rShop.m_Sounds);
    for (const u32 hero : {0u, 1u})
    {
        CKDetectorEvent& rBelow = AddZoneFor(hero, below);
        CKDetectorEvent& rLoft = AddZoneFor(hero, GetBox(11.4f, -0.3f, 2.0f, k_fLoft, k_fMillGallery + 2.0f));
        allUp.When(rBelow.m_ExitedEvents).If(rBelow, CKDetectorEvent::k_ui32IsOccupied, false);
        CKTimeCounter& rPull = m_Scripts.AddTimer(k_fWarning);
        m_Scripts.AddTrigger(m_rUntilFound)
            .When(rMoment.m_PeriodEvents)
            .If(rRoof, CKDetectorEvent::k_ui32IsOccupied)
            .If(rBelow, CKDetectorEvent::k_ui32IsOccupied)
            .If(rLoft, CKDetectorEvent::k_ui32IsOccupied, false)
            .Send(*AddPullWords(m_rLevel.m_Speech, hero == 0), CKSekens::k_MessagePlay)
            .Send(rPull, CKCounterBase::k_MsgRunReset);
        for (const bool bTaken : {false, true})
        {
            CKMarkerBeacon* pSpot = AddMark(m_rLevel, {m_Mill.ToWorld(k_avSpots[bTaken]), m_Mill.m_fHeading + 180.0f});
            m_Scripts.AddTrigger(m_rUntilFound)
                .When(rPull.m_PeriodEvents)
                .If(rRoof, CKDetectorEvent::k_ui32IsOccupied)
                .If(rBelow, CKDetectorEvent::k_ui32IsOccupied)
                .If(rLoft, CKDetectorEvent::k_ui32IsOccupied, false)
                .If(rTaken, CKDetectorEvent::k_ui32IsOccupied, bTaken)
                .Send(rStraw, CKExplosionFxData::k_MsgPlayAtObject, m_rHeroes.m_apHeroes[hero])
                .Send(*m_rHeroes.m_apHeroes[hero], CKHkHeroBase::k_MsgPlaceControlled, pSpot)
                .Send(rStraw, CKExplosionFxData::k_MsgPlay, pSpot);
        }
    }
}

// Of two friends, one is on the roof and the other one still before the gate: both are seen from there.
void ClimbersHelp::AddView()
{
    constexpr CKVector3 k_vEye = {9.0f, 8.2f, 14.5f}, k_vTarget = {8.2f, 2.6f, 1.2f};
    constexpr CKVector3 k_vLeft = {0.5f, -1.0f, 2.5f}, k_vRight = {14.5f, k_fMillGallery + 2.5f, 2.5f};
    CKCameraSector& rSector =
        *AddFixedCamera(m_rLevel, m_Mill.ToWorld(k_vEye), m_Mill.ToWorld(k_vLeft), m_Mill.ToWorld(k_vRight), 1.2f);
    rSector.SetActive(false);
    CKCameraTrackBase& rCamera = *rSector.m_apCameras.front();
    rCamera.m_ui32Flags = CKCameraTrackBase::k_KeepsTarget;
    rCamera.m_v3TargetPoint = m_Mill.ToWorld(k_vTarget);
    rCamera.m_Lens = m_rShop.MakeLens(53.0f);
    CKDetectorEvent& rRoof = m_Scripts.AddZone(GetMillRoofs(m_rShop.m_Stage.m_Land));
    CKTriggerDomain& rAlways = m_Scripts.AddDomain();
    m_Scripts.AddTrigger(rAlways).When(rRoof.m_EnteredEvents).Send(rSector, k_MsgSwitchOn);
    m_Scripts.AddTrigger(rAlways).When(rRoof.m_ExitedEvents).Send(rSector, k_MsgSwitchOff);
}

// Whoever lands on the shed before the mill has missed the board. Once he is up again, he needs no telling.
void ClimbersHelp::AddShedHint()
{
    CKSekens& rHint = *::AddShedHint(m_rLevel.m_Speech);
    m_Scripts.AddTrigger(m_rUntilFound)
        .When(m_Scripts.AddZone(GetBox(0.0f, 4.2f, 1.7f, 2.6f, 4.4f)).m_EnteredEvents)
        .Send(rHint, CKSekens::k_MessagePlay);
    m_Scripts.AddTrigger(m_rUntilFound)
        .When(m_Scripts.AddZone(GetBox(0.0f, 4.2f, 4.6f, 2.6f, k_fMillGallery - 0.2f)).m_ExitedEvents)
        .Send(rHint, CKSekens::k_MessageStop);
}
} // namespace

void AddClimbersHelp(Workshop& a_rShop)
{
    ClimbersHelp help(a_rShop);
    help.AddGripHint();
    help.AddStraw();
    help.AddLift();
    help.AddView();
    help.AddShedHint();
}
