#include "mechanisms/CKHkButterflyBridge.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "render/CNode.h"

static const CKClassDescriptor<CKHkButterflyBridge> s_Descriptor;

constexpr f32 k_fUpright = 90.0f;

void CKHkButterflyBridge::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Unused<CKBaseObject*>();
    a_rIo.Fields(m_fWingSpeed);
}

void CKHkButterflyBridge::PoseParts(u32 a_ui32Segment, bool a_bOpen)
{
    TurnWings(a_ui32Segment, a_bOpen ? 0.0f : k_fUpright);
    SetPartMeshesEnabled(a_ui32Segment, a_bOpen);
}

void CKHkButterflyBridge::BeginParts(bool a_bOpen)
{
    constexpr f32 k_fPitch = 0.9f;
    m_fWingAngle = a_bOpen ? k_fUpright : 0.0f;
    if (GetPart(GetSegment(), 0))
        PlayListSound(m_pSounds, k_PartSound, k_fPitch);
}

bool CKHkButterflyBridge::MoveParts(bool a_bOpen, f32 a_fTime)
{
    const f32 goal = a_bOpen ? 0.0f : k_fUpright;
    const bool bMoves = GetPart(GetSegment(), 0) && m_fWingSpeed > 0.0f;
    m_fWingAngle = bMoves ? MoveTowards(m_fWingAngle, goal, m_fWingSpeed * a_fTime) : goal;
    TurnWings(GetSegment(), m_fWingAngle);
    return m_fWingAngle == goal;
}

// They face each other, and turn about the way across.
void CKHkButterflyBridge::TurnWings(u32 a_ui32Segment, f32 a_fAngle)
{
    constexpr CKVector3 k_vAlong = {0.0f, 0.0f, 1.0f};
    if (const Part* pPart = GetPart(a_ui32Segment, 0); pPart && pPart->m_pNode)
    {
        pPart->m_pNode->SetRotation(k_vWorldUp, 180.0f);
        pPart->m_pNode->RotateInPlace(k_vAlong, a_fAngle);
    }
    if (const Part* pPart = GetPart(a_ui32Segment, 1); pPart && pPart->m_pNode)
        pPart->m_pNode->SetRotation(k_vAlong, -a_fAngle);
}
