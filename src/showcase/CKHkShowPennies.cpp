#include "showcase/CKHkShowPennies.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkShowPennies> s_Descriptor;

void CKHkShowPennies::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apPennies);
    a_rIo.Fields(m_pSounds, m_AllTakenEvents);
}

void CKHkShowPennies::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    std::erase(m_apPennies, nullptr); // a damaged file
}

void CKHkShowPennies::SetEnabled(bool a_bEnabled)
{
    for (CNode* pPenny : m_apPennies)
        pPenny->SetHidden(!a_bEnabled);
}

void CKHkShowPennies::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fDegreesPerSecond = 150.0f;
    constexpr f32 k_fReach = 0.75f, k_fBelow = 1.9f, k_fAbove = 0.5f;
    const auto* pTeam = CKGrpHeroBase::Get();
    if (!pTeam || !a_rTimer.IsRunning())
        return;
    m_fTurn = std::fmod(m_fTurn + k_fDegreesPerSecond * a_rTimer.FrameTime(), 360.0f);
    for (CNode* pPenny : m_apPennies)
    {
        if (pPenny->IsHidden())
            continue;
        pPenny->SetRotation(k_vWorldUp, m_fTurn);
        const CKVector3 vPlace = pPenny->GetPosition();
        for (const CKHeroAccess* pHero : pTeam->GetControlledHeroes())
            if (const f32 height = pHero->GetPosition().y - vPlace.y;
                !pPenny->IsHidden() && height > -k_fBelow && height < k_fAbove &&
                IsWithinDistanceXZ(pHero->GetPosition(), vPlace, k_fReach))
                Take(*pPenny, pHero->GetControllingPlayer());
    }
}

void CKHkShowPennies::Take(CNode& a_rPenny, u8 a_ui8Player)
{
    a_rPenny.SetHidden(true);
    if (CKSound* pSound = GetListItem(m_pSounds, 0))
    {
        pSound->SetPosition(a_rPenny.GetPosition());
        pSound->Play();
    }
    if (CKQ4GameManager* pGame = CKQ4GameManager::Get())
        pGame->AddMoney(1, a_ui8Player);
    if (std::ranges::all_of(m_apPennies, [](const CNode* a_pPenny) { return a_pPenny->IsHidden(); }))
        m_AllTakenEvents.Send(this);
}
