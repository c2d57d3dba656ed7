#include "game/hud/OfferPrompt.h"

#include "camera/CKSrvCamera.h"
#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKHkHeroActivator.h"
#include "render/CViewManager.h"
#include "ui/CManager2d.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr CKVector2 k_vHalf = {0.24f, 0.05f}; // of its paper, in heights of the picture

std::span<CKHeroAccess* const> GetHeroes()
{
    return CKQ4GameManager::Get()->GetHeroGroup()->GetControlledHeroes();
}

bool IsSeen(const CKHeroAccess& a_rHero)
{
    const CKVector3 vWaist = a_rHero.GetPosition() + k_vWorldUp;
    return Pages().m_pSrvCamera->TestSphereInFrustum({vWaist, 0.0f}) != CKSrvCamera::k_Outside;
}

const CKHeroAccess* FindReader(u32 a_ui32Player)
{
    const bool bOffered = CastTo<CKHkHeroActivator>(CKQ4GameManager::Get()->GetHeroClaim(a_ui32Player).m_pObject);
    return bOffered && a_ui32Player < GetHeroes().size() && IsSeen(*GetHeroes()[a_ui32Player])
               ? GetHeroes()[a_ui32Player]
               : nullptr;
}

CKVector2 Project(const CKHeroAccess& a_rHero, f32 a_fHeight)
{
    CKVector2 vSeen;
    Pages().m_pViewManager->ProjectToScreen(a_rHero.GetPosition() + k_vWorldUp * a_fHeight, vSeen, false);
    return vSeen;
}

CKVector2 FindRoomOver(const CKHeroAccess& a_rReader, f32 a_fAspect)
{
    constexpr f32 k_fBody = 0.2f, k_fOverHead = 0.1f, k_fHighest = 0.17f;
    const f32 edge = k_vHalf.x / a_fAspect;
    CKVector2 vMiddle = Project(a_rReader, 0.0f);
    vMiddle.x = Confine(vMiddle.x, edge, 1.0f - edge);
    for (std::size_t i = 0; i < GetHeroes().size(); ++i) // over one's head may be the other one
        for (const CKHeroAccess* pHero : GetHeroes())
        {
            const CKVector2 vLow = Project(*pHero, 0.0f), vHigh = Project(*pHero, pHero->GetHeight() + k_fOverHead);
            const f32 reach = edge + k_fBody * (vLow.y - vHigh.y) / a_fAspect;
            if (IsSeen(*pHero) && std::abs(vHigh.x - vMiddle.x) < reach && vMiddle.y + k_vHalf.y > vHigh.y &&
                vMiddle.y - k_vHalf.y < vLow.y)
                vMiddle.y = vHigh.y - k_vHalf.y;
        }
    return {vMiddle.x, std::max(vMiddle.y, k_fHighest)};
}
} // namespace

std::optional<CKPromptPlace> FindOfferPrompt(u32 a_ui32Player)
{
    const CKHeroAccess *pReader = FindReader(a_ui32Player), *pFirst = FindReader(0);
    if (!pReader)
        return std::nullopt;
    const f32 aspect = Pages().m_pManager2d->m_fAspect;
    CKVector2 vMiddle = FindRoomOver(*pReader, aspect);
    if (pFirst && pFirst != pReader)
        if (const CKVector2 vFirst = FindRoomOver(*pFirst, aspect);
            std::abs(vMiddle.x - vFirst.x) * aspect < 2.0f * k_vHalf.x &&
            std::abs(vMiddle.y - vFirst.y) < 2.0f * k_vHalf.y)
            vMiddle.y = vFirst.y - 2.0f * k_vHalf.y;
    return CKPromptPlace{vMiddle};
}
