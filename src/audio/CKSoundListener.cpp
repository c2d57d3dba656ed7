#include "audio/CKSoundListener.h"

#include "core/CKYellowPages.h"
#include "render/CKGraphic.h"
#include "render/CSGMovable.h"

void CKSoundListener::SetFollowedObject(CSGMovable* a_pNode)
{
    m_pFollowedObject = a_pNode;
    if (a_pNode)
        m_ui8PositionMode = k_Object;
}

CKMatrix CKSoundListener::GetPose() const
{
    CKRegisteredBase* pCamera = nullptr; // the node of the main camera
    if (Pages().m_pGraphic)
        Pages().m_pGraphic->FindObject(GetCategoryOf(CSGMovable::k_FullClassId),
                                       GetClassIdOf(CSGMovable::k_FullClassId), 0, pCamera);
    const auto choose = [&](u8 a_ui8Mode)
    {
        CSGMovable* pNode =
            a_ui8Mode == k_Object && m_pFollowedObject ? m_pFollowedObject : CastTo<CSGMovable>(pCamera);
        return pNode ? pNode->GetWorldMatrix() : CKMatrix();
    };
    CKMatrix pose = choose(m_ui8OrientationMode);
    pose.position = choose(m_ui8PositionMode).position;
    return pose;
}
