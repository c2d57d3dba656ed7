// Corner B: a ring of sand where straw men wait to be struck, and strike back. A bottle at the way in makes a whirlwind
// of two heroes.

#include "authoring/PracticeDummy.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroEffects.h"
#include "sample/levels/ElderFizz.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/Palette.h"
#include "showcase/CKGrpShowRing.h"

namespace
{
constexpr f32 k_fRadius = 7.2f;

// A post in a sack of straw, with a painted target on his chest and mittens on his crossbar.
Model MakeStrawMan(const Tint& a_rMittens)
{
    constexpr Finish k_Sack = {Stuff::Plain, Rgb(0xD8B880)};
    constexpr CKVector3 k_vShoulder = {0.2f, 1.16f, 0.0f}, k_vHand = {0.46f, 1.12f, 0.42f};
    Model man;
    man.AddTurned(k_Timber, {}, {{0.3f, 0}, {0.26f, 0.09f}, {0.07f, 0.12f}, {0.06f, 0.6f}}, 9);
    man.AddTurned(k_Straw, {}, {{0.06f, 0.4f}, {0.25f, 0.5f}, {0.29f, 0.85f}, {0.25f, 1.18f}, {0.08f, 1.3f}}, 10);
    man.AddEgg(k_Sack, {0, 1.5f, 0}, {0.19f, 0.22f, 0.19f}, 9);
    man.AddTurned({{}, k_Red}, {}, {{0.13f, 1.26f}, {0.14f, 1.33f}, {0.1f, 1.34f}}, 9); // what ties the sack
    for (f32 height : {0.62f, 1.06f})
        man.AddTurned(k_Timber, {}, {{0.285f, height}, {0.3f, height + 0.03f}, {0.285f, height + 0.06f}}, 10);
    for (f32 side : {1.0f, -1.0f})
    {
        const CKVector3 vMirror = {side, 1, 1};
        const CKVector3 vHand = Filter(k_vHand, vMirror);
        man.AddBeam(k_Timber, Filter(k_vShoulder, vMirror), vHand, 0.09f);
        man.AddEgg({{}, a_rMittens}, vHand, {0.13f, 0.13f, 0.15f}, 8);
        man.AddEgg(k_Iron, {0.075f * side, 1.54f, 0.165f}, {0.028f, 0.036f, 0.02f}, 6);
    }
    for (const auto& [radius, depth, finish] :
         {std::tuple(0.17f, 0.28f, Finish{{}, k_Red}), {0.115f, 0.292f, k_Linen}, {0.055f, 0.302f, Finish{{}, k_Red}}})
        man.AddEgg(finish, {0, 0.86f, depth}, {radius, radius, 0.016f}, 12);
    return man;
}
} // namespace

void AddFightingRing(Workshop& a_rShop, const Place& a_rMiddle)
{
    Stage& rStage = a_rShop.m_Stage;
    rStage.m_Ground.AddPatch({.m_Place = a_rMiddle,
                              .m_vSize = {2.0f * k_fRadius, 2.0f * k_fRadius},
                              .m_Tint = Rgb(0xE8CC90),
                              .m_fRounding = k_fRadius});
    // Low logs all round, but for the way in.
    constexpr f32 k_fLog = 15.0f;
    const CKVector3 vHalf = CKVector3{1, 0, 0} * (k_fRadius * std::tan(0.5f * k_fLog * k_fDegreesToRadians));
    Model log;
    log.AddBeam(k_Timber, k_vUpwards * 0.06f - vHalf, k_vUpwards * 0.06f + vHalf, 0.2f);
    for (f32 turn = 30.0f; turn <= 330.0f; turn += k_fLog)
        rStage.Put(log, a_rMiddle.Around(turn, k_fRadius));

    auto& rEnemies = *a_rShop.m_rLevel.NewGroup<CKGrpShowRing>();
    rEnemies.m_Place = {a_rMiddle.m_vPoint, k_fRadius};
    CKExplosionFxData* pBlow = AddBlow(a_rShop.m_rLevel, a_rShop.m_Sounds, {255, 226, 128, 255});
    a_rShop.m_rLevel.m_pGameManager->m_pEnemyGroup = &rEnemies;
    for (u32 i = 0; i < 4; ++i)
    {
        const Place spot = a_rMiddle.Around(105.0f + 50.0f * f32(i), 4.2f);
        CNode* pFigure = rStage.AddMovable(MakeStrawMan(k_aFeastColours[i]), *a_rShop.m_rLevel.m_pSceneRoot,
                                           spot.Facing(a_rMiddle.m_vPoint));
        CKHkShowDummy& rDummy = AddPracticeDummy(a_rShop.m_rLevel, rEnemies, *pFigure);
        rDummy.m_fStrikePause = 3.0f + 0.7f * f32(i);
        rDummy.m_pBlowFx = pBlow;
    }
    AddElderFizz(a_rShop, a_rMiddle.At(3.4f, 7.9f));
}
