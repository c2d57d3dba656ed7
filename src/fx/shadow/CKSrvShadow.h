#pragma once

// Lays a soft dark blot on the ground under everybody who casts a shadow. A level has room for so many at once; when
// they are too few, they go to those in sight.

#include "core/CKBaseObject.h"
#include "engine/CKUpdateOrder.h"
#include "fx/shadow/CKShadowInstance.h"
#include "platform/gfx/Texture.h"

#include <array>
#include <vector>

class CParticleGeometry;
namespace gfx
{
class ParticleTank;
}

class CKSrvShadow : public CKClass<CKSrvShadow, CKSrvBase, 1, 12>
{
public:
    static constexpr u32 k_ui32KindCount = 2; // of CKShadowCpnt: others cast none

    CKSrvShadow() { m_ui32Priority = k_ServiceShadows; }
    i32 Init() override;
    void Shutdown() override;
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void OnLevelStart() override;
    void OnLevelStop() override;
    void Update(const CKTimer& a_rTimer) override;

    // The record must stay where it is until the caster is removed, or the level stops. Adding one twice and removing
    // one that isn't there does nothing, nor does anything without a shadow or a node.
    void AddCaster(CKShadowCpnt* a_pShadow, CNode* a_pNode, CKShadowCasterInfo& a_rInfo);
    void RemoveCaster(CKShadowCasterInfo& a_rInfo);

    u32 m_ui32MostShadows = 0; // at the same time
    u32 m_ui32MostWaiting = 0; // further casters; who comes after them gets no shadow
    CNode* m_pShadowNode = nullptr;
    CParticleGeometry* m_pShadowGeometry = nullptr; // its tank has matrices, colours and rectangles
    gfx::Ref<gfx::Texture> m_pTexture;
    std::vector<gfx::UvRect> m_aCells; // of the texture, by CKShadowCpnt::m_ui8Cell
    f32 m_fLift = 0.1f;                // towards the camera

private:
    void ServeWaiting();
    void Draw(gfx::ParticleTank& a_rTank, f32 a_fFrameTime);
    bool HasFreeShadow() const { return m_aShown[0].size() + m_aShown[1].size() < m_ui32MostShadows; }
    bool HasFreePlace() const { return m_aWaiting[0].size() + m_aWaiting[1].size() < m_ui32MostWaiting; }
    gfx::UvRect GetCell(u8 a_ui8Cell) const;

    // By kind.
    std::array<std::vector<CKShadowInstance>, k_ui32KindCount> m_aShown;
    std::array<std::vector<CKShadowCaster>, k_ui32KindCount> m_aWaiting;
};
