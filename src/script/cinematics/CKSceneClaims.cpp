#include "script/cinematics/CKSceneClaims.h"

#include "audio/CKSoundManager.h"
#include "camera/CKSrvCamera.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGrpBase.h"
#include "engine/CKHkBase.h"
#include "events/CKSrvDetect.h"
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
        Pages().m_pSrvCamera->m_Holders.Set(a_rScene, true);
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
    if (!m_apScenes.empty() || !std::exchange(m_bEarMoved, false))
        return;
    CKSoundListener& rEar = Pages().m_pSoundManager->m_Listener;
    rEar.UseCameraPosition(false);
    if (CNode* pLeader = Pages().m_pGameManager->GetFocusObject()) // perhaps another one by now
        rEar.SetFollowedObject(pLeader);
}

// --- Actors

// Who isn't there can't be held.
static void HoldObject(CKSectorObjectBase& a_rObject, CKCinematicScene& a_rScene)
{
    if (!a_rObject.IsDormant())
        Pages().m_pCoreManager->SetObjectHeld(a_rScene, &a_rObject, true);
}

bool CKSceneClaims::IsHeldBy(const CKCinematicScene& a_rScene, const CKBaseObject& a_rObject) const
{
    const CKSectorObjectBase* pHolder = GetHolder(const_cast<CKBaseObject*>(&a_rObject));
    return pHolder && Pages().m_pCoreManager->IsObjectHeldBy(a_rScene, *pHolder);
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

void CKSceneClaims::ReleaseActors(CKCinematicScene& a_rScene)
{
    for (CKCinematicSceneData* pActor : a_rScene.m_apActors)
    {
        if (!pActor)
            continue;
        pActor->m_pShadowCaster = nullptr;
        const bool bThere = pActor->m_pObject && pActor->m_pObject->m_pNode && !pActor->m_pObject->IsDormant();
        if (std::exchange(pActor->m_bTransformSaved, false) && bThere)
        {
            pActor->m_pObject->m_pNode->SetModellingMatrix(pActor->m_SavedTransform);
            Pages().m_pSrvDetect->NotePlaced(*pActor->m_pObject->m_pNode);
        }
        if (CKSectorObjectBase* pHolder = GetHolder(pActor->m_pObject)) // who may have stood still since he was read
            Pages().m_pCoreManager->SetObjectHeld(a_rScene, pHolder, false);
    }
    Pages().m_pCoreManager->ReleaseObjectsOf(a_rScene);
}

void CKSceneClaims::SetHeldBy(CKCinematicScene& a_rScene, CKHkBase& a_rActor, bool a_bHeld)
{
    CKSectorObjectBase& rHolder = *GetHolder(&a_rActor);
    if (a_bHeld)
        HoldObject(rHolder, a_rScene);
    else
        Pages().m_pCoreManager->SetObjectHeld(a_rScene, &rHolder, false);
}

// --- Heroes

void CKSceneClaims::LockHeroes(CKCinematicScene& a_rScene)
{
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (pGame && a_rScene.m_ui16Options & CKCinematicScene::k_LocksInput)
        pGame->SetHeroesInputLocked(&a_rScene, true);
    if (pGame && a_rScene.m_ui16Options & CKCinematicScene::k_HeroesAreSafe)
        pGame->SetHeroesInvulnerable(&a_rScene, true);
}

void CKSceneClaims::UnlockHeroes(CKCinematicScene& a_rScene)
{
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame)
        return;
    pGame->SetHeroesInputLocked(&a_rScene, false);
    pGame->SetHeroesInvulnerable(&a_rScene, false);
}

// --- View

bool CKSceneClaims::HasView()
{
    return std::ranges::any_of(Pages().m_pSrvCamera->m_Holders,
                               [](const CKBaseObject* a_pHolder) { return IsA<CKCinematicScene>(a_pHolder); });
}

void CKSceneClaims::ReturnView(CKCinematicScene& a_rScene)
{
    CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    rCamera.m_Holders.Set(a_rScene, false);
    if (HasView())
        return;
    Pages().m_pGameManager->SyncCameraTarget();
    if (!rCamera.m_Holders.IsEmpty())
        return;
    CKCameraTrackBase* pOfPlace = rCamera.FindSectorCamera();
    CKCameraTrackBase* pNext = pOfPlace ? pOfPlace : GetListItem(rCamera.m_apCameras, rCamera.m_ui32CameraIndex);
    if (pNext == rCamera.m_pCurrentCamera)
        return;
    rCamera.RequestCamera(pNext);
    rCamera.SetCamera(rCamera.m_pTarget, a_rScene.m_fCameraBlendTime, true);
}
