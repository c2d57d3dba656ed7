#include "levelobjects/CKBonusConfigTypeBase.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "levelobjects/CKSrvBonusBase.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKBonusConfigTypeStar> s_Star;
static const CKClassDescriptor<CKBonusConfigTypeCone> s_Cone;

static CKVector3 GetLevelDirection(f32 a_fHeading)
{
    return {std::cos(a_fHeading), 0.0f, std::sin(a_fHeading)};
}

void CKBonusConfigTypeBase::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui32LayoutId, m_fLift);
}

void CKBonusConfigTypeBase::ThrowTo(const CKBonusThrow& a_rThrow, const CKVector3& a_vLanding, bool a_bLast) const
{
    const CKVector3 vLaunch = {a_vLanding.x - a_rThrow.m_vStart.x, m_fLift, a_vLanding.z - a_rThrow.m_vStart.z};
    if (a_rThrow.m_bAtOnce)
        a_rThrow.m_rService.SpawnBonus(a_rThrow.m_ui32Kind, a_rThrow.m_vStart, vLaunch, a_bLast);
    else
        a_rThrow.m_rService.QueueBonus(a_rThrow.m_ui32Kind, a_rThrow.m_vStart, vLaunch);
}

void CKBonusConfigTypeStar::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_fFirstRadius, m_fSecondRadius, m_ui8Arms, m_fSpread);
}

// The arms fill up one after the other, the last one first.
void CKBonusConfigTypeStar::Spawn(const CKBonusThrow& a_rThrow) const
{
    const u32 ui32Arms = std::max<u32>(m_ui8Arms, 1);
    const f32 heading = HeadingAngle(a_rThrow.m_vDirection);
    u32 ui32Arm = ui32Arms;
    u32 ui32First = a_rThrow.m_ui32Count;
    for (u32 i = a_rThrow.m_ui32Count; i-- > 0;)
    {
        if (u64{ui32Arms} * i < u64{ui32Arm} * a_rThrow.m_ui32Count)
        {
            --ui32Arm;
            ui32First = i;
        }
        const f32 angle = heading + k_fTwoPi * f32(ui32Arm) / f32(ui32Arms);
        const f32 along = a_rThrow.m_bRandomPlaces ? RandFraction() : f32(ui32First - i);
        const f32 aside = (0.5f - RandFraction()) * m_fSpread;
        const CKVector3 vLanding =
            a_rThrow.m_vOrigin +
            GetLevelDirection(angle) * (m_fFirstRadius + (m_fSecondRadius - m_fFirstRadius) * along) +
            GetLevelDirection(angle - k_fPi / 2.0f) * aside;
        ThrowTo(a_rThrow, vLanding, i == 0);
    }
}

void CKBonusConfigTypeCone::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_fNearRadius, m_fFarRadius, m_fAngle);
}

void CKBonusConfigTypeCone::Spawn(const CKBonusThrow& a_rThrow) const
{
    const f32 step = m_fAngle / f32(std::max(a_rThrow.m_ui32Count, 1u));
    const f32 heading = HeadingAngle(a_rThrow.m_vDirection);
    for (u32 i = a_rThrow.m_ui32Count; i-- > 0;)
    {
        CKVector3 vAlong = a_rThrow.m_vDirection;
        if (m_fAngle != 0.0f)
        {
            const f32 place = f32(i) + (a_rThrow.m_bRandomPlaces ? RandFraction() : 0.0f);
            vAlong = GetLevelDirection(heading + (place * step - m_fAngle / 2.0f) * k_fPi / 180.0f);
        }
        const f32 distance = m_fNearRadius + (m_fFarRadius - m_fNearRadius) * RandFraction();
        ThrowTo(a_rThrow, a_rThrow.m_vOrigin + vAlong * distance, i == 0);
    }
}
