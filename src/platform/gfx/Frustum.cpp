#include "platform/gfx/Frustum.h"

#include "platform/gfx/Camera.h"
#include "platform/gfx/Frame.h"

namespace gfx
{

Frustum::Frustum(const Camera& a_rCamera) : m_fNear(a_rCamera.m_fNear), m_fFar(a_rCamera.m_fFar)
{
    if (a_rCamera.m_pFrame)
        m_Place = a_rCamera.m_pFrame->m_World;
    const CKVector2& vTangent = a_rCamera.m_vWindow;
    m_vCosine = {1.0f / std::sqrt(1.0f + vTangent.x * vTangent.x), 1.0f / std::sqrt(1.0f + vTangent.y * vTangent.y)};
    m_vSine = {vTangent.x * m_vCosine.x, vTangent.y * m_vCosine.y};
}

} // namespace gfx
