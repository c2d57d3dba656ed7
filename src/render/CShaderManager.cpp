#include "render/CShaderManager.h"

#include "core/CKClass.h"
#include "core/CKFileManager.h"
#include "platform/gfx/Device.h"

#include <algorithm>

static const CKClassDescriptor<CShaderManager> s_Descriptor;

namespace
{
constexpr i32 k_i32HighestLevel = 6;

i32 ProbeDeviceLevel()
{
    const u32 version = gfx::GetCaps().m_ui32ShaderVersion;
    return version == 2 || version == 3 ? i32(version) * 2 : 0;
}
} // namespace

CShaderManager::CShaderManager() : m_i32DeviceLevel(ProbeDeviceLevel())
{
    s_pInstance = this;
}

CShaderManager::~CShaderManager()
{
    if (s_pInstance == this)
        s_pInstance = nullptr;
}

void CShaderManager::Unload()
{
    m_PixelShaders.clear();
    m_VertexShaders.clear();
}

void CShaderManager::LoadCacheFile()
{
    std::vector<u8> aBytes;
    if (m_bAvailable &&
        Pages().m_pFileManager->ReadWholeFile("Shader\\Win32\\shfct.bin", aBytes, CKFileManager::Root::Exe))
        ReadCacheFile(aBytes);
}

void CShaderManager::ReadCacheFile(std::span<const u8> a_aBytes)
{
    constexpr std::size_t k_MostWords = 131072;
    CKBodyIo io = CKBodyIo::Read(a_aBytes, nullptr, CKLoadContext::Game);
    const auto readSection = [&](Shaders& a_rShaders, auto a_pMatches, auto a_pGetRanges)
    {
        u32 count = 0;
        for (io.Fields(count); count > 0; --count)
        {
            CShaderKey key;
            std::vector<u32> aui32Code;
            io.Fields(key);
            io.Counted<u32>(aui32Code);
            if (aui32Code.size() > k_MostWords)
                io.MarkDamaged("holds a shader that is too long");
            if (io.IsDamaged())
                return;
            const auto serves = [&](const auto& a_rEntry) { return (key.*a_pMatches)(a_rEntry.first); };
            if (std::ranges::none_of(a_rShaders, serves))
                a_rShaders[key] = {std::move(aui32Code), (key.*a_pGetRanges)(m_bVariant)};
        }
    };
    readSection(m_VertexShaders, &CShaderKey::MatchesVertex, &CShaderKey::GetVertexRanges);
    readSection(m_PixelShaders, &CShaderKey::MatchesPixel, &CShaderKey::GetPixelRanges);
}

bool CShaderManager::IsKindSupported(CMaterial::Kind a_eKind) const
{
    const i32 required = a_eKind == CMaterial::Kind::ShaderParameters ? k_i32HighestLevel : m_i32RequiredLevel;
    return m_bAvailable && required <= m_i32DeviceLevel;
}

bool CShaderManager::AssignPipeline(gfx::Atomic& a_rAtomic) const
{
    if (!m_bPipelineEnabled || !m_pPipeline)
        return false;
    if (!a_rAtomic.m_pMesh || !a_rAtomic.m_pMesh->m_pSkin)
        a_rAtomic.m_pDraw = m_pPipeline;
    return true;
}
