#include "showcase/CKHkShowTour.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInput.h"
#include "render/CKSplineBase.h"

#include <utility>

static const CKClassDescriptor<CKHkShowTour> s_Descriptor;

void CKHkShowTour::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pWay, m_fPause, m_fSpeed, m_PlayerEvents);
}

// Somebody more important wants him.
i32 CKHkShowTour::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgHeroRelease)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    LetGo();
    return k_Handled;
}

i32 CKHkShowTour::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsLeading)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKHkShowTour::IsLeading>();
    return 0;
}

void CKHkShowTour::OnLevelStart()
{
    LetGo();
    m_fPauseLeft = m_fPause;
    const auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    m_bPlayerCame = pGame && pGame->IsGameBegun(); // in the menus
    m_bOver |= m_bPlayerCame;
}

void CKHkShowTour::Update(const CKTimer& a_rTimer)
{
    if (a_rTimer.IsRunning() && std::exchange(m_bPlayerCame, false))
        m_PlayerEvents.Send(this);
    const auto* pTeam = CKGrpHeroBase::Get();
    if (m_bOver || !m_pWay || !pTeam || !a_rTimer.IsRunning())
        return;
    m_bOver = Pages().m_pInput->HasAnybodyPlayed();
    CKHeroAccess* pLeader = pTeam->GetLeader();
    if (m_bOver || (m_pHero && m_pHero != pLeader))
        LetGo();
    m_fPauseLeft -= a_rTimer.FrameTime();
    if (m_bOver || m_fPauseLeft > 0.0f || !pLeader)
        return;
    if (!m_pHero && pLeader->AttachToOwner(*this, CKHeroAccess::k_AttachIdle))
    {
        m_pHero = pLeader;
        m_pHero->SetMovementOwnerDriven(true);
        m_Guide.emplace(*m_pWay, m_pHero->GetPosition());
    }
    if (m_pHero)
        Lead(*m_pHero, a_rTimer.FrameTime());
}

void CKHkShowTour::Lead(CKHeroAccess& a_rHero, f32 a_fFrameTime)
{
    if (m_Guide->IsLost())
    {
        a_rHero.PlaceAt(m_Guide->GetGoal(), a_rHero.GetDirection());
        m_Guide.emplace(*m_pWay, a_rHero.GetPosition());
    }
    a_rHero.SetWantedDirection(m_Guide->Lead(a_rHero.GetPosition(), a_fFrameTime));
    a_rHero.SetWantedSpeed(m_fSpeed);
}

void CKHkShowTour::LetGo()
{
    if (m_pHero && m_pHero->GetOwner() == this)
        m_pHero->DetachFromOwner();
    m_pHero = nullptr;
    m_Guide.reset();
}
