#include "hero/CKHkQ4Hero.h"

#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "fx/CKFxDataBase.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "hero/CKGrpQ4Hero.h"
#include "input/CKSrvInput.h"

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
    const std::size_t volume = m_eHeroKind == HeroKind::Companion ? 2 : 6;
    m_pAttackVolume = volume < m_apCollisionVolumes.size() ? m_apCollisionVolumes[volume] : nullptr;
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

void CKHkQ4Hero::BeginShadows()
{
    m_Flags.Set(HeroAction::SingleShadowOff, HasLimbShadows());
    if (HasLimbShadows())
        SetShadowRegistered(false);
}
