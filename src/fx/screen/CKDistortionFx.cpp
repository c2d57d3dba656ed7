#include "fx/screen/CKDistortionFx.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "render/CDistortionScreenFx.h"

static const CKClassDescriptor<CKDistortionFxData> s_DataDescriptor;
static const CKClassDescriptor<CKDistortionNodeFx> s_NodeDescriptor;

void CKDistortionFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pScreenData);
}

CKFullClassId CKDistortionFxData::GetNodeFxClassId() const
{
    return CKDistortionNodeFx::k_FullClassId;
}

i32 CKDistortionFxData::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MsgPlay)
    {
        Play();
        return k_Handled;
    }
    if (a_ui16Message != k_MsgStopAny)
        return k_NotHandled;
    if (auto* pPass = FindScreenFx<CDistortionScreenFx>())
        pPass->Stop();
    return k_Handled;
}

CDistortionScreenFx* CKDistortionNodeFx::GetOwnPass() const
{
    auto* pPass = FindScreenFx<CDistortionScreenFx>();
    return pPass && GetData().m_pScreenData && pPass->m_pData == GetData().m_pScreenData ? pPass : nullptr;
}

void CKDistortionNodeFx::Prepare()
{
    Super::Prepare();
    auto* pPass = FindScreenFx<CDistortionScreenFx>();
    if (!pPass || !GetData().m_pScreenData)
        return Stop();
    pPass->m_pTarget = nullptr; // the last one's
    pPass->SetData(GetData().m_pScreenData);
}

void CKDistortionNodeFx::Stop()
{
    Super::Stop();
    if (CDistortionScreenFx* pPass = GetOwnPass())
        pPass->Stop();
    Hide();
}

void CKDistortionNodeFx::UpdateEffect(const CKTimer&)
{
    if (!GetOwnPass())
        Stop();
}

void CKDistortionNodeFx::SetTarget(CSGMovable* a_pTarget, const CKBaseObject* a_pOwner)
{
    CDistortionScreenFx* pPass = IsReservedBy(a_pOwner) ? GetOwnPass() : nullptr;
    if (pPass)
        pPass->m_pTarget = a_pTarget;
}
