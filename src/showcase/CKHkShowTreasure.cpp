#include "showcase/CKHkShowTreasure.h"

#include "audio/CKSound.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "engine/CKGameModule.h"
#include "engine/CKLocText.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameInterfaceCenter.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkShowTreasure> s_Descriptor;

void CKHkShowTreasure::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pNotice, m_pSound, m_TakenEvents);
    a_rIo.Counted<u32>(m_apSeries);
}

void CKHkShowTreasure::SetEnabled(bool a_bEnabled)
{
    m_bThere = a_bEnabled;
    m_fTaken = a_bEnabled ? 0.0f : 1.0f;
    if (!IsDormant())
        Pose();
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
    constexpr f32 k_fSecondsToFly = 0.8f;
    if (!m_pNode || (!m_bThere && m_fTaken >= 1.0f) || !a_rTimer.IsRunning())
        return;
    m_fTime = std::fmod(m_fTime + a_rTimer.FrameTime(), 60.0f);
    if (!m_bThere)
        m_fTaken = std::min(m_fTaken + a_rTimer.FrameTime() / k_fSecondsToFly, 1.0f);
    else if (IsTouched())
        Take();
    Pose();
}

// By any hero of the team: a friend who stands in it doesn't wait for his player.
bool CKHkShowTreasure::IsTouched() const
{
    constexpr f32 k_fReach = 1.3f, k_fBelow = 1.6f, k_fAbove = 0.6f;
    const auto* pTeam = CKGrpHeroBase::Get();
    const auto touches = [&](const CKHeroAccess* a_pHero)
    {
        const f32 height = a_pHero->GetPosition().y - m_Rest.position.y;
        return height > -k_fBelow && height < k_fAbove &&
               IsWithinDistanceXZ(a_pHero->GetPosition(), m_Rest.position, k_fReach);
    };
    return pTeam && std::ranges::any_of(pTeam->GetAllHeroes(), touches);
}

void CKHkShowTreasure::Take()
{
    m_bThere = false;
    if (m_pSound)
    {
        m_pSound->SetPosition(m_Rest.position);
        m_pSound->Play();
    }
    ShowNotice();
    m_TakenEvents.Send(this);
}

void CKHkShowTreasure::ShowNotice() const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    auto* pCentre = pGame ? pGame->GetHud<CKQ4InGameInterfaceCenter>(Display::k_Centre) : nullptr;
    if (!pCentre)
        return;
    const auto isDone = [](const CKGameModule* a_pTask) { return a_pTask && a_pTask->IsDone(); };
    const std::string sCount =
        std::to_string(std::ranges::count_if(m_apSeries, isDone) + 1) + "/" + std::to_string(m_apSeries.size());
    pCentre->ShowNotice(m_pNotice, m_apSeries.empty() ? u"" : std::u16string(sCount.begin(), sCount.end()));
}

// Taken, it whirls up and dwindles.
void CKHkShowTreasure::Pose()
{
    constexpr f32 k_fTurn = 70.0f, k_fWhirl = 540.0f; // degrees: in a second, and while it flies
    constexpr f32 k_fSway = 0.07f, k_fFlight = 1.3f;  // metres
    if (!m_pNode)
        return;
    m_pNode->SetHidden(m_fTaken >= 1.0f);
    if (m_fTaken >= 1.0f)
        return;
    CKMatrix pose = m_Rest;
    RotateMatrixAboutUp(pose, k_fTurn * m_fTime + k_fWhirl * m_fTaken * m_fTaken);
    const f32 size = 1.0f - m_fTaken * m_fTaken;
    ScaleMatrixAxesXYZ(pose, size, size, size);
    pose.position = m_Rest.position + k_vWorldUp * (k_fSway * std::sin(2.2f * m_fTime) + k_fFlight * m_fTaken);
    m_pNode->SetModellingMatrix(pose);
}
