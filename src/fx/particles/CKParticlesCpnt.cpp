#include "fx/particles/CKParticlesCpnt.h"

#include "core/CKClass.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "platform/gfx/Emitter.h"

#include <algorithm>

static const CKClassDescriptor<CKParticlesCpnt> s_Descriptor;

// An emitter's direction where `at` points somewhere else.
static CKVector3 Turn(const CKVector3& a_vDirection, const CKVector3& a_vAt)
{
    CKVector3 vAt = a_vAt;
    if (NormalizeVector3(vAt) == 0.0f || a_vDirection == CKVector3())
        return vAt;
    CKMatrix frame;
    if (!MakeFrameFromAt(frame, vAt, k_vWorldUp))
        MakeFrameFromAt(frame, vAt, {1.0f, 0.0f, 0.0f});
    return TransformVector(frame, a_vDirection);
}

void CKParticlesCpnt::Unload()
{
    m_pParticleNode = nullptr;
    m_aPending.clear();
}

void CKParticlesCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pParticleNode);
}

void CKParticlesCpnt::AfterLoad(CKLoadContext a_eContext)
{
    m_aPending.reserve(k_MostPending);
}

void CKParticlesCpnt::EmitBurst(const CKVector3& a_vPoint, const CKVector3& a_vDirection,
                                const CKParticleSettings* a_pSettings)
{
    if (!m_pParticleNode || !m_pParticleNode->GetEmitter())
        return;
    if (m_aPending.size() == k_MostPending)
        m_aPending.erase(m_aPending.begin());
    m_aPending.push_back({a_vPoint, a_vDirection, a_pSettings});
}

void CKParticlesCpnt::Start()
{
    m_OwnSettings.reset();
    if (m_pParticleNode && m_pParticleNode->GetEmitter())
        m_OwnSettings = CKParticleSettings::Get(*m_pParticleNode);
}

void CKParticlesCpnt::Stop()
{
    ClearParticles();
    if (!m_pParticleNode)
        return;
    m_pParticleNode->StopAndClear();
    m_pParticleNode->SetEmitting(false);
}

void CKParticlesCpnt::Update()
{
    if (!m_pParticleNode || !m_pParticleNode->GetEmitter())
        return ClearParticles(); // its sector is away
    if (!m_aPending.empty())
        StartBursts();
    m_pParticleNode->SetHidden(!m_pParticleNode->IsEmitting() && !m_pParticleNode->HasLiveParticles());
}

// All that have the same settings, if the emitter has points for them. The others come with the next frame.
void CKParticlesCpnt::StartBursts()
{
    const CKParticleSettings* pSettings = m_aPending.front().m_pSettings;
    if (!m_OwnSettings)
        Start();
    m_OwnSettings->ApplyTo(*m_pParticleNode);
    if (pSettings)
        pSettings->ApplyTo(*m_pParticleNode);

    const gfx::Emitter& rEmitter = *m_pParticleNode->GetEmitter();
    std::size_t started = 0;
    const auto start = [&](const Burst& a_rBurst)
    {
        if (a_rBurst.m_pSettings != pSettings || (started != 0 && !rEmitter.m_Points))
            return false;
        ++started;
        const CKVector3 vDirection =
            rEmitter.m_Points ? Turn(rEmitter.m_vDirection, a_rBurst.m_vDirection) : a_rBurst.m_vDirection;
        m_pParticleNode->StartBurst(a_rBurst.m_vPoint, vDirection);
        return true;
    };
    std::erase_if(m_aPending, start);
}
