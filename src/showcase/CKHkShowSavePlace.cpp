#include "showcase/CKHkShowSavePlace.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKMessages.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"

static const CKClassDescriptor<CKHkShowSavePlace> s_Descriptor;

void CKHkShowSavePlace::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pSpawnPoint, m_vPlace, m_vFacing, m_fRadius);
}

i32 CKHkShowSavePlace::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    if (m_pSpawnPoint)
        Save();
    return k_Handled;
}

void CKHkShowSavePlace::OnLevelStart()
{
    const CKGameManagerBase* pGame = Pages().m_pGameManager;
    m_bPlacesHeroes = m_bUsed = m_pSpawnPoint && pGame && pGame->GetCurrentSpawnPoint() == m_pSpawnPoint;
    m_fRestTime = 0.0f;
}

static void PlaceTeam(const CKGrpHeroBase& a_rTeam, const CKVector3& a_vPlace, const CKVector3& a_vFacing)
{
    constexpr CKVector3 k_avPlaces[] = {{}, {-1.1f, 0, -1.0f}, {1.1f, 0, -1.0f}}; // to the side, and ahead
    const CKVector3 vAside = CrossVector3(k_vWorldUp, a_vFacing);
    for (u32 i = 0; i < std::size(k_avPlaces); ++i)
        if (CKHeroAccess* pHero = a_rTeam.GetHero(i))
            pHero->PlaceAt(a_vPlace + vAside * k_avPlaces[i].x + a_vFacing * k_avPlaces[i].z, a_vFacing);
}

void CKHkShowSavePlace::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fFarAway = 4.0f;     // metres
    constexpr f32 k_fLongestStep = 0.1f; // metres per second: he stands
    constexpr f32 k_fUntilSaved = 0.6f;
    const auto* pTeam = CKGrpHeroBase::Get();
    const CKHeroAccess* pLeader = pTeam ? pTeam->GetLeader() : nullptr;
    if (!pLeader || !m_pSpawnPoint || !a_rTimer.IsRunning())
        return;
    if (std::exchange(m_bPlacesHeroes, false))
        return PlaceTeam(*pTeam, m_vPlace, m_vFacing);
    if (!IsWithinDistanceXZ(pLeader->GetPosition(), m_vPlace, k_fFarAway))
        m_bUsed = false;
    const bool bRests = !m_bUsed && !pLeader->GetOwner() && pLeader->GetSpeed() < k_fLongestStep &&
                        IsWithinDistanceXZ(pLeader->GetPosition(), m_vPlace, m_fRadius);
    m_fRestTime = bRests ? m_fRestTime + a_rTimer.FrameTime() : 0.0f;
    if (m_fRestTime >= k_fUntilSaved)
        Save();
}

void CKHkShowSavePlace::Save()
{
    m_bUsed = true;
    SendMessage(*m_pSpawnPoint, CKGameSpawnPoint::k_MakeCurrent);
    Pages().m_pGameManager->RequestSaveIfAllowed(true, true); // over one's own game without another question
}
