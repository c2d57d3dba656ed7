// Brawl in Tune: two barrel organs on a stage, and Chaff whose hats are lit in the colours of their notes.

#include "contests/CKHkVarnithGameMusicalFight.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "sample/levels/ChaffFights.h"
#include "sample/levels/Levels.h"
#include "sample/levels/trials/LakeStage.h"
#include "sample/props/BarrelOrgan.h"

namespace
{
using Tune = CKHkVarnithGameMusicalFight;

void AddOrgans(Workshop& a_rShop, Tune& a_rContest, const Place& a_rMiddle)
{
    constexpr f32 k_fAside = 4.0f, k_fBack = 6.4f;
    for (u32 player = 0; player < a_rContest.m_apOrgans.size(); ++player)
    {
        const f32 side = player == 0 ? 1.0f : -1.0f;
        CKHkQ4SoundActivator& rOrgan = AddBarrelOrganAt(
            a_rShop, {a_rMiddle.m_vPoint + CKVector3{side * k_fAside, 0, k_fBack}, 180.0f + side * 20.0f});
        rOrgan.m_fRadius = 0.0f; // the contest begins it
        AddMelody(rOrgan, {0, 1, 2, 3, 2, 1, 0, 2, 3, 3});
        AddMelody(rOrgan, {3, 3, 2, 1, 1, 0, 2, 2, 1, 0});
        AddMelody(rOrgan, {1, 2, 1, 3, 0, 0, 1, 2, 3, 0});
        a_rContest.m_apOrgans[player] = &rOrgan;
    }
}

// Each scarecrow is one note: struck, it makes room for the next one. They stand all over the stage, each on a place of
// his own, so far apart that a blow meets only one.
void AddBand(Workshop& a_rShop, Tune& a_rContest, const Place& a_rMiddle)
{
    constexpr std::size_t k_Notes = 8;
    constexpr f32 k_fFromMiddle = 4.6f, k_fNext = 0.8f; // seconds: whoever still strikes doesn't meet the next one
    ChaffFights& rChaff = GetStageChaff(a_rShop);
    rChaff.m_Chaff.m_bGiveWay = false; // one has to see the colour of each
    CKGrpPoolSquad& rPool = rChaff.AddPool(CKHkQ4Enemy::k_Rake, 14);
    CKQ4EnemyCpnt& rNote = *rPool.m_apTuningComponents.front();
    rNote.m_ui32HitPoints = 1;
    rNote.m_pBonus = nullptr;
    rNote.m_afAttackRanges.fill(0);
    rNote.m_Move.m_fRunSpeed = rNote.m_Move.m_fJogSpeed = rNote.m_Move.m_fWalkSpeed; // a blow finds him on his way, too
    const FightSide note = {
        .m_pPool = &rPool, .m_i16Count = -1, .m_ui8AtOnce = 1, .m_fDistance = k_fFromMiddle, .m_fEntersAfter = k_fNext};
    AddStageFight(a_rShop, a_rMiddle, std::vector(k_Notes, note), CKQ4FightZoneCpnt::k_MusicZone,
                  a_rContest.m_apOrgans[0]->m_StartEvents, a_rContest.m_Over);
}

// In other fights they turn to whoever is nearest. Here he may be a wrong note: whoever is most in front is struck, and
// nobody at their side or behind them. As nobody comes to them, their lunge reaches farther; and they look for him even
// farther off, or who strikes too soon would hit the one beside his way.
void LetStrikeAhead(SampleLevel& a_rLevel)
{
    constexpr u16 k_ui16Ahead = 150;
    constexpr f32 k_fLunge = 7.2f; // metres a second
    constexpr f32 k_fSight = 4.2f;
    for (CKHkHeroBase* pHero : a_rLevel.m_pGameManager->GetHeroGroup()->m_apHeroes)
    {
        pHero->m_Tuning.m_ui16TargetSearchAngle = k_ui16Ahead;
        pHero->m_Tuning.m_fTargetSearchRadius = k_fSight;
        pHero->m_Tuning.m_ComboMotion.m_fSpeed = k_fLunge;
    }
}

void AddWords(const Shore& a_rShore, Tune& a_rContest)
{
    const Words k_aComments[Tune::k_CommentCount] = {
        {u"The whole tune!\\nMarl will want his organ back.", u"L'air entier !\\nMarl voudra récupérer son orgue."},
        {u"Marl's organ has never\\nsounded like that!", u"Jamais l'orgue de Marl\\nn'a sonné ainsi !"},
        {u"That is music!", u"Ça, c'est de la musique !"},
        {u"Back to the first note.\\nMind the colours!", u"Retour à la première note.\\nRegardez les couleurs !"},
        {u"That was another colour.", u"C'était une autre couleur."},
        {u"My ears! Again, please.", u"Mes oreilles ! Encore une fois."},
        {u"Your rival has the better ear.", u"Votre rival a l'oreille plus fine."},
    };
    a_rShore.AddComments(a_rContest, k_aComments);
}
} // namespace

void FillTune(World& a_rWorld, SampleLevel& a_rLevel)
{
    constexpr f32 k_fSpots = 4.0f;
    Shore shore(a_rWorld, a_rLevel, GetStageLayout());
    const Place middle = AddLakeStage(shore);
    auto& rContest =
        shore.AddContest<Tune>(Tune::k_Music, middle.m_vPoint + k_vStageEye, middle.m_vPoint + k_vStageTarget);
    rContest.m_vStage = middle.m_vPoint - k_vUpwards;
    for (u32 i = 0; i < rContest.m_avSpots.size(); ++i)
        rContest.m_avSpots[i] = middle.Around(45.0f * f32(i), k_fSpots).m_vPoint;
    constexpr f32 k_fWay = 1.2f; // seconds, until he has struck a wrong one
    rContest.m_aRows = {{{1, 40, 48, 50.0f, 2.0f, 20}, {2, 5, 20, 40.0f, 0.3f, 35}, {3, 2, 10, 30.0f, 0.1f, 35}}};
    for (CKMusicOpponent::Row& rRow : rContest.m_aRows)
        rRow.m_fDecisionDelay = rRow.m_fAimDelay + k_fWay;
    StartOnStage(shore.m_Shop, middle, 3.0f);
    NameWhoFalls(shore.m_Shop, middle);
    AddOrgans(shore.m_Shop, rContest, middle);
    AddBand(shore.m_Shop, rContest, middle);
    LetStrikeAhead(a_rLevel);
    AddWords(shore, rContest);
    shore.Finish();
    EndPathsAtRopes(a_rLevel, middle);
}
