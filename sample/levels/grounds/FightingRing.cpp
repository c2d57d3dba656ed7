// Corner B: a ring of sand where straw men wait to be struck, and strike back. A bottle at the way in makes a whirlwind
// of two heroes.

#include "authoring/PracticeDummy.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroEffects.h"
#include "sample/levels/ElderFizz.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/Chaff.h"
#include "showcase/CKGrpShowRing.h"

namespace
{
constexpr f32 k_fRadius = 7.2f;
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
