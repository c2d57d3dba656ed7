#include "sample/props/RopeGate.h"

#include "authoring/Ropes.h"
#include "authoring/Scripts.h"
#include "authoring/stage/Mechanisms.h"
#include "fx/signs/CKInputIconFx.h"
#include "hero/CKGrpHeroBase.h"
#include "mechanisms/CKHkBar.h"
#include "mechanisms/CKHkDoor.h"
#include "sample/figures/HeroFigures.h"
#include "sample/levels/Workshop.h"
#include "sample/props/Furniture.h"
#include "sample/props/Ledges.h"
#include "sample/props/Signs.h"
#include "sample/sound/Noises.h"
#include "script/speech/CKSekens.h"

#include <span>

CKHkBar& AddPullRope(Workshop& a_rShop, const Place& a_rFloor)
{
    constexpr Finish k_Hemp = {Stuff::Thatch, Rgb(0xE8D8B0)};
    constexpr f32 k_fPost = 1.9f, k_fTop = k_fRopeAnchor + 0.1f;
    Model gallows, placed, rope, bar;
    gallows.AddBeam(k_Timber, {-k_fPost - 0.4f, k_fTop, 0}, {k_fPost + 0.4f, k_fTop, 0}, 0.2f);
    for (const f32 side : {-1.0f, 1.0f})
    {
        gallows.AddBeam(k_Timber, {side * k_fPost, -0.3f, 0}, {side * k_fPost, k_fTop, 0}, 0.2f);
        gallows.AddBeam(k_Timber, {side * k_fPost, k_fTop - 0.8f, 0}, {side * (k_fPost - 0.7f), k_fTop, 0}, 0.12f);
        gallows.AddSolidPost({side * k_fPost, 0, 0}, 0.14f, k_fTop);
    }
    const CKVector3 vHook = {k_fPost - 0.1f, k_fTop - 0.15f, 0.45f}; // so that one sees the rope at night
    gallows.AddBeam(k_Timber, {vHook.x, vHook.y, 0}, vHook, 0.07f);
    gallows.Add(MakeLantern(k_Candlelight), Place{vHook});
    placed.Add(gallows, a_rFloor);
    a_rShop.m_Stage.Put(std::move(placed));

    rope.AddBeam(k_Hemp, {}, k_vUpwards, 0.06f);
    AddStripes(bar, {-0.45f, 0, 0}, {0.45f, 0, 0});
    bar.AddEgg(k_Hemp, {}, {0.09f, 0.1f, 0.1f});
    rope.m_bIsBuilding = bar.m_bIsBuilding = true; // they stay in the picture with whoever hangs there
    CKSoundList* pSounds = a_rShop.m_Sounds.AddList(
        {MakeThud(0.3f, 160.0f, 0.6f), MakeCreak(), MakeThud(0.12f, 320.0f, 0.3f), MakeWhoosh(0.25f, 700.0f)}, 4.0f,
        40.0f);
    CKHkBar& rBar =
        AddRope(a_rShop.m_Stage, a_rFloor,
                {.m_Rope = rope, .m_Bar = bar, .m_apHeroClips = AddRopeClips(a_rShop.m_rLevel), .m_pSounds = pSounds});
    rBar.m_bStaysPulled = true;      // until somebody has let go (HoldUp); for good, once nobody needs it
    rBar.m_fPullTime = 2.5f;         // the other one waits for it
    rBar.m_bSwitchHeroOnGrab = true; // whoever plays alone is the one who walks through
    rBar.m_pPromptIcon = AddInputIcon(a_rShop.m_rLevel, GameAction::k_Jump);
    rBar.m_pPumpIcon = AddInputIcon(a_rShop.m_rLevel, GameAction::k_Hit);
    // Below the beam, where one sees it from the rope's foot, and before the rope.
    constexpr f32 k_fSignHeight = k_fRopeAnchor - 0.5f, k_fBeforeRope = 0.5f;
    for (CKInputIconFxData* pSign : {rBar.m_pPromptIcon, rBar.m_pPumpIcon})
    {
        pSign->m_vOffset = k_vUpwards * k_fSignHeight;
        pSign->m_fLift = k_fBeforeRope;
    }
    rBar.m_pInteraction = a_rShop.m_rWorld.AddTexts(a_rShop.m_rLevel, {{u"#$3# Pull", u"#$3# Tirer"}});
    return rBar;
}

CKHkDoor& AddPortcullis(Workshop& a_rShop, const Place& a_rPlace, const CKVector2& a_vSize)
{
    constexpr f32 k_fLeft = 0.2f; // of it below the lintel, once it is up
    const auto [width, height] = a_vSize;
    DoorDraft draft = {
        .m_Right = {}, .m_fWidth = width, .m_fOpening = height - k_fLeft, .m_pSounds = a_rShop.m_Sounds.AddDoor()};
    for (f32 x = -0.5f * width + 0.2f; x < 0.5f * width; x += 0.3f)
        draft.m_Right.AddBox(k_Iron, {x, 0.05f, 0}, {0.07f, height - 0.1f, 0.07f});
    for (f32 y = 0.5f; y < height - 0.3f; y += 0.7f)
        draft.m_Right.AddBox(k_Timber, {0, y, 0}, {width, 0.14f, 0.12f});
    return AddDoor(a_rShop.m_Stage, a_rPlace, std::move(draft));
}

void HoldUp(Workshop& a_rShop, CKTriggerDomain& a_rDomain, CKHkBar& a_rRope, CKHkDoor& a_rGate)
{
    constexpr f32 k_fCoolDown = 12.0f;
    Scripts scripts(a_rShop.m_rLevel);
    scripts.AddTrigger(a_rDomain).When(a_rRope.m_aEvents[CKHkBar::k_PulledEvent]).Send(a_rGate, CKHkDoor::k_MsgOpen);
    scripts.AddTrigger(a_rDomain)
        .When(a_rRope.m_aEvents[CKHkBar::k_LetGoEvent])
        .When(a_rShop.m_rLevel.m_pGameManager->m_RestartEvents)
        .Send(a_rGate, CKHkDoor::k_MsgClose)
        .Send(a_rRope, CKHkBar::k_MsgReset);

    // Whoever hangs there tells what each of the two does now, and who plays alone that he is the other one.
    const SpokenLine aAlone[] = {{k_Joss,
                                  {u"I pull the gate up! You play Orla now:\\nrun through, once it's open.",
                                   u"Je lève la herse ! Tu joues Orla :\\npasse, dès qu'elle est ouverte."}},
                                 {k_Orla,
                                  {u"I pull the gate up! You play Joss now:\\nrun through, once it's open.",
                                   u"Je lève la herse ! Tu joues Joss :\\npasse, dès qu'elle est ouverte."}}};
    const SpokenLine aPulls[] = {{k_Joss,
                                  {u"I pull the gate up! Orla, it's you\\nwho runs through, once it's open.",
                                   u"Je lève la herse ! Orla, c'est toi\\nqui passes, dès qu'elle est ouverte."}},
                                 {k_Orla,
                                  {u"I pull the gate up! Joss, it's you\\nwho runs through, once it's open.",
                                   u"Je lève la herse ! Joss, c'est toi\\nqui passes, dès qu'elle est ouverte."}}};
    const SpokenLine aUp[] = {
        {k_Joss,
         {u"It's up, and I'm holding it.\\nRun through, Orla!", u"Elle est levée, je la tiens.\\nPasse, Orla !"}},
        {k_Orla,
         {u"It's up, and I'm holding it.\\nRun through, Joss!", u"Elle est levée, je la tiens.\\nPasse, Joss !"}}};
    const auto say = [&](CKEventList& a_rWhen, std::span<const SpokenLine> a_aLines, i32 a_i32Players = 0) // 0: any
    {
        for (std::size_t hero = 0; hero < a_aLines.size(); ++hero)
        {
            ScriptTrigger line = scripts.AddTrigger(a_rDomain);
            line.When(a_rWhen)
                .If(a_rRope, CKHkBar::k_HangingHero, CKComparator::k_Equal, i32(hero))
                .Send(*a_rShop.m_rLevel.m_Speech.Add({{a_aLines[hero]}}, {.m_fCoolDown = k_fCoolDown}),
                      CKSekens::k_MessagePlay);
            if (a_i32Players != 0)
                a_rShop.m_aWhenBuilt.push_back( // the heroes may be made later
                    [line, a_i32Players, &rGame = *a_rShop.m_rLevel.m_pGameManager]() mutable {
                        line.If(*rGame.m_pHeroGroup, CKGrpHeroBase::k_ControlledCount, CKComparator::k_Equal,
                                a_i32Players);
                    });
        }
    };
    say(a_rRope.m_aEvents[CKHkBar::k_GrabbedEvent], aAlone, 1);
    say(a_rRope.m_aEvents[CKHkBar::k_GrabbedEvent], aPulls, 2);
    say(a_rGate.m_evOpened, aUp);
}
