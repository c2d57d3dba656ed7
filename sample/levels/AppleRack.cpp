#include "sample/levels/AppleRack.h"

#include "authoring/Cameras.h"
#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "levelobjects/CKHkBonusDistributor.h"
#include "render/CKBoundingSphere.h"
#include "render/CSGRootNode.h"
#include "sample/levels/Bonuses.h"
#include "sample/props/BonusModels.h"
#include "sample/props/Ledges.h"
#include "sample/props/Palette.h"
#include "sample/props/Signs.h"
#include "sample/props/Specks.h"
#include "sample/sound/Noises.h"
#include "world/CKVolumeMask.h"

namespace
{
constexpr u32 k_ui32Rows = 2, k_ui32PerRow = 3;
constexpr f32 k_fStep = 0.46f, k_fRowStep = 0.56f, k_fApple = 0.72f; // its size
constexpr CKVector3 k_vFirst = {-k_fStep, 0.98f, 0.05f};
constexpr f32 k_fWidth = 1.7f, k_fHeight = 1.95f;

// Two shelves between posts, under a little roof, with stripes where one strikes.
Model MakeRack()
{
    Model rack;
    for (const f32 side : {-0.5f, 0.5f})
        rack.AddBox(k_Timber, {side * k_fWidth, 0, 0}, {0.12f, k_fHeight, 0.5f});
    rack.AddBox(k_Planks, {0, 0, -0.2f}, {k_fWidth, k_fHeight, 0.08f});
    for (u32 row = 0; row < k_ui32Rows; ++row)
        rack.AddBox(k_Planks, {0, k_vFirst.y - 0.2f + k_fRowStep * f32(row), 0.03f}, {k_fWidth, 0.06f, 0.46f});
    for (const f32 side : {-1.0f, 1.0f})
        rack.AddCloth(k_Straw, {CKVector3{-0.6f * k_fWidth, k_fHeight + 0.3f, 0},
                                {0.6f * k_fWidth, k_fHeight + 0.3f, 0},
                                {0.6f * k_fWidth, k_fHeight - 0.05f, side * 0.5f},
                                {-0.6f * k_fWidth, k_fHeight - 0.05f, side * 0.5f}});
    rack.AddBox(k_Planks, {0, 0.0f, 0.2f}, {k_fWidth, 0.7f, 0.08f});
    AddStripes(rack, {0.5f * k_fWidth, 0.58f, 0.25f}, {-0.5f * k_fWidth, 0.58f, 0.25f});
    return rack;
}

CKSekensLauncherCpnt* AddSpeech(SampleLevel& a_rLevel)
{
    constexpr f32 k_fOnceInAWhile = 30.0f;
    return a_rLevel.m_Speech.AddLines(
        {{k_Joss, {u"Just what I needed.", u"Juste ce qu'il me fallait."}},
         {k_Orla, {u"One for the road!", u"Une pour la route !"}},
         {k_Joss, {u"We can't pay for that.", u"On ne peut pas la payer."}},
         {k_Orla, {u"Not enough pennies. Next time!", u"Pas assez de sous. La prochaine fois !"}},
         {k_Pell, {u"All gone.", u"Il n'y en a plus."}}},
        {.m_fCoolDown = k_fOnceInAWhile});
}
} // namespace

CKHkBonusDistributor& AddAppleRack(Workshop& a_rShop, const Place& a_rPlace)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Stage& rStage = a_rShop.m_Stage;
    Model body;
    body.AddSolidBox({0, 0, -0.35f}, {k_fWidth + 0.1f, 2.2f, 1.3f}); // nobody gets behind it
    const Place place = rStage.Put(body, a_rPlace);

    auto& rRack = *rLevel.AddMeca<CKHkBonusDistributor>();
    rRack.m_pNode =
        rStage.AddMovable(MakeRack(), rStage.GetLastingRootAround(place.m_vPoint + k_vUpwards * 2.5f), place);
    rRack.m_vRackOrigin = k_vFirst;
    rRack.m_ui8PerRow = k_ui32PerRow;
    rRack.m_fColumnStep = k_fStep;
    rRack.m_fRowStep = k_fRowStep;
    Model apple;
    apple.Add(MakeBonus(CKQ4GameManager::k_HealthPoint), Place{}.GetMatrix(k_fApple));
    for (u32 i = 0; i < k_ui32Rows * k_ui32PerRow; ++i)
    {
        rRack.m_apItems.push_back(rStage.AddMovable(apple, *rLevel.m_pSceneRoot, {}));
        rRack.m_pNode->AddChild(*rRack.m_apItems.back());
    }
    rRack.m_pBonusData = AddBonusData(rLevel, {{CKQ4GameManager::k_HealthPoint, 1, 1, k_HandedOver}});

    auto* pVolume = rLevel.New<CKBoundingSphere>();
    pVolume->m_fRadius = 1.6f; // whoever reads the price, three metres off, hits it
    pVolume->m_ui8VolumeKind = VolumeKind::k_Thing;
    pVolume->m_pOwner = &rRack;
    pVolume->SetPosition({0, 1.0f, 0.4f});
    rRack.m_pNode->AddChild(*pVolume);
    rRack.m_pHitVolume = pVolume;

    CParticlesNodeFx* pGlints = AddParticlesNode(rLevel, *rRack.m_pNode, {},
                                                 MakeSpecks({.m_fGap = 0.03f,
                                                             .m_fSpeed = 0.5f,
                                                             .m_fSize = 0.16f,
                                                             .m_fLife = 0.5f,
                                                             .m_fSpread = 0.4f,
                                                             .m_Colour = {1.0f, 0.84f, 0.4f, 0.9f}}),
                                                 rLevel.AddTexture("blob", PaintBlob()), CDrawMode::Additive);
    pGlints->SetEmitting(true);
    pGlints->SetHidden(true);
    rRack.m_pCarryFx = pGlints;

    rRack.m_pQuake = MakeJolt(rLevel, 0.4f, 1.0f)->m_pQuake;
    rRack.m_pIconFx = AddInputIcon(rLevel, GameAction::k_Hit);
    rRack.m_pIconFx->m_vOffset = {0, 2.75f, 0.2f};
    rRack.m_pPrompts =
        a_rShop.m_rWorld.AddTexts(rLevel, {{u"#$3# An apple for %PRICE%", u"#$3# Une pomme pour %PRICE%"}});
    rRack.m_pSoundList = a_rShop.m_Sounds.AddList(
        {MakeCoins(), MakeThud(0.3f, 130.0f, 0.3f), MakeThud(0.3f, 210.0f, 0.1f)}, 4.0f, 40.0f);
    rRack.m_pSekensLauncher = AddSpeech(rLevel);
    return rRack;
}
