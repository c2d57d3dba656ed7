// Threshing Floor: a round stage of planks on the lake. The Chaff drop in, and whoever stays up there wins.

#include "camera/CKCamera.h"
#include "camera/CKCameraSector.h"
#include "camera/CKSrvCamera.h"
#include "contests/CKHkVarnithGameArena.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "sample/levels/ChaffFights.h"
#include "sample/levels/Levels.h"
#include "sample/levels/trials/LakeStage.h"
#include "sample/props/BallGame.h"
#include "sample/props/Palette.h"

namespace
{
using Arena = CKHkVarnithGameArena;

constexpr f32 k_fTarget = 2.2f; // above the stage

// A post that comes up through the planks, with a target at its top. It is no ground: it would lift whoever stands
// there over the ropes.
void AddPillar(Workshop& a_rShop, Arena& a_rContest, const CKVector3& a_vMiddle)
{
    constexpr f32 k_fRing = 7.4f, k_fShaft = 10.5f, k_fBehind = 1.2f;
    CSGRootNode& rRoot = *a_rShop.m_rLevel.m_pSceneRoot;
    CKArenaPillar& rPillar = a_rContest.m_Pillar;
    CKHkEnemyTarget& rTarget = BallGame(a_rShop).AddDisc({a_vMiddle}, 200);
    rTarget.m_bBallMode = false;
    rPillar.m_pTarget = &rTarget;
    Model shaft;
    shaft.AddTurned(k_Timber, {0, k_fShaft - 3.2f, k_fBehind - 0.35f}, {{0.34f, 0.0f}, {0.3f, 3.1f}, {0.0f, 3.4f}}, 9);
    shaft.AddBeam(k_Iron, {0, k_fShaft, k_fBehind - 0.4f}, {0, k_fShaft, k_fBehind + 0.3f}, 0.12f);
    rPillar.m_pShaft = a_rShop.m_Stage.AddMovable(std::move(shaft), rRoot, {a_vMiddle});
    rPillar.m_pNode = a_rShop.m_Stage.AddMovable({}, rRoot, {a_vMiddle});
    rPillar.m_fDelay = 4.0f; // whoever has read of it looks for it
    rPillar.m_fDelaySpread = 1.0f;
    rPillar.m_vCentre = a_vMiddle + k_vUpwards * k_fTarget;
    for (u32 i = 0; i < rPillar.m_avPlaces.size(); ++i)
        rPillar.m_avPlaces[i] = rPillar.m_vCentre + GetBearing(45.0f * f32(i)) * k_fRing;
}

// Soon dizzy, and for long: there is time to grab one and to look for the target.
void AddChaff(Workshop& a_rShop, Arena& a_rContest, const Place& a_rMiddle)
{
    using Enemy = CKHkQ4Enemy;
    constexpr f32 k_fSoonDizzy = 2.0f, k_fLongDizzy = 6.0f; // blows, seconds
    ChaffFights& rChaff = GetStageChaff(a_rShop);
    const std::vector<FightSide> aWho = {
        {.m_pPool = &rChaff.AddPool(Enemy::k_Rake, 7, {0, 1}), .m_i16Count = -1, .m_ui8AtOnce = 5},
        {.m_pPool = &rChaff.AddPool(Enemy::k_Barrel, 2, {0}),
         .m_i16Count = -1,
         .m_ui8AtOnce = 1,
         .m_fEntersAfter = 20.0f,
         .m_fFirstAfter = 40.0f}}; // when everybody knows the others; the computer leaves them alone
    for (const FightSide& rSide : aWho)
        for (CKQ4EnemyCpnt* pTuning : rSide.m_pPool->m_apTuningComponents)
        {
            pTuning->m_fStunThreshold = k_fSoonDizzy;
            pTuning->m_fStunDuration = k_fLongDizzy;
        }
    CKGrpFightZone& rFight = AddStageFight(a_rShop, a_rMiddle, aWho, CKQ4FightZoneCpnt::k_ArenaZone,
                                           a_rContest.m_Started, a_rContest.m_Over);
    rFight.m_pComponent->m_pArena = &a_rContest;
}

// He throws at the target, and what he strikes then counts for more. So may a player.
void AddRival(Arena& a_rContest)
{
    using Opponent = CKArenaOpponent;
    a_rContest.m_fComboTime = 14.0f;
    a_rContest.m_Opponent.m_aMoves[Opponent::k_Strike] = {60, 60, 60};
    a_rContest.m_Opponent.m_aMoves[Opponent::k_Sweep] = {40, 40, 40};
    a_rContest.m_Opponent.m_aHolds = {{{1, 1, 2}, {80, 61, 47}, {19, 38, 51}, {}}};
    a_rContest.m_Opponent.m_aRows = {Opponent::Tuning::Row{40, 100, 3.0f, 35, 5, 35, 0.25f, 0.05f},
                                     Opponent::Tuning::Row{40, 100, 3.0f, 100, 10, 35, 0.0f, 0.0f},
                                     Opponent::Tuning::Row{60, 100, 3.0f, 70, 20, 50, 0.2f, 0.0f}};
}

// Who runs about with somebody still throws him at the target, and not past it.
void LetThrowAside(SampleLevel& a_rLevel)
{
    constexpr u16 k_ui16Aside = 130;
    for (CKHkHeroBase* pHero : a_rLevel.m_pGameManager->GetHeroGroup()->m_apHeroes)
        static_cast<CKHkQ4Hero*>(pHero)->m_FightTuning.m_ui16ThrowAngle = k_ui16Aside;
}

// The contest has both in focus, and the view that shows the whole stage is to stay.
void ShowBoth(SampleLevel& a_rLevel)
{
    for (const CKCameraSector* pSector : a_rLevel.GetService<CKSrvCamera>()->m_apSectors)
        pSector->m_apCameras.front()->m_ui32Flags |= CKCamera::k_KeepsTarget;
}

void AddWords(const Shore& a_rShore, Arena& a_rContest)
{
    const Words k_aComments[Arena::k_CommentCount] = {
        {u"That is how one threshes!", u"Voilà comment on bat le blé !"},
        {u"Straw everywhere!\\nSomebody has to sweep that up.", u"De la paille partout !\\nIl faudra balayer."},
        {u"Faster, or the other one wins!\\nStrike!", u"Plus vite, ou l'autre gagne !\\nFrappez !"},
        {u"Don't let them crowd you!", u"Ne vous laissez pas serrer !"},
        {u"The ropes are there for a reason.", u"Les cordes ne sont pas là pour rien."},
        {u"Nobody has held the floor like that\\nsince my grandmother.",
         u"Personne n'a tenu l'aire ainsi\\ndepuis ma grand-mère."},
        {u"The scarecrows are packing up already!", u"Les épouvantails plient bagage !"},
        {u"The straw is laughing at you.\\nLaugh back!", u"La paille se moque de vous.\\nRiez plus fort !"},
        {u"Now and then a target comes up.\\nThrow one at it!", u"Parfois, une cible se lève.\\nLancez-en un !"},
    };
    a_rShore.AddComments(a_rContest, k_aComments);
}
} // namespace

void FillThreshing(World& a_rWorld, SampleLevel& a_rLevel)
{
    Shore shore(a_rWorld, a_rLevel, GetStageLayout());
    const Place middle = AddLakeStage(shore);
    auto& rContest =
        shore.AddContest<Arena>(Arena::k_Arena, middle.m_vPoint + k_vStageEye, middle.m_vPoint + k_vStageTarget);
    StartOnStage(shore.m_Shop, middle, 2.5f);
    NameWhoFalls(shore.m_Shop, middle);
    ShowBoth(a_rLevel);
    rContest.m_vFallPoint = middle.m_vPoint - k_vUpwards;
    for (u32 attack = 0; attack < rContest.m_aui16Points.size(); ++attack)
        rContest.m_aui16Points[attack] = attack == 0                   ? 0
                                         : attack <= 3                 ? 2
                                         : attack <= 8                 ? 5
                                         : attack >= 16 && attack < 23 ? 6
                                         : attack >= 23 && attack < 27 ? 4
                                                                       : 0;
    AddPillar(shore.m_Shop, rContest, middle.m_vPoint);
    AddChaff(shore.m_Shop, rContest, middle);
    AddRival(rContest);
    LetThrowAside(a_rLevel);
    shore.m_Shop.GetChaff().AddHelp({u"#$4# Lift him", u"#$4# Le soulever"},
                                    {u"#$3# Strike them!", u"#$3# Frappez-les !"});
    AddWords(shore, rContest);
    shore.Finish();
    EndPathsAtRopes(a_rLevel, middle);
}
