#include "showcase/CKHkShowEffect.h"

#include "core/CKClass.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKParticlesEffectFx.h"
#include "fx/effects/CKWaterSplashFx.h"
#include "levelobjects/CKMarkerBeacon.h"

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

struct Presenter
{
    CKFullClassId m_PlayerId;
    void (*m_pShow)(CKHkShowEffect& a_rShow);
};
constexpr Presenter k_aPresenters[] = {
    {CKParticlesEffectNodeFx::k_FullClassId, PlaceParticles},
    {CKWaterSplashNodeFx::k_FullClassId, Splash},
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
