#include "sample/levels/BuriedSacks.h"

#include "authoring/Beacons.h"
#include "authoring/Cameras.h"
#include "authoring/Effects.h"
#include "authoring/Scripts.h"
#include "authoring/Sprites.h"
#include "authoring/stage/Solids.h"
#include "camera/CKCameraBeacon.h"
#include "engine/CKMessages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "levelobjects/collectibles/CKBurriedBonusCpnt.h"
#include "levelobjects/collectibles/CKGrpQ4BurriedBonus.h"
#include "levelobjects/collectibles/CKHkQ4BurriedBonus.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "render/CKBoundingSphere.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroEffects.h"
#include "sample/props/Blasts.h"
#include "sample/props/Palette.h"
#include "sample/props/Specks.h"
#include "sample/sound/Noises.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "showcase/CKHkShowDiveHelp.h"
#include "world/CDynamicGround.h"
#include "world/CKVolumeMask.h"

#include <cmath>

namespace
{
constexpr Tint k_Earth = Rgb(0x7C644C);
constexpr f32 k_fDigs = 2.6f;  // a dive so far from the heap
constexpr u32 k_ui32Sacks = 8; // as many as are ever seen at once

// Lies any way up, so it is as wide as it is high. The cord is gold: take it.
Model MakeSack()
{
    constexpr Finish k_Jute = {Stuff::Plain, Rgb(0xC89C60)}, k_Patch = {Stuff::Plain, Rgb(0x9C5C38)},
                     k_Cord = {Stuff::Glow, Rgb(0xF0B030)};
    Model sack;
    sack.AddEgg(k_Jute, {0, -0.07f, 0}, {0.4f, 0.36f, 0.4f}, 10);
    sack.AddTurned(k_Jute, {0, 0.2f, 0}, {{0.2f, 0.0f}, {0.1f, 0.1f}, {0.24f, 0.28f}, {0.1f, 0.24f}}, 8);
    sack.AddTurned(k_Cord, {0, 0.2f, 0}, {{0.11f, 0.04f}, {0.17f, 0.08f}, {0.17f, 0.12f}, {0.11f, 0.16f}}, 8);
    for (const f32 side : {-1.0f, 1.0f}) // on every side something shows that it is a sack
        sack.AddEgg(k_Patch, {0.33f * side, -0.09f, 0.1f * side}, {0.09f, 0.14f, 0.16f}, 6);
    for (const f32 turn : {45.0f, 225.0f})
        sack.AddBeam(k_Cord, GetBearing(turn) * 0.4f - k_vUpwards * 0.1f, {0, 0.27f, 0}, 0.05f);
    return sack;
}

// Of iron, with red stripes and a fuse.
Model MakeTrap()
{
    Model trap;
    trap.AddTurned(k_Iron, {}, {{0.0f, 0.05f}, {0.22f, 0.08f}, {0.34f, 0.3f}, {0.3f, 0.52f}, {0.12f, 0.62f}}, 10);
    trap.AddTurned({{}, k_Red}, {}, {{0.335f, 0.24f}, {0.36f, 0.26f}, {0.36f, 0.36f}, {0.335f, 0.38f}}, 10);
    trap.AddTurned({{}, k_Red}, {}, {{0.13f, 0.6f}, {0.17f, 0.6f}, {0.17f, 0.68f}, {0.0f, 0.68f}}, 8);
    trap.AddBeam(k_Linen, {0, 0.66f, 0}, {0.06f, 0.86f, 0}, 0.04f);
    for (const f32 turn : {0.0f, 90.0f, 180.0f, 270.0f})
        trap.AddEgg(k_Gold, GetBearing(turn) * 0.3f + k_vUpwards * 0.46f, {0.06f, 0.06f, 0.06f}, 6);
    return trap;
}

Model MakeMound()
{
    Model mound;
    mound.AddTurned({Stuff::Plain, k_Earth}, {}, {{0.62f, -0.05f}, {0.48f, 0.07f}, {0.26f, 0.14f}, {0.0f, 0.16f}}, 9);
    return mound;
}
} // namespace

BuriedSacks::BuriedSacks(Workshop& a_rShop)
    : m_rShop(a_rShop), m_rGroup(*a_rShop.m_rLevel.NewGroup<CKGrpQ4BurriedBonus>(a_rShop.m_rLevel.m_pMecas))
{
    m_rGroup.m_MemberPool.m_pReference = &m_rGroup;
    m_rGroup.m_bDistanceLimited = m_rGroup.m_bNearestFirst = true;
    m_rGroup.m_fMaxDistance = 30.0f;
    m_rGroup.m_fDigRadius = k_fDigs;
    m_rGroup.m_fBlockSize = 0.9f; // whoever has dived stands on it or before it, and strikes from there
    m_rGroup.m_avPopCurve = {{0.0f, 0.0f}, {0.5f, 1.6f}, {0.75f, 1.25f}, {1.0f, 1.4f}};
    AddKinds();
    AddSacks();
    AddTrap();
    AddEffects();
    AddSpeech();
}

void BuriedSacks::AddKinds()
{
    for (const Content eContent : {k_Pennies, k_Doubtful, k_Unburied})
    {
        auto* pKind = m_rGroup.m_apKinds.emplace_back(m_rLevel.New<CKBurriedBonusCpnt>());
        pKind->m_i32BonusKind = CKQ4GameManager::k_Coin;
        pKind->m_bBuried = eContent != k_Unburied;
        if (eContent != k_Doubtful)
            continue;
        pKind->m_fTrapChance = 1.0f / 3.0f;
        pKind->m_ui8MinBonus = 9; // or nobody would risk it
        pKind->m_ui8MaxBonus = 14;
    }
}

void BuriedSacks::AddSacks()
{
    constexpr f32 k_fRadius = 0.4f, k_fTop = 0.3f;
    Model::Solid body = {.m_avOutline = {}, .m_fHeight = k_fTop, .m_afTops = std::vector<f32>(8, k_fTop)};
    for (f32 turn = 0.0f; turn < 360.0f; turn += 45.0f)
        body.m_avOutline.push_back(GetBearing(turn) * k_fRadius);
    const CKSoundList& rSounds = *m_rShop.m_Sounds.AddList(
        {MakeThud(0.18f, 210.0f, 0.8f), MakePlop(0.45f, 12), MakePlop(0.6f, 9), MakeRattle()}, 4.0f, 40.0f);
    for (u32 i = 0; i < k_ui32Sacks; ++i)
    {
        auto& rSack = *m_rLevel.New<CKHkQ4BurriedBonus>();
        rSack.m_pGroup = &m_rGroup;
        rSack.m_ui32Flags |= CKSectorObjectBase::k_Dead;
        rSack.m_pNode = m_rLevel.m_Scenery.AddNode(*m_rLevel.m_pSceneRoot, {});
        rSack.m_pNode->SetHidden(true);
        rSack.m_pVisual = m_rShop.m_Stage.AddMovable(MakeSack(), *m_rLevel.m_pSceneRoot, {});
        rSack.m_pNode->AddChild(*rSack.m_pVisual);
        rSack.m_pCollisionMesh = AddMovingPlatform(m_rLevel, *rSack.m_pNode, body);
        rSack.m_pCollisionMesh->m_ui16Flags = CCollisionMeshBase::k_Slender;
        auto* pVolume = m_rLevel.New<CKBoundingSphere>();
        pVolume->m_ui8VolumeKind = VolumeKind::k_Thing;
        rSack.m_pNode->AddChild(*pVolume);
        rSack.m_pHitVolume = pVolume;
        rSack.m_pSoundList = m_rShop.m_Sounds.Copy(rSounds);
        m_rGroup.AddMember(&rSack);
        m_rGroup.m_MemberPool.m_apItems.push_back(&rSack);
    }
}

void BuriedSacks::AddTrap()
{
    constexpr f32 k_fReach = 2.0f, k_fWatched = 14.0f; // whoever stands a step off keeps his hearts
    m_rGroup.m_pTrapNode = m_rShop.m_Stage.AddMovable(MakeTrap(), *m_rLevel.m_pSceneRoot, {});
    m_rGroup.m_pTrapNode->SetHidden(true);
    m_rGroup.m_pTrapExplosion = AddExplosion(m_rLevel, m_rShop.m_Sounds.AddBang(), k_fReach);
    m_rGroup.m_pTrapExplosion->m_fMaxRadius = k_fReach;

    CParticlesNodeFx* pFuse = AddParticlesNode(m_rLevel, *m_rGroup.m_pTrapNode, {0.06f, 0.9f, 0},
                                               MakeSpecks({.m_fGap = 0.02f,
                                                           .m_fSpeed = 1.6f,
                                                           .m_fFall = 5.0f,
                                                           .m_fSize = 0.12f,
                                                           .m_fLife = 0.4f,
                                                           .m_fSpread = 0.6f,
                                                           .m_Colour = {1.0f, 0.7f, 0.2f, 1.0f}}),
                                               m_rLevel.AddTexture("blob", PaintBlob()), CDrawMode::Additive);
    pFuse->SetEmitting(true);
    m_rGroup.m_pTrapFx = pFuse;

    auto* pCamera = m_rGroup.m_pTrapCamera = m_rLevel.AddActor<CKCameraBeacon>();
    pCamera->m_pNode = m_rLevel.m_Scenery.AddNode(*m_rGroup.m_pTrapNode, {});
    pCamera->m_fRadius = k_fWatched;
}

void BuriedSacks::AddEffects()
{
    const auto add = [&](const Specks& a_rSpecks, const char* a_szTexture, const gfx::Image& a_rImage)
    { return AddSpecks(m_rLevel, a_rSpecks, m_rLevel.AddTexture(a_szTexture, a_rImage)); };
    const CKColourF clods = {0.5f, 0.36f, 0.2f, 1.0f}, dust = {0.84f, 0.74f, 0.58f, 0.7f};
    m_rGroup.m_pSparkFx =
        add({.m_fSpeed = 2.5f, .m_fSize = 0.5f, .m_fLife = 0.3f, .m_Colour = {1.0f, 0.94f, 0.7f, 1.0f}}, "blob",
            PaintBlob());
    m_rGroup.m_pDirtFx = add({.m_ui32Most = 160,
                              .m_fGap = 0.1f,
                              .m_fSpeed = 1.7f,
                              .m_fFall = 7.0f,
                              .m_fSize = 0.14f,
                              .m_fLife = 0.45f,
                              .m_fSpread = 0.25f,
                              .m_Colour = clods},
                             "drop", PaintDrop());
    m_rGroup.m_pDigFx =
        add({.m_fSpeed = 0.8f, .m_fSize = 1.6f, .m_fLife = 0.9f, .m_Colour = dust}, "puff", PaintPuff());
    m_rGroup.m_pBreakFx = AddStrawBurst(m_rLevel, m_rShop.m_Sounds);
    m_rGroup.m_pBreakFx->m_fMaxRadius = 1.0f; // a trap closes the way that far, and others stand further off
    m_rGroup.m_pQuake = MakeJolt(m_rLevel, 0.35f, 0.5f);
}

void BuriedSacks::AddSpeech()
{
    constexpr f32 k_fOnceInAWhile = 60.0f, k_fRarely = 600.0f; // whoever has dug once knows how
    constexpr f32 k_fSilence = 2.0f;                           // whatever else is said there comes first
    constexpr u32 k_ui32ToItsEnd = 0;                          // or waits, once somebody tells of the heap
    Speech& rSpeech = m_rLevel.m_Speech;
    const auto say = [&](const Words& a_raWords) {
        return rSpeech.Add({{{k_Orla, a_raWords}}}, {.m_fCoolDown = 5.0f});
    };
    m_pNoDiveWords = say({u"Only a dive out of the second jump digs!\\nTap #$2# twice, fast, and then #$5#.",
                          u"Pour creuser, on plonge au deuxième saut !\\nTape deux fois vite #$2#, puis #$5#."});
    m_pTooFarWords = say({u"Too far from the heap! Dive right beside it.", u"Trop loin du tas ! Plonge juste à côté."});
    m_rGroup.m_pSekensLauncher = rSpeech.AddLines(
        {{k_Joss,
          {u"There it is! Strike it\\nbefore it hides again!", u"Le voilà ! Frappe-le\\navant qu'il se recache !"}},
         {k_Joss, {u"What have we here?", u"Qu'avons-nous là ?"}},
         {k_Orla, {u"Let's have a look!", u"Voyons voir !"}}},
        {.m_fCoolDown = k_fOnceInAWhile});
    std::vector<CKSekens*>& rapLines = m_rGroup.m_pSekensLauncher->m_apSekens;
    rapLines.insert(
        rapLines.begin(),
        rSpeech.Add({{{k_Orla,
                       {u"Something lies under that heap of earth. Jump,\\njump again at once, and dive with #$5#!",
                        u"Quelque chose se cache sous ce tas de terre.\\n"
                        u"Saute, ressaute aussitôt, et plonge avec #$5# !"}}}},
                    {.m_fCoolDown = k_fRarely, .m_fSilence = k_fSilence, .m_ui32Flags = k_ui32ToItsEnd}));
}

void BuriedSacks::Put(const Place& a_rPlace, Content a_eContent) const
{
    constexpr f32 k_fSoil = 1.7f;
    const BeaconKind kind = {.m_ui8Code = CKGrpQ4BurriedBonus::k_ui8BeaconKind,
                             .m_ui8Bits = CKGrpQ4BurriedBonus::k_ui32BitsPerBeacon,
                             .m_pOwner = &m_rGroup};
    Stage& rStage = m_rShop.m_Stage;
    const Place spot = rStage.m_Land.Drop(a_rPlace);
    rStage.m_Ground.AddPatch(
        {.m_Place = spot, .m_vSize = {k_fSoil, k_fSoil}, .m_Tint = k_Earth, .m_fRounding = 0.5f * k_fSoil});
    if (a_eContent != k_Unburied)
        rStage.Put(MakeMound(), spot);
    const auto& rFindSector = rStage.m_Setting.m_FindSector;
    const BeaconPlace place = {spot.m_vPoint, spot.m_fHeading, a_eContent,
                               a_eContent == k_Unburied ? 0u : u32(CKGrpQ4BurriedBonus::k_Buried)};
    AddBeacons(m_rLevel, rFindSector ? u32(Stage::GetSectorNumber(rFindSector(spot.m_vPoint))) : 0, kind, {&place, 1});
}

void BuriedSacks::ShowKeys(const Place& a_rPlace) const
{
    constexpr f32 k_fHalfAJump = 1.3f; // also for whoever is in the air
    auto& rHint = *m_rLevel.AddActor<CKHkShowDiveHelp>();
    rHint.m_Where = {m_rShop.m_Stage.m_Land.Drop(a_rPlace).m_vPoint + k_vUpwards * k_fHalfAJump,
                     std::hypot(k_fDigs, k_fHalfAJump)};
    rHint.m_pText =
        m_rShop.m_rWorld.AddText({u"#$2# #$2# fast, then #$5#: dig", u"#$2# #$2# vite, puis #$5# : creuser"});
    rHint.m_pNoDiveWords = m_pNoDiveWords;
    rHint.m_pBesideWords = m_pTooFarWords;
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(m_rGroup.m_RevealEvents).Send(rHint, k_MsgSwitchOff);
}
