#include "levelobjects/CKHkParticlesSequencer.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKStateRecord.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/particles/CKParticlesSequencerCpnt.h"
#include "render/CSGBranch.h"
#include "world/CKMarkerBeacon.h"

#include <utility>

static const CKClassDescriptor<CKHkParticlesSequencer> s_Descriptor;

void CKHkParticlesSequencer::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pSequencer, m_EndEvents, m_i32DefaultSequence);
}

void CKHkParticlesSequencer::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (m_pSequencer)
        m_pSequencer->m_pOwnerObject = this;
}

void CKHkParticlesSequencer::Notify(u32 a_ui32Kind)
{
    Super::Notify(a_ui32Kind);
    m_i32Sequence = m_i32Lasting = m_i32DefaultSequence;
}

i32 CKHkParticlesSequencer::ApplyState(const CKStateRecord& a_rState)
{
    if (a_rState.m_ui32Kind != k_ui32SelectedSequence)
        return 0;
    m_i32Sequence = m_i32Lasting = static_cast<i32>(a_rState.m_ui32Value) - 1;
    return 1;
}

i32 CKHkParticlesSequencer::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (!m_pSequencer)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    switch (a_ui16Message)
    {
    case k_MsgPlay:
        m_i32Sequence = static_cast<i32>(a_rPayload.GetValue().m_ui32 & 0xFFFF) - 1;
        if (m_i32Sequence >= 0)
        {
            m_pSequencer->PlaySequence(static_cast<u32>(m_i32Sequence));
            m_bAwaited = true;
        }
        return k_Handled;
    case k_MsgMoveTo:
        if (const auto* pPlace = a_rPayload.GetObject<CKMarkerBeacon>())
        {
            m_pSequencer->MoveEmitters(pPlace->GetMatrix());
            return k_Handled;
        }
        return k_NotHandled;
    case k_MsgStopAll:
        m_pSequencer->StopAll();
        m_bAwaited = false;
        m_i32Sequence = -1;
        return k_Handled;
    case k_MsgAttachTo:
        if (auto* pNode = a_rPayload.GetObject<CSGBranch>())
            m_pSequencer->AttachEmittersTo(*pNode);
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

i32 CKHkParticlesSequencer::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_IsSilent)
        a_rDescriptor.SetBoolCallback<&CKHkParticlesSequencer::IsSilent>();
    else if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_Plays)
        a_rDescriptor.SetBoolCallback<&CKHkParticlesSequencer::Plays>();
    else if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_HasPlayed)
        a_rDescriptor.SetBoolCallback<&CKHkParticlesSequencer::HasPlayed>();
    else
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    return 0;
}

bool CKHkParticlesSequencer::IsSilent() const
{
    return !m_pSequencer || !m_pSequencer->IsPlaying();
}

bool CKHkParticlesSequencer::Plays(u32 a_ui32Sequence) const
{
    return !IsSilent() && m_pSequencer->GetLastSequence() == static_cast<i32>(a_ui32Sequence) - 1;
}

bool CKHkParticlesSequencer::HasPlayed(u32 a_ui32Sequence) const
{
    return m_pSequencer && IsSilent() && m_pSequencer->GetLastSequence() == static_cast<i32>(a_ui32Sequence) - 1;
}

// --- Phases

void CKHkParticlesSequencer::PlaySelected()
{
    if (!m_pSequencer)
        return;
    if (m_i32Sequence >= 0 && static_cast<std::size_t>(m_i32Sequence) < m_pSequencer->m_aSequences.size())
        m_pSequencer->PlaySequence(static_cast<u32>(m_i32Sequence));
    else
        m_pSequencer->StopAll();
}

void CKHkParticlesSequencer::OnLevelRestart()
{
    if (!IsDormant())
        PlaySelected();
}

void CKHkParticlesSequencer::OnLevelStop()
{
    if (!IsDormant() && m_pSequencer)
        m_pSequencer->StopAll();
    m_bAwaited = false;
    m_i32Sequence = m_i32Lasting = m_i32DefaultSequence;
}

void CKHkParticlesSequencer::OnSectorUnloaded(u32 a_ui32Sector)
{
    Super::OnSectorUnloaded(a_ui32Sector);
    if (m_pSequencer)
        m_pSequencer->EndIfEmitterInSector(a_ui32Sector);
}

void CKHkParticlesSequencer::Activate()
{
    Super::Activate();
    PlaySelected();
}

// After the return, only what lasts plays again.
void CKHkParticlesSequencer::Deactivate()
{
    Super::Deactivate();
    m_i32Sequence = m_i32Lasting;
    if (m_pSequencer)
        m_pSequencer->StopAll();
}

void CKHkParticlesSequencer::Update(const CKTimer& a_rTimer)
{
    if (!m_pSequencer)
        return;
    m_pSequencer->Update(a_rTimer);
    if (m_bAwaited && !m_pSequencer->IsPlaying())
    {
        m_bAwaited = false;
        m_EndEvents.Send(this);
    }
}
