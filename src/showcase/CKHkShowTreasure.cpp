#include "showcase/CKHkShowTreasure.h"

#include "audio/CKSound.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "engine/CKGameModule.h"
#include "engine/CKLocText.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameInterfaceCenter.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/HeldHeroes.h"
#include "render/CAnimBlendDriver.h"
#include "render/CAnimationDictionary.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"

#include <algorithm>
#include <cmath>
#include <utility>

static const CKClassDescriptor<CKHkShowTreasure> s_Descriptor;

void CKHkShowTreasure::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pNotice, m_pSound, m_TakenEvents);
    a_rIo.Counted<u32>(m_apSeries);
    a_rIo.Counted<u32>(m_apClips);
    a_rIo.Fields(m_fFoot);
}

void CKHkShowTreasure::SetEnabled(bool a_bEnabled)
{
    m_bThere = a_bEnabled;
    m_fTaken = a_bEnabled ? 0.0f : 1.0f;
    LetTakerGo();
    if (!IsDormant())
        Pose();
}

i32 CKHkShowTreasure::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgHeroRelease)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    LetTakerGo();
    return k_Handled;
}

void CKHkShowTreasure::OnLevelRestart()
{
    Super::OnLevelRestart();
    LetTakerGo();
}

void CKHkShowTreasure::Deactivate()
{
    LetTakerGo();
    if (m_pNode)
        m_pNode->SetModellingMatrix(m_Rest); // where Activate looks for it
    Super::Deactivate();
}

void CKHkShowTreasure::Activate()
{
    Super::Activate();
    if (!m_pNode)
        return;
    m_Rest = m_pNode->m_Frame.m_Modelling;
    Pose();
}

void CKHkShowTreasure::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fSecondsLifted = 2.2f;
    if (!m_pNode || (!m_bThere && m_fTaken >= 1.0f) || !a_rTimer.IsRunning())
        return;
    m_fTime = std::fmod(m_fTime + a_rTimer.FrameTime(), 60.0f);
    if (!m_bThere)
    {
        m_fTaken = std::min(m_fTaken + a_rTimer.FrameTime() / k_fSecondsLifted, 1.0f);
        HoldTaker(a_rTimer.FrameTime());
        if (m_fTaken >= 1.0f)
        {
            ShowNotice(); // which would have covered him
            Pages().m_pSrvCamera->ShowWayOn();
        }
    }
    else if (CKHeroAccess* pTaker = FindTaker())
        Take(*pTaker);
    Pose();
}

// Only who is played: a friend may come down anywhere while nobody looks. Who hangs from its rock climbs up first.
CKHeroAccess* CKHkShowTreasure::FindTaker() const
{
    constexpr f32 k_fReach = 1.3f, k_fBelow = 1.6f, k_fAbove = 0.6f;
    const auto* pTeam = CKGrpHeroBase::Get();
    if (!pTeam)
        return nullptr;
    const auto touches = [&](const CKHeroAccess* a_pHero)
    {
        const f32 height = a_pHero->GetPosition().y - m_Rest.position.y;
        return height > -k_fBelow && height < k_fAbove && !a_pHero->IsClimbing() &&
               IsWithinDistanceXZ(a_pHero->GetPosition(), m_Rest.position, k_fReach);
    };
    const auto apHeroes = pTeam->GetControlledHeroes();
    const auto taker = std::ranges::find_if(apHeroes, touches);
    return taker != apHeroes.end() ? *taker : nullptr;
}

void CKHkShowTreasure::Take(CKHeroAccess& a_rTaker)
{
    constexpr f32 k_fFade = 0.15f;
    m_bThere = false;
    if (a_rTaker.AttachToOwner(*this, CKHeroAccess::k_AttachUnlessBusy))
    {
        m_pTaker = &a_rTaker;
        a_rTaker.SetMovementOwnerDriven(true);
        a_rTaker.SetOwnerSpeed(0.0f);
        a_rTaker.StartOwnerDirectMove(a_rTaker.GetPosition(), m_Rest.at, 0.0f, true);
        if (const CAnimationDictionary* pClips = GetListItem(m_apClips, a_rTaker.GetHeroIndex()))
        {
            a_rTaker.SetAnimationOwnerDriven(true);
            a_rTaker.PlayOwnerAnimation(pClips->GetEntry(0), CAnimBlendDriver::k_FromFrozenPose, k_fFade);
        }
    }
    if (m_pSound)
    {
        m_pSound->SetPosition(m_Rest.position);
        m_pSound->Play();
    }
    m_TakenEvents.Send(this);
}

void CKHkShowTreasure::HoldTaker(f32 a_fSeconds)
{
    if (!m_pTaker || m_fTaken >= 1.0f)
        return LetTakerGo();
    m_pTaker->UpdateOwnerDirectMove();
    m_pTaker->AdvanceOwnerAnimationTime(a_fSeconds);
}

// It doesn't stay behind in the air.
void CKHkShowTreasure::LetTakerGo()
{
    constexpr f32 k_fAlmostGone = 0.99f; // so the notice still follows
    CKHeroAccess* pTaker = std::exchange(m_pTaker, nullptr);
    if (!pTaker)
        return;
    LetHeroGo(*pTaker, *this);
    if (!m_bThere)
        m_fTaken = std::max(m_fTaken, k_fAlmostGone);
}

void CKHkShowTreasure::ShowNotice() const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    auto* pCentre = pGame ? pGame->GetHud<CKQ4InGameInterfaceCenter>(Display::k_Centre) : nullptr;
    if (!pCentre)
        return;
    const auto isDone = [](const CKGameModule* a_pTask) { return a_pTask && a_pTask->IsDone(); };
    const std::string sCount =
        std::to_string(std::ranges::count_if(m_apSeries, isDone)) + "/" + std::to_string(m_apSeries.size());
    pCentre->ShowNotice(m_pNotice, m_apSeries.empty() ? u"" : std::u16string(sCount.begin(), sCount.end()));
}

// Taken, it whirls up into his hands and dwindles.
void CKHkShowTreasure::Pose()
{
    constexpr f32 k_fTurn = 70.0f, k_fWhirl = 540.0f; // degrees: in a second, and while it flies
    constexpr f32 k_fSway = 0.07f, k_fFlight = 1.3f;  // metres
    constexpr f32 k_fCaught = 0.16f;                  // when, of all the time
    if (!m_pNode)
        return;
    m_pNode->SetHidden(m_fTaken >= 1.0f);
    if (m_fTaken >= 1.0f)
        return;
    CKMatrix pose = m_Rest;
    RotateMatrixAboutUp(pose, k_fTurn * m_fTime + k_fWhirl * m_fTaken * m_fTaken);
    const f32 size = 1.0f - m_fTaken * m_fTaken * m_fTaken;
    ScaleMatrixAxesXYZ(pose, size, size, size);
    pose.position = m_Rest.position + k_vWorldUp * (k_fSway * std::sin(2.2f * m_fTime) + k_fFlight * m_fTaken);
    const CSGHotSpot* pHand = m_pTaker ? m_pTaker->GetAnchor(CKHeroAccess::k_ui32GripAnchor) : nullptr;
    if (CKMatrix hand; pHand && pHand->GetWorldMatrix(hand))
    {
        CKVector3 vAbove = m_pTaker->GetPosition();
        vAbove.y = hand.position.y + size * m_fFoot;
        pose.position = MixVector3(pose.position, vAbove, std::min(m_fTaken / k_fCaught, 1.0f));
    }
    m_pNode->SetModellingMatrix(pose);
}
