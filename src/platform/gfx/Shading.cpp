#include "platform/gfx/Shading.h"

#include "platform/gfx/Device.h"
#include "platform/gfx/Frame.h"
#include "platform/gfx/Image.h"
#include "platform/gfx/Lighting.h"
#include "platform/gfx/OncePerPixel.h"
#include "platform/gfx/PointLight.h"
#include "platform/gfx/RasterGl.h"

#include <algorithm>
#include <cstring>
#include <string>

namespace gfx
{

namespace
{

constexpr const char* k_szMeshVertex = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec2 aUv;
layout(location = 3) in vec4 aColour;
layout(location = 4) in uvec4 aBones;
layout(location = 5) in vec4 aWeights;
layout(location = 6) in vec4 aWorld0;
layout(location = 7) in vec4 aWorld1;
layout(location = 8) in vec4 aWorld2;
layout(location = 9) in vec4 aTint;
layout(location = 10) in vec2 aInstance; // first bone, missing share

uniform vec4 uCamera[6];
uniform vec4 uLights[9];
uniform vec4 uObject[6]; // MeshValues
uniform vec4 uSurface[6];
uniform samplerBuffer uBones;

out vec4 vColour;
out vec2 vUv;
out float vDepth;
out float vAboveFoot;
#ifdef LAYERS
out vec2 vUv2;
out vec2 vUvEnvironment;
#endif
#ifdef INSTANCED
out float vMissing;
#endif

void main()
{
#ifdef INSTANCED
    vMissing = aInstance.y;
    vec4 world0 = aWorld0;
    vec4 world1 = aWorld1;
    vec4 world2 = aWorld2;
    vec4 tint = aTint;
    int firstBone = int(aInstance.x);
#else
    vec4 world0 = uObject[0];
    vec4 world1 = uObject[1];
    vec4 world2 = uObject[2];
    vec4 tint = uObject[3];
    int firstBone = int(uObject[4].x);
#endif
    vec4 position = vec4(aPosition, 1.0);
    vec3 normal = aNormal;
#ifdef SKINNED
    vec4 bone0 = vec4(0.0);
    vec4 bone1 = vec4(0.0);
    vec4 bone2 = vec4(0.0);
    for (int i = 0; i < 4; ++i)
    {
        int bone = 3 * (firstBone + int(aBones[i]));
        bone0 += aWeights[i] * texelFetch(uBones, bone);
        bone1 += aWeights[i] * texelFetch(uBones, bone + 1);
        bone2 += aWeights[i] * texelFetch(uBones, bone + 2);
    }
    position = vec4(dot(bone0, position), dot(bone1, position), dot(bone2, position), 1.0);
    normal = vec3(dot(bone0.xyz, normal), dot(bone1.xyz, normal), dot(bone2.xyz, normal));
#endif
    vec3 world = vec3(dot(world0, position), dot(world1, position), dot(world2, position));
    float cut = uSurface[2].w * step(uCamera[5].w, world.y); // its top is dark, or it would look like the ground
    world.y = mix(world.y, min(world.y, uCamera[5].w), uSurface[2].w);
    gl_Position = uCamera[0] * world.x + uCamera[1] * world.y + uCamera[2] * world.z + uCamera[3];
    vDepth = gl_Position.w;
    vAboveFoot = world.y - uCamera[5].w;

    vec4 colour = mix(uObject[5], aColour, uObject[4].y);
#if defined(LIT) || defined(LAYERS)
    normal = vec3(dot(world0.xyz, normal), dot(world1.xyz, normal), dot(world2.xyz, normal));
    normal *= inversesqrt(max(dot(normal, normal), 1e-20));
#endif
#ifdef LIT
    vec3 light = vec3(0.0);
    for (int i = 1; i < 5; ++i)
        light += uLights[i].rgb * max(0.0, -dot(uLights[i + 4].xyz, normal));
    colour.rgb = min(colour.rgb + uLights[0].rgb * uObject[4].z + light * uObject[4].w, 1.0);
#endif
    vColour = colour * tint;
    vColour.rgb *= 1.0 - 0.4 * cut;

    vec3 uv = vec3(aUv, 1.0);
    vUv = vec2(dot(uSurface[2].xyz, uv), dot(uSurface[3].xyz, uv));
#ifdef LAYERS
    vUv2 = vec2(dot(uSurface[4].xyz, uv), dot(uSurface[5].xyz, uv));
    vUvEnvironment = vec2(0.5 + 0.5 * dot(normal, uCamera[4].xyz), 0.5 - 0.5 * dot(normal, uCamera[5].xyz));
#endif
}
)";

constexpr const char* k_szParticlesVertex = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec2 aSize;
layout(location = 2) in float aRotation;
layout(location = 3) in vec4 aColour0;
layout(location = 4) in vec4 aColour1;
layout(location = 5) in vec4 aColour2;
layout(location = 6) in vec4 aColour3;
layout(location = 7) in vec4 aUv01;
layout(location = 8) in vec4 aUv23;
layout(location = 9) in vec3 aRight;
layout(location = 10) in vec3 aUp;

uniform vec4 uCamera[6];
uniform vec4 uObject[6]; // ParticleValues
uniform vec4 uSurface[6];

out vec4 vColour;
out vec2 vUv;
out float vDepth;
out float vAboveFoot;
#ifdef LAYERS
out vec2 vUv2;
out vec2 vUvEnvironment;
#endif

void main()
{
    // A strip: top left, bottom left, top right, bottom right.
    bool right = gl_VertexID >= 2;
    bool bottom = (gl_VertexID & 1) == 1;
    vec2 corner = vec2(right ? 0.5 : -0.5, bottom ? -0.5 : 0.5) * aSize;
    float c = cos(aRotation);
    float s = sin(aRotation);
    corner = vec2(c * corner.x - s * corner.y, s * corner.x + c * corner.y);

    vec3 offset = aRight * corner.x + aUp * corner.y;
    vec4 position = vec4(aPosition + offset * uObject[4].x, 1.0);
    vec3 world = vec3(dot(uObject[0], position), dot(uObject[1], position), dot(uObject[2], position));
    world += offset * (1.0 - uObject[4].x);
    gl_Position = uCamera[0] * world.x + uCamera[1] * world.y + uCamera[2] * world.z + uCamera[3];
    vDepth = gl_Position.w;
    vAboveFoot = 1.0;

    vColour = uObject[3] * (bottom ? (right ? aColour2 : aColour3) : (right ? aColour1 : aColour0));
    vec2 uv = bottom ? (right ? aUv23.xy : aUv23.zw) : (right ? aUv01.zw : aUv01.xy);
    if (uObject[4].y > 0.5)
        uv = vec2(right ? aUv01.z : aUv01.x, bottom ? aUv01.w : aUv01.y);
    vUv = vec2(dot(uSurface[2].xyz, vec3(uv, 1.0)), dot(uSurface[3].xyz, vec3(uv, 1.0)));
#ifdef LAYERS
    vUv2 = vec2(dot(uSurface[4].xyz, vec3(uv, 1.0)), dot(uSurface[5].xyz, vec3(uv, 1.0)));
    vUvEnvironment = vec2(0.5);
#endif
}
)";

constexpr const char* k_szScreenVertex = R"(
layout(location = 0) in vec4 aPosition;
layout(location = 2) in vec2 aUv;
layout(location = 3) in vec4 aColour;

uniform vec4 uObject[6]; // ScreenValues
out vec4 vColour;
out vec2 vUv;
out float vDepth;
out float vAboveFoot;

void main()
{
    // Whole numbers are pixel centres.
    gl_Position = vec4((aPosition.xy + 0.5) * uObject[0].xy - 1.0, 0.0, 1.0) / aPosition.w;
    vDepth = gl_Position.w;
    vAboveFoot = 1.0;
    vColour = aColour;
    vUv = aUv;
}
)";

constexpr const char* k_szFragment = R"(
in vec4 vColour;
in vec2 vUv;
in float vDepth;
in float vAboveFoot;
#ifdef LAYERS
in vec2 vUv2;
in vec2 vUvEnvironment;
#endif
#ifdef INSTANCED
in float vMissing;
#endif

uniform vec4 uSurface[6]; // {alpha test, environment, clearing, peepholes: 1, as columns: 2, its own: 0.5,
                         // missing share: < 0}, ...
uniform vec4 uPeepholes[2]; // {pixel, radius, depth}
uniform sampler2D uTexture;
uniform sampler2D uTexture2;
uniform sampler2D uEnvironment;

out vec4 oColour;

void main()
{
    vec4 colour = vColour * texture(uTexture, vUv);
#ifdef LAYERS
    colour *= texture(uTexture2, vUv2);
    colour.rgb += uSurface[0].y * texture(uEnvironment, vUvEnvironment).rgb;
#endif
#ifdef ALPHA_TEST
    if (floor(colour.a * 255.0 + 0.5) <= uSurface[0].x)
        discard;
    float grain = fract(52.983 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584))));
    float soft = min(0.3 * uSurface[0].z, 0.4); // or what stands there would hang half in the air
    bool stays = uSurface[0].w == 1.0 && vAboveFoot < 0.0; // it hides nobody, and tells what stands there
    if (!stays && (vDepth < uSurface[0].z - soft * grain || grain < -uSurface[0].w))
        discard;
#ifdef INSTANCED
    if (grain < vMissing || (vMissing != 0.0 && vDepth < 0.9 - 0.27 * grain)) // nearer, it would fill the picture
        discard;
    for (int i = 0; i < 2 && vMissing < 0.0; ++i)
    {
        float size = uPeepholes[i].z, away = length((gl_FragCoord.xy - uPeepholes[i].xy) * vec2(1.8, 1.0));
        if (vDepth < uPeepholes[i].w && grain * size < min(2.4 * size - 2.8 * away, 0.65 * size))
            discard;
    }
#endif
    for (int i = 0; i < 2 && uSurface[0].w > 0.0 && !stays; ++i)
    {
        vec2 away = gl_FragCoord.xy - uPeepholes[i].xy;
        if (uSurface[0].w > 1.0)
            away.y = 0.0;
        float size = uPeepholes[i].z * (uSurface[0].w < 1.0 ? uSurface[3 + i].w : 1.0);
        if (vDepth < uPeepholes[i].w && length(away) < size * mix(0.6, 1.0, grain))
            discard;
    }
#endif
#ifdef FOG
    colour.rgb = mix(uSurface[1].rgb, colour.rgb, exp(-uSurface[1].a * vDepth));
#endif
    oColour = colour;
}
)";

using shading::Vec4;

// One array of a program's uniforms and what it was last set to.
template <std::size_t k_Size>
class Uniforms
{
public:
    void Find(u32 a_ui32Program, const char* a_szName)
    {
        m_i32Location = glGetUniformLocation(a_ui32Program, a_szName);
    }
    void Set(const Vec4* a_pValues)
    {
        if (m_i32Location < 0 || (m_bSet && std::memcmp(m_aValues.data(), a_pValues, sizeof(m_aValues)) == 0))
            return;
        std::copy_n(a_pValues, k_Size, m_aValues.data());
        m_bSet = true;
        glUniform4fv(m_i32Location, k_Size, &m_aValues[0].x);
    }

private:
    i32 m_i32Location = -1;
    bool m_bSet = false;
    std::array<Vec4, k_Size> m_aValues;
};

constexpr u32 k_ui32BonesUnit = 3;

struct Program
{
    u32 m_ui32Name = 0;
    Uniforms<6> m_Camera;
    Uniforms<9> m_Lights;
    Uniforms<6> m_Object;
    Uniforms<6> m_Surface;
    Uniforms<2> m_Peepholes;
};
std::array<std::array<std::unique_ptr<Program>, shading::k_FeatureEnd>, 3> s_aPrograms;

static_assert(sizeof(shading::CameraValues) == 8 * sizeof(Vec4));
shading::CameraValues s_Camera;
u32 s_ui32Framebuffer = 0;
i32 s_i32Width = 0;
i32 s_i32Height = 0;
std::array<Vec4, 9> s_aLights; // ambient, four colours, four directions

gl::Stream s_Bones(65536 * sizeof(Vec4));
gl::Name s_BonesTexture;
Ref<Raster> s_pWhite;

std::unique_ptr<Program> CreateProgram(shading::Family a_eFamily, u32 a_ui32Features)
{
    static constexpr std::pair<u32, const char*> k_aDefines[] = {
        {shading::k_AlphaTest, "#define ALPHA_TEST\n"}, {shading::k_Fog, "#define FOG\n"},
        {shading::k_Layers, "#define LAYERS\n"},        {shading::k_Lit, "#define LIT\n"},
        {shading::k_Skinned, "#define SKINNED\n"},      {shading::k_Instanced, "#define INSTANCED\n"},
    };
    static const char* const k_aVertex[] = {k_szMeshVertex, k_szParticlesVertex, k_szScreenVertex};
    std::string defines;
    for (auto [feature, text] : k_aDefines)
    {
        if (a_ui32Features & feature)
            defines += text;
    }
    auto pProgram = std::make_unique<Program>();
    u32 name = gl::CompileProgram(k_aVertex[u32(a_eFamily)], k_szFragment, defines.c_str());
    pProgram->m_ui32Name = name;
    pProgram->m_Camera.Find(name, "uCamera");
    pProgram->m_Lights.Find(name, "uLights");
    pProgram->m_Object.Find(name, "uObject");
    pProgram->m_Surface.Find(name, "uSurface");
    pProgram->m_Peepholes.Find(name, "uPeepholes");
    gl::UseProgram(name);
    glUniform1i(glGetUniformLocation(name, "uTexture"), 0);
    glUniform1i(glGetUniformLocation(name, "uTexture2"), 1);
    glUniform1i(glGetUniformLocation(name, "uEnvironment"), 2);
    glUniform1i(glGetUniformLocation(name, "uBones"), k_ui32BonesUnit);
    return pProgram;
}

Program& GetProgram(shading::Family a_eFamily, u32 a_ui32Features)
{
    std::unique_ptr<Program>& rpProgram = s_aPrograms[u32(a_eFamily)][a_ui32Features];
    if (!rpProgram)
        rpProgram = CreateProgram(a_eFamily, a_ui32Features);
    return *rpProgram;
}

} // namespace

void CompilePrograms()
{
    for (u32 features = 0; features < shading::k_FeatureEnd && HasContext(); ++features)
    {
        GetProgram(shading::Family::Mesh, features);
        if (features & (shading::k_Lit | shading::k_Skinned | shading::k_Instanced))
            continue;
        GetProgram(shading::Family::Particles, features);
        GetProgram(shading::Family::Screen, features);
    }
    if (HasContext())
        PreparePointLights();
}

void SetLighting(const Lighting& a_rLighting)
{
    auto toVec4 = [](const CKColourF& a_rColour) { return Vec4{a_rColour.r, a_rColour.g, a_rColour.b, a_rColour.a}; };
    s_aLights[0] = toVec4(a_rLighting.m_Ambient);
    for (u32 i = 0; i < a_rLighting.m_aDirectional.size(); ++i)
    {
        const CKVector3& vDirection = a_rLighting.m_aDirectional[i].m_vDirection;
        s_aLights[1 + i] = toVec4(a_rLighting.m_aDirectional[i].m_Colour);
        s_aLights[5 + i] = {vDirection.x, vDirection.y, vDirection.z, 0.0f};
    }
}

} // namespace gfx

namespace gfx::shading
{

Vec4 ToVec4(CKColour a_Colour)
{
    constexpr f32 k_fScale = 1.0f / 255.0f;
    return {a_Colour.r * k_fScale, a_Colour.g * k_fScale, a_Colour.b * k_fScale, a_Colour.a * k_fScale};
}

void StoreTransform(const CKMatrix& a_rMatrix, Vec4* a_pOut)
{
    a_pOut[0] = {a_rMatrix.right.x, a_rMatrix.up.x, a_rMatrix.at.x, a_rMatrix.position.x};
    a_pOut[1] = {a_rMatrix.right.y, a_rMatrix.up.y, a_rMatrix.at.y, a_rMatrix.position.y};
    a_pOut[2] = {a_rMatrix.right.z, a_rMatrix.up.z, a_rMatrix.at.z, a_rMatrix.position.z};
}

void SetCamera(const CameraValues& a_rValues, Raster& a_rTarget)
{
    s_Camera = a_rValues;
    s_ui32Framebuffer = RasterGl::GetFramebuffer(a_rTarget);
    s_i32Width = a_rTarget.m_i32Width;
    s_i32Height = a_rTarget.m_i32Height;
}

const CameraValues& GetCamera()
{
    return s_Camera;
}

Vec4 GetPixelSize()
{
    return {2.0f / f32(s_i32Width), 2.0f / f32(s_i32Height), 0.0f, 0.0f};
}

const Material& GetMaterialOrPlain(const Ref<Material>& a_rpMaterial)
{
    static const Ref<Material> s_pPlain = Material::Create();
    return a_rpMaterial ? *a_rpMaterial : *s_pPlain;
}

Surface::Surface(const Material& a_rMaterial)
{
    m_bGivesWay = a_rMaterial.m_bGivesWay;
    SetTexture(0, a_rMaterial.m_pTexture.Get());
    auto storeTransform = [this](u32 a_ui32First, const CKMatrix* a_pMatrix)
    {
        if (!a_pMatrix)
            return;
        m_aValues[a_ui32First] = {a_pMatrix->right.x, a_pMatrix->up.x, a_pMatrix->position.x, 0.0f};
        m_aValues[a_ui32First + 1] = {a_pMatrix->right.y, a_pMatrix->up.y, a_pMatrix->position.y, 0.0f};
    };
    storeTransform(2, a_rMaterial.m_pUvTransform);
    if (a_rMaterial.m_pTexture2 || a_rMaterial.m_pEnvironment)
    {
        m_ui32Features = k_Layers;
        SetTexture(1, a_rMaterial.m_pTexture2.Get());
        SetTexture(2, a_rMaterial.m_pEnvironment.Get());
        storeTransform(4, a_rMaterial.m_pUvTransform2);
        m_aValues[0].y = a_rMaterial.m_pEnvironment ? a_rMaterial.m_fEnvironment : 0.0f;
    }
}

void Surface::SetTexture(u32 a_ui32Unit, Raster* a_pRaster, Filter a_eFilter, Address a_eU, Address a_eV)
{
    u32 texture = a_pRaster ? RasterGl::GetTexture(*a_pRaster) : 0;
    if (!texture)
    {
        if (!s_pWhite)
            s_pWhite = Raster::Create(Image(1, 1), false);
        texture = RasterGl::GetTexture(*s_pWhite);
    }
    gl::BindTexture(a_ui32Unit, GL_TEXTURE_2D, texture);
    gl::BindSampler(a_ui32Unit, a_eFilter, a_eU, a_eV);
}

void Surface::SetTexture(u32 a_ui32Unit, const Texture* a_pTexture)
{
    if (a_pTexture)
        SetTexture(a_ui32Unit, a_pTexture->GetRaster().Get(), a_pTexture->m_eFilter, a_pTexture->m_eAddressU,
                   a_pTexture->m_eAddressV);
    else
        SetTexture(a_ui32Unit, nullptr, Filter::Nearest, Address::Wrap, Address::Wrap);
}

f32 FindThinning(const CKVector3& a_vPlace)
{
    return FindThinning(a_vPlace, s_Camera, {f32(s_i32Width), f32(s_i32Height)});
}

f32 FindThinning(const CKVector3& a_vPlace, const CameraValues& a_rCamera, const CKVector2& a_rPictureSize)
{
    constexpr f32 k_fChest = 1.0f, k_fWide = 0.45f, k_fHigh = 1.5f; // metres
    constexpr f32 k_fSoft = 0.3f;
    const auto fade = [](f32 a_fBeyond) { return std::clamp(1.0f - a_fBeyond / k_fSoft, 0.0f, 1.0f); };
    const auto& [vX, vY, vZ, vOrigin] = a_rCamera.m_aProjection;
    const CKVector3 v = a_vPlace + CKVector3{0, k_fChest, 0};
    const f32 depth = a_rCamera.GetDepth(v);
    f32 thinning = fade(depth - a_rCamera.m_PictureRight.w + k_fSoft);
    if (thinning == 1.0f)
        return thinning;
    const CKVector2 vHalf = a_rPictureSize * 0.5f;
    const f32 x = vHalf.x + vHalf.x * (vX.x * v.x + vY.x * v.y + vZ.x * v.z + vOrigin.x) / depth;
    const f32 y = vHalf.y + vHalf.y * (vX.y * v.x + vY.y * v.y + vZ.y * v.z + vOrigin.y) / depth;
    const f32 metre = vHalf.y * std::hypot(vX.y, vY.y, vZ.y); // in pixels, one metre away
    for (const Vec4& rHole : a_rCamera.m_aPeepholes)
    {
        if (rHole.z <= 0.0f)
            continue;
        const f32 seen = rHole.w + k_fBeforePeephole; // how far away he is
        const f32 size = 0.5f * metre * (1.0f / depth + 1.0f / seen);
        thinning =
            std::max(thinning, fade(std::abs(x - rHole.x) / size - k_fWide) *
                                   fade(std::abs(y - rHole.y) / size - k_fHigh) * fade(depth - rHole.w + k_fSoft));
    }
    return thinning;
}

void Use(Family a_eFamily, u32 a_ui32Features, const State& a_rState, const ObjectValues& a_rObject,
         Surface& a_rSurface)
{
    u32 features = a_ui32Features | a_rSurface.m_ui32Features;
    if (a_rState.m_eAlphaTest == Compare::Greater)
    {
        features |= k_AlphaTest;
        a_rSurface.m_aValues[0].x = a_rState.m_ui8AlphaReference;
    }
    constexpr f32 k_fNoReference = -1.0f;
    const Figure* pFigure = a_rSurface.m_pFigure;
    if (a_rSurface.m_bGivesWay && s_Camera.m_PictureRight.w > 0.0f)
    {
        constexpr f32 k_fBeforeLens = 0.9f; // nearer, a figure would fill the picture
        if (!(features & k_AlphaTest))
            a_rSurface.m_aValues[0].x = k_fNoReference;
        features |= k_AlphaTest;
        const f32 clearing = s_Camera.m_PictureRight.w;
        a_rSurface.m_aValues[0].z = pFigure ? std::min(clearing, k_fBeforeLens) : clearing;
        const f32 peepholes = features & k_Skinned ? 2.0f : 1.0f; // nobody's legs stay behind alone
        a_rSurface.m_aValues[0].w = !pFigure              ? peepholes
                                    : pFigure->m_bWatched ? 0.0f
                                                          : -FindThinning(pFigure->m_vPlace);
    }
    constexpr f32 k_fOwnHoles = 0.5f;
    const auto& [firstHole, secondHole] = a_rSurface.m_afHoles;
    if (a_rSurface.m_fMissing > 0.0f || firstHole > 0.0f || secondHole > 0.0f)
    {
        if (!(features & k_AlphaTest))
            a_rSurface.m_aValues[0].x = k_fNoReference;
        features |= k_AlphaTest;
        a_rSurface.m_aValues[0].w = a_rSurface.m_fMissing > 0.0f ? -a_rSurface.m_fMissing : k_fOwnHoles;
        a_rSurface.m_aValues[3].w = firstHole;
        a_rSurface.m_aValues[4].w = secondHole;
    }
    constexpr f32 k_fFlat = 0.98f; // what lies on each other still does
    a_rSurface.m_aValues[2].w = a_rSurface.m_bFoot ? k_fFlat : 0.0f;
    if (a_rState.m_bFog)
    {
        features |= k_Fog;
        a_rSurface.m_aValues[1] = ToVec4(a_rState.m_FogColour);
        a_rSurface.m_aValues[1].w = a_rState.m_fFogDensity;
    }
    Program& rProgram = GetProgram(a_eFamily, features);
    gl::UseProgram(rProgram.m_ui32Name);
    rProgram.m_Camera.Set(s_Camera.m_aProjection.data());
    if (features & k_Lit)
        rProgram.m_Lights.Set(s_aLights.data());
    rProgram.m_Object.Set(a_rObject.data());
    rProgram.m_Surface.Set(a_rSurface.m_aValues.data());
    if (features & k_AlphaTest)
        rProgram.m_Peepholes.Set(s_Camera.m_aPeepholes.data());
    gl::ApplyState(a_rState);
    gl::ApplyMarks(OncePerPixel::IsOn()                         ? gl::Marks::Once
                   : features & k_Lit && a_rState.m_bDepthWrite ? gl::Marks::Lit
                                                                : gl::Marks::Keep);
    gl::BindFramebuffer(s_ui32Framebuffer, s_i32Width, s_i32Height); // textures may have been drawn meanwhile
}

u32 AppendBones(std::span<const Vec4> a_aVectors)
{
    u32 offset = s_Bones.Append(a_aVectors.data(), u32(a_aVectors.size_bytes()), 3 * sizeof(Vec4));
    if (!s_BonesTexture)
    {
        gl::BindTexture(k_ui32BonesUnit, GL_TEXTURE_BUFFER, s_BonesTexture.Make(gl::Kind::Texture));
        glTexBuffer(GL_TEXTURE_BUFFER, GL_RGBA32F, s_Bones.GetBuffer());
    }
    gl::BindTexture(k_ui32BonesUnit, GL_TEXTURE_BUFFER, s_BonesTexture.Get());
    return offset / (3 * sizeof(Vec4));
}

void Close()
{
    for (auto& family : s_aPrograms)
    {
        for (auto& rpProgram : family)
            rpProgram.reset();
    }
    s_pWhite = nullptr;
}

} // namespace gfx::shading
