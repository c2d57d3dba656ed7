#pragma once

// Decides which kinds of materials can be drawn, and keeps the compiled shaders of the cache file. Those are switched
// off: the graphics layer brings shaders of its own for all kinds but the last two, which are drawn as plain.

#include "platform/gfx/Atomic.h"
#include "render/CMaterial.h"
#include "render/CShaderKey.h"

#include <map>

struct CShaderBase
{
    std::vector<u32> m_aui32Code;
    std::vector<CShaderConstantRange> m_aRanges;
};

class CShaderManager : public CKClass<CShaderManager, CKBaseObject, 13, 61>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    using Shaders = std::map<CShaderKey, CShaderBase>;

    CShaderManager();
    ~CShaderManager() override;
    static CShaderManager* Get() { return s_pInstance; } // null while graphics aren't started
    void Unload() override;

    void LoadCacheFile();                             // beside the program; only while shaders are available
    void ReadCacheFile(std::span<const u8> a_aBytes); // a damaged one up to the damage

    bool IsKindSupported(CMaterial::Kind a_eKind) const;
    bool AssignPipeline(gfx::Atomic& a_rAtomic) const; // false: it isn't drawn with shaders

    gfx::Atomic::DrawFunction m_pPipeline = nullptr;
    Shaders m_PixelShaders;
    Shaders m_VertexShaders;
    bool m_bVariant = false;
    i32 m_i32RequiredLevel = 4; // twice the version of the shader model
    i32 m_i32DeviceLevel = 0;
    bool m_bAvailable = false;
    bool m_bPipelineEnabled = false;

private:
    static inline CShaderManager* s_pInstance = nullptr;
};
