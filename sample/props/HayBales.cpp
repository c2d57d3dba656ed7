#include "sample/props/HayBales.h"

#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "levelobjects/CKHkHeroActivator.h"
#include "mechanisms/push/CKHkPushObstacle.h"
#include "mechanisms/push/CKHkPushStack.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroFigures.h"
#include "sample/levels/Workshop.h"
#include "sample/props/Lever.h"
#include "sample/props/Palette.h"
#include "sample/props/Signs.h"
#include "sample/sound/Noises.h"
#include "sample/sound/People.h"

#include <cmath>

namespace
{
CParticlesNodeFx* AddChaff(SampleLevel& a_rLevel, f32 a_fSpeed, u32 a_ui32PerEmission)
{
    auto pChaff = std::make_unique<gfx::Emitter>(90);
    pChaff->m_i32PerEmission = i32(a_ui32PerEmission);
    pChaff->m_fLife = 0.7f;
    pChaff->m_fLifeVariation = 0.2f;
    pChaff->m_fSpeed = a_fSpeed;
    pChaff->m_fSpeedVariation = 0.5f * a_fSpeed;
    pChaff->m_vDirection = {0.0f, 0.35f, 0.0f};
    pChaff->m_vDirectionVariation = {1.0f, 0.3f, 1.0f};
    pChaff->m_vBox = {0.9f, 0.05f, 0.9f};
    pChaff->m_StartColour = {0.94f, 0.84f, 0.6f, 0.5f};
    pChaff->m_EndColour = {0.95f, 0.88f, 0.7f, 0.0f};
    pChaff->m_Sizes = {{0.16f, 0.16f}, {0.05f, 0.05f}, {0.55f, 0.55f}, {0.15f, 0.15f}};
    pChaff->m_Points.emplace();
    CParticlesNodeFx* pNode = AddParticlesNode(a_rLevel, *a_rLevel.m_pSceneRoot, {}, std::move(pChaff),
                                               a_rLevel.AddTexture("puff", PaintPuff()));
    pNode->SetFlags(CParticlesNodeFx::k_UpdateUnseen | CParticlesNodeFx::k_PerPoint | CParticlesNodeFx::k_PointsForOnce,
                    true);
    pNode->SetEmitting(false);
    return pNode;
}

// An arrow: up from the bale, then down to where it could go.
CNode* AddSign(Workshop& a_rShop)
{
    Model sign;
    sign.AddTurned({{}, k_Red}, {}, {{0.0f, -0.2f}, {0.16f, 0.0f}, {0.06f, 0.0f}, {0.06f, 0.2f}, {0.0f, 0.2f}}, 8);
    CNode* pNode = a_rShop.m_Stage.AddMovable(std::move(sign), *a_rShop.m_rLevel.m_pSceneRoot, {});
    pNode->SetHidden(true);
    return pNode;
}

CKInputIconFxData* AddIcon(SampleLevel& a_rLevel)
{
    CKInputIconFxData* pIcon = AddInputIcon(a_rLevel, GameAction::k_Hit);
    pIcon->m_vOffset = {0, 0.75f, 0};
    return pIcon;
}

// By hero: pushes; comes; finds no room beside it; runs after it.
CKSekensLauncherCpnt* AddWords(Speech& a_rSpeech)
{
    return a_rSpeech.AddLines(
        {{k_Joss, {u"And... heave!", u"Et... ho hisse !"}},
         {k_Orla, {u"Heave, ho!", u"Oh, hisse !"}},
         {k_Joss, {u"Coming!", u"J'arrive !"}},
         {k_Orla, {u"I'll take this side.", u"Je prends ce côté."}},
         {k_Joss, {u"I can't get to it!", u"Je ne peux pas l'atteindre !"}},
         {k_Orla, {u"There's no room for me beside it.", u"Il n'y a pas de place pour moi à côté."}},
         {k_Joss,
          {u"There's a sheep in this bale! One push,\\nand it runs until something stops it.",
           u"Il y a un mouton dans la botte ! Une poussée,\\net il court jusqu'au premier obstacle."}},
         {k_Orla,
          {u"A sheep sits in this bale! One push,\\nand it runs until something stops it.",
           u"Un mouton se cache dans la botte ! Une poussée,\\net il court jusqu'au premier obstacle."}}},
        {.m_fCoolDown = 60.0f, .m_fSilence = 0.5f});
}

// With a rest after it: whoever waits calls again and again.
CKSoundList* AddCalls(Sounds& a_rSounds)
{
    return a_rSounds.AddList({SayAt(190.0f, u"ohe! hei!....."), SayAt(165.0f, u"hei, oho!.....")}, 4.0f, 40.0f);
}
} // namespace

// A pillow with corners, tied twice with a striped ribbon. All of one stuff: there may be many.
Model MakeBale(f32 a_fHeight)
{
    constexpr f32 k_fHalf = 0.46f;
    const auto getShape = [](f32 a_fHalf, const std::vector<Model::Ring>& a_raOutline)
    {
        return [=](f32 a_fAround, f32 a_fUp)
        {
            const f32 row = a_fUp * f32(a_raOutline.size() - 1);
            const std::size_t low = std::min(std::size_t(row), a_raOutline.size() - 2);
            const f32 share = row - f32(low);
            const f32 size = std::lerp(a_raOutline[low].m_fRadius, a_raOutline[low + 1].m_fRadius, share);
            const f32 height = std::lerp(a_raOutline[low].m_fHeight, a_raOutline[low + 1].m_fHeight, share);
            const CKVector3 vRound = GetBearing(360.0f * a_fAround + 15.0f);
            const f32 square =
                std::pow(std::pow(std::abs(vRound.x), 7.0f) + std::pow(std::abs(vRound.z), 7.0f), -1.0f / 7.0f);
            return vRound * (a_fHalf * size * square) + k_vUpwards * height;
        };
    };
    const f32 top = a_fHeight;
    Model bale;
    bale.AddRound(
        k_Straw, 12, 5,
        getShape(
            k_fHalf,
            {{0.92f, 0.0f}, {1.0f, 0.09f}, {1.02f, 0.5f * top}, {1.0f, top - 0.1f}, {0.9f, top}, {0.0f, top + 0.01f}}));
    for (f32 height = 0.26f; height < top; height += 0.5f)
        bale.AddRound({Stuff::Thatch, u32(height / 0.5f) % 2 == 0 ? k_Red : k_Linen.m_Tint}, 12, 1,
                      getShape(k_fHalf + 0.012f, {{1.01f, height - 0.035f}, {1.01f, height + 0.035f}}));
    return bale;
}

HayBales::HayBales(Workshop& a_rShop)
    : m_rShop(a_rShop)
    , m_apHeroClips(AddPushClips(a_rShop.m_rLevel))
    , m_pGrabIcon(AddIcon(a_rShop.m_rLevel))
    , m_pSounds(a_rShop.m_Sounds.AddList({MakeDragging(), MakeThud(0.3f, 80.0f, 0.5f)}, 4.0f, 40.0f))
    , m_pTrail(AddChaff(a_rShop.m_rLevel, 0.5f, 1))
    , m_pPuff(AddChaff(a_rShop.m_rLevel, 1.8f, 14))
    , m_pPrompts(a_rShop.m_rWorld.AddTexts(
          a_rShop.m_rLevel, {k_aHoldAndRun, {u"#$3# Hold, tap fast to lift", u"#$3# Tenir, tapoter vite"}}))
    , m_pWords(AddWords(a_rShop.m_rLevel.m_Speech))
    , m_rGroup(AddPushGroup(a_rShop.m_rLevel, {.m_apHeroClips = m_apHeroClips,
                                               .m_pGrabIcon = m_pGrabIcon,
                                               .m_pTeamIcon = AddIcon(a_rShop.m_rLevel),
                                               .m_pDust = m_pTrail,
                                               .m_pCalls = AddCalls(a_rShop.m_Sounds),
                                               .m_pSign = AddSign(a_rShop)}))
{
}

void HayBales::BringHome(CKHkHeroActivator& a_rLever) const
{
    BringHome(a_rLever, m_apBales);
    for (CKHkPushObstacle* pWagon : m_apWagons)
        Pull(m_rShop, a_rLever, *pWagon, CKHkPushObstacle::k_MsgBeginUndone);
}

void HayBales::BringHome(CKHkHeroActivator& a_rLever, std::span<CKHkPushStack* const> a_apBales) const
{
    for (CKHkPushStack* pBale : a_apBales)
        Pull(m_rShop, a_rLever, *pBale, CKHkPushStack::k_MsgGoHome);
}

CKHkPushStack& HayBales::Add(const Place& a_rPlace)
{
    return Add(a_rPlace, MakeBale(1.0f), 1.0f, 0);
}

CKHkPushStack& HayBales::AddTall(const Place& a_rPlace)
{
    return Add(a_rPlace, MakeBale(2.0f), 2.0f, CKHkPushStack::k_TwoHigh);
}

CKHkPushStack& HayBales::AddStone(const Place& a_rPlace)
{
    constexpr f32 k_fWide = 0.9f, k_fHigh = 2.0f, k_fEdge = 0.06f;
    Model stone;
    stone.AddBox(k_Masonry, {}, {k_fWide, k_fHigh - k_fEdge, k_fWide});
    stone.AddBox(k_Masonry, {0, k_fHigh - k_fEdge, 0}, {k_fWide - 2.0f * k_fEdge, k_fEdge, k_fWide - 2.0f * k_fEdge});
    for (const f32 height : {0.35f, 1.5f})
        stone.AddBox(k_Iron, {0, height, 0}, {k_fWide + 0.03f, 0.1f, k_fWide + 0.03f});
    return Add(a_rPlace, std::move(stone), k_fHigh, CKHkPushStack::k_TwoHigh);
}

CKHkPushStack& HayBales::Add(const Place& a_rPlace, Model a_Model, f32 a_fHeight, u32 a_ui32Flags)
{
    PushDraft draft = MakeDraft(*m_pSounds);
    draft.m_Model = std::move(a_Model);
    draft.m_fHeight = a_fHeight;
    draft.m_ui32Flags = a_ui32Flags;
    CKHkPushStack& rBale = AddPushBlock(m_rShop.m_Stage, m_rGroup, a_rPlace, std::move(draft));
    rBale.m_ui8TeamDivisor = 1; // one tap: whoever is slow would let go between two
    rBale.m_fTeamMoveSpeed = 0.0f;
    return *m_apBales.emplace_back(&rBale);
}

PushDraft HayBales::MakeDraft(const CKSoundList& a_rSounds) const
{
    return {.m_fWidth = 0.98f,
            .m_fHollow = 0.485f, // hay gives, or one could only take hold exactly before the middle
            .m_pSounds = m_rShop.m_Sounds.Copy(a_rSounds),
            .m_pTrail = m_pTrail,
            .m_pPuff = m_pPuff,
            .m_pPrompts = m_pPrompts,
            .m_pWords = m_pWords};
}
