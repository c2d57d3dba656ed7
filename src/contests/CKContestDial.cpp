#include "contests/CKContestDial.h"

#include "core/CKApproach.h"
#include "render/CNode.h"

#include <cmath>

static void Show(CNode* a_pNode, const CKVector3& a_vPlace, const CKVector3& a_vAt, const CKVector3& a_vUp,
                 f32 a_fScale)
{
    if (!a_pNode)
        return;
    a_pNode->SetHidden(false);
    a_pNode->ResetMatrix();
    a_pNode->SetPosition(a_vPlace);
    a_pNode->AlignAtAxisWithRight(a_vAt, a_vUp);
    a_pNode->ScaleLocalXYZ(a_fScale, a_fScale, a_fScale);
}

void CKContestDial::Show(const CKVector3& a_vPlace, const CKVector3& a_vAhead, CKVector3 a_vToEye, f32 a_fShare,
                         f32 a_fScale) const
{
    constexpr f32 k_fNearer = 0.1f; // to the eye than the ring
    a_vToEye.y = 0.0f;
    NormalizeVector3(a_vToEye);
    const f32 turn = a_fShare * 0.5f * k_fPi;
    ::Show(m_pRing, a_vPlace, a_vAhead, k_vWorldUp, a_fScale);
    ::Show(m_pNeedle, a_vPlace + a_vToEye * k_fNearer, a_vAhead * std::cos(turn) + k_vWorldUp * std::sin(turn),
           a_vToEye, a_fScale);
}

void CKContestDial::Hide() const
{
    for (CNode* pNode : {m_pRing, m_pNeedle})
        if (pNode)
            pNode->SetHidden(true);
}

bool CKContestDial::Swing(f32& a_rfAngle, f32 a_fDegrees, f32 a_fLowest, f32 a_fSteepest)
{
    a_rfAngle += m_fSide * a_fDegrees;
    if (a_rfAngle > a_fLowest && a_rfAngle < a_fSteepest)
        return false;
    const f32 end = a_rfAngle >= a_fSteepest ? a_fSteepest : a_fLowest;
    a_rfAngle = Confine(2.0f * end - a_rfAngle, a_fLowest, a_fSteepest);
    m_fSide = end == a_fSteepest ? -1.0f : 1.0f;
    return true;
}
