#include "script/cinematics/CKSceneClaims.h"

#include "audio/CKSoundManager.h"
#include "camera/CKSrvCamera.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGrpBase.h"
#include "engine/CKHkBase.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "game/CKQ4GameManager.h"
#include "render/CNode.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/cinematics/CKCinematicSceneData.h"

#include <algorithm>
#include <utility>

// Whoever has an owner stands still with him.
static CKSectorObjectBase* GetHolder(CKBaseObject* a_pObject)
{
    auto* pObject = CastTo<CKHkBase>(a_pObject);
    return pObject && pObject->m_pOwner ? pObject->m_pOwner : CastTo<CKSectorObjectBase>(a_pObject);
}

void CKSceneClaims::Take(CKCinematicScene& a_rScene)
{
    const bool bFirst = m_apScenes.empty();
    HoldActors(a_rScene);
    LockHeroes(a_rScene);
    m_apScenes.push_back(&a_rScene);
    if (a_rScene.m_bDrivesCamera)
        Pages().m_pSrvCamera->m_Holders.AddUnique(&a_rScene);
    CKSoundListener& rEar = Pages().m_pSoundManager->m_Listener;
    if (!bFirst || rEar.m_ui8PositionMode != CKSoundListener::k_Object)
        return;
    m_bEarMoved = true;
    rEar.UseCameraPosition(true);
}

void CKSceneClaims::GiveBack(CKCinematicScene& a_rScene)
{
    if (std::erase(m_apScenes, &a_rScene) == 0)
        return;
    ReleaseActors(a_rScene);
    UnlockHeroes(a_rScene);
    ReturnView(a_rScene);
    if (m_apScenes.empty() && std::exchange(m_bEarMoved, false))
        Pages().m_pSoundManager->m_Listener.UseCameraPosition(false);
}

// --- Actors

bool CKSceneClaims::IsHeld(const CKSectorObjectBase& a_rObject) const
{
    return std::ranges::count(m_aHolds, &a_rObject, &Hold::m_pObject) != 0;
}

bool CKSceneClaims::IsHeldBy(const CKCinematicScene& a_rScene, const CKBaseObject& a_rObject) const
{
    const CKSectorObjectBase* pHolder = GetHolder(const_cast<CKBaseObject*>(&a_rObject));
    return std::ranges::any_of(m_aHolds, [&](const Hold& a_rHold)
                               { return a_rHold.m_pScene == &a_rScene && a_rHold.m_pObject == pHolder; });
}

void CKSceneClaims::HoldActors(CKCinematicScene& a_rScene)
{
    for (CKCinematicSceneData* pActor : a_rScene.m_apActors)
    {
        CKHkBase* pObject = pActor ? pActor->m_pObject : nullptr;
        if (!pObject || pObject->IsDormant())
            continue;
        if (pActor->m_ui8Flags & CKCinematicSceneData::k_KeepsTransform && pObject->m_pNode)
        {
            pActor->m_SavedTransform = pObject->m_pNode->m_Frame.m_Modelling;
            pActor->m_bTransformSaved = true;
        }
        if (!(pActor->m_ui8Flags & CKCinematicSceneData::k_Held))
            continue;
        pActor->m_pShadowCaster = pObject->GetComponent(CKShadowCpnt::k_FullClassId);
        HoldObject(*GetHolder(pObject), a_rScene);
    }
    for (CKBaseObject* pObject : a_rScene.m_apHeldObjects)
        if (CKSectorObjectBase* pHolder = GetHolder(pObject))
            HoldObject(*pHolder, a_rScene);
}

// Somebody whom others hold already is theirs to release.
void CKSceneClaims::HoldObject(CKSectorObjectBase& a_rObject, const CKCinematicScene& a_rScene)
{
    if (a_rObject.IsDormant() || (a_rObject.IsHeld() && !IsHeld(a_rObject)))
        return;
    if (!a_rObject.IsHeld())
        Pages().m_pCoreManager->SetObjectHeld(&a_rObject, true);
    m_aHolds.push_back({&a_rObject, &a_rScene});
}

void CKSceneClaims::ReleaseActors(CKCinematicScene& a_rScene)
{
    for (CKCinematicSceneData* pActor : a_rScene.m_apActors)
    {
        if (!pActor)
            continue;
        pActor->m_pShadowCaster = nullptr;
        const bool bThere = pActor->m_pObject && pActor->m_pObject->m_pNode && !pActor->m_pObject->IsDormant();
        if (std::exchange(pActor->m_bTransformSaved, false) && bThere)
            pActor->m_pObject->m_pNode->SetModellingMatrix(pActor->m_SavedTransform);
    }
    ReleaseHolds(a_rScene, nullptr);
}

void CKSceneClaims::SetHeldBy(const CKCinematicScene& a_rScene, CKHkBase& a_rActor, bool a_bHeld)
{
    CKSectorObjectBase* pHolder = GetHolder(&a_rActor);
    if (a_bHeld)
        HoldObject(*pHolder, a_rScene);
    else
        ReleaseHolds(a_rScene, pHolder);
}

// Whoever hears that he is free may start or end a scene.
void CKSceneClaims::ReleaseHolds(const CKCinematicScene& a_rScene, const CKSectorObjectBase* a_pObject)
{
    const auto isMeant = [&](const Hold& a_rHold)
    { return a_rHold.m_pScene == &a_rScene && (!a_pObject || a_rHold.m_pObject == a_pObject); };
    for (auto hold = std::ranges::find_if(m_aHolds, isMeant); hold != m_aHolds.end();
         hold = std::ranges::find_if(m_aHolds, isMeant))
    {
        CKSectorObjectBase& rObject = *hold->m_pObject;
        m_aHolds.erase(hold);
        if (!rObject.IsHeld() || IsHeld(rObject))
            continue;
        if (rObject.IsDormant()) // nobody is there who could go on
            rObject.m_ui32Flags &= ~CKSectorObjectBase::k_Held;
        else
            Pages().m_pCoreManager->SetObjectHeld(&rObject, false);
    }
}

// --- Heroes

bool CKSceneClaims::AreHeroesSafe() const
{
    return std::ranges::any_of(m_apScenes, [](const CKCinematicScene* a_pScene)
                               { return a_pScene->m_ui16Options & CKCinematicScene::k_HeroesAreSafe; });
}

void CKSceneClaims::LockHeroes(const CKCinematicScene& a_rScene)
{
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame)
        return;
    if (a_rScene.m_ui16Options & CKCinematicScene::k_LocksInput)
        pGame->SetHeroesInputLocked(&a_rScene, true);
    if (!(a_rScene.m_ui16Options & CKCinematicScene::k_HeroesAreSafe))
        return;
    if (!AreHeroesSafe())
        m_ui32InvulnerableBefore = pGame->GetHeroesInvulnerableMask();
    pGame->SetHeroesInvulnerable(true);
}

// A hero who goes free begins afresh, and forgets that he was safe.
void CKSceneClaims::UnlockHeroes(const CKCinematicScene& a_rScene)
{
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame)
        return;
    pGame->SetHeroesInputLocked(&a_rScene, false);
    if (AreHeroesSafe())
        pGame->SetHeroesInvulnerable(true);
    else if (a_rScene.m_ui16Options & CKCinematicScene::k_HeroesAreSafe)
        pGame->SetHeroesInvulnerableMask(m_ui32InvulnerableBefore);
}

// --- View

void CKSceneClaims::ReturnView(const CKCinematicScene& a_rScene)
{
    CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    rCamera.m_Holders.Remove(&a_rScene);
    if (!rCamera.m_Holders.IsEmpty())
        return;
    Pages().m_pGameManager->SyncCameraTarget();
    CKCameraTrackBase* pOfPlace = rCamera.FindSectorCamera();
    CKCameraTrackBase* pNext = pOfPlace ? pOfPlace : GetListItem(rCamera.m_apCameras, rCamera.m_ui32CameraIndex);
    if (pNext == rCamera.m_pCurrentCamera)
        return;
    rCamera.RequestCamera(pNext);
    rCamera.SetCamera(rCamera.m_pTarget, a_rScene.m_fCameraBlendTime, true);
}
