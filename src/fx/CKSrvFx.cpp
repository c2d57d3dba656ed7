#include "fx/CKSrvFx.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKUpdateOrder.h"
#include "fx/CKFxDataBase.h"
#include "fx/particles/CKParticlesCpnt.h"

#include <algorithm>

static const CKClassDescriptor<CKSrvFx> s_Descriptor;

namespace
{
// Players rely on being of the class that their data name. One that stood in two places would be lent out twice.
void DropStrangers(std::vector<CKFxBase*>& a_rapEffects, CKFullClassId a_FullId, std::vector<CKFxBase*>& a_rapSeen)
{
    std::erase_if(a_rapEffects,
                  [&](CKFxBase* a_pEffect)
                  {
                      if (!a_pEffect || (a_FullId != 0 && a_pEffect->GetFullClassId() != a_FullId))
                          return true;
                      const auto place = std::ranges::lower_bound(a_rapSeen, a_pEffect);
                      if (place != a_rapSeen.end() && *place == a_pEffect)
                          return true;
                      a_rapSeen.insert(place, a_pEffect);
                      return false;
                  });
}
} // namespace

CKSrvFx::CKSrvFx()
{
    m_ui32Priority = k_ServiceEffects;
    Pages().m_pSrvFx = this;
}

CKSrvFx::~CKSrvFx()
{
    Pages().m_pSrvFx = nullptr;
}

void CKSrvFx::Unload()
{
    m_aClasses.clear();
    m_apSingle.clear();
    m_apParticles.clear();
}

void CKSrvFx::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    constexpr std::size_t k_MostPooled = 255;
    std::size_t pooled = 0;
    const auto transferVariant = [&](CKBodyIo& a_rIo, Variant& a_rVariant)
    {
        pooled += a_rVariant.m_apInstances.size();
        u8 count = u8(a_rVariant.m_apInstances.size());
        a_rIo.Fields(count, a_rVariant.m_ui8Key);
        a_rIo.Elements(a_rVariant.m_apInstances, count);
    };
    a_rIo.CountedRecords<u8>(m_aClasses,
                             [&](CKBodyIo& a_rIo, FxClass& a_rClass)
                             {
                                 a_rIo.CountedRecords<u8>(a_rClass.m_aVariants, transferVariant);
                                 a_rIo.Fields(a_rClass.m_FullId);
                             });
    if (a_rIo.IsWriting() && pooled > k_MostPooled)
        a_rIo.MarkDamaged("more effects in the pools than a level may have");
    a_rIo.Counted<u32>(m_apParticles);
    a_rIo.Counted<u8>(m_apSingle);
}

void CKSrvFx::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level)
        return;
    std::vector<CKFxBase*> apSeen;
    for (FxClass& rClass : m_aClasses)
        for (Variant& rVariant : rClass.m_aVariants)
            DropStrangers(rVariant.m_apInstances, rClass.m_FullId, apSeen);
    DropStrangers(m_apSingle, 0, apSeen);
    std::erase(m_apParticles, nullptr);
    ForEach([](CKFxBase& a_rEffect) { a_rEffect.Reset(); });
}

template <class Function>
void CKSrvFx::ForEach(Function a_Function)
{
    for (FxClass& rClass : m_aClasses)
        for (Variant& rVariant : rClass.m_aVariants)
            for (CKFxBase* pEffect : rVariant.m_apInstances)
                a_Function(*pEffect);
    for (CKFxBase* pEffect : m_apSingle)
        a_Function(*pEffect);
}

void CKSrvFx::OnLevelStart()
{
    for (CKParticlesCpnt* pSource : m_apParticles)
        pSource->Start();
}

void CKSrvFx::StopAll()
{
    ForEach(
        [](CKFxBase& a_rEffect)
        {
            if (!a_rEffect.IsIdle())
                a_rEffect.Stop();
            a_rEffect.Hide();
            a_rEffect.Reset();
        });
    for (CKParticlesCpnt* pSource : m_apParticles)
        pSource->Stop();
}

// What has stopped and is still reserved has nothing to show.
void CKSrvFx::Freeze()
{
    ForEach(
        [](CKFxBase& a_rEffect)
        {
            if (!a_rEffect.IsIdle())
                a_rEffect.FreezeEffect();
        });
}

void CKSrvFx::Unfreeze()
{
    ForEach(
        [](CKFxBase& a_rEffect)
        {
            if (!a_rEffect.IsIdle())
                a_rEffect.UnfreezeEffect();
        });
}

void CKSrvFx::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    ForEach(
        [&](CKFxBase& a_rEffect)
        {
            if (!a_rEffect.IsIdle())
                a_rEffect.UpdateEffect(a_rTimer);
        });
    for (CKParticlesCpnt* pSource : m_apParticles)
        pSource->Update();
}

void CKSrvFx::OnSectorUnloaded(u32 a_ui32Sector)
{
    ForEach([=](CKFxBase& a_rEffect) { a_rEffect.OnSectorUnload(a_ui32Sector); });
    for (CKParticlesCpnt* pSource : m_apParticles)
        pSource->ClearParticles();
}

CKFxBase* CKSrvFx::FindFree(const CKFxDataBase& a_rFxData) const
{
    for (const FxClass& rClass : m_aClasses)
    {
        if (rClass.m_FullId != a_rFxData.GetNodeFxClassId())
            continue;
        const auto variant = std::ranges::find(rClass.m_aVariants, a_rFxData.m_ui8Variant, &Variant::m_ui8Key);
        if (variant == rClass.m_aVariants.end())
            continue;
        const auto effect = std::ranges::find_if(variant->m_apInstances, &CKFxBase::IsFree);
        return effect != variant->m_apInstances.end() ? *effect : nullptr;
    }
    return nullptr;
}

CKFxBase* CKSrvFx::FindSingle(CKFullClassId a_PlayerId) const
{
    const auto effect = std::ranges::find(m_apSingle, a_PlayerId, &CKFxBase::GetFullClassId);
    return effect != m_apSingle.end() ? *effect : nullptr;
}

CKFxBase* CKSrvFx::Take(CKFxDataBase* a_pFxData, CKBaseObject* a_pOwner)
{
    return a_pFxData ? TakeInstance(a_pFxData, a_pOwner, a_pFxData->GetNodeFxClassId()) : nullptr;
}

CKFxBase* CKSrvFx::AcquireEffect(CKFxDataBase* a_pFxData, CKBaseObject* a_pOwner)
{
    if (!a_pFxData)
        return nullptr;
    const bool single = a_pFxData->IsSingleInstance();
    CKFxBase* pEffect = single ? FindSingle(a_pFxData->GetNodeFxClassId()) : FindFree(*a_pFxData);
    if (!pEffect)
        return nullptr;
    pEffect->AttachData(a_pFxData, a_pOwner);
    if (pEffect->IsFree())
        pEffect->Prepare();
    return pEffect;
}

CKFxBase* CKSrvFx::TakeInstance(CKFxDataBase* a_pFxData, CKBaseObject* a_pOwner, CKFullClassId a_PlayerId)
{
    if (!a_pFxData || a_pFxData->GetNodeFxClassId() != a_PlayerId)
        return nullptr;
    if (a_pFxData->IsSingleInstance())
        return AcquireEffect(a_pFxData, a_pOwner);
    CKFxBase* pEffect = FindFree(*a_pFxData);
    if (pEffect)
        pEffect->Reserve(a_pFxData, a_pOwner);
    return pEffect;
}
