#include "hero/CKGrpQ4Hero.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpEnemyBase.h"
#include "fx/CKFxDataBase.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKHkQ4Hero.h"
#include "hero/CKQ4HeroTwisterCpnt.h"
#include "levelobjects/CKBonusData.h"
#include "levelobjects/CKSrvBonusBase.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkBar.h"
#include "render/CNode.h"

static const CKClassDescriptor<CKGrpQ4Hero> s_Descriptor;

void CKGrpQ4Hero::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_EventList, m_fVolleyInterval, m_fVolleyRadius, m_fVolleyHeight, m_fVolleyLaunchValue,
                 m_fSpotMinDepth, m_fSpotMaxDepth, m_fSpotSpread, m_fSpotSpacing, m_fSpotMaxDistance, m_fIconX,
                 m_fIconY, m_fIconSpacing, m_fIconSize);
    a_rIo.Fields(m_pPromptTexts, m_pTargetCursorClass, m_pVolleyLauncher, m_pTwisterState, m_pIconHost,
                 m_apBonusConfigs, m_apStepIcons, m_pBoostIcon);
}

void CKGrpQ4Hero::RegisterForSave(CKLoadContext a_eSave)
{
    Super::RegisterForSave(a_eSave);
}

void CKGrpQ4Hero::ResetGroup()
{
    Super::ResetGroup();
    m_bThrowsUncounted = false;
    m_bVolleyRuns = false;
    m_ui8VolleyUsers = 0;
    m_pVolleyHero = nullptr;
    m_aVolleyTargets.clear();
    m_apShownStepIcons = {};
    m_pShownBoostIcon = nullptr;
}

void CKGrpQ4Hero::Update(const CKTimer& a_rTimer)
{
    Super::Update(a_rTimer);
    SetupPlayerControl();
    UpdateVolley();
    UpdateSpinIcons();
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    for (u32 player = 0; pGame && player < k_ui32InputPlayerCount; ++player)
        if (IsWhirlwindGrown())
            pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlive, player);
        else if (CanBothSpin())
            pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, player);
}

// --- What both fighting heroes do together

bool CKGrpQ4Hero::CanBothSpin() const
{
    const auto canSpin = [this](u32 a_ui32Hero)
    {
        const auto* pHero = CastTo<CKHkQ4Hero>(GetHero(a_ui32Hero));
        return pHero && pHero->CanStartTwister(false);
    };
    return !IsEventMode() && canSpin(0) && canSpin(1);
}

bool CKGrpQ4Hero::AreBothTwisting() const
{
    const CKHeroAccess* pFirst = GetHero(0);
    const CKHeroAccess* pSecond = GetHero(1);
    return pFirst && pSecond && pFirst->GetAct() == HeroAct::Twister && pSecond->GetAct() == HeroAct::Twister;
}

bool CKGrpQ4Hero::IsWhirlwindGrown() const
{
    return AreBothTwisting() && m_pTwisterState && m_pTwisterState->IsFullyGrown();
}

CKBaseObject* CKGrpQ4Hero::GetPrompt(u32 a_ui32Player) const
{
    if (AreBothTwisting())
        return GetPromptText(m_pPromptTexts, k_GrownPrompt);
    return CanBothSpin() ? GetPromptText(m_pPromptTexts, k_BeginPrompt) : Super::GetPrompt(a_ui32Player);
}

u8 CKGrpQ4Hero::GetHeroAnchorIndex(u32 a_ui32Hero, HeroAnchor a_eAnchor) const
{
    static constexpr std::array<u8, 6> k_aui8Hero = {0, 1, 6, 7, 2, 3};
    static constexpr std::array<u8, 6> k_aui8Companion = {0, 1, 2, 3, k_ui8NoSlot, k_ui8NoSlot};
    return (IsCompanion(a_ui32Hero) ? k_aui8Companion : k_aui8Hero)[static_cast<std::size_t>(a_eAnchor)];
}

u8 CKGrpQ4Hero::GetShadowAnchorIndex(u32 a_ui32Hero, u32 a_ui32Shadow) const
{
    constexpr u32 k_ui32FirstShadow = 8;
    if (IsCompanion(a_ui32Hero))
        return a_ui32Shadow == 0 ? 0 : k_ui8NoSlot;
    return static_cast<u8>(k_ui32FirstShadow + a_ui32Shadow);
}

u8 CKGrpQ4Hero::GetEffectIndex(u32 a_ui32Hero, u32 a_ui32Kind) const
{
    static constexpr std::array<u8, 3> k_aui8Effects = {0, 3, 4}; // dust of feet, dust of hands, hands take hold
    return IsCompanion(a_ui32Hero) && a_ui32Kind != 0 ? k_ui8NoSlot : k_aui8Effects[a_ui32Kind];
}

u8 CKGrpQ4Hero::GetSoundIndex(u32 a_ui32Kind) const
{
    static constexpr std::array<u8, 16> k_aui8Sounds = {0,  4,  2,  7, k_ui8NoSlot, k_ui8NoSlot, 6,  19,
                                                        20, 21, 22, 8, 14,          12,          17, 18};
    return k_aui8Sounds[a_ui32Kind];
}

CKBaseObject* CKGrpQ4Hero::FindBarNearLeader() const
{
    constexpr f32 k_fReach = 5.0f;
    const CKGrpMecaBase* pMecas = CKGrpMecaBase::Get();
    if (!CKGrpEnemyBase::Get() || m_apControlledHeroes.empty())
        return nullptr;
    const CKHeroAccess& rHero = *m_apControlledHeroes.front();
    if (IsA<CKHkBar>(rHero.GetOwner()))
        return rHero.GetOwner();
    if (pMecas)
        for (CKHkMecaBase* pMeca : pMecas->m_apActiveMecas)
            if (IsA<CKHkBar>(pMeca) && pMeca->m_pNode &&
                IsWithinDistanceXZ(pMeca->m_pNode->GetWorldPosition(), rHero.GetPosition(), k_fReach))
                return pMeca;
    return nullptr;
}

void CKGrpQ4Hero::DropBonus(Bonus a_eBonus, const CKVector3& a_vPosition, const CKVector3& a_vVelocity) const
{
    CKBonusData* pBonuses = m_apBonusConfigs[static_cast<std::size_t>(a_eBonus)];
    if (pBonuses && Pages().m_pSrvBonusBase && !IsEventMode())
        Pages().m_pSrvBonusBase->SpawnBonusesAt(*pBonuses, a_vPosition, a_vVelocity);
}
