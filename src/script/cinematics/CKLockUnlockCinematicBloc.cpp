#include "script/cinematics/CKLockUnlockCinematicBloc.h"

#include "core/CKClass.h"
#include "engine/CKHkBase.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "script/CKSrvCinematic.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/cinematics/CKCinematicSceneData.h"

static const CKClassDescriptor<CKLockUnlockCinematicBloc> s_Descriptor;

void CKLockUnlockCinematicBloc::OnUpdate(const CKTimer&)
{
    if (CKHkBase* pActor = m_pScene ? GetActorObject() : nullptr)
    {
        const bool bHeld = !m_pScene->HoldsActor(*pActor);
        Pages().m_pSrvCinematic->m_Claims.SetHeldBy(*m_pScene, *pActor, bHeld);
        if (bHeld)
            m_pActor->m_pShadowCaster = pActor->GetComponent(CKShadowCpnt::k_FullClassId);
        else
            StopOthers(*pActor);
    }
    Finish();
}

void CKLockUnlockCinematicBloc::StopOthers(const CKHkBase& a_rActor)
{
    const std::vector<CKCinematicNodeBase*> apNodes = m_pScene->GetActiveNodes(); // which stopping changes
    for (CKCinematicNodeBase* pNode : apNodes)
        if (auto* pBloc = CastTo<CKCinematicBlocBase>(pNode);
            pBloc && pBloc->ClaimsActor() && pBloc->GetActorObject() == &a_rActor)
            pBloc->Stop();
}
