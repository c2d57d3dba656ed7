#include "script/cinematics/CKLockUnlockCinematicBloc.h"

#include "core/CKClass.h"
#include "engine/CKCoreManager.h"
#include "engine/CKHkBase.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/cinematics/CKCinematicSceneData.h"

static const CKClassDescriptor<CKLockUnlockCinematicBloc> s_Descriptor;

void CKLockUnlockCinematicBloc::OnUpdate(const CKTimer&)
{
    if (CKHkBase* pActor = GetActorObject())
    {
        CKSectorObjectBase* pHolder = pActor->m_pOwner ? pActor->m_pOwner : pActor;
        const bool bHeld = !pHolder->IsHeld();
        Pages().m_pCoreManager->SetObjectHeld(pHolder, bHeld);
        if (bHeld)
            m_pActor->m_pShadowCaster = pActor->GetComponent(CKShadowCpnt::k_FullClassId);
        else
            StopOthers(*pActor);
    }
    Finish();
}

void CKLockUnlockCinematicBloc::StopOthers(const CKHkBase& a_rActor)
{
    if (!m_pScene)
        return;
    const std::vector<CKCinematicNodeBase*> apNodes = m_pScene->GetActiveNodes(); // which stopping changes
    for (CKCinematicNodeBase* pNode : apNodes)
        if (auto* pBloc = CastTo<CKCinematicBlocBase>(pNode);
            pBloc && pBloc->ClaimsActor() && pBloc->GetActorObject() == &a_rActor)
            pBloc->Stop();
}
