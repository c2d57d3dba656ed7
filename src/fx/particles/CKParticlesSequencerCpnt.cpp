#include "fx/particles/CKParticlesSequencerCpnt.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "engine/CKHkBase.h"
#include "engine/CKLevel.h"
#include "engine/CKSector.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/CSGSectorRoot.h"

static const CKClassDescriptor<CKParticlesSequencerCpnt> s_Descriptor;

namespace
{
void Silence(CParticlesNodeFx& a_rNode, bool a_bHide)
{
    if (a_bHide)
    {
        a_rNode.StopAndClear();
        a_rNode.SetHidden(true);
    }
    a_rNode.SetEmitting(false);
}
} // namespace

void CKParticleSequence::Key::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fTime, m_fOffset, m_fSpread);
}

void CKParticleSequence::TransferBody(CKBodyIo& a_rIo)
{
    u16 keys = u16(m_aKeys.size());
    u16 emitters = u16(m_aEmitters.size());
    a_rIo.Fields(m_bLoop, m_fLength, keys, emitters);
    a_rIo.Elements(m_aKeys, keys);
    a_rIo.Records(m_aEmitters, emitters,
                  [&](CKBodyIo& a_rIo, Emitter& a_rEmitter)
                  {
                      a_rIo.Fields(a_rEmitter.m_pNode);
                      a_rIo.Elements(a_rEmitter.m_aeActions, m_aKeys.size());
                      a_rIo.Fields(a_rEmitter.m_Local);
                  });
    a_rIo.Fields(m_Matrix);
}

void CKParticleSequence::DrawOffsets()
{
    for (Key& rKey : m_aKeys)
        rKey.m_fOffset = (1.0f - 2.0f * RandFraction()) * rKey.m_fSpread;
}

void CKParticlesSequencerCpnt::Unload()
{
    m_pCurrent = nullptr;
    m_apNodes.clear();
    m_aSequences.clear();
}

void CKParticlesSequencerCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    m_pCurrent = nullptr;
    u16 nodes = u16(m_apNodes.size());
    u16 sequences = u16(m_aSequences.size());
    a_rIo.Fields(nodes, sequences);
    a_rIo.Elements(m_apNodes, nodes);
    a_rIo.Elements(m_aSequences, sequences);
}

void CKParticlesSequencerCpnt::PlaySequence(u32 a_ui32Sequence)
{
    if (a_ui32Sequence >= m_aSequences.size())
        return;
    End(false);
    m_pCurrent = &m_aSequences[a_ui32Sequence];
    m_i32Last = i32(a_ui32Sequence);
    m_fTime = 0.0f;
    m_NextKey = 0;
    m_pCurrent->DrawOffsets();
    for (const CKParticleSequence::Emitter& rEmitter : m_pCurrent->m_aEmitters)
        if (rEmitter.m_pNode)
        {
            rEmitter.m_pNode->SetHidden(false);
            rEmitter.m_pNode->SetEmitting(false);
        }
    MoveEmitters(m_pCurrent->m_Matrix);
}

void CKParticlesSequencerCpnt::Update(const CKTimer& a_rTimer)
{
    if (!m_pCurrent)
        return;
    if (!m_pCurrent->m_bLoop && m_fTime > m_pCurrent->m_fLength)
        return End(true);
    const std::vector<CKParticleSequence::Key>& raKeys = m_pCurrent->m_aKeys;
    while (m_NextKey < raKeys.size() && raKeys[m_NextKey].m_fTime + raKeys[m_NextKey].m_fOffset <= m_fTime)
        FireKey(m_NextKey++);
    if (m_pCurrent->m_bLoop && m_NextKey == raKeys.size())
    {
        m_NextKey = 0;
        m_fTime -= m_pCurrent->m_fLength;
        m_pCurrent->DrawOffsets();
    }
    m_fTime += a_rTimer.FrameTime();
}

void CKParticlesSequencerCpnt::FireKey(std::size_t a_Key)
{
    using Action = CKParticleSequence::Action;
    for (const CKParticleSequence::Emitter& rEmitter : m_pCurrent->m_aEmitters)
    {
        if (!rEmitter.m_pNode)
            return;
        const Action eAction = a_Key < rEmitter.m_aeActions.size() ? rEmitter.m_aeActions[a_Key] : Action::None;
        if (eAction == Action::Burst)
            rEmitter.m_pNode->StartBurst();
        else if (eAction == Action::Start || eAction == Action::Stop)
            rEmitter.m_pNode->SetEmitting(eAction == Action::Start);
    }
}

void CKParticlesSequencerCpnt::End(bool a_bHide)
{
    if (!m_pCurrent)
        return;
    DetachEmitters();
    for (const CKParticleSequence::Emitter& rEmitter : m_pCurrent->m_aEmitters)
        if (rEmitter.m_pNode)
            Silence(*rEmitter.m_pNode, a_bHide);
    m_pCurrent = nullptr;
}

void CKParticlesSequencerCpnt::StopAll()
{
    DetachEmitters();
    for (CParticlesNodeFx* pNode : m_apNodes)
        if (pNode)
            Silence(*pNode, true);
    m_pCurrent = nullptr;
    m_i32Last = -1;
}

void CKParticlesSequencerCpnt::MoveEmitters(const CKMatrix& a_rMatrix)
{
    if (!m_pCurrent)
        return;
    DetachEmitters();
    for (const CKParticleSequence::Emitter& rEmitter : m_pCurrent->m_aEmitters)
        if (rEmitter.m_pNode)
        {
            CKMatrix matrix;
            MultiplyMatrices(matrix, rEmitter.m_Local, a_rMatrix);
            rEmitter.m_pNode->SetModellingMatrix(matrix);
        }
}

void CKParticlesSequencerCpnt::AttachEmittersTo(CSGBranch& a_rNode)
{
    if (!m_pCurrent)
        return;
    for (const CKParticleSequence::Emitter& rEmitter : m_pCurrent->m_aEmitters)
        if (rEmitter.m_pNode)
        {
            a_rNode.AddChild(*rEmitter.m_pNode);
            rEmitter.m_pNode->SetModellingMatrix(rEmitter.m_Local);
        }
    m_bAttached = true;
}

void CKParticlesSequencerCpnt::DetachEmitters()
{
    if (!std::exchange(m_bAttached, false) || !m_pCurrent)
        return;
    const CKSector* pSector = m_pOwnerObject ? Pages().m_pLevel->GetSector(m_pOwnerObject->m_ui32Sector) : nullptr;
    CSGBranch* pRoot = pSector ? pSector->m_pSceneRoot : Pages().m_pGlobalSectorRoot;
    for (const CKParticleSequence::Emitter& rEmitter : m_pCurrent->m_aEmitters)
        if (rEmitter.m_pNode && pRoot)
            pRoot->AddChild(*rEmitter.m_pNode);
}

void CKParticlesSequencerCpnt::EndIfEmitterInSector(u32 a_ui32Sector)
{
    if (!m_pCurrent || !m_bAttached || a_ui32Sector == 0)
        return;
    for (const CKParticleSequence::Emitter& rEmitter : m_pCurrent->m_aEmitters)
        if (rEmitter.m_pNode && rEmitter.m_pNode->GetSectorNumber() == i32(a_ui32Sector))
            return End(true);
}
