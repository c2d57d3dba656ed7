#pragma once

// An enemy for tests: a block for a body, and all his clips take 0.3 s. He belongs to no squad; the test brings him,
// and tells him his place.

#include "authoring/Copies.h"
#include "authoring/Enemies.h"
#include "authoring/Scenery.h"
#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "enemies/CKEnemyResourceSet.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "hero/CKHeroAccess.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBlenderController.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CSGHotSpot.h"
#include "render/CSGSectorRoot.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

class Foe : public CKClass<Foe, CKHkQ4Enemy, 2, 1001>
{
public:
    void Update(const CKTimer& a_rTimer) override
    {
        const u32 ui32Before = m_ui32HitPoints;
        Super::Update(a_rTimer);
        m_ui32BlowsTaken += m_ui32HitPoints < ui32Before;
    }

    void Bring(const CKVector3& a_vPlace, const CKVector3& a_vFacing = {0.0f, 0.0f, -1.0f},
               EnemyAppearance a_eHow = EnemyAppearance::OnHisSlot)
    {
        if (GetState() != k_ui8NoState)
            Despawn();
        m_pNode->SetHidden(false);
        Spawn();
        SendTo(a_vPlace, a_vFacing);
        PlaceAt(a_vPlace, a_vFacing, a_eHow);
    }
    void SendTo(const CKVector3& a_vPlace, const CKVector3& a_vFacing = {0.0f, 0.0f, -1.0f})
    {
        CKFormationRecord& rPlace = GetFormationRecord();
        rPlace.m_vPosition = a_vPlace;
        rPlace.m_vDirection = a_vFacing;
        rPlace.m_ui32Flags = CKMoveOrder::k_Run;
    }

    u32 m_ui32BlowsTaken = 0;
};
inline const CKClassDescriptor<Foe> s_FoeDescriptor;

inline Foe& AddFoe(CKLevelDraft& a_rLevel, Scenery& a_rScenery, u8 a_ui8Type = CKHkQ4Enemy::k_Rake)
{
    Foe& rFoe = AddEnemy<Foe>(a_rLevel, a_ui8Type);
    auto& rFigure = *a_rLevel.New<CAnimatedNode>();
    rFigure.CreateSkeleton(std::vector<gfx::Hierarchy::Node>(1));
    ShapeBuilder body;
    body.AddBlock({-0.3f, 0.0f, -0.3f}, {0.3f, 1.7f, 0.3f}, 1.0f);
    a_rScenery.AddGeometry(rFigure, body);
    ConnectBlender(rFigure, *a_rLevel.New<CKBlenderController>(), *NewClipPlayer(a_rLevel, 1),
                   *NewClipPlayer(a_rLevel, 1));
    rFigure.SetFlags(CAnimatedNode::k_ControllerKind, false);

    gfx::Clip clip;
    clip.m_fDuration = 0.3f;
    clip.m_aTracks = {{{}}};
    auto& rClips = *a_rLevel.New<CAnimationDictionary>();
    rClips.m_ui32Rows = 118;
    rClips.m_aui32References.assign(rClips.m_ui32Rows, AddLoneClip(a_rLevel, std::move(clip)));
    auto& rSet = *a_rLevel.New<CKEnemyResourceSet>();
    rSet.m_apModels = {&rFigure};
    rSet.m_apClips = {&rClips};
    auto& rBack = *a_rLevel.New<CSGHotSpot>(); // all that he is held by
    rBack.m_pOwner = &rFigure;
    rBack.m_vPosition = {0.0f, 0.9f, -0.3f};
    rSet.m_apHotSpots.assign(19, &rBack);
    rFoe.m_apResourceSets = {&rSet};
    rFoe.m_aModelCodes = {{CKEnemyAttachCode::k_Enemy}};
    return rFoe;
}

// A hero's blow, for so many frames.
template <class Box>
void StrikeFoe(Box& a_rBox, const CKHkQ4Enemy& a_rFoe, CKHeroAccess& a_rHero, HeroAttack a_eAttack,
               u32 a_ui32Frames = 2)
{
    CKSrvCollision& rCollision = *Pages().m_pSrvCollision;
    CKDynBSphereProjectile& rBlow = *rCollision.TakeProjectileSphere();
    Pages().m_pGlobalSectorRoot->AddChild(rBlow);
    rBlow.SetPosition(a_rFoe.m_vPosition + k_vWorldUp);
    rBlow.UpdateWorldMatrix();
    rBlow.ResetMotion();
    rBlow.m_fRadius = 0.3f;
    rBlow.m_ui16VolumeMask = VolumeMask::k_Attacks;
    rBlow.m_ui32Runtime = u32(a_eAttack);
    rBlow.m_pOwner = &a_rHero;
    rBlow.m_ui8VolumeFlags |= CKBoundingVolumeBase::k_Target;
    for (u32 i = 0; i < a_ui32Frames; ++i)
        a_rBox.StepFrame();
    Pages().m_pGlobalSectorRoot->RemoveChild(rBlow);
    rCollision.ReleaseProjectileSphere(&rBlow);
}
