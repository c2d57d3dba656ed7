#pragma once

// What the engine adds to a material of a mesh: moving textures, reflections, several passes.

#include "core/CKBaseObject.h"
#include "platform/gfx/Material.h"
#include "render/CTextureLayer.h"

#include <memory>

class CGeometry;
class CGraphicSubManagerBase;
struct CSurfaceParticles;

class CMaterial : public CKClass<CMaterial, CKBaseObject, 12, 175>
{
public:
    enum MaterialFlag : u32 // bits 3 to 6 hold the kind, bits 12 to 25 the texture layers
    {
        k_Alpha = 1 << 0,             // not opaque,
        k_Blending = 1 << 1,          // but blended; without this bit alpha-tested
        k_ForeignTransforms = 1 << 2, // somebody else sets the texture transforms
        k_Animated = 1 << 8,          // the texture layers move
        k_SurfaceParticles = 1 << 9,
        k_ForeignTexture = 1 << 10, // GetTexture hides it
        k_Fallback = 1 << 11,       // the file asks for a kind that can't be drawn
        k_GivesWay = 1 << 26,       // isn't drawn right before the lens
    };
    enum class Kind : u8
    {
        Plain = 0,
        Effect1 = 1, // drawn as plain
        EnvironmentMap = 2,
        EnvironmentMap2 = 3,
        Effect4 = 4, // drawn as plain
        UvTransform = 5,
        DualUvTransform = 6,
        Chrome = 7, // mirrors the picture
        ChromeReflection = 8,
        AlphaPasses = 9, // drawn once for each alpha reference, for soft edges that need no sorting
        ShaderParameters = 10,
        Shader = 11,
    };
    static constexpr u32 k_ui32LayerCount = 2;

    CMaterial();
    ~CMaterial() override;
    bool IsScenery() const override { return true; }
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    Kind GetKind() const { return Kind(m_ui32Flags >> k_ui32KindShift & 15); }
    void SetKind(Kind a_eKind);
    bool HasEffect() const { return GetKind() >= Kind::Effect1 && GetKind() <= Kind::DualUvTransform; }
    bool IsChrome() const { return GetKind() == Kind::Chrome || GetKind() == Kind::ChromeReflection; }

    // The geometry whose first material this one drives.
    void SetGeometry(CGeometry* a_pGeometry);
    gfx::Material& GetRenderMaterial();

    gfx::Texture* GetTexture();
    void SetTexture(gfx::Ref<gfx::Texture> a_pTexture);
    void SetSpecular(f32 a_fValue) { GetRenderMaterial().m_fSpecular = a_fValue; }
    gfx::Texture* GetEnvMapTexture();
    f32 GetEnvMapCoefficient();
    void SetEnvMapCoefficient(f32 a_fValue);

    // Of kinds with texture transforms: u and v become u right + v up + position. Null without.
    CKMatrix* GetUVTransformMatrix() const { return GetUVTransformMatrixByIndex(0); }
    CKMatrix* GetUVTransformMatrixByIndex(u32 a_ui32Layer) const { return m_apUvTransforms[a_ui32Layer]; }
    void SetUVTransformMatrix(CKMatrix* a_pMatrix, u32 a_ui32Layer = 0); // stays its owner's

    void SetLayerMode(u32 a_ui32Layer, CTextureLayer::Mode a_eMode, u8 a_ui8Flags = 0); // CTextureLayer::Flag
    void Animate(const CKTimer& a_rTimer); // once a picture, however many geometries ask

    // Queued before whatever is chrome: makes the copy of the picture that chrome mirrors. Under the render mutex.
    static inline CGraphicSubManagerBase* s_pChromeSource = nullptr;

    u32 m_ui32Flags = 0; // MaterialFlag
    std::array<CTextureLayer, k_ui32LayerCount> m_aLayers;
    CGraphicSubManagerBase* m_pChromeSource = nullptr; // as the file states it
    f32 m_fChromeScale = 1.0f;                         // how far around itself chrome mirrors the picture
    f32 m_fReflection = 1.0f;
    gfx::Ref<gfx::Texture> m_pSecondTexture; // reflection of chrome; of shader kinds
    std::array<u8, 7> m_aui8AlphaReferences = {};
    u8 m_ui8PassCount = 0;
    std::array<u8, 3> m_aui8Parameters = {}; // of ShaderParameters, kept for the file
    std::array<u32, 2> m_aui32Parameters = {};
    std::unique_ptr<CSurfaceParticles> m_pParticles;
    f32 m_fParameter = 50.0f; // kept for the file

private:
    static constexpr u32 k_ui32KindShift = 3;
    static constexpr u32 k_ui32LayerShift = 12;
    static constexpr u32 k_ui32LayerBits = 7;

    void TransferKindData(CKBodyIo& a_rIo);
    void TransferLayers(CKBodyIo& a_rIo);
    void TransferChrome(CKBodyIo& a_rIo);
    bool HasEnvironment() const { return GetKind() == Kind::EnvironmentMap || GetKind() == Kind::EnvironmentMap2; }
    u8 GetLayerFlags(u32 a_ui32Layer) const;
    u32 GetLayerCount() const { return GetKind() == Kind::DualUvTransform ? 2 : GetKind() == Kind::UvTransform; }
    void CountAsChrome(bool a_bChrome);

    CGeometry* m_pGeometry = nullptr;
    gfx::Ref<gfx::Material> m_pRenderMaterial;
    std::array<CKMatrix, k_ui32LayerCount> m_aOwnTransforms;
    std::array<CKMatrix*, k_ui32LayerCount> m_apUvTransforms = {};
    u16 m_ui16FrameStamp = 0; // of the last picture that it was animated for
    bool m_bCountedAsChrome = false;
    static inline u32 s_ui32ChromeCount = 0; // the last one forgets the source
};
