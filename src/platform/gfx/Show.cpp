#include "platform/gfx/Show.h"

#include "platform/gfx/Camera.h"
#include "platform/gfx/Device.h"
#include "platform/gfx/Image.h"
#include "platform/gfx/RasterGl.h"

#include <SDL.h>

#include <mutex>

namespace gfx
{

namespace
{

const char* const k_szVertex = R"(
uniform float uBottom; // the picture's side that goes to the bottom: 1, or 0 to keep it stored from the top
out vec2 vUv;

void main()
{
    // One triangle around the whole target.
    vec2 corner = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(corner * 2.0 - 1.0, 0.0, 1.0);
    vUv = vec2(corner.x, mix(corner.y, 1.0 - corner.y, uBottom));
}
)";

const char* const k_szFragment = R"(
in vec2 vUv;
uniform sampler2D uPicture;
uniform sampler2D uGamma; // one row: what each of 256 values becomes
out vec4 oColour;

void main()
{
    ivec3 value = ivec3(texture(uPicture, vUv).rgb * 255.0 + 0.5);
    oColour = vec4(texelFetch(uGamma, ivec2(value.r, 0), 0).r, texelFetch(uGamma, ivec2(value.g, 0), 0).g,
                   texelFetch(uGamma, ivec2(value.b, 0), 0).b, 1.0);
}
)";

struct Gamma
{
    std::mutex m_Mutex;
    std::array<std::array<u16, 3>, 256> m_aValues = {};
    bool m_bChanged = false;
    bool m_bPlain = true; // changes nothing
};
Gamma s_Gamma;

struct Show
{
    u32 m_ui32Program = 0;
    i32 m_i32Bottom = -1;
    gl::Name m_VertexArray;
    gl::Name m_Gamma;
    Ref<Raster> m_pShown;
};
Show s_Show;

void Prepare()
{
    if (!s_Show.m_ui32Program)
    {
        s_Show.m_ui32Program = gl::CompileProgram(k_szVertex, k_szFragment);
        gl::UseProgram(s_Show.m_ui32Program);
        glUniform1i(glGetUniformLocation(s_Show.m_ui32Program, "uPicture"), 0);
        glUniform1i(glGetUniformLocation(s_Show.m_ui32Program, "uGamma"), 1);
        s_Show.m_i32Bottom = glGetUniformLocation(s_Show.m_ui32Program, "uBottom");
        s_Show.m_VertexArray.Make(gl::Kind::VertexArray);
    }
    std::lock_guard lock(s_Gamma.m_Mutex);
    if (!s_Show.m_Gamma || s_Gamma.m_bChanged)
    {
        gl::EditTexture(GL_TEXTURE_2D, s_Show.m_Gamma.GetOrMake(gl::Kind::Texture));
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGB16, GLsizei(s_Gamma.m_aValues.size()), 1, 0, GL_RGB, GL_UNSIGNED_SHORT,
                     s_Gamma.m_aValues.data());
        s_Gamma.m_bChanged = false;
    }
}

bool IsGammaPlain()
{
    std::lock_guard lock(s_Gamma.m_Mutex);
    return s_Gamma.m_bPlain;
}

// The picture with its gamma, over the whole target.
void DrawPicture(Raster& a_rRaster, u32 a_ui32Framebuffer, i32 a_i32Width, i32 a_i32Height, bool a_bFromTop)
{
    if (IsGammaPlain() && RasterGl::BindForReading(a_rRaster))
    {
        gl::BindFramebuffer(a_ui32Framebuffer, a_i32Width, a_i32Height);
        glBlitFramebuffer(0, 0, a_rRaster.m_i32Width, a_rRaster.m_i32Height, 0, a_bFromTop ? 0 : a_i32Height,
                          a_i32Width, a_bFromTop ? a_i32Height : 0, GL_COLOR_BUFFER_BIT, GL_LINEAR);
        return;
    }
    u32 texture = RasterGl::GetTexture(a_rRaster);
    Prepare();
    gl::BindFramebuffer(a_ui32Framebuffer, a_i32Width, a_i32Height);
    gl::BindTexture(0, GL_TEXTURE_2D, texture);
    gl::BindSampler(0, Filter::Linear, Address::Clamp, Address::Clamp);
    gl::BindTexture(1, GL_TEXTURE_2D, s_Show.m_Gamma.Get());
    gl::BindSampler(1, Filter::Nearest, Address::Clamp, Address::Clamp);
    gl::BindVertexArray(s_Show.m_VertexArray.Get());
    gl::ApplyPlainState();
    gl::UseProgram(s_Show.m_ui32Program);
    glUniform1f(s_Show.m_i32Bottom, a_bFromTop ? 0.0f : 1.0f);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

} // namespace

void SetGammaRamp(const GammaRamp& a_rRamp)
{
    std::lock_guard lock(s_Gamma.m_Mutex);
    s_Gamma.m_bPlain = true;
    for (u32 i = 0; i < s_Gamma.m_aValues.size(); ++i)
    {
        s_Gamma.m_aValues[i] = {a_rRamp[0][i], a_rRamp[1][i], a_rRamp[2][i]};
        for (u16 value : s_Gamma.m_aValues[i])
            s_Gamma.m_bPlain = s_Gamma.m_bPlain && value >> 8 == i;
    }
    s_Gamma.m_bChanged = true;
}

bool Camera::Show()
{
    Ref<Raster> pColour = GetColour();
    SDL_Window* pWindow = GetCurrent() || !HasContext() ? nullptr : gl::GetWindow();
    if (!pColour || !pWindow)
        return false;
    int width = 0;
    int height = 0;
    SDL_GL_GetDrawableSize(pWindow, &width, &height);
    if (width > 0 && height > 0)
        DrawPicture(*pColour, 0, width, height, false);
    SDL_GL_SwapWindow(pWindow);
    s_Show.m_pShown = std::move(pColour);
    gl::FreeRetiredNames();
    return true;
}

std::optional<Image> GetShownPicture()
{
    if (!HasContext() || Camera::GetCurrent() || !s_Show.m_pShown)
        return std::nullopt;
    Raster& rShown = *s_Show.m_pShown;
    Ref<Raster> pCopy = Raster::Create(RasterKind::CameraTexture, rShown.m_i32Width, rShown.m_i32Height);
    if (!RasterGl::BindTarget(*pCopy, nullptr))
        return std::nullopt;
    DrawPicture(rShown, RasterGl::GetFramebuffer(*pCopy), rShown.m_i32Width, rShown.m_i32Height, true);
    return ReadPixels(*pCopy);
}

void CloseShow()
{
    s_Show = {};
}

} // namespace gfx
