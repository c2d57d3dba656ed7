#include "levelobjects/CKSrvBonusBase.h"

#include "core/CKBodyIo.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKUpdateOrder.h"
#include "levelobjects/CKBonusConfigTypeBase.h"
#include "levelobjects/CKBonusData.h"

#include <algorithm>

static constexpr u32 k_ui32UsualRequests = 150;

CKSrvBonusBase::CKSrvBonusBase()
{
    m_ui32Priority = k_ServiceBonuses;
    Pages().m_pSrvBonusBase = this;
}

CKSrvBonusBase::~CKSrvBonusBase()
{
    Pages().m_pSrvBonusBase = nullptr;
}

i32 CKSrvBonusBase::Init()
{
    m_aRequests.reserve(k_ui32UsualRequests);
    return 1;
}

void CKSrvBonusBase::Shutdown()
{
    m_aRequests = {};
}

void CKSrvBonusBase::Unload()
{
    m_apLayouts.clear();
}

void CKSrvBonusBase::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Counted<u8>(m_apLayouts);
}

// A random number from the first up to the last one; the last one itself only if there is no other.
static u32 ChooseCount(const CKBonusData::Entry& a_rEntry)
{
    constexpr u32 k_ui32Most = 1000; // a damaged file may ask for more than anybody can pick up
    const u32 ui32Range = std::max(a_rEntry.m_ui32Maximum, a_rEntry.m_ui32Minimum) - a_rEntry.m_ui32Minimum;
    const u64 ui64More = u64{static_cast<u32>(RandInt())} * ui32Range >> 15;
    return static_cast<u32>(std::min<u64>(a_rEntry.m_ui32Minimum + ui64More, k_ui32Most));
}

void CKSrvBonusBase::SpawnBonuses(const CKBonusData& a_rBonuses, const CKVector3& a_vStart,
                                  const CKVector3& a_vDirection, const CKVector3& a_vOrigin)
{
    const std::size_t first = m_aRequests.size();
    for (const CKBonusData::Entry& rEntry : a_rBonuses.m_aEntries)
    {
        const CKBonusConfigTypeBase* pLayout = GetListItem(m_apLayouts, rEntry.m_ui32Layout);
        if (!pLayout)
            return; // what is waiting goes with the next frame
        pLayout->Spawn({*this, rEntry.m_ui32Kind, ChooseCount(rEntry), a_vStart, a_vDirection, a_vOrigin,
                        a_rBonuses.m_fDelay == 0.0f, (a_rBonuses.m_ui8Flags & CKBonusData::k_RandomPlaces) != 0});
    }
    ScheduleFrom(first, a_rBonuses);
}

void CKSrvBonusBase::QueueBonus(u32 a_ui32Kind, const CKVector3& a_vStart, const CKVector3& a_vLaunch)
{
    m_aRequests.push_back({a_ui32Kind, 0.0f, a_vStart, a_vLaunch});
}

void CKSrvBonusBase::ScheduleFrom(std::size_t a_First, const CKBonusData& a_rBonuses)
{
    const std::size_t count = m_aRequests.size() - a_First;
    for (std::size_t i = 0; i < count; ++i)
        m_aRequests[a_First + i].m_fDelay = f32(i) * a_rBonuses.m_fDelay;
    if (a_rBonuses.m_ui8Flags & CKBonusData::k_RandomOrder)
        for (std::size_t i = count; i > 1; --i)
            std::swap(m_aRequests[a_First + i - 1].m_fDelay,
                      m_aRequests[a_First + (static_cast<std::size_t>(RandInt()) * i >> 15)].m_fDelay);
}

void CKSrvBonusBase::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    for (std::size_t i = m_aRequests.size(); i-- > 0;)
    {
        m_aRequests[i].m_fDelay -= a_rTimer.FrameTime();
        if (const Request request = m_aRequests[i]; request.m_fDelay <= 0.0f)
        {
            m_aRequests[i] = m_aRequests.back();
            m_aRequests.pop_back();
            SpawnBonus(request.m_ui32Kind, request.m_vStart, request.m_vLaunch, true);
        }
    }
}
