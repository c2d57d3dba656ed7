#include "sample/props/Whirlwind.h"

#include "audio/CKSoundList.h"
#include "authoring/Cameras.h"
#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "authoring/World.h"
#include "camera/CKCameraPose.h"
#include "fx/effects/CKElectricArcFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/screen/CKHDRFx.h"
#include "hero/CKQ4HeroTwisterCpnt.h"
#include "input/CKVibrationData.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"
#include "sample/props/BlastParts.h"
#include "sample/props/Blasts.h"
#include "sample/props/ScreenEffects.h"
#include "sample/sound/Sounds.h"

namespace
{
constexpr f32 k_fHeight = 4.4f;

// How wide it is at a height, while nobody has driven it on.
constexpr CKVector2 k_vFoot = {0.45f, 0.0f}, k_vTop = {1.75f, k_fHeight};

struct Hoop
{
    f32 m_fRadius;
    f32 m_fHeight;
    f32 m_fAlpha;
};

// Round walls, the far one first, with the texture slung round them.
gfx::Ref<gfx::Mesh> MakeVeil(std::span<const Hoop> a_aHoops)
{
    constexpr u32 k_ui32Sides = 28;
    constexpr f32 k_fTimesAround = 2.0f, k_fTimesUp = 1.6f, k_fSlant = 0.7f;
    gfx::Ref<gfx::Mesh> pMesh = gfx::Mesh::Create();
    pMesh->m_ui32Flags = gfx::Mesh::k_Prelit | gfx::Mesh::k_ModulateColour;
    gfx::Mesh::Part& rPart = pMesh->m_aParts.emplace_back();
    rPart.m_pMaterial = gfx::Material::Create();
    for (std::size_t hoop = 0; hoop < a_aHoops.size(); ++hoop)
        for (u32 side = 0; side <= k_ui32Sides; ++side)
        {
            const f32 around = f32(side) / f32(k_ui32Sides);
            const f32 up = f32(hoop) / f32(a_aHoops.size() - 1);
            pMesh->m_aPositions.push_back(GetHeadingVector(k_fTwoPi * around) * a_aHoops[hoop].m_fRadius +
                                          CKVector3{0, a_aHoops[hoop].m_fHeight, 0});
            pMesh->m_aUvs.push_back({k_fTimesAround * around + k_fSlant * up, k_fTimesUp * up});
            pMesh->m_aColours.push_back(GetWhite(a_aHoops[hoop].m_fAlpha));
        }
    for (const bool bOutside : {false, true})
        for (u32 hoop = 1; hoop < a_aHoops.size(); ++hoop)
            for (u32 side = 1; side <= k_ui32Sides; ++side)
            {
                constexpr u32 k_ui32Row = k_ui32Sides + 1;
                const u32 corner = hoop * k_ui32Row + side;
                const u32 aui32Back[] = {k_ui32Row + 1, k_ui32Row, 1, 1, k_ui32Row, 0};
                for (u32 i = 0; i < 6; ++i)
                    rPart.m_aIndices.push_back(u16(corner - aui32Back[bOutside ? i : 5 - i]));
            }
    return pMesh;
}

// Wisps that are drawn out along u.
gfx::Image PaintWisps()
{
    constexpr i32 k_i32Size = 128;
    return Paint(k_i32Size,
                 [](i32 x, i32 y)
                 {
                     const f32 wisp = 0.6f * GetNoise(x, 8 * y % k_i32Size, 32, k_i32Size) +
                                      0.4f * GetNoise(x, 16 * y % k_i32Size, 16, k_i32Size);
                     const f32 light = Ease(0.35f, 0.75f, GetNoise(x, 4 * y % k_i32Size, 32, k_i32Size));
                     const auto mix = [light](f32 a_fDark, f32 a_fLight)
                     { return u8(std::lerp(a_fDark, a_fLight, light)); };
                     return CKColour{mix(150, 255), mix(142, 246), mix(150, 224), u8(255.0f * Ease(0.3f, 0.72f, wisp))};
                 });
}

class WhirlwindMaker
{
public:
    explicit WhirlwindMaker(SampleLevel& a_rLevel)
        : m_rTwister(*a_rLevel.New<CKQ4HeroTwisterCpnt>()), m_rLevel(a_rLevel)
    {
    }

    void SetPace();
    void AddFunnel();
    void AddDebris();
    void AddLightning();
    void AddScreen(ScreenEffects& a_rEffects);

    CKQ4HeroTwisterCpnt& m_rTwister;

private:
    CNode* AddVeil(std::span<const Hoop> a_aHoops);
    CParticlesNodeFx* AddStream(const gfx::Emitter& a_rEmitter, const char* a_szTexture, gfx::Image a_Texture);

    SampleLevel& m_rLevel;
};

void WhirlwindMaker::SetPace()
{
    m_rTwister.m_fDuration = 16.0f;
    m_rTwister.m_fWobbleRadius = 0.3f;
    m_rTwister.m_MoveSpeed = {3.8f, 5.8f}; // in a yard as well
    m_rTwister.m_TurnRate = {5.0f, 6.0f};
    m_rTwister.m_SpinSpeed = {260.0f, 620.0f};
    m_rTwister.m_Width = {0.8f, 2.0f};
    m_rTwister.m_fWidthRate = 1.2f;
    m_rTwister.m_vMinScroll = {0.5f, 0.35f};
    m_rTwister.m_vMaxScroll = {1.4f, 1.0f};
    m_rTwister.m_ui8PressesPerLevel = 3;
    m_rTwister.m_afLevelWindows = {1.4f, 1.1f, 0.9f, 0.7f};
    m_rTwister.m_OrbitSpeed = {5.0f, 9.0f};
    m_rTwister.m_ui8CatchCapacity = 8;
    m_rTwister.m_vProfileBottom = k_vFoot;
    m_rTwister.m_vProfileTop = k_vTop;
    m_rTwister.m_CatchRadius = {1.7f, 4.2f};
    m_rTwister.m_RiseSpeed = {1.2f, 2.4f};
    m_rTwister.m_fAttraction = 0.8f;
    m_rTwister.m_fRingScaleRate = 2.5f;
    m_rTwister.m_fRingTilt = 7.0f;
    m_rTwister.m_fRingTiltSpeed = 18.0f;
}

CNode* WhirlwindMaker::AddVeil(std::span<const Hoop> a_aHoops)
{
    return AddFxNode(m_rLevel, {.m_pMesh = MakeVeil(a_aHoops),
                                .m_pTexture = m_rLevel.AddTexture("wisps", PaintWisps()),
                                .m_eDrawMode = CDrawMode::Blended,
                                .m_eMaterial = CMaterial::Kind::UvTransform});
}

void WhirlwindMaker::AddFunnel()
{
    constexpr u32 k_ui32Hoops = 12;
    std::vector<Hoop> aHoops;
    for (u32 i = 0; i < k_ui32Hoops; ++i)
    {
        const f32 up = f32(i) / f32(k_ui32Hoops - 1);
        aHoops.push_back({std::lerp(k_vFoot.x, k_vTop.x, up * up * (1.6f - 0.6f * up)), k_fHeight * up,
                          0.9f * Ease(0.0f, 0.12f, up) * Ease(1.0f, 0.6f, up)});
    }
    m_rTwister.m_pFunnelNode = AddVeil(aHoops);
    constexpr Hoop k_aSkirt[] = {{0.4f, 0.9f, 0.0f}, {0.6f, 0.4f, 0.7f}, {1.0f, 0.14f, 0.75f}, {1.7f, 0.06f, 0.0f}};
    m_rTwister.m_pBaseNode = AddVeil(k_aSkirt);
    m_rTwister.m_pRingNode = AddFxNode(m_rLevel, {.m_pMesh = MakeRing(), .m_eDrawMode = CDrawMode::Blended});
}

CParticlesNodeFx* WhirlwindMaker::AddStream(const gfx::Emitter& a_rEmitter, const char* a_szTexture,
                                            gfx::Image a_Texture)
{
    CParticlesNodeFx* pNode = AddParticlesNode(m_rLevel, *m_rLevel.m_pSceneRoot, {}, a_rEmitter.Clone(),
                                               m_rLevel.AddTexture(a_szTexture, std::move(a_Texture)));
    pNode->SetHidden(true);
    return pNode;
}

// What it tears off the ground flies out along the way it turns.
void WhirlwindMaker::AddDebris()
{
    gfx::Emitter dust(120);
    dust.m_i32PerEmission = 2;
    dust.m_fEmissionGap = 0.04f;
    dust.m_vBox = {1.4f, 0.1f, 1.4f};
    dust.m_fSpeed = 1.6f;
    dust.m_fSpeedVariation = 0.6f;
    dust.m_vDirection = {0.9f, 0.5f, 0.0f};
    dust.m_vDirectionVariation = {0.4f, 0.3f, 0.8f};
    dust.m_fLife = 0.9f;
    dust.m_fLifeVariation = 0.3f;
    dust.m_StartColour = {0.93f, 0.86f, 0.7f, 0.6f};
    dust.m_EndColour = {0.96f, 0.92f, 0.84f, 0.0f};
    dust.m_Sizes = {{0.35f, 0.35f}, {0.1f, 0.1f}, {1.2f, 1.2f}, {0.3f, 0.3f}};

    gfx::Emitter leaves(160);
    leaves.m_i32PerEmission = 2;
    leaves.m_fEmissionGap = 0.03f;
    leaves.m_vBox = {1.5f, 2.4f, 1.5f};
    leaves.m_fSpeed = 4.2f;
    leaves.m_fSpeedVariation = 1.6f;
    leaves.m_vDirection = {1.0f, 0.4f, 0.0f};
    leaves.m_vDirectionVariation = {0.2f, 0.4f, 0.4f};
    leaves.m_vForce = {0.0f, -2.0f, 0.0f};
    leaves.m_fLife = 1.1f;
    leaves.m_fLifeVariation = 0.4f;
    leaves.m_StartColour = {0.46f, 0.62f, 0.2f, 1.0f};
    leaves.m_EndColour = {0.86f, 0.66f, 0.24f, 0.6f};
    leaves.m_Sizes = {{0.12f, 0.05f}, {0.04f, 0.02f}, {0.05f, 0.11f}, {}};

    gfx::Emitter straw = leaves;
    straw.m_StartColour = {0.98f, 0.86f, 0.46f, 1.0f};
    straw.m_EndColour = {0.92f, 0.76f, 0.36f, 0.6f};
    straw.m_Sizes = {{0.2f, 0.03f}, {0.05f, 0.0f}, {0.03f, 0.2f}, {}};

    // It throws some of it away, and all of it at its end.
    gfx::Emitter chaff = straw;
    chaff.m_i32PerEmission = 26;
    chaff.m_fEmissionGap = 0.8f;
    chaff.m_vBox = {1.6f, 3.0f, 1.6f};
    chaff.m_vDirection = {0.0f, 0.7f, 0.0f};
    chaff.m_vDirectionVariation = {1.0f, 0.5f, 1.0f};
    chaff.m_vForce = {0.0f, -6.0f, 0.0f};

    m_rTwister.m_apParticleNodes = {AddStream(dust, "puff", PaintPuff()), AddStream(leaves, "drop", PaintDrop()),
                                    AddStream(straw, "drop", PaintDrop())};
    m_rTwister.m_pEndBurstNode = AddStream(chaff, "drop", PaintDrop());
    m_rTwister.m_vParticleOffset = {0.0f, 1.6f, 0.0f};
}

void WhirlwindMaker::AddLightning()
{
    m_rTwister.m_pBoltFx = m_rTwister.m_pArcFx = AddElectricArc(m_rLevel);
    m_rTwister.m_vArcOffset = {0.0f, 2.0f, 0.0f};
    m_rTwister.m_fArcPeriod = 0.35f;
}

void WhirlwindMaker::AddScreen(ScreenEffects& a_rEffects)
{
    m_rTwister.m_pQuake = MakeJolt(m_rLevel, 0.7f, 0.8f);
    m_rTwister.m_pVibration = AddRumble(m_rLevel, 0.0f, 60, 110);
    m_rTwister.m_pVibration->m_eMode = CKVibrationData::k_Continuous;
    m_rTwister.m_pHdrFx = a_rEffects.AddGlow({255, 226, 170, 255}, 0.2f);
    m_rTwister.m_pOverlayFx = m_rLevel.New<CColorizedScreenFx>();
    m_rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(*m_rTwister.m_pOverlayFx);
    m_rTwister.m_ui8OverlayMode = static_cast<u8>(CDrawMode::Blended);
    m_rTwister.m_OverlayColour = {52, 58, 92, 56};
}
} // namespace

CKQ4HeroTwisterCpnt* AddWhirlwind(SampleLevel& a_rLevel, Sounds& a_rSounds, ScreenEffects& a_rEffects)
{
    WhirlwindMaker maker(a_rLevel);
    maker.SetPace();
    maker.AddFunnel();
    maker.AddDebris();
    maker.AddLightning();
    maker.AddScreen(a_rEffects);
    maker.m_rTwister.m_pSoundList = a_rSounds.AddWhirlwind();
    return &maker.m_rTwister;
}
