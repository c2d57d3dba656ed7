#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpEnemyBase.h"
#include "enemies/CKHkQ4Enemy.h"
#include "engine/CKMessages.h"
#include "fx/CKSrvFx.h"
#include "fx/signs/CKTargetCursorFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkHeroBase.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"
#include "render/CNode.h"
#include "render/CViewManager.h"

#include <algorithm>

// Shots that fall on all whom a hero has marked, one after the other, until the stock is used up.

static u32 GetStock()
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    return pGame ? pGame->m_ui8StockCount : 0;
}

static CKVector3 GetAim(CKHkQ4Enemy& a_rEnemy)
{
    CKAimRequest aim = {.m_vPoint = a_rEnemy.m_vPosition};
    SendRecord(a_rEnemy, k_MsgGetTargetPoint, aim);
    return aim.m_vPoint;
}

// The point is the cursor's, from the lower left of the picture.
void CKGrpQ4Hero::CollectVolleyTargets(CKHkHeroBase& a_rHero, const CKVector2& a_vScreenPoint, f32 a_fRadius)
{
    m_pVolleyHero = &a_rHero;
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    if (!pEnemies || m_bVolleyRuns)
        return;
    const CKVector2 vCursor = {a_vScreenPoint.x, 1.0f - a_vScreenPoint.y};
    const auto isInCursor = [&](CKHkQ4Enemy& a_rEnemy)
    {
        CKVector2 vPlace;
        return a_rEnemy.m_pNode && a_rEnemy.IsInPicture() &&
               Pages().m_pViewManager->ProjectToScreen(GetAim(a_rEnemy), vPlace, false) &&
               LengthVector2(vPlace - vCursor) < a_fRadius;
    };
    for (CKHkEnemyBase* pActive : pEnemies->GetActiveEnemies())
    {
        auto* pEnemy = CastTo<CKHkQ4Enemy>(pActive);
        if (!pEnemy || !pEnemy->IsTargetable() || !isInCursor(*pEnemy) || m_aVolleyTargets.size() >= GetStock() ||
            std::ranges::find(m_aVolleyTargets, pEnemy, &VolleyTarget::m_pEnemy) != m_aVolleyTargets.end())
            continue;
        m_aVolleyTargets.push_back({pEnemy});
        if (m_aVolleyTargets.size() == GetStock())
            return StartVolley(true);
    }
}

void CKGrpQ4Hero::StartVolley(bool a_bForce)
{
    if ((m_ui8VolleyUsers != 1 && !a_bForce) || m_bVolleyRuns || m_aVolleyTargets.empty())
        return;
    m_fLastVolleyTime = k_fNoTime;
    m_VolleyTurn = 0;
    m_bVolleyRuns = true;
}

// Whoever aims moves his cursor with the view's keys.
void CKGrpQ4Hero::HoldVolley(bool a_bHold)
{
    if (a_bHold)
        ++m_ui8VolleyUsers;
    else if (m_ui8VolleyUsers != 0)
    {
        ReleaseVolleyTargets(false);
        --m_ui8VolleyUsers;
    }
    u32& rui32View = Pages().m_pSrvCamera->m_ui32Flags;
    if (m_ui8VolleyUsers == 0)
        rui32View |= CKSrvCamera::k_StickTurnsView;
    else
        rui32View &= ~CKSrvCamera::k_StickTurnsView;
}

void CKGrpQ4Hero::ReleaseVolleyTargets(bool a_bForce)
{
    if ((m_ui8VolleyUsers == 1 || a_bForce) && !m_bVolleyRuns)
        DropVolleyTargets([](const CKHkQ4Enemy&) { return true; });
}

template <class Condition>
void CKGrpQ4Hero::DropVolleyTargets(Condition a_MustGo)
{
    std::erase_if(m_aVolleyTargets,
                  [&](const VolleyTarget& a_rTarget)
                  {
                      const bool bGoes = a_MustGo(*a_rTarget.m_pEnemy);
                      if (bGoes && a_rTarget.m_pCursor)
                          a_rTarget.m_pCursor->FadeOutAndRelease(this);
                      return bGoes;
                  });
}

void CKGrpQ4Hero::OnSectorUnloaded(u32 a_ui32Sector)
{
    Super::OnSectorUnloaded(a_ui32Sector);
    DropVolleyTargets([=](const CKHkQ4Enemy& a_rEnemy) { return a_rEnemy.m_ui32Sector == a_ui32Sector; });
}

void CKGrpQ4Hero::UpdateVolley()
{
    if (m_aVolleyTargets.size() > GetStock())
        ReleaseVolleyTargets(true);
    DropVolleyTargets([](const CKHkQ4Enemy& a_rEnemy) { return !a_rEnemy.IsTargetable(); });
    for (VolleyTarget& rTarget : m_aVolleyTargets)
    {
        if (!rTarget.m_pCursor && Pages().m_pSrvFx)
            rTarget.m_pCursor = Pages().m_pSrvFx->Take<CKTargetCursorNodeFx>(m_pTargetCursorClass, this);
        if (rTarget.m_pCursor)
            rTarget.m_pCursor->SetPosition(GetAim(*rTarget.m_pEnemy), this);
    }
    if (m_bVolleyRuns && GetStock() == 0)
        m_bVolleyRuns = false;
    if (m_bVolleyRuns && CKHkHeroBase::GetNow() - m_fLastVolleyTime >= m_fVolleyInterval)
        FireVolley();
}

void CKGrpQ4Hero::FireVolley()
{
    m_fLastVolleyTime = CKHkHeroBase::GetNow();
    CKQ4GameManager::Get()->DecrementStock();
    CKProjectileLaunch shot;
    shot.m_fSpeed = m_fVolleyLaunchValue;
    shot.m_pOwner = m_pVolleyHero;
    shot.m_ui32Attack = static_cast<u32>(HeroAttack::Volley);
    if (!m_aVolleyTargets.empty())
    {
        CKHkQ4Enemy* pEnemy = m_aVolleyTargets[m_VolleyTurn++ % m_aVolleyTargets.size()].m_pEnemy;
        shot.m_vStart = GetAim(*pEnemy);
        shot.m_pTarget = pEnemy;
    }
    else if (const CKHeroAccess* pLeader = GetLeader())
    {
        const f32 angle = RandFraction() * k_fTwoPi;
        const f32 distance = RandFraction() * m_fVolleyRadius;
        shot.m_vStart = pLeader->GetPosition() + CKVector3{std::cos(angle), 0.0f, std::sin(angle)} * distance;
    }
    shot.m_vStart.y += m_fVolleyHeight;
    if (m_pVolleyLauncher)
        m_pVolleyLauncher->Launch(shot);
}
