#include "platform/gfx/Camera.h"

#include "platform/gfx/Device.h"
#include "platform/gfx/Frame.h"
#include "platform/gfx/RasterGl.h"
#include "platform/gfx/Shading.h"

#include <mutex>

namespace gfx
{

namespace
{

// A resize may replace the rasters while the loading screen draws.
std::mutex s_RasterMutex;

struct Pass
{
    Camera* m_pCamera = nullptr;
    Ref<Raster> m_pColour; // the camera may be given others before it ends
    Ref<Raster> m_pDepth;
};
thread_local Pass s_Pass;

const CKMatrix& GetPlace(const Frame* a_pFrame)
{
    static const CKMatrix k_Identity;
    return a_pFrame ? a_pFrame->m_World : k_Identity;
}

shading::Vec4 GetPeephole(const CKSphere& a_rPlace, const Camera& a_rCamera, const shading::CameraValues& a_rValues,
                          const Raster& a_rTarget)
{
    const auto& [vX, vY, vZ, vOrigin] = a_rValues.m_aProjection;
    const CKVector3& v = a_rPlace.centre;
    const f32 depth = a_rValues.GetDepth(v);
    if (depth <= a_rCamera.m_fNear)
        return {};
    const f32 width = f32(a_rTarget.m_i32Width) * 0.5f;
    const f32 height = f32(a_rTarget.m_i32Height) * 0.5f;
    return {width + width * (vX.x * v.x + vY.x * v.y + vZ.x * v.z + vOrigin.x) / depth,
            height + height * (vX.y * v.x + vY.y * v.y + vZ.y * v.z + vOrigin.y) / depth,
            height * a_rPlace.radius / (depth * a_rCamera.m_vWindow.y), depth - shading::k_fBeforePeephole};
}

shading::CameraValues GetValues(const Camera& a_rCamera, const Raster& a_rTarget)
{
    // Pictures are stored from the top: what is up in the picture is down for OpenGL.
    const CKMatrix& rPlace = GetPlace(a_rCamera.m_pFrame);
    CKVector3 vPictureRight = a_rCamera.m_bRightIsRight ? rPlace.right : -rPlace.right;
    CKVector3 vX = vPictureRight * (1.0f / a_rCamera.m_vWindow.x);
    CKVector3 vY = rPlace.up * (-1.0f / a_rCamera.m_vWindow.y);
    f32 depth = a_rCamera.m_fFar - a_rCamera.m_fNear;
    f32 scale = (a_rCamera.m_fFar + a_rCamera.m_fNear) / depth;
    f32 offset = -2.0f * a_rCamera.m_fFar * a_rCamera.m_fNear / depth;
    const CKVector3& vAt = rPlace.at;
    f32 distance = DotVector3(rPlace.position, vAt);

    shading::CameraValues values;
    values.m_aProjection = {{
        {vX.x, vY.x, vAt.x * scale, vAt.x},
        {vX.y, vY.y, vAt.y * scale, vAt.y},
        {vX.z, vY.z, vAt.z * scale, vAt.z},
        {-DotVector3(rPlace.position, vX), -DotVector3(rPlace.position, vY), -distance * scale + offset, -distance},
    }};
    values.m_PictureRight = {vPictureRight.x, vPictureRight.y, vPictureRight.z, a_rCamera.m_fClearing};
    values.m_PictureUp = {rPlace.up.x, rPlace.up.y, rPlace.up.z, a_rCamera.m_fKeptBelow};
    for (std::size_t i = 0; i < values.m_aPeepholes.size(); ++i)
        values.m_aPeepholes[i] = GetPeephole(a_rCamera.m_aPeepholes[i], a_rCamera, values, a_rTarget);
    return values;
}

} // namespace

void Camera::SetRasters(Ref<Raster> a_pColour, Ref<Raster> a_pDepth)
{
    std::lock_guard lock(s_RasterMutex);
    std::swap(m_pColour, a_pColour);
    std::swap(m_pDepth, a_pDepth);
}

Ref<Raster> Camera::GetColour() const
{
    std::lock_guard lock(s_RasterMutex);
    return m_pColour;
}

Ref<Raster> Camera::GetDepth() const
{
    std::lock_guard lock(s_RasterMutex);
    return m_pDepth;
}

bool Camera::Begin()
{
    if (s_Pass.m_pCamera || !HasContext())
        return false;
    s_Pass.m_pColour = GetColour();
    s_Pass.m_pDepth = GetDepth();
    if (!s_Pass.m_pColour || !RasterGl::BindTarget(*s_Pass.m_pColour, s_Pass.m_pDepth.Get()))
    {
        s_Pass = {};
        return false;
    }
    s_Pass.m_pCamera = this;
    shading::SetCamera(GetValues(*this, *s_Pass.m_pColour), *s_Pass.m_pColour);
    return true;
}

void Camera::End()
{
    if (s_Pass.m_pCamera == this)
        s_Pass = {};
}

Camera* Camera::GetCurrent()
{
    return s_Pass.m_pCamera;
}

Raster* Camera::GetTarget()
{
    return s_Pass.m_pColour.Get();
}

bool Camera::Clear(CKColour a_Colour, bool a_bColour, bool a_bDepth)
{
    if (s_Pass.m_pCamera || !HasContext())
        return false;
    Ref<Raster> pColour = GetColour();
    Ref<Raster> pDepth = GetDepth();
    if (!pColour || !RasterGl::BindTarget(*pColour, pDepth.Get()))
        return false;
    gl::ApplyPlainState();
    shading::Vec4 colour = shading::ToVec4(a_Colour);
    glClearColor(colour.x, colour.y, colour.z, colour.w);
    glClear((a_bColour ? GL_COLOR_BUFFER_BIT : 0) |
            (a_bDepth && pDepth ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0));
    return true;
}

f32 Camera::FindThinning(const CKVector3& a_vPlace) const
{
    const Ref<Raster> pColour = GetColour();
    if (!pColour || m_fClearing <= 0.0f)
        return 0.0f;
    return shading::FindThinning(a_vPlace, GetValues(*this, *pColour),
                                 {f32(pColour->m_i32Width), f32(pColour->m_i32Height)});
}

CKMatrix Camera::GetView() const
{
    const CKMatrix& rPlace = GetPlace(m_pFrame);
    f32 side = m_bRightIsRight ? 0.5f : -0.5f;
    CKVector3 vX = rPlace.right * (side / m_vWindow.x) + rPlace.at * 0.5f;
    CKVector3 vY = rPlace.up * (-0.5f / m_vWindow.y) + rPlace.at * 0.5f;
    const CKVector3& vZ = rPlace.at;
    CKMatrix view;
    view.right = {vX.x, vY.x, vZ.x};
    view.up = {vX.y, vY.y, vZ.y};
    view.at = {vX.z, vY.z, vZ.z};
    view.position = {-DotVector3(rPlace.position, vX), -DotVector3(rPlace.position, vY),
                     -DotVector3(rPlace.position, vZ)};
    view.flags = 0;
    return view;
}

std::array<CKVector3, 8> Camera::GetCorners() const
{
    const CKMatrix& rPlace = GetPlace(m_pFrame);
    CKVector3 vRight = (m_bRightIsRight ? rPlace.right : -rPlace.right) * m_vWindow.x;
    CKVector3 vUp = rPlace.up * m_vWindow.y;
    std::array<CKVector3, 8> corners;
    for (u32 i = 0; i < 2; ++i)
    {
        f32 distance = i == 0 ? m_fNear : m_fFar;
        CKVector3 vCentre = rPlace.position + rPlace.at * distance;
        corners[4 * i] = vCentre + (vUp - vRight) * distance;
        corners[4 * i + 1] = vCentre + (vUp + vRight) * distance;
        corners[4 * i + 2] = vCentre + (vRight - vUp) * distance;
        corners[4 * i + 3] = vCentre - (vRight + vUp) * distance;
    }
    return corners;
}

} // namespace gfx
