#include "audio/CKSoundListener.h"

#include "core/CKYellowPages.h"
#include "render/CSGMovable.h"
#include "render/CViewManager.h"

void CKSoundListener::SetFollowedObject(CSGMovable* a_pNode)
{
    m_pFollowedObject = a_pNode;
    if (a_pNode)
        m_ui8PositionMode = k_Object;
}

CKMatrix CKSoundListener::GetPose() const
{
    const CSGMovable* pCamera = Pages().m_pViewManager ? Pages().m_pViewManager->m_pCameraNode : nullptr;
    const auto choose = [&](u8 a_ui8Mode)
    {
        const CSGMovable* pNode = a_ui8Mode == k_Object && m_pFollowedObject ? m_pFollowedObject : pCamera;
        return pNode ? pNode->GetWorldMatrix() : CKMatrix();
    };
    CKMatrix pose = choose(m_ui8OrientationMode);
    pose.position = choose(m_ui8PositionMode).position;
    return pose;
}
