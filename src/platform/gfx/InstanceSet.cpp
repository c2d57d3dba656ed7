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
    f32 m_fMissing = 0.0f;
};

using Instances = std::span<const InstanceSet::Instance* const>;

// Room that stays from picture to picture; drawing has one thread.
std::vector<std::vector<const InstanceSet::Instance*>> s_aaByElement;
std::vector<InstanceData> s_aData;
std::vector<CKColour> s_aTints;
std::vector<shading::Vec4> s_aBones;

// An input that moves on with every instance.
void SetArray(u32 a_ui32Attribute, i32 a_i32Size, GLenum a_eType, std::size_t a_Stride, std::size_t a_Offset)
{
    gl::SetAttribute(a_ui32Attribute, a_i32Size, a_eType, a_Stride, a_Offset);
    glVertexAttribDivisor(a_ui32Attribute, 1);
}

CKColour GetColour(const InstanceSet::Instance& a_rInstance, const Material& a_rMaterial)
{
    for (const InstanceSet::Tint& rTint : a_rInstance.m_aTints)
        if (rTint.m_pMaterial == &a_rMaterial)
            return rTint.m_Colour;
    return a_rMaterial.m_Colour;
}

// Whoever may strike keeps his body: he only thins out where he would fill the picture, and the camera's people are
// seen through him. Things, such as the stars around his head, vanish there.
f32 FindMissing(const InstanceSet::Instance& a_rInstance)
{
    constexpr f32 k_fBeforeLens = 1.1f, k_fMost = 0.75f;
    const Frame* pFrame = a_rInstance.m_pFrame.get();
    const shading::CameraValues& rCamera = shading::GetCamera();
    if (!pFrame || rCamera.m_PictureRight.w <= 0.0f)
        return 0.0f;
    const CKMatrix& rWorld = pFrame->m_World;
    if (a_rInstance.m_ui32Flags & InstanceSet::Instance::k_AsAWhole)
        return shading::FindThinning(rWorld.position);
    if (!(a_rInstance.m_ui32Flags & InstanceSet::Instance::k_GivesWay))
        return 0.0f;
    const f32 near = 2.0f - rCamera.GetDepth(rWorld.position) / (k_fBeforeLens * LengthVector3(rWorld.up));
    if (!pFrame->m_pHierarchy)
        return std::clamp(near, 0.0f, 1.0f);
    return near > 0.0f ? std::min(near, k_fMost) : shading::k_fVeil;
}

// Where the instances stand and, with a skin, how.
void SetPlaces(Instances a_apInstances, const Skin* a_pSkin)
{
    s_aData.clear();
    s_aBones.clear();
    for (const InstanceSet::Instance* pInstance : a_apInstances)
    {
        InstanceData& rData = s_aData.emplace_back();
        const Frame* pFrame = pInstance->m_pFrame.get();
        shading::StoreTransform(pFrame ? pFrame->m_World : CKMatrix(), rData.m_aWorld.data());
        rData.m_fFirstBone = f32(s_aBones.size() / 3);
        rData.m_fMissing = FindMissing(*pInstance);
        if (a_pSkin)
            AppendSkinVectors(*a_pSkin, pFrame ? pFrame->m_pHierarchy.get() : nullptr, s_aBones);
    }
    if (a_pSkin)
    {
        const f32 first = f32(shading::AppendBones(s_aBones));
        for (InstanceData& rData : s_aData)
            rData.m_fFirstBone += first;
    }

    const u32 offset = gl::Append(std::span<const InstanceData>(s_aData));
    for (u32 i = 0; i < 3; ++i)
        SetArray(shading::k_InstanceWorld + i, 4, GL_FLOAT, sizeof(InstanceData), offset + i * sizeof(shading::Vec4));
    SetArray(shading::k_Instance, 2, GL_FLOAT, sizeof(InstanceData), offset + offsetof(InstanceData, m_fFirstBone));
}

void SetTints(Instances a_apInstances, const Material& a_rMaterial)
{
    s_aTints.clear();
    for (const InstanceSet::Instance* pInstance : a_apInstances)
        s_aTints.push_back(GetColour(*pInstance, a_rMaterial));
    SetArray(shading::k_InstanceTint, 4, GL_UNSIGNED_BYTE, sizeof(CKColour),
             gl::Append(std::span<const CKColour>(s_aTints)));
}

void DrawElement(Mesh& a_rMesh, Instances a_apInstances)
{
    const MeshGl& rGl = MeshGl::Prepare(a_rMesh);
    const std::size_t parts = rGl.m_aParts.size();
    gl::GetStream().Reserve(u32((a_apInstances.size() + 1) * (sizeof(InstanceData) + parts * sizeof(CKColour))));
    glBindBuffer(GL_ARRAY_BUFFER, gl::GetStream().GetBuffer());
    SetPlaces(a_apInstances, rGl.m_Skin ? a_rMesh.m_pSkin.get() : nullptr);

    const u32 features = shading::k_Instanced | (rGl.m_Skin ? u32(shading::k_Skinned) : 0);
    for (u32 i = 0; i < parts; ++i)
    {
        SetTints(a_apInstances, shading::GetMaterialOrPlain(a_rMesh.m_aParts[i].m_pMaterial));
        rGl.DrawPart(a_rMesh, i, {}, features, u32(a_apInstances.size()));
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
        if (!rInstance.m_bActive)
            continue;
        for (u16 element : rInstance.m_aui16Elements)
            if (element < m_aElements.size())
                s_aaByElement[element].push_back(&rInstance);
    }
    for (std::size_t i = 0; i < m_aElements.size(); ++i)
    {
        if (!m_aElements[i] || !m_aElements[i]->m_pMesh)
            continue;
        Mesh& rMesh = *m_aElements[i]->m_pMesh;
        Instances aLeft = s_aaByElement[i];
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
