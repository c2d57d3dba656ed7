#include "showcase/CKHkShowEffect.h"

#include "core/CKClass.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKElectricArcFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/effects/CKLightningObjectFx.h"
#include "fx/effects/CKParticlesEffectFx.h"
#include "fx/effects/CKSparkFx.h"
#include "fx/effects/CKTrailShockWaveFx.h"
#include "fx/effects/CKWaterSplashFx.h"
#include "world/CKMarkerBeacon.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowEffect> s_Descriptor;

namespace
{
template <class T>
T* Take(CKHkShowEffect& a_rShow)
{
    return Pages().m_pSrvFx->Take<T>(a_rShow.m_pFxData, &a_rShow);
}

void Splash(CKHkShowEffect& a_rShow)
{
    auto* pSplash = Take<CKWaterSplashNodeFx>(a_rShow);
    if (!pSplash)
        return;
    pSplash->Splash(a_rShow.m_pPlace->m_vPosition, &a_rShow);
    pSplash->Release(&a_rShow);
}

void PlaceParticles(CKHkShowEffect& a_rShow)
{
    static_cast<CKParticlesEffectFxData&>(*a_rShow.m_pFxData).PlaceAt(a_rShow.m_pPlace->GetMatrix());
}

void Explode(CKHkShowEffect& a_rShow)
{
    auto* pExplosion = Take<CKExplosionNodeFx>(a_rShow);
    if (!pExplosion)
        return;
    pExplosion->SetMatrix(a_rShow.m_pPlace->GetMatrix(), &a_rShow);
    pExplosion->Start(&a_rShow);
    pExplosion->Release(&a_rShow);
}

void Spray(CKHkShowEffect& a_rShow)
{
    static_cast<CKSparkFxData&>(*a_rShow.m_pFxData).m_Placement = a_rShow.m_pPlace->GetMatrix();
    Pages().m_pSrvFx->AcquireEffect(a_rShow.m_pFxData, &a_rShow);
}

// From the place to another one ahead of it.
void Crackle(CKHkShowEffect& a_rShow)
{
    auto* pArc = Take<CKElectricArcNodeFx>(a_rShow);
    if (!pArc)
        return;
    const CKMatrix place = a_rShow.m_pPlace->GetMatrix();
    pArc->SetEndPoints(place.position, place.position + place.at * CKHkShowEffect::k_fArcLength, &a_rShow);
    pArc->Release(&a_rShow);
}

// Out of the sky behind the place.
void Strike(CKHkShowEffect& a_rShow)
{
    auto& rLightning = static_cast<CKLightningObjectFxData&>(*a_rShow.m_pFxData);
    const CKMatrix place = a_rShow.m_pPlace->GetMatrix();
    rLightning.m_ui8Mode |= CKLightningObjectFxData::k_BetweenPoints;
    rLightning.m_vStart = TransformPoint(place, {-4.5f, 15.0f, -4.0f});
    rLightning.m_vEnd = place.position;
    Pages().m_pSrvFx->AcquireEffect(&rLightning, &a_rShow);
}

// Along the ground, as far as its data reach.
void Plough(CKHkShowEffect& a_rShow)
{
    auto* pFurrow = Take<CKTrailShockWaveNodeFx>(a_rShow);
    if (!pFurrow)
        return;
    const f32 length = static_cast<CKTrailShockWaveFxData*>(a_rShow.m_pFxData)->m_fCourseLength;
    const CKMatrix place = a_rShow.m_pPlace->GetMatrix();
    pFurrow->Launch(place.position, place.position + place.at * length, &a_rShow);
    pFurrow->Release(&a_rShow);
}

struct Presenter
{
    CKFullClassId m_PlayerId;
    void (*m_pShow)(CKHkShowEffect& a_rShow);
};
constexpr Presenter k_aPresenters[] = {
    {CKParticlesEffectNodeFx::k_FullClassId, PlaceParticles},
    {CKWaterSplashNodeFx::k_FullClassId, Splash},
    {CKExplosionNodeFx::k_FullClassId, Explode},
    {CKSparkNodeFx::k_FullClassId, Spray},
    {CKElectricArcNodeFx::k_FullClassId, Crackle},
    {CKLightningObjectNodeFx::k_FullClassId, Strike},
    {CKTrailShockWaveNodeFx::k_FullClassId, Plough},
};
} // namespace

void CKHkShowEffect::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pFxData, m_pPlace);
}

void CKHkShowEffect::Begin()
{
    if (!m_pFxData || !m_pPlace)
        return;
    const auto presenter = std::ranges::find(k_aPresenters, m_pFxData->GetNodeFxClassId(), &Presenter::m_PlayerId);
    if (presenter != std::end(k_aPresenters))
        presenter->m_pShow(*this);
}

void CKHkShowEffect::End()
{
    if (auto* pParticles = CastTo<CKParticlesEffectFxData>(m_pFxData)) // perhaps they last until they are stopped
        pParticles->Stop();
}
