#include "world/CKSrvAvoidance.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "render/CSGMovable.h"

#include <algorithm>

static const CKClassDescriptor<CKSrvAvoidance> s_Descriptor;

static void ClearPush(CKAvoider& a_rAvoider)
{
    a_rAvoider.m_vPush = {};
    a_rAvoider.m_ui32PushCount = 0;
}

static void PushApart(CKAvoider& a_rA, CKAvoider& a_rB)
{
    if (!a_rA.m_pNode || !a_rB.m_pNode)
        return;
    CKVector3 vAway = FlattenXZ(a_rA.m_pNode->GetWorldPosition() - a_rB.m_pNode->GetWorldPosition());
    const f32 reach = a_rA.m_fRadius + a_rB.m_fRadius;
    const f32 distance = NormalizeVector3(vAway);
    if (!(distance < reach))
        return;
    const CKVector3 vPush = (distance > 0.0f ? vAway : CKVector3{1.0f, 0.0f, 0.0f}) * (1.0f - distance / reach);
    const f32 weight = a_rA.m_fWeight + a_rB.m_fWeight;
    const f32 shareOfA = weight != 0.0f ? 2.0f * a_rB.m_fWeight / weight : 1.0f;
    a_rA.m_vPush += vPush * shareOfA;
    a_rB.m_vPush -= vPush * (2.0f - shareOfA);
    ++a_rA.m_ui32PushCount;
    ++a_rB.m_ui32PushCount;
}

void CKAvoider::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fRadius, m_fWeight);
    if (a_rIo.IsReading())
        m_pNode = nullptr;
}

CKSrvAvoidance::CKSrvAvoidance()
{
    Pages().m_pSrvAvoidance = this;
}

CKSrvAvoidance::~CKSrvAvoidance()
{
    Pages().m_pSrvAvoidance = nullptr;
}

void CKSrvAvoidance::Unload()
{
    m_apAvoiders.clear();
}

void CKSrvAvoidance::Update(const CKTimer& a_rTimer)
{
    for (CKAvoider* pAvoider : m_apAvoiders)
        ClearPush(*pAvoider);
    for (std::size_t a = 0; a < m_apAvoiders.size(); ++a)
        for (std::size_t b = a + 1; b < m_apAvoiders.size(); ++b)
            PushApart(*m_apAvoiders[a], *m_apAvoiders[b]);
    for (CKAvoider* pAvoider : m_apAvoiders)
        if (LengthSquaredVector3(pAvoider->m_vPush) > 1.0f)
            NormalizeVector3(pAvoider->m_vPush);
}

void CKSrvAvoidance::AddAvoider(CKAvoider* a_pAvoider)
{
    if (a_pAvoider && m_apAvoiders.size() < k_MostAvoiders && std::ranges::count(m_apAvoiders, a_pAvoider) == 0)
        m_apAvoiders.push_back(a_pAvoider);
}

void CKSrvAvoidance::RemoveAvoider(CKAvoider* a_pAvoider)
{
    if (std::erase(m_apAvoiders, a_pAvoider) != 0)
        ClearPush(*a_pAvoider);
}
