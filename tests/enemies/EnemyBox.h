#pragma once

// One enemy and the heroes on a meadow. A fight is on, and the test tells him where his place is.

#include "authoring/Enemies.h"
#include "enemies/CKEnemyResourceSet.h"
#include "enemies/CKGrpFightZone.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKGrpSquad.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "render/CKBlenderController.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CSGSectorRoot.h"
#include "tests/hero/HeroMeadow.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

class EnemyBox : public HeroMeadow
{
public:
    static constexpr f32 k_fClip = 0.3f; // each of his takes so long

    explicit EnemyBox(u8 a_ui8Type = CKHkQ4Enemy::k_Rake, u32 a_ui32Variant = 0, bool a_bAttacks = true)
    {
        for (const u32 i : {0, 1, 2})
            GiveClips(i);
        for (CKHkHeroBase* pHero : m_Team.m_rGroup.m_apHeroes)
            pHero->m_StartRecord.m_bHoldsPosition = true;
        m_rManager.m_pEnemyGroup = &m_rEnemies;
        AddEnemyHits(m_rEnemies);
        m_rZone.m_pComponent = m_Draft.New<CKQ4FightZoneCpnt>();
        m_rZone.m_ZoneBox = {{18.0f, 9.0f, 18.0f}, {-18.0f, -2.0f, -18.0f}};
        m_rZone.m_ActivationBox = {{19.0f, 9.0f, 19.0f}, {-19.0f, -2.0f, -19.0f}};
        m_rSquad.m_aSteps.resize(1);
        AddFoe(a_ui8Type, a_ui32Variant, a_bAttacks);
        Start();
        for (CKHkBase* pMember : CKGrpEnemyBase::Get()->GetMemberList())
            m_pEnemy = CastTo<CKHkQ4Enemy>(pMember);
        CKGrpQ4Enemy::Get()->EnterZone(GetFightZone());
        Bring({0.0f, 0.0f, 3.0f});
    }

    CKHkQ4Enemy& Enemy() { return *m_pEnemy; }
    CKGrpFightZone& GetFightZone() { return *m_pEnemy->m_pSquad->GetZone(); }

    // Out of his pool, to a place that is his own.
    void Bring(const CKVector3& a_vPlace, EnemyAppearance a_eHow = EnemyAppearance::OnHisSlot)
    {
        if (m_pEnemy->GetState() != k_ui8NoState)
            m_pEnemy->Despawn();
        m_pEnemy->m_pNode->SetHidden(false);
        m_pEnemy->Spawn();
        SendTo(a_vPlace);
        m_pEnemy->PlaceAt(a_vPlace, {0.0f, 0.0f, -1.0f}, a_eHow);
        Play(0.1);
    }
    void SendTo(const CKVector3& a_vPlace, u32 a_ui32Gait = CKMoveOrder::k_Run)
    {
        CKFormationRecord& rPlace = m_pEnemy->GetFormationRecord();
        rPlace.m_vPosition = a_vPlace;
        rPlace.m_vDirection = {0.0f, 0.0f, -1.0f};
        rPlace.m_ui32Flags = a_ui32Gait;
    }
    // A hero's blow that meets him in the next frame.
    void Strike(HeroAttack a_eAttack, u32 a_ui32Hero = 0)
    {
        CKSrvCollision& rCollision = *Pages().m_pSrvCollision;
        CKDynBSphereProjectile* pBlow = rCollision.TakeProjectileSphere();
        ASSERT_TRUE(pBlow);
        Pages().m_pGlobalSectorRoot->AddChild(*pBlow);
        pBlow->SetPosition(m_pEnemy->m_vPosition + k_vWorldUp);
        pBlow->UpdateWorldMatrix();
        pBlow->ResetMotion();
        pBlow->m_fRadius = 0.3f;
        pBlow->m_ui16VolumeMask = VolumeMask::k_Attacks;
        pBlow->m_ui32Runtime = u32(a_eAttack);
        pBlow->m_pOwner = &GetHero(a_ui32Hero);
        pBlow->m_ui8VolumeFlags |= CKBoundingVolumeBase::k_Target;
        StepFrame();
        StepFrame();
        Pages().m_pGlobalSectorRoot->RemoveChild(*pBlow);
        rCollision.ReleaseProjectileSphere(pBlow);
    }
    // The states that he goes through, one after the other, in short form: 0 to 9, then a to j; - for none.
    std::string Watch(f64 a_fSeconds, f64 a_fFrame = k_fFrameTime)
    {
        std::string sStates;
        const auto note = [&]
        {
            const u8 ui8State = m_pEnemy->GetState();
            const char cState = ui8State == k_ui8NoState ? '-' : "0123456789abcdefghij"[ui8State];
            if (sStates.empty() || sStates.back() != cState)
                sStates += cState;
        };
        note();
        for (f64 left = a_fSeconds; left > 0.0; left -= a_fFrame)
        {
            StepFrame(a_fFrame);
            note();
        }
        return sStates;
    }

private:
    void AddFoe(u8 a_ui8Type, u32 a_ui32Variant, bool a_bAttacks)
    {
        CKHkQ4Enemy& rEnemy = AddEnemy(m_Draft, a_ui8Type);
        auto& rSet = *m_Draft.New<CKEnemyResourceSet>();
        auto& rFigure = *m_Draft.New<CAnimatedNode>();
        rFigure.CreateSkeleton(std::vector<gfx::Hierarchy::Node>(1));
        ShapeBuilder body;
        body.AddBlock({-0.3f, 0.0f, -0.3f}, {0.3f, 1.7f, 0.3f}, 1.0f);
        m_Scenery.AddGeometry(rFigure, body);
        ConnectBlender(rFigure, *m_Draft.New<CKBlenderController>(), *NewClipPlayer(m_Draft, 1),
                       *NewClipPlayer(m_Draft, 1));
        rFigure.SetFlags(CAnimatedNode::k_ControllerKind, false);
        rSet.m_apModels = {&rFigure};
        auto& rClips = *m_Draft.New<CAnimationDictionary>();
        gfx::Clip clip;
        clip.m_fDuration = k_fClip;
        clip.m_aTracks = {{{}}};
        rClips.m_ui32Rows = 118;
        rClips.m_aui32References.assign(rClips.m_ui32Rows, AddLoneClip(m_Draft, std::move(clip)));
        rSet.m_apClips = {&rClips};
        rEnemy.m_apResourceSets = {&rSet};
        rEnemy.m_aModelCodes = {{CKEnemyAttachCode::k_Enemy}};
        for (u32 i = 0; i < 3; ++i)
        {
            auto* pRibbons = m_Draft.New<CTrailNodeFx>();
            pRibbons->SetFlags(CTrailNodeFx::k_FixedPoints, true);
            pRibbons->m_aTrails.resize(2);
            rEnemy.m_aTrails.push_back({pRibbons});
        }
        rEnemy.m_pSquad = &m_rSquad;
        rEnemy.m_pTuning = &AddEnemyTuning(m_Draft, a_ui8Type, a_ui32Variant, a_bAttacks);
        m_rEnemies.AddMember(&rEnemy);
    }

    Scenery m_Scenery;
    CKGrpQ4Enemy& m_rEnemies = *m_Draft.NewGroup<CKGrpQ4Enemy>();
    CKGrpFightZone& m_rZone = *m_Draft.NewGroup<CKGrpFightZone>(&m_rEnemies);
    CKGrpSquad& m_rSquad = *m_Draft.NewGroup<CKGrpSquad>(&m_rZone);
    CKHkQ4Enemy* m_pEnemy = nullptr;
};
