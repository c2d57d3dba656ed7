#include "engine/CKHkBase.h"
#include "platform/gfx/Clip.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "script/cinematics/CKCinematicBlocBase.h"
#include "script/cinematics/CKCinematicSceneData.h"

#include <cmath>

// Plays the clips of an actor: his node does it itself, or he lends the player of his main channel, whose fades nobody
// else moves on while he is held.

static CAnimBlendDriver* GetLentDriver(CKHkBase* a_pActor)
{
    if (!a_pActor)
        return nullptr;
    CAnimatedNode* pNode = CastTo<CAnimatedNode>(a_pActor->m_pNode);
    CAnimBlendDriver* pDriver = a_pActor->GetNodeTransform();
    return pNode && pDriver == pNode->GetBlendDriver() ? nullptr : pDriver;
}

static CKAnmKeyFrameController* GetPlayer(CKHkBase* a_pActor)
{
    if (const CAnimBlendDriver* pDriver = GetLentDriver(a_pActor))
        return pDriver->GetActiveController();
    const CAnimatedNode* pNode = a_pActor ? CastTo<CAnimatedNode>(a_pActor->m_pNode) : nullptr;
    return pNode ? pNode->GetActiveController() : nullptr;
}

static const gfx::Clip* FindClip(const CKCinematicSceneData* a_pActor, i32 a_i32Index)
{
    return a_pActor && a_pActor->m_pAnimations && a_i32Index >= 0
               ? a_pActor->m_pAnimations->GetEntry(static_cast<u32>(a_i32Index))
               : nullptr;
}

bool CKCinematicBlocBase::HasActorAnim(i32 a_i32Index) const
{
    return FindClip(m_pActor, a_i32Index) != nullptr;
}

void CKCinematicBlocBase::PlayActorAnim(i32 a_i32Index, f32 a_fStartTime)
{
    CKHkBase* pActor = GetActorObject();
    const gfx::Clip* pClip = FindClip(m_pActor, a_i32Index);
    if (!pActor || !pClip)
        return;
    const u32 ui32Mode = m_fBlendTime > 0.0f ? CAnimBlendDriver::k_FromFrozenPose : CAnimBlendDriver::k_NoFade;
    if (CAnimBlendDriver* pDriver = GetLentDriver(pActor))
    {
        if (ui32Mode == CAnimBlendDriver::k_NoFade)
            pDriver->SetAnimationNow(pClip, a_fStartTime);
        else
            pDriver->CrossFadeTo(pClip, ui32Mode, m_fBlendTime, a_fStartTime);
    }
    else if (CAnimatedNode* pNode = CastTo<CAnimatedNode>(pActor->m_pNode))
    {
        if (ui32Mode == CAnimBlendDriver::k_NoFade)
            pNode->SetAnimationNow(pClip, a_fStartTime);
        else
            pNode->PlayAnimation(pClip, ui32Mode, m_fBlendTime, a_fStartTime);
    }
}

f32 CKCinematicBlocBase::GetActorAnimDuration(i32 a_i32Index) const
{
    const gfx::Clip* pClip = FindClip(m_pActor, a_i32Index);
    return pClip ? pClip->m_fDuration : 0.0f;
}

// The player's own wrapped time is that of the last picture, when another clip may still have played.
f32 CKCinematicBlocBase::GetActorAnimTime() const
{
    const CKAnmKeyFrameController* pPlayer = GetPlayer(GetActorObject());
    return pPlayer && pPlayer->GetDuration() > 0.0f ? std::fmod(pPlayer->m_fTime, pPlayer->GetDuration()) : 0.0f;
}

void CKCinematicBlocBase::AdvanceActorAnim(f32 a_fTime)
{
    CKHkBase* pActor = GetActorObject();
    CKAnmKeyFrameController* pPlayer = GetPlayer(pActor);
    if (!pPlayer)
        return;
    pPlayer->m_fTime += a_fTime;
    if (CAnimBlendDriver* pDriver = GetLentDriver(pActor))
        pDriver->Update(a_fTime);
}

bool CKCinematicBlocBase::IsActorAnimEnding(f32 a_fWithin) const
{
    const CKAnmKeyFrameController* pPlayer = GetPlayer(GetActorObject());
    return !pPlayer || !pPlayer->m_pAnimation || pPlayer->IsEnding(a_fWithin);
}
