#include "fx/effects/CKSparkFx.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "fx/Chance.h"
#include "render/CNode.h"
#include "render/CParticleGeometry.h"
#include "render/TextureIo.h"
#include "world/CKMarkerBeacon.h"

#include <algorithm>

static const CKClassDescriptor<CKSparkFxData> s_DataDescriptor;
static const CKClassDescriptor<CKSparkNodeFx> s_NodeDescriptor;

namespace
{

constexpr u32 k_ui32TankArrays = gfx::ParticleTank::k_Matrices | gfx::ParticleTank::k_Colours;
constexpr f32 k_fShortestLife = 0.001f;

CKColour MixColours(const std::array<CKColour, 2>& a_aRange)
{
    CKColour colour;
    for (u8 CKColour::*pChannel : {&CKColour::r, &CKColour::g, &CKColour::b, &CKColour::a})
        colour.*pChannel = u8(std::lerp(f32(a_aRange[0].*pChannel), f32(a_aRange[1].*pChannel), RandFraction()));
    return colour;
}

} // namespace

void CKSparkFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    f32 dragSpread = 0.0f; // nobody uses it
    a_rIo.Fields(m_fDuration, m_pTexture, m_eDrawMode, m_fSpeed, m_fSpeedSpread, m_vAccel, m_vAccelSpread, m_fLife,
                 m_fLifeSpread, m_fInterval, m_fIntervalSpread, m_ui8BurstCount, m_vStartSize, m_vStartSizeSpread,
                 m_vEndSize, m_vEndSizeSpread, m_vDirection, m_vDirectionSpread, m_fDrag, dragSpread, m_vPositionSpread,
                 m_aStartColours, m_aEndColours, m_ui16SparkFlags);
}

CKFullClassId CKSparkFxData::GetNodeFxClassId() const
{
    return CKSparkNodeFx::k_FullClassId;
}

i32 CKSparkFxData::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgPlay)
        return 1;
    if (const auto* pMarker = CastTo<CKMarkerBeacon>(a_rPayload.GetObject()))
    {
        m_Placement = pMarker->GetMatrix();
        Play();
    }
    return 0;
}

void CKSparkNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Unused<CKObjectRef>(k_ui32NullRef); // a chain of sparks, one object each
    a_rIo.Fields(m_ui32Capacity);
}

void CKSparkNodeFx::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level)
        return;
    const gfx::ParticleTank* pTank = CParticleGeometry::FindTank(m_pNode, k_ui32TankArrays);
    m_ui32Capacity = pTank ? std::min(m_ui32Capacity, pTank->GetCapacity()) : 0;
    m_aSparks.reserve(m_ui32Capacity);
    if (pTank)
        m_pNode->SetAlwaysDrawn(true);
}

void CKSparkNodeFx::Prepare()
{
    Super::Prepare();
    const CKSparkFxData& rData = GetData();
    m_Placement = rData.m_Placement;
    m_bEndless = rData.m_ui16SparkFlags & CKSparkFxData::k_Endless;
    m_fTimeLeft = rData.m_fDuration;
    m_aSparks.clear();
    if (CGeometry* pGeometry = m_pNode ? m_pNode->m_pFirstGeometry : nullptr)
    {
        pGeometry->SetDrawMode(rData.m_eDrawMode);
        if (gfx::Material* pMaterial = pGeometry->GetRenderMaterial())
            pMaterial->m_pTexture = rData.m_pTexture;
    }
    Burst();
    WriteTank();
    Show();
}

void CKSparkNodeFx::Stop()
{
    Super::Stop();
    Hide();
    m_aSparks.clear();
}

void CKSparkNodeFx::SetPlacement(const CKMatrix& a_rMatrix, const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner))
        m_Placement = a_rMatrix;
}

void CKSparkNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    const f32 frameTime = a_rTimer.FrameTime();
    const CKSparkFxData& rData = GetData();
    m_fTimeLeft -= frameTime;
    std::erase_if(m_aSparks, [=](const Spark& a_rSpark) { return a_rSpark.m_fLifeLeft <= frameTime; });
    for (Spark& rSpark : m_aSparks)
        Fly(rSpark, frameTime);

    const bool goesOn = !(rData.m_ui16SparkFlags & CKSparkFxData::k_SingleBurst) && (m_fTimeLeft > 0.0f || m_bEndless);
    m_fUntilBurst -= frameTime;
    if (goesOn && m_fUntilBurst < 0.0f)
        Burst();
    if (!goesOn && m_aSparks.empty())
        return Stop();
    WriteTank();
}

// As many as there is room for.
void CKSparkNodeFx::Burst()
{
    const CKSparkFxData& rData = GetData();
    for (u32 i = 0; i < rData.m_ui8BurstCount && m_aSparks.size() < m_ui32Capacity; ++i)
        m_aSparks.push_back(CreateSpark());
    m_fUntilBurst = RandAround(rData.m_fInterval, rData.m_fIntervalSpread);
}

CKSparkNodeFx::Spark CKSparkNodeFx::CreateSpark() const
{
    const CKSparkFxData& rData = GetData();
    const bool random = rData.m_ui16SparkFlags & CKSparkFxData::k_RandomColours;
    const CKColour start = random ? MixColours(rData.m_aStartColours) : rData.m_aStartColours[0];
    const CKColour end = random ? MixColours(rData.m_aEndColours) : rData.m_aEndColours[0];

    Spark spark;
    spark.m_vPosition = TransformPoint(m_Placement, RandAround(CKVector3(), rData.m_vPositionSpread * 0.5f));
    spark.m_vDirection = TransformVector(m_Placement, RandAround(rData.m_vDirection, rData.m_vDirectionSpread));
    NormalizeVector3(spark.m_vDirection);
    spark.m_vAccel = RandAround(rData.m_vAccel, rData.m_vAccelSpread);
    spark.m_fSpeed = RandAround(rData.m_fSpeed, rData.m_fSpeedSpread);
    spark.m_fLifeLeft = std::max(RandAround(rData.m_fLife, rData.m_fLifeSpread), k_fShortestLife);
    spark.m_vSize = RandAround(rData.m_vStartSize, rData.m_vStartSizeSpread);
    spark.m_vGrowth =
        (RandAround(rData.m_vEndSize, rData.m_vEndSizeSpread) - spark.m_vSize) * (1.0f / spark.m_fLifeLeft);
    spark.m_Colour.SetNow(start);
    spark.m_Colour.ArriveWithin(end, spark.m_fLifeLeft);
    return spark;
}

void CKSparkNodeFx::Fly(Spark& a_rSpark, f32 a_fSeconds) const
{
    a_rSpark.m_fLifeLeft -= a_fSeconds;
    f32& rfSpeed = a_rSpark.m_fSpeed;
    rfSpeed = std::max(rfSpeed - GetData().m_fDrag * std::abs(rfSpeed) * rfSpeed * a_fSeconds, 0.0f);
    if (rfSpeed > 0.0f)
    {
        a_rSpark.m_vPosition += a_rSpark.m_vDirection * (rfSpeed * a_fSeconds);
        a_rSpark.m_vDirection = a_rSpark.m_vDirection * rfSpeed + a_rSpark.m_vAccel * a_fSeconds;
        NormalizeVector3(a_rSpark.m_vDirection);
    }
    a_rSpark.m_vSize = a_rSpark.m_vSize + a_rSpark.m_vGrowth * a_fSeconds;
    a_rSpark.m_Colour.Advance(a_fSeconds);
}

// Streaks along their flight, as broad as the camera can see them.
void CKSparkNodeFx::WriteTank() const
{
    gfx::ParticleTank* pTank = CParticleGeometry::FindTank(m_pNode, k_ui32TankArrays);
    if (!pTank)
        return;
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    pTank->m_ui32Active = u32(std::min<std::size_t>(m_aSparks.size(), pTank->GetCapacity()));
    for (u32 i = 0; i < pTank->m_ui32Active; ++i)
    {
        const Spark& rSpark = m_aSparks[i];
        CKMatrix& rMatrix = pTank->m_aMatrices[i];
        CKVector3 vAcross = CrossVector3(rSpark.m_vDirection, rCamera.m_vAt);
        if (NormalizeVector3(vAcross) == 0.0f)
            vAcross = rCamera.m_vRight;
        rMatrix.right = rSpark.m_vDirection * rSpark.m_vSize.x;
        rMatrix.up = vAcross * rSpark.m_vSize.y;
        rMatrix.at = rCamera.m_vAt;
        SetMatrixPosition(rMatrix, rSpark.m_vPosition);
        ClearMatrixFlags(rMatrix, CKMatrix::k_ui32AllFlags);
        pTank->m_aColours[i] = rSpark.m_Colour.GetColor();
    }
}
