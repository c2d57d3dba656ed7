// A sheaf of the heroes' volley, from the sky onto an enemy.

#include "authoring/Effects.h"
#include "authoring/Projectiles.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/effects/CKShockWaveFx.h"
#include "levelobjects/projectiles/CKProjectileTypeTargetLock.h"
#include "levelobjects/projectiles/CKSrvProjectiles.h"
#include "tests/hero/FoeMeadow.h"

namespace
{
class VolleyMeadow : public FoeMeadow
{
public:
    explicit VolleyMeadow(u8 a_ui8Type, bool a_bGuards)
    {
        Add(a_ui8Type, a_bGuards, false).m_ui32HitPoints = 200;
        CNode* apSheaves[] = {m_Draft.New<CNode>(), m_Draft.New<CNode>()};
        for (CNode* pSheaf : apSheaves)
            m_Draft.m_pSceneRoot->AddChild(*pSheaf);
        AddVolley(m_Draft, apSheaves, &AddBurst());
        BeginFight();
        GetFoe().Bring({0.0f, 0.0f, 7.0f});
        Play(1.0);
        static_cast<CKExplosionFxData*>(GetVolley().m_pExplosionFx)
            ->SetShockWaveVolumeValue(u32(HeroAttack::FirstExplosion)); // it strikes as well
    }
    void Launch()
    {
        CKProjectileLaunch shot = {
            .m_vStart = GetFoe().m_vPosition + k_vWorldUp * 9.0f, .m_vDirection = {}, .m_fSpeed = 14.0f};
        shot.m_pOwner = &GetHero();
        shot.m_pTarget = &GetFoe();
        shot.m_ui32Attack = u32(HeroAttack::Volley);
        ASSERT_TRUE(GetVolley().Launch(shot));
    }

private:
    static CKProjectileTypeTargetLock& GetVolley()
    {
        return static_cast<CKProjectileTypeTargetLock&>(*Pages().m_pSrvProjectiles->m_apTypes.front());
    }
    CKExplosionFxData& AddBurst()
    {
        auto& rBurst = *m_Draft.New<CKExplosionFxData>();
        rBurst.m_fDuration = 0.1f;
        rBurst.m_aEmitters.resize(1);
        rBurst.m_aEmitters.front().m_eKind = CKExplosionEmitter::Kind::ShockWave;
        rBurst.m_aEmitters.front().m_pFxData = m_Draft.New<CKShockWaveFxData>();
        AddFxPool<CKExplosionNodeFx>(m_Draft, rBurst, 2);
        return rBurst;
    }
};
} // namespace

// Each strikes once with its burst, however long the frames are, and nobody guards himself against it.
TEST(VolleyHitTest, EachStrikesOnceAndThroughAGuard)
{
    for (const u8 ui8Type : {CKHkQ4Enemy::k_Rake, CKHkQ4Enemy::k_Giant})
        for (const bool bGuards : {false, true})
            for (const f64 rate : {15.0, 60.0, 240.0})
            {
                SCOPED_TRACE(testing::Message() << "type " << int(ui8Type) << ", guards " << bGuards << ", " << rate);
                VolleyMeadow meadow(ui8Type, bGuards);
                ASSERT_EQ(meadow.GetFoe().IsGuarding(), bGuards);
                meadow.Launch();
                meadow.Play(0.27, 1.0 / rate);
                meadow.Launch();
                meadow.Play(1.5, 1.0 / rate);
                EXPECT_EQ(meadow.GetFoe().m_ui32BlowsTaken, 2u);
            }
}
