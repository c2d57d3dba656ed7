#include "hero/CKHkQ4Hero.h"

#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "enemies/CKHkQ4Enemy.h"
#include "engine/CKLevel.h"
#include "engine/CKSector.h"
#include "fx/CKFxDataBase.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "input/CKSrvInput.h"
#include "render/CSGSectorRoot.h"
#include "render/NodeLinks.h"

static const CKClassDescriptor<CKHkQ4Hero> s_Descriptor;

void CKHkQ4Hero::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level) || !m_pHeroGroup)
        return;
    a_rIo.Fields(m_aAttackTable, m_FightTuning, m_eHeroKind);
    if (a_rIo.IsReading() && m_eHeroKind > HeroKind::Fourth)
    {
        a_rIo.MarkDamaged("is a hero of no known kind");
        m_eHeroKind = HeroKind::First;
    }
    a_rIo.Fields(m_apShadowCasters, m_pAimCursorFx, m_pCounterFx, m_pReboundFx, m_pHitSparkFx, m_apExplosionFx,
                 m_pJumpSlamFx, m_pCatchFx, m_pPlayerIconFx);
}

void CKHkQ4Hero::RegisterForSave(CKLoadContext a_eSave)
{
    Super::RegisterForSave(a_eSave);
}

void CKHkQ4Hero::OnLevelRestart()
{
    Super::OnLevelRestart();
    ResetGameHeroState();
    BeginShadows();
    SelectCameraSet();
}

// Before anybody begins anew, and may take him again.
void CKHkQ4Hero::OnRestartBegin()
{
    Super::OnRestartBegin();
    const bool bWasHidden = !m_Hiders.IsEmpty();
    for (CKClaimList* pClaims : {&m_Suspenders, &m_Protectors, &m_Hiders})
        pClaims->Clear();
    if (bWasHidden)
        ShowModel();
}

// Nobody goes on holding who has gone.
void CKHkQ4Hero::OnSectorUnloaded(u32 a_ui32Sector)
{
    const auto forget = [=]<class T>(T*& a_rpObject)
    {
        const auto* pObject = CastTo<CKSectorObjectBase>(a_rpObject);
        if (pObject && pObject->m_ui32Sector == a_ui32Sector)
            a_rpObject = nullptr;
    };
    CKBaseObject* pHeld = m_pActionTarget;
    forget(pHeld);
    const CKLevel* pLevel = Pages().m_pLevel;
    const CKSector* pSector = pLevel ? pLevel->GetSector(static_cast<i32>(a_ui32Sector)) : nullptr;
    if (m_Flags.Has(HeroBehaviour::PlacedByAnchor) &&
        (!pHeld || (pSector && IsOrHangsFrom(m_pNode, pSector->m_pSceneRoot))))
        EndAction(); // he gets down while there is somebody to get down from
    if (!pHeld)
        ReleaseHeldTarget();
    Super::OnSectorUnloaded(a_ui32Sector);
    m_Suspenders.ForgetSector(a_ui32Sector);
    m_Protectors.ForgetSector(a_ui32Sector);
    if (m_Hiders.ForgetSector(a_ui32Sector))
        ShowModel();
    forget(m_pSwingTarget);
    forget(m_pSpotObject);
    forget(m_pFightTarget);
    forget(m_pFightAttacker);
    forget(m_pShownAimTarget);
}

void CKHkQ4Hero::OnRelease()
{
    Super::OnRelease();
    ResetGameHeroState();
    BeginShadows();
}

void CKHkQ4Hero::Update(const CKTimer& a_rTimer)
{
    m_Flags.Clear(HeroAction::DiveLanded);
    m_Flags.Set(HeroFight::HadPower, HasPower());
    UpdatePower();
    Super::Update(a_rTimer);
    if (IsSuspended() && IsControlled() && m_pHeroGroup->IsEventMode())
        ShowCursorMarker(false);
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    const bool bDown = m_eAct == HeroAct::KnockedOut || (pGame && pGame->GetHealth(m_ui8HeroIndex) == 0);
    if (bDown && (m_Flags.Has(HeroState::Hit) || FallsWithoutBlow()))
        m_Flags.Set(HeroFightState::KnockedOut);
    SelectCameraSet();
    EndFight();
}

// What lasts for this update only.
void CKHkQ4Hero::EndFight()
{
    m_Flags.Clear(HeroFight::TakesOverHeld, HeroFight::GrabBegan, HeroFight::CounterBegan, HeroFight::AirSlamRequested,
                  HeroFight::GrabRequested, HeroFight::BeatRequested, HeroFight::LiftRequested,
                  HeroFight::AirAttackRequested, HeroFight::SweepRequested, HeroFight::SweepFinishRequested,
                  HeroFight::SwingRequested, HeroFight::ThrowRequested, HeroFight::ChoosesSweepSide,
                  HeroFight::SweepFinishBegan, HeroFight::SlamsCarried, HeroFight::Rebounds);
    m_Flags.Clear(HeroFightState::AssistArmed, HeroFightState::AssistFoundTarget, HeroFightState::AssistFoundNone,
                  HeroFightState::AssistLanded, HeroFightState::AssistFailed, HeroFightState::LiftBegan);
}

void CKHkQ4Hero::ResetGameHeroState()
{
    static_cast<CKHeroFightRuntime&>(*this) = {};
    m_aRecentHits.clear();
    m_aRecentHits.reserve(k_MostRecentHits);
    const std::size_t volume = m_eHeroKind == HeroKind::Companion ? 2 : 6;
    m_pAttackVolume = volume < m_apCollisionVolumes.size() ? m_apCollisionVolumes[volume] : nullptr;
    ConfigureVolumes();

    CKSrvInput* pInput = m_ui8HeroIndex < k_ui32InputPlayerCount ? Pages().m_pSrvInput : nullptr;
    m_pInputBlockA = pInput ? pInput->GetBlock(CKSrvInput::k_CombinedSpin + m_ui8HeroIndex) : nullptr;
    m_pInputBlockB = pInput ? pInput->GetBlock(CKSrvInput::k_SpinBoost + m_ui8HeroIndex) : nullptr;
}

const CKGrpQ4Hero& CKHkQ4Hero::GetGroup() const
{
    return static_cast<const CKGrpQ4Hero&>(*m_pHeroGroup);
}

bool CKHkQ4Hero::IsMovedByAction() const
{
    switch (m_eAct)
    {
    case HeroAct::Swing:
    case HeroAct::AirSlam:
    case HeroAct::AirAttack:
    case HeroAct::Catch:
    case HeroAct::CatchFall:
    case HeroAct::PoweredCombo:
        return true;
    default:
        return (m_eAct >= HeroAct::Combo && m_eAct <= HeroAct::Grab) ||
               (m_eAct >= HeroAct::SweepLeft && m_eAct <= HeroAct::SweepRightFinish);
    }
}

void CKHkQ4Hero::OnLevelStop()
{
    for (u32 i = 0; Pages().m_pSrvInput && i < k_ui32InputPlayerCount; ++i)
        Pages().m_pSrvInput->GetBlock(CKSrvInput::k_Attack + i)->Deactivate();
}

void CKHkQ4Hero::Freeze()
{
    ShowCursorMarker(false);
}

// While a scene has him, his model casts a single shadow.
void CKHkQ4Hero::OnHold()
{
    Super::OnHold();
    SetShadowCasters(false);
    SetShadowRegistered(true);
}

// Below him, until he is updated: somebody who is suspended has his, too.
void CKHkQ4Hero::BeginShadows()
{
    m_Flags.Set(HeroAction::SingleShadowOff, HasLimbShadows());
    SetShadowRegistered(!HasLimbShadows());
    for (CKShadowCasterInfo& rShadow : m_aShadowRecords)
        rShadow = {.m_vPoint = m_ShadowRecord.m_vPoint, .m_bRegistered = rShadow.m_bRegistered};
    if (m_pHeroGroup)
        SetShadowCasters(true);
}
