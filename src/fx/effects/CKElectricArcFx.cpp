#include "fx/effects/CKElectricArcFx.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/Chance.h"
#include "render/CGeometry.h"
#include "render/CNode.h"
#include "render/NodeAlpha.h"

#include <algorithm>

static const CKClassDescriptor<CKElectricArcFxData> s_DataDescriptor;
static const CKClassDescriptor<CKElectricArcNodeFx> s_NodeDescriptor;

constexpr f32 k_fShortest = 0.01f;

void CKElectricArcFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fLife, m_fHalfWidth, m_fAmplitude, m_fFlickerPeriod, m_fBranchLength, m_fBranchWidth,
                 m_fBranchSpread, m_fLifeSpread, m_ui8TextureRow, m_fFadeInRate, m_fFadeOutRate, m_ui8ArcFlags);
    if (m_ui8ArcFlags & k_Bent)
        a_rIo.Counted<u32>(m_Bend.m_aKeys);
}

CKFullClassId CKElectricArcFxData::GetNodeFxClassId() const
{
    return CKElectricArcNodeFx::k_FullClassId;
}

void CKElectricArcNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui8NumSegments, m_ui8NumBranchSegments, m_ui8NumTextureRows);
}

void CKElectricArcNodeFx::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level || !m_pNode)
        return;
    m_pNode->SetAlwaysDrawn(true);
    Hide();
}

void CKElectricArcNodeFx::Prepare()
{
    Super::Prepare();
    const CKElectricArcFxData& rData = GetData();
    const bool random = rData.m_ui8ArcFlags & CKElectricArcFxData::k_RandomLife;
    m_fLifetime = random ? RandAround(rData.m_fLife, rData.m_fLifeSpread) : rData.m_fLife;
    m_fTime = 0.0f;
    m_fAlpha = 0.0f;
    m_ui32BranchAt = 1 + u32(RandFraction() * f32(std::max(m_ui8NumSegments - 2, 0)));
    ChooseTextureRow();
    Reshape();
    Place();
    SetChildrenAlpha(m_pNode, 0);
    Show();
}

void CKElectricArcNodeFx::Stop()
{
    Super::Stop();
    Hide();
}

void CKElectricArcNodeFx::SetEndPoints(const CKVector3& a_vStart, const CKVector3& a_vEnd, const CKBaseObject* a_pOwner)
{
    if (!IsReservedBy(a_pOwner))
        return;
    m_vStart = a_vStart;
    m_vEnd = a_vEnd;
    if (m_fTime == 0.0f) // the first shape was made for the end points of the last play
        Reshape();
    Place();
}

void CKElectricArcNodeFx::SetStartPoint(const CKVector3& a_vStart, const CKBaseObject* a_pOwner)
{
    SetEndPoints(a_vStart, m_vEnd, a_pOwner);
}

void CKElectricArcNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    m_fTime += a_rTimer.FrameTime();
    if (m_fTime >= m_fLifetime)
        return Stop();
    m_fShapeTime += a_rTimer.FrameTime();
    if (m_fShapeTime > GetData().m_fFlickerPeriod)
        Reshape();
    Place();
    Fade(a_rTimer.FrameTime());
}

gfx::Mesh* CKElectricArcNodeFx::GetStrip() const
{
    const u32 wanted = 2 * (m_ui8NumSegments + 1) + 2 * (m_ui8NumBranchSegments + 1);
    const CGeometry* pGeometry = m_pNode ? m_pNode->m_pFirstGeometry : nullptr;
    gfx::Mesh* pMesh = pGeometry ? pGeometry->GetRenderGeometry() : nullptr;
    return pMesh && m_ui8NumSegments > 0 && pMesh->m_aPositions.size() >= wanted ? pMesh : nullptr;
}

// Each pair lies across the row, one at its top, the next at its bottom.
void CKElectricArcNodeFx::ChooseTextureRow()
{
    gfx::Mesh* pMesh = GetStrip();
    const u8 row = GetData().m_ui8TextureRow;
    if (!pMesh || row == 0 || row > m_ui8NumTextureRows || pMesh->m_aUvs.size() != pMesh->m_aPositions.size())
        return;
    for (std::size_t i = 0; i < pMesh->m_aUvs.size(); ++i)
    {
        const std::size_t pair = i / 2 <= m_ui8NumSegments ? i / 2 : i / 2 - m_ui8NumSegments - 1;
        pMesh->m_aUvs[i] = {f32(i % 2), f32(row - 1 + pair % 2) / f32(m_ui8NumTextureRows)};
    }
    pMesh->MarkChanged(gfx::Mesh::k_Uvs);
}

// The strip runs along z from -0.5 to 0.5; the node stretches it between the end points. Its other lengths are metres.
void CKElectricArcNodeFx::Reshape()
{
    m_fShapeTime = 0.0f;
    gfx::Mesh* pMesh = GetStrip();
    if (!pMesh)
        return;
    const f32 length = std::max(DistanceVector3(m_vStart, m_vEnd), k_fShortest);
    const CKVector3 vAside = {GetData().m_fHalfWidth, 0.0f, 0.0f};
    CKVector3 vPoint;
    CKVector3 vBranch;
    CKVector3 vAlongBranch;
    for (u32 i = 0; i <= m_ui8NumSegments; ++i)
    {
        const f32 place = f32(i) / f32(m_ui8NumSegments);
        const bool end = i == 0 || i == m_ui8NumSegments;
        const CKVector3 vBefore =
            std::exchange(vPoint, {end ? 0.0f : GetRandomBend(place), 0.0f, (place - 0.5f) * length});
        pMesh->m_aPositions[2 * i] = vPoint + vAside;
        pMesh->m_aPositions[2 * i + 1] = vPoint - vAside;
        if (i != m_ui32BranchAt)
            continue;
        vBranch = vPoint;
        vAlongBranch = vPoint - vBefore;
        NormalizeVector3(vAlongBranch);
    }
    if (m_ui8NumBranchSegments > 0)
        WriteBranch(std::span(pMesh->m_aPositions).subspan(2 * (m_ui8NumSegments + 1u)), vBranch, vAlongBranch);
    for (CKVector3& rvVertex : pMesh->m_aPositions)
        rvVertex.z /= length;
    pMesh->MarkChanged(gfx::Mesh::k_Positions);
}

void CKElectricArcNodeFx::WriteBranch(std::span<CKVector3> a_avVertices, const CKVector3& a_vFrom,
                                      const CKVector3& a_vAlong) const
{
    const CKElectricArcFxData& rData = GetData();
    const f32 length = RandFraction() * rData.m_fBranchLength;
    const CKVector3 vAcross = CrossVector3(k_vWorldUp, a_vAlong); // within the strip
    const CKVector3 vAside = vAcross * (rData.m_fBranchWidth * rData.m_fHalfWidth);
    CKVector3 vPoint = a_vFrom;
    for (u32 i = 0; i <= m_ui8NumBranchSegments; ++i)
    {
        a_avVertices[2 * i] = vPoint + vAside;
        a_avVertices[2 * i + 1] = vPoint - vAside;
        const f32 aside = rData.m_ui8ArcFlags & CKElectricArcFxData::k_WanderingBranch ? RandSpread() : RandFraction();
        vPoint = a_vFrom + a_vAlong * (length * f32(i + 1) / f32(m_ui8NumBranchSegments)) +
                 vAcross * (aside * length * rData.m_fBranchSpread);
    }
}

f32 CKElectricArcNodeFx::GetRandomBend(f32 a_fPlace) const
{
    const CKElectricArcFxData& rData = GetData();
    const bool bent = rData.m_ui8ArcFlags & CKElectricArcFxData::k_Bent;
    return RandAround(bent ? rData.m_Bend.EvaluateWithin(a_fPlace) : 0.0f, rData.m_fAmplitude);
}

// Its broad side faces the camera.
void CKElectricArcNodeFx::Place()
{
    if (!m_pNode)
        return;
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    CKVector3 vAlong = m_vEnd - m_vStart;
    const f32 length = NormalizeVector3(vAlong);
    CKVector3 vAside = CrossVector3(vAlong, rCamera.m_vAt);
    const CKVector3 vUp = CrossVector3(vAside, vAlong);
    if (DotVector3(vAlong, rCamera.m_vRight) > 0.0f)
    {
        vAside = -vAside;
        vAlong = -vAlong;
    }
    const f32 width = GetData().m_ui8ArcFlags & CKElectricArcFxData::k_ScalesWidth ? length : 1.0f;
    CKMatrix matrix;
    SetMatrixRight(matrix, vAside * width);
    SetMatrixUp(matrix, vUp);
    SetMatrixAtAxis(matrix, vAlong * length);
    SetMatrixPosition(matrix, MixVector3(m_vStart, m_vEnd, 0.5f));
    m_pNode->SetModellingMatrix(matrix);
}

void CKElectricArcNodeFx::Fade(f32 a_fFrameTime)
{
    const CKElectricArcFxData& rData = GetData();
    const bool ending = rData.m_fFadeOutRate > 0.0f && m_fTime > m_fLifetime - 255.0f / rData.m_fFadeOutRate;
    m_fAlpha += a_fFrameTime * (ending ? -rData.m_fFadeOutRate : rData.m_fFadeInRate);
    m_fAlpha = std::clamp(m_fAlpha, 0.0f, 255.0f);
    SetChildrenAlpha(m_pNode, u8(m_fAlpha));
}
