#include "levelobjects/CKHkPxObject.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "platform/gfx/Emitter.h"
#include "world/CKPxBody.h"

#include <cmath>

static const CKClassDescriptor<CKHkPxObject> s_Descriptor;

void CKHkPxObject::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui8Modes, m_pBody);
    for (Rubbing* pRubbing : {&m_Links, &m_Ground})
        a_rIo.Fields(pRubbing->m_pParticles, pRubbing->m_fLeastSpeed, pRubbing->m_fFactor);
    a_rIo.Unused<CKBaseObject*>();
    for (u32 i = 0; i < 4; ++i)
        a_rIo.Unused<f32>();
}

void CKHkPxObject::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fAtRest = 2.0f;
    if (!m_pBody || !(m_pBody->m_ui32Flags & CKPxBody::k_Active) || !a_rTimer.IsRunning())
        return;
    const CKVector3& v = m_pBody->m_vVelocity;
    if (std::abs(v.x) + std::abs(v.y) + std::abs(v.z) < k_fAtRest)
        return;
    if (m_ui8Modes & k_AtLinks)
        RubAtLinks();
    if (m_ui8Modes & k_AtGround)
        RubAtGround();
}

// The point is an offset from the body's place.
static CKVector3 GetVelocityAt(const CKPxBody& a_rBody, const CKVector3& a_vPoint)
{
    return a_rBody.m_vVelocity + CrossVector3(a_rBody.m_vAngularVelocity, a_vPoint);
}

static void Rub(const CKHkPxObject::Rubbing& a_rRubbing, const CKVector3& a_vPoint, CKVector3 a_vVelocity)
{
    const f32 speed = NormalizeVector3(a_vVelocity);
    if (!a_rRubbing.m_pParticles || speed <= a_rRubbing.m_fLeastSpeed)
        return;
    if (gfx::Emitter* pEmitter = a_rRubbing.m_pParticles->GetEmitter())
        pEmitter->m_fSpeed = speed * a_rRubbing.m_fFactor;
    a_rRubbing.m_pParticles->AddTrailParticle(a_vPoint, a_vVelocity);
}

void CKHkPxObject::RubAtLinks() const
{
    for (const CKPxBody::Link& rLink : m_pBody->m_aLinks)
    {
        const CKVector3 vOther = rLink.m_pOther ? GetVelocityAt(*rLink.m_pOther, rLink.m_vOtherPoint) : CKVector3();
        Rub(m_Links, m_pBody->m_Matrix.position + rLink.m_vPoint, vOther - GetVelocityAt(*m_pBody, rLink.m_vPoint));
    }
}

// The older a contact, the fewer.
void CKHkPxObject::RubAtGround() const
{
    gfx::Emitter* pEmitter = m_Ground.m_pParticles ? m_Ground.m_pParticles->GetEmitter() : nullptr;
    if (!pEmitter)
        return;
    const i32 usual = pEmitter->m_i32PerEmission;
    const i32 count = i32(m_pBody->m_aContacts.size());
    for (i32 i = 0; i < count; ++i)
    {
        const CKPxBody::Contact& rContact = m_pBody->m_aContacts[std::size_t(i)];
        if (rContact.m_pOther)
            continue;
        const CKVector3 vOffset = TransformVector(m_pBody->m_Matrix, rContact.m_vPoint);
        pEmitter->m_i32PerEmission = usual * (i + 1) / count;
        Rub(m_Ground, m_pBody->m_Matrix.position + vOffset, -GetVelocityAt(*m_pBody, vOffset));
    }
    pEmitter->m_i32PerEmission = usual;
}
