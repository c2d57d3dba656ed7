#include "platform/gfx/PointLight.h"

#include "platform/gfx/Camera.h"
#include "platform/gfx/Frame.h"
#include "platform/gfx/RasterGl.h"
#include "platform/gfx/Shading.h"

#include <algorithm>
#include <cmath>

namespace gfx
{

namespace
{

using shading::Vec4;

const char* const k_szVertex = R"(
uniform vec4 uArea; // left, bottom, right, top
uniform vec4 uColour;

void main()
{
    // At the far end of its reach: the depth test leaves out what lies behind.
    gl_Position = vec4(gl_VertexID < 2 ? uArea.x : uArea.z, gl_VertexID % 2 == 0 ? uArea.y : uArea.w, uColour.w, 1.0);
}
)";

// Places are measured from the light, in shares of its reach.
const char* const k_szFragment = R"(
uniform vec4 uEye[4]; // place; ways ahead and to the picture's edges. Last: its size in pixels, scale and shift of depths
uniform vec4 uColour;
uniform bool uLit;
uniform sampler2D uDepths;
out vec4 oColour;

void main()
{
    float depth = uEye[3].w / (texelFetch(uDepths, ivec2(gl_FragCoord.xy), 0).r * 2.0 - 1.0 - uEye[2].w);
    vec2 place = gl_FragCoord.xy * 2.0 / vec2(uEye[0].w, uEye[1].w) - 1.0;
    vec3 ray = uEye[1].xyz + uEye[2].xyz * place.x + uEye[3].xyz * place.y;
    vec3 point = uEye[0].xyz + ray * depth;
    float near = max(1.0 - dot(point, point), 0.0);
    near *= near;
    if (uLit) // it has round shades already, which those of its triangles would cut up
    {
        float beyond = dot(point, ray) * inversesqrt(dot(ray, ray));
        oColour = vec4(uColour.rgb * (near * smoothstep(-0.4, 0.4, beyond)), 0.0);
        return;
    }
    vec3 normal = cross(dFdx(point), dFdy(point));
    float scale = dot(normal, normal) + 1e-30, seen = dot(ray, normal);
    float facing = dot(point, normal) * sign(seen) * inversesqrt(dot(point, point) * scale + 1e-30);
    // Between two surfaces there is none that could face it.
    float light = mix(0.5, smoothstep(-0.1, 0.25, facing), min(100.0 * seen * seen / (dot(ray, ray) * scale), 1.0));
    oColour = vec4(uColour.rgb * (near * light), 0.0);
}
)";

struct
{
    u32 m_ui32Program = 0;
    i32 m_i32Area = -1;
    i32 m_i32Eye = -1;
    i32 m_i32Colour = -1;
    i32 m_i32Lit = -1;
    gl::Name m_VertexArray;
} s_Lights;

// Where the picture shows a sphere, from -1 to 1.
struct Extent
{
    f32 m_fFrom = -1.0f;
    f32 m_fTo = 1.0f;
};
Extent FindExtent(f32 a_fAside, f32 a_fAhead, f32 a_fRadius, f32 a_fWindow)
{
    const f32 scale = (a_fAhead * a_fAhead - a_fRadius * a_fRadius) * a_fWindow;
    if (a_fAhead <= a_fRadius || scale <= 0.0f)
        return {};
    const f32 middle = a_fAside * a_fAhead;
    const f32 half = a_fRadius * std::sqrt(a_fAside * a_fAside + a_fAhead * a_fAhead - a_fRadius * a_fRadius);
    return {std::max((middle - half) / scale, -1.0f), std::min((middle + half) / scale, 1.0f)};
}

Vec4 ToVec4(const CKVector3& a_v, f32 a_fLast)
{
    return {a_v.x, a_v.y, a_v.z, a_fLast};
}

} // namespace

void PreparePointLights()
{
    if (s_Lights.m_ui32Program)
        return;
    s_Lights.m_ui32Program = gl::CompileProgram(k_szVertex, k_szFragment);
    gl::UseProgram(s_Lights.m_ui32Program);
    glUniform1i(glGetUniformLocation(s_Lights.m_ui32Program, "uDepths"), 0);
    s_Lights.m_i32Area = glGetUniformLocation(s_Lights.m_ui32Program, "uArea");
    s_Lights.m_i32Eye = glGetUniformLocation(s_Lights.m_ui32Program, "uEye");
    s_Lights.m_i32Colour = glGetUniformLocation(s_Lights.m_ui32Program, "uColour");
    s_Lights.m_i32Lit = glGetUniformLocation(s_Lights.m_ui32Program, "uLit");
    s_Lights.m_VertexArray.Make(gl::Kind::VertexArray);
}

void ClosePointLights()
{
    s_Lights = {};
}

bool DrawPointLight(const PointLight& a_rLight)
{
    const Camera* pCamera = Camera::GetCurrent();
    const f32 reach = a_rLight.m_Reach.radius;
    if (!pCamera || !pCamera->m_pFrame || reach <= 0.0f)
        return false;
    const CKMatrix& rPlace = pCamera->m_pFrame->m_World;
    const CKVector3 vRight = pCamera->m_bRightIsRight ? rPlace.right : -rPlace.right;
    const CKVector3 vDown = -rPlace.up; // pictures are stored from the top
    const CKVector3 vToLight = a_rLight.m_Reach.centre - rPlace.position;
    const f32 ahead = DotVector3(vToLight, rPlace.at);
    const Extent across = FindExtent(DotVector3(vToLight, vRight), ahead, reach, pCamera->m_vWindow.x);
    const Extent along = FindExtent(DotVector3(vToLight, vDown), ahead, reach, pCamera->m_vWindow.y);
    if (ahead <= -reach || across.m_fFrom >= across.m_fTo || along.m_fFrom >= along.m_fTo)
        return true;

    Raster& rTarget = *Camera::GetTarget();
    const f32 width = f32(rTarget.m_i32Width), height = f32(rTarget.m_i32Height);
    const auto toPixel = [](f32 a_fPlace, f32 a_fSize) { return i32(0.5f * (a_fPlace + 1.0f) * a_fSize); };
    constexpr i32 k_i32Around = 2; // neighbours count, too
    const u32 depths = RasterGl::CopyDepths(rTarget, std::max(toPixel(across.m_fFrom, width) - k_i32Around, 0),
                                            std::max(toPixel(along.m_fFrom, height) - k_i32Around, 0),
                                            std::min(toPixel(across.m_fTo, width) + k_i32Around, rTarget.m_i32Width),
                                            std::min(toPixel(along.m_fTo, height) + k_i32Around, rTarget.m_i32Height));
    if (!depths)
        return false;

    PreparePointLights();
    gl::BindFramebuffer(RasterGl::GetFramebuffer(rTarget), rTarget.m_i32Width, rTarget.m_i32Height);
    gl::BindTexture(0, GL_TEXTURE_2D, depths);
    gl::BindSampler(0, Filter::Nearest, Address::Clamp, Address::Clamp);
    gl::BindVertexArray(s_Lights.m_VertexArray.Get());
    State state;
    state.m_bDepthWrite = false;
    state.m_eDepthCompare = Compare::Greater;
    state.m_eCull = Cull::None;
    state.m_eSource = Blend::DestinationColour;
    state.m_eDestination = Blend::One;
    gl::ApplyState(state);
    gl::UseProgram(s_Lights.m_ui32Program);
    const f32 range = pCamera->m_fFar - pCamera->m_fNear, share = 1.0f / reach;
    const f32 scale = (pCamera->m_fFar + pCamera->m_fNear) / range;
    const f32 shift = -2.0f * pCamera->m_fFar * pCamera->m_fNear / range;
    const f32 farEnd = std::clamp(ahead + reach, pCamera->m_fNear, pCamera->m_fFar);
    const Vec4 aEye[] = {
        ToVec4(vToLight * -share, width),
        ToVec4(rPlace.at * share, height),
        ToVec4(vRight * (share * pCamera->m_vWindow.x), scale),
        ToVec4(vDown * (share * pCamera->m_vWindow.y), shift),
    };
    glUniform4fv(s_Lights.m_i32Eye, 4, &aEye[0].x);
    glUniform4f(s_Lights.m_i32Area, across.m_fFrom, along.m_fFrom, across.m_fTo, along.m_fTo);
    glUniform4f(s_Lights.m_i32Colour, a_rLight.m_Colour.r, a_rLight.m_Colour.g, a_rLight.m_Colour.b,
                scale + shift / farEnd);
    for (const gl::Marks eWhere : {gl::Marks::OnlyPainted, gl::Marks::OnlyLit})
    {
        gl::ApplyMarks(eWhere);
        glUniform1i(s_Lights.m_i32Lit, eWhere == gl::Marks::OnlyLit);
        glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    }
    return true;
}

} // namespace gfx
