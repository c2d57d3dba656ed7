#include "platform/gfx/InstanceSet.h"

#include "platform/gfx/Camera.h"
#include "platform/gfx/Frame.h"
#include "platform/gfx/MeshGl.h"
#include "platform/gfx/Skinning.h"

#include <algorithm>
#include <cstddef>

namespace gfx
{

namespace
{

// What the card reads once an instance.
struct InstanceData
{
    std::array<shading::Vec4, 3> m_aWorld;
    f32 m_fFirstBone = 0.0f;
};

// Room that stays from picture to picture; drawing has one thread.
std::vector<std::vector<const InstanceSet::Instance*>> s_aaByElement;
std::vector<InstanceData> s_aData;
std::vector<CKColour> s_aTints;
std::vector<shading::Vec4> s_aBones;

void SetArray(u32 a_ui32Attribute, i32 a_i32Size, GLenum a_eType, u32 a_ui32Stride, std::size_t a_Offset)
{
    glEnableVertexAttribArray(a_ui32Attribute);
    glVertexAttribDivisor(a_ui32Attribute, 1);
    glVertexAttribPointer(a_ui32Attribute, a_i32Size, a_eType, a_eType == GL_UNSIGNED_BYTE, GLsizei(a_ui32Stride),
                          gl::Offset(u32(a_Offset)));
}

CKColour GetColour(const InstanceSet::Instance& a_rInstance, const Material& a_rMaterial)
{
    for (const InstanceSet::Tint& rTint : a_rInstance.m_aTints)
    {
        if (rTint.m_pMaterial == &a_rMaterial)
            return rTint.m_Colour;
    }
    return a_rMaterial.m_Colour;
}

void DrawElement(Mesh& a_rMesh, std::span<const InstanceSet::Instance* const> a_apInstances)
{
    MeshGl& rGl = MeshGl::Prepare(a_rMesh);
    shading::ObjectValues object;
    u32 features = rGl.SetObject(a_rMesh, object) | shading::k_Instanced;

    s_aData.clear();
    s_aBones.clear();
    for (const InstanceSet::Instance* pInstance : a_apInstances)
    {
        InstanceData& rData = s_aData.emplace_back();
        const Frame* pFrame = pInstance->m_pFrame.get();
        shading::StoreTransform(pFrame ? pFrame->m_World : CKMatrix(), rData.m_aWorld.data());
        rData.m_fFirstBone = f32(s_aBones.size() / 3);
        if (rGl.m_bSkin)
            AppendSkinVectors(*a_rMesh.m_pSkin, pFrame ? pFrame->m_pHierarchy.get() : nullptr, s_aBones);
    }
    if (rGl.m_bSkin)
    {
        features |= shading::k_Skinned;
        f32 first = f32(shading::AppendBones(s_aBones));
        for (InstanceData& rData : s_aData)
            rData.m_fFirstBone += first;
    }

    std::size_t parts = rGl.m_aParts.size();
    gl::GetStream().Reserve(u32((s_aData.size() + 1) * (sizeof(InstanceData) + parts * sizeof(CKColour))));
    glBindBuffer(GL_ARRAY_BUFFER, gl::GetStream().GetBuffer());
    u32 offset = gl::Append(std::span<const InstanceData>(s_aData));
    for (u32 i = 0; i < 3; ++i)
        SetArray(shading::k_InstanceWorld + i, 4, GL_FLOAT, sizeof(InstanceData), offset + i * sizeof(shading::Vec4));
    SetArray(shading::k_InstanceFirstBone, 1, GL_FLOAT, sizeof(InstanceData),
             offset + offsetof(InstanceData, m_fFirstBone));

    for (u32 i = 0; i < parts; ++i)
    {
        const Ref<Material>& rpMaterial = a_rMesh.m_aParts[i].m_pMaterial;
        if (!rGl.m_aParts[i].m_ui32Count || !rpMaterial)
            continue;
        s_aTints.clear();
        for (const InstanceSet::Instance* pInstance : a_apInstances)
            s_aTints.push_back(GetColour(*pInstance, *rpMaterial));
        SetArray(shading::k_InstanceTint, 4, GL_UNSIGNED_BYTE, sizeof(CKColour),
                 gl::Append(std::span<const CKColour>(s_aTints)));
        shading::Surface surface(*rpMaterial);
        object[4].z = rpMaterial->m_fAmbient;
        object[4].w = rpMaterial->m_fDiffuse;
        shading::Use(shading::Family::Mesh, features, GetState(), object, surface);
        rGl.DrawPart(i, a_rMesh, u32(a_apInstances.size()));
    }
}

} // namespace

InstanceSet::InstanceSet() = default;
InstanceSet::~InstanceSet() = default;

void InstanceSet::Instance::SetTint(const Material& a_rMaterial, CKColour a_Colour)
{
    for (Tint& rTint : m_aTints)
    {
        if (rTint.m_pMaterial == &a_rMaterial)
        {
            rTint.m_Colour = a_Colour;
            return;
        }
    }
    m_aTints.push_back({&a_rMaterial, a_Colour});
}

void InstanceSet::Draw()
{
    if (!Camera::GetCurrent())
        return;
    s_aaByElement.resize(std::max(s_aaByElement.size(), m_aElements.size()));
    for (auto& aInstances : s_aaByElement)
        aInstances.clear();
    for (const Instance& rInstance : m_aInstances)
    {
        for (u16 element : rInstance.m_aui16Elements)
        {
            if (rInstance.m_bActive && element < m_aElements.size())
                s_aaByElement[element].push_back(&rInstance);
        }
    }
    for (std::size_t i = 0; i < m_aElements.size(); ++i)
    {
        if (!m_aElements[i] || !m_aElements[i]->m_pMesh)
            continue;
        Mesh& rMesh = *m_aElements[i]->m_pMesh;
        std::span<const Instance* const> aLeft = s_aaByElement[i];
        std::size_t bones = rMesh.m_pSkin ? std::max<std::size_t>(rMesh.m_pSkin->m_aInverseBind.size(), 1) : 0;
        std::size_t most = bones ? std::max<std::size_t>(shading::k_ui32MostBones / bones, 1) : aLeft.size();
        while (!aLeft.empty())
        {
            std::size_t count = std::min(most, aLeft.size());
            DrawElement(rMesh, aLeft.first(count));
            aLeft = aLeft.subspan(count);
        }
    }
}

} // namespace gfx
