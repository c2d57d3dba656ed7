#include "camera/CKSight.h"

#include "camera/CKCameraBoom.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "events/CKCallbackDescriptor.h"
#include "platform/gfx/Camera.h"
#include "render/CViewManager.h"

static const CKClassDescriptor<CKSight> s_Descriptor;

void CKSight::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_vPlace, m_fFarthest);
}

i32 CKSight::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsSeen)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKSight::IsSeen>();
    return 0;
}

// Walls that give way to heroes hide all else, unless they stand right before the lens.
static bool IsBehindOpenWall(const CKVector3& a_vPlace, const CKVector3& a_vEye)
{
    const f32 covered = 1.0f - CKSightLine{a_vPlace, a_vEye}.FindOpenShare();
    return covered * DistanceVector3(a_vPlace, a_vEye) > Pages().m_pViewManager->m_pMainCamera->m_fClearing;
}

// Nobody notices what lies right at the picture's edge.
bool CKSight::Shows(const CKVector3& a_vPlace, f32 a_fFarthest)
{
    constexpr f32 k_fWithin = 0.6f;
    const CKSrvCamera& rView = *Pages().m_pSrvCamera;
    return IsWithinDistance(a_vPlace, rView.m_vEye, a_fFarthest) &&
           rView.TestSphereInFrustum({a_vPlace, k_fWithin}) == CKSrvCamera::k_Inside &&
           !rView.IsPointOccluded(a_vPlace) && !IsBehindOpenWall(a_vPlace, rView.m_vEye);
}
