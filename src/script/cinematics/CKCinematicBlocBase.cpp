#include "script/cinematics/CKCinematicBlocBase.h"

#include "core/CKClass.h"
#include "engine/CKHkBase.h"
#include "platform/gfx/Clip.h"
#include "render/CAnimBlendDriver.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "script/CKSrvCinematic.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/cinematics/CKCinematicSceneData.h"
#include "script/speech/CKSekensElement.h"
#include "script/speech/CKSrvSekensor.h"

void CKCinematicBlocBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui16FirstStart, m_ui16FirstStop, m_ui16LinkCount, m_pActor, m_pReserved, m_ui32Flags,
                     m_pSpeechElement, m_fBlendTime, m_pScene);
    if (a_rIo.IsReading())
        m_ui32Flags &= ~(k_Active | k_Done);
}

void CKCinematicBlocBase::Start()
{
    if (!MayRun())
        return;
    Join();
    m_bHeardSpeech = false;
    ReadActorScale();
    OnStart();
}

bool CKCinematicBlocBase::MayRun()
{
    if (IsActive() || (HasFlag(k_Once) && IsDone()))
        return false;
    return !ClaimsActor() || TakeActor();
}

bool CKCinematicBlocBase::TakeActor()
{
    CKSrvCinematic& rCinematics = *Pages().m_pSrvCinematic;
    if (!m_pScene || !m_pActor)
        return true;
    if (rCinematics.m_bResolvingConflict)
        return false;
    rCinematics.m_bResolvingConflict = true;
    m_pScene->StopOthersWithActor(*this);
    rCinematics.m_bResolvingConflict = false;
    return true;
}

void CKCinematicBlocBase::Update(const CKTimer& a_rTimer)
{
    if (!HasSpeechPassed())
        OnUpdate(a_rTimer);
}

bool CKCinematicBlocBase::HasSpeechPassed()
{
    const CKSrvSekensor* pSpeech = Pages().m_pSrvSekensor;
    if (!m_pSpeechElement || !pSpeech)
        return false;
    const CKSekens* pCurrent = pSpeech->GetCurrent();
    const bool bSpeaks = pCurrent && pCurrent == m_pSpeechElement->m_pSekens;
    const bool bPassed = bSpeaks ? m_pSpeechElement->m_bDone : !pCurrent && m_bHeardSpeech;
    m_bHeardSpeech = m_bHeardSpeech || bSpeaks;
    if (bPassed)
        Stop();
    return bPassed;
}

void CKCinematicBlocBase::Finish()
{
    EndNow(End::Finished);
}

void CKCinematicBlocBase::Stop()
{
    EndNow(End::Stopped);
}

void CKCinematicBlocBase::EndNow(End a_eEnd)
{
    if (!Leave())
        return;
    m_bHeardSpeech = false;
    OnEnd(a_eEnd);
    FireLinks();
}

void CKCinematicBlocBase::Abort()
{
    if (!IsActive())
        return;
    m_ui32Flags &= ~k_Active;
    m_bHeardSpeech = false;
    OnEnd(End::Aborted);
}

CKHkBase* CKCinematicBlocBase::GetActorObject() const
{
    CKHkBase* pObject = m_pActor ? m_pActor->m_pObject : nullptr;
    return pObject && !pObject->IsDormant() ? pObject : nullptr;
}

CNode* CKCinematicBlocBase::GetActorNode() const
{
    const CKHkBase* pObject = GetActorObject();
    return pObject ? pObject->m_pNode : nullptr;
}

void CKCinematicBlocBase::ReadActorScale()
{
    m_ActorScale = {1.0f, 1.0f, 1.0f};
    if (const CNode* pNode = GetActorNode())
    {
        const CKMatrix& rMatrix = pNode->m_Frame.m_Modelling;
        m_ActorScale = {LengthVector3(rMatrix.at), LengthVector3(rMatrix.right), LengthVector3(rMatrix.up)};
    }
}
