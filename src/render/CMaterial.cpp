#include "render/CMaterial.h"

#include "core/CKBits.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "platform/gfx/Mesh.h"
#include "render/CGeometry.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CShaderManager.h"
#include "render/CSurfaceParticles.h"
#include "render/TextureIo.h"

#include <algorithm>

static const CKClassDescriptor<CMaterial> s_Descriptor;

namespace
{
bool HasShader(CMaterial::Kind a_eKind)
{
    const CShaderManager* pShaders = CShaderManager::Get();
    return pShaders && pShaders->m_bPipelineEnabled && pShaders->IsKindSupported(a_eKind);
}
} // namespace

CMaterial::CMaterial() = default;

CMaterial::~CMaterial()
{
    CMaterial::Unload();
}

void CMaterial::Unload()
{
    Super::Unload();
    SetGeometry(nullptr);
    m_pRenderMaterial = nullptr;
    m_apUvTransforms = {};
    m_pSecondTexture = nullptr;
    m_pParticles.reset();
    CountAsChrome(false);
}

void CMaterial::CountAsChrome(bool a_bChrome)
{
    if (a_bChrome == m_bCountedAsChrome)
        return;
    CRenderLock lock;
    m_bCountedAsChrome = a_bChrome;
    s_ui32ChromeCount += a_bChrome ? 1 : -1;
    if (s_ui32ChromeCount == 0)
        s_pChromeSource = nullptr;
}

void CMaterial::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    CGeometry* pGeometry = m_pGeometry;
    a_rIo.Fields(pGeometry, m_ui32Flags);
    if (a_rIo.IsReading())
    {
        CMaterial::Unload();
        if (GetKind() > Kind::Shader)
        {
            a_rIo.MarkDamaged("is of an unknown kind");
            SetBits(m_ui32Flags, 0, k_ui32KindShift, 4);
        }
        SetGeometry(pGeometry);
        SetKind(GetKind());
    }
    TransferKindData(a_rIo);
    if (m_ui32Flags & k_SurfaceParticles)
    {
        if (!m_pParticles)
            m_pParticles = std::make_unique<CSurfaceParticles>();
        a_rIo.Fields(*m_pParticles);
    }
    a_rIo.Fields(m_fParameter);
}

void CMaterial::TransferKindData(CKBodyIo& a_rIo)
{
    switch (GetKind())
    {
    case Kind::UvTransform:
    case Kind::DualUvTransform:
        if (m_ui32Flags & k_Animated)
            TransferLayers(a_rIo);
        break;
    case Kind::Chrome:
        TransferChrome(a_rIo);
        break;
    case Kind::ChromeReflection:
        TransferChrome(a_rIo);
        a_rIo.Fields(m_fReflection, m_pSecondTexture);
        break;
    case Kind::AlphaPasses:
        a_rIo.Fields(m_ui8PassCount, m_aui8AlphaReferences);
        m_ui8PassCount = std::min(m_ui8PassCount, u8(m_aui8AlphaReferences.size()));
        break;
    case Kind::ShaderParameters:
        a_rIo.Fields(m_aui8Parameters[2], m_aui8Parameters[0], m_aui8Parameters[1]);
        a_rIo.Fields(m_aui32Parameters[0], m_pSecondTexture, m_aui32Parameters[1]);
        break;
    case Kind::Shader:
        a_rIo.Fields(m_pSecondTexture);
        break;
    default:
        break;
    }
}

// The last one first.
void CMaterial::TransferLayers(CKBodyIo& a_rIo)
{
    for (u32 i = GetLayerCount(); i-- > 0;)
    {
        if (a_rIo.IsReading())
            m_aLayers[i] = {};
        m_aLayers[i].TransferBody(a_rIo, CTextureLayer::Mode(GetLayerFlags(i) & CTextureLayer::k_ModeMask));
    }
}

// All chrome shares one source, so each material states it, and how many they are. The last one read counts.
void CMaterial::TransferChrome(CKBodyIo& a_rIo)
{
    CRenderLock lock;
    u32 count = s_ui32ChromeCount;
    a_rIo.Fields(m_pChromeSource, count, m_fChromeScale);
    if (!a_rIo.IsReading())
        return;
    if (IsA<CGeometry>(m_pChromeSource)) // it might queue itself without end
    {
        a_rIo.MarkDamaged("mirrors a geometry");
        m_pChromeSource = nullptr;
    }
    s_pChromeSource = m_pChromeSource;
}

void CMaterial::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Level || GetKind() < Kind::ShaderParameters || HasShader(GetKind()))
        return;
    m_ui32Flags |= k_Fallback;
    if (HasShader(Kind::Shader))
        return SetKind(Kind::Shader);
    m_pSecondTexture = nullptr;
    SetSpecular(0.0f);
    SetKind(Kind::Plain);
}

void CMaterial::RegisterForSave(CKLoadContext a_eSave)
{
    if (m_pParticles && m_pParticles->m_pDrawer)
        m_pParticles->m_pDrawer->RegisterForSave(a_eSave);
}

void CMaterial::SetGeometry(CGeometry* a_pGeometry)
{
    CRenderLock lock; // another geometry may show the same mesh
    if (m_pRenderMaterial && m_pRenderMaterial->m_pOwner == this)
    {
        m_pRenderMaterial->m_pOwner = nullptr;
        m_pRenderMaterial->m_bGivesWay = false;
        m_pRenderMaterial->m_pUvTransform = nullptr;
        m_pRenderMaterial->m_pUvTransform2 = nullptr;
    }
    m_pGeometry = a_pGeometry;
    m_pRenderMaterial = a_pGeometry ? a_pGeometry->GetRenderMaterial() : nullptr;
    if (!m_pRenderMaterial)
        return;
    m_pRenderMaterial->m_pOwner = this;
    m_pRenderMaterial->m_bGivesWay = m_ui32Flags & k_GivesWay;
    if (gfx::Mesh* pMesh = a_pGeometry->GetRenderGeometry()) // wholly, or a lamp's cap would stay behind alone
        for (const gfx::Mesh::Part& rPart : pMesh->m_aParts)
            if (gfx::Material* pMaterial = rPart.m_pMaterial.Get())
                pMaterial->m_bGivesWay = m_pRenderMaterial->m_bGivesWay;
    m_pRenderMaterial->m_pUvTransform = m_apUvTransforms[0];
    m_pRenderMaterial->m_pUvTransform2 = m_apUvTransforms[1];
}

gfx::Material& CMaterial::GetRenderMaterial()
{
    if (!m_pRenderMaterial) // its geometry has nothing to draw
        m_pRenderMaterial = gfx::Material::Create();
    return *m_pRenderMaterial;
}

void CMaterial::SetKind(Kind a_eKind)
{
    SetBits(m_ui32Flags, u32(a_eKind), k_ui32KindShift, 4);
    CountAsChrome(IsChrome());
    for (u32 i = 0; i < k_ui32LayerCount; ++i)
    {
        bool own = i < GetLayerCount() && !(m_ui32Flags & k_ForeignTransforms);
        m_aOwnTransforms[i] = CKMatrix();
        SetUVTransformMatrix(own ? &m_aOwnTransforms[i] : nullptr, i);
    }
}

gfx::Texture* CMaterial::GetTexture()
{
    return m_ui32Flags & k_ForeignTexture ? nullptr : GetRenderMaterial().m_pTexture.Get();
}

void CMaterial::SetTexture(gfx::Ref<gfx::Texture> a_pTexture)
{
    GetRenderMaterial().m_pTexture = std::move(a_pTexture);
}

gfx::Texture* CMaterial::GetEnvMapTexture()
{
    return (HasEnvironment() ? GetRenderMaterial().m_pEnvironment : m_pSecondTexture).Get();
}

f32 CMaterial::GetEnvMapCoefficient()
{
    return HasEnvironment() ? GetRenderMaterial().m_fEnvironment : m_fReflection;
}

void CMaterial::SetEnvMapCoefficient(f32 a_fValue)
{
    (HasEnvironment() ? GetRenderMaterial().m_fEnvironment : m_fReflection) = a_fValue;
}

void CMaterial::SetUVTransformMatrix(CKMatrix* a_pMatrix, u32 a_ui32Layer)
{
    CRenderLock lock;
    m_apUvTransforms[a_ui32Layer] = a_pMatrix;
    gfx::Material& rMaterial = GetRenderMaterial();
    (a_ui32Layer == 0 ? rMaterial.m_pUvTransform : rMaterial.m_pUvTransform2) = a_pMatrix;
}

u8 CMaterial::GetLayerFlags(u32 a_ui32Layer) const
{
    return u8(m_ui32Flags >> (k_ui32LayerShift + a_ui32Layer * k_ui32LayerBits) & ((1 << k_ui32LayerBits) - 1));
}

void CMaterial::SetLayerMode(u32 a_ui32Layer, CTextureLayer::Mode a_eMode, u8 a_ui8Flags)
{
    m_aLayers[a_ui32Layer] = {};
    SetBits(m_ui32Flags, u32(a_eMode) | a_ui8Flags, k_ui32LayerShift + a_ui32Layer * k_ui32LayerBits, k_ui32LayerBits);
}

void CMaterial::Animate(const CKTimer& a_rTimer)
{
    if (!(m_ui32Flags & k_Animated) || m_ui16FrameStamp == CKGraphic::GetFrameStamp())
        return;
    m_ui16FrameStamp = CKGraphic::GetFrameStamp();
    if (!a_rTimer.IsRunning())
        return;
    for (u32 i = 0; i < GetLayerCount(); ++i)
    {
        if (CKMatrix* pTransform = GetUVTransformMatrixByIndex(i))
            m_aLayers[i].Animate(*pTransform, GetLayerFlags(i), a_rTimer);
    }
}
