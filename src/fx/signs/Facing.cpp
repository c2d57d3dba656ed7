#include "fx/signs/Facing.h"

#include "camera/CKSrvCamera.h"
#include "core/CKYellowPages.h"

#include <algorithm>

CKMatrix MakeFacingFrame(const CKVector3& a_vPlace)
{
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    CKMatrix frame;
    SetMatrixRight(frame, -rCamera.m_vRight);
    SetMatrixUp(frame, rCamera.m_vUp);
    SetMatrixAtAxis(frame, -rCamera.m_vAt);
    SetMatrixPosition(frame, a_vPlace);
    return frame;
}

f32 GetDistanceShare(f32 a_fDistance, f32 a_fNear, f32 a_fFar)
{
    if (!(a_fDistance > a_fNear))
        return 0.0f;
    return a_fDistance < a_fFar ? (a_fDistance - a_fNear) / (a_fFar - a_fNear) : 1.0f;
}
