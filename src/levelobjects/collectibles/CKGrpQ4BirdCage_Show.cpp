// What is seen and heard of caged and freed birds.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpEnemyBase.h"
#include "fx/Chance.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpHeroBase.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "levelobjects/collectibles/CKHkQ4Bird.h"
#include "levelobjects/collectibles/CKHkQ4BirdZone.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CSGRootNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "script/speech/CKSrvSekensor.h"

// Whoever has the compass hears where it is worth asking.
void CKGrpQ4BirdCage::UpdateZoneHints() const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    const CNode* pLeader = pHeroes ? pHeroes->GetLeaderNode() : nullptr;
    if (!m_pSekensLauncher || !pLeader || !pGame || !(pGame->GetCurrentPlayer()->m_ui16MovesLearned & 1) ||
        (pEnemies && pEnemies->IsZoneAlert()) || Pages().m_pSrvSekensor->GetCurrent())
        return;
    for (std::size_t i = std::min<std::size_t>(m_ui8HintZoneCount, m_apZones.size()); i-- > 0;)
        if (const CKHkQ4BirdZone* pZone = m_apZones[i];
            pZone && pZone->m_pCluster && pZone->m_pCluster->HasCagedBirds() &&
            pZone->IsInHintBox(pLeader->GetWorldPosition()) && !m_pSekensLauncher->IsSekensActive(0))
            m_pSekensLauncher->PlaySekens(0);
}

// --- Birds sit where the nearest ones would be seen

void CKGrpQ4BirdCage::CollectSeats()
{
    m_aSeats.clear();
    const CKVector3 vEye = Pages().m_pSrvCamera->m_vEye;
    const auto add = [&](CNode& a_rNode, f32 a_fHeight, u32 a_ui32Clip) {
        m_aSeats.push_back({&a_rNode, a_fHeight, a_ui32Clip, LengthSquaredVector3(a_rNode.GetWorldPosition() - vEye)});
    };
    for (u32 look = 0; look < m_aPieces.size(); ++look)
        for (CNode* pPiece : m_aPieces[look].GetLent())
            if (pPiece->IsInPicture())
                add(*pPiece, m_afBirdHeights[look], 0);
    for (CKHkQ4Bird* pBird : m_FreedBirds.GetLent()) // their nodes are empty, and never in the picture
        add(*pBird->m_pNode, 0.0f, 1);
    const std::size_t room = std::min(m_BirdNodes.m_apItems.size(), m_aSeats.size());
    std::ranges::partial_sort(m_aSeats, m_aSeats.begin() + std::ptrdiff_t(room), {}, &Seat::m_fDistanceSq);
    m_aSeats.resize(room);
}

void CKGrpQ4BirdCage::TakeBirdNode(CAnimatedNode& a_rBird)
{
    a_rBird.SetHidden(true);
    Pages().m_pSceneRoot->AddChild(a_rBird);
    m_BirdNodes.GiveBack(&a_rBird);
}

void CKGrpQ4BirdCage::UpdateBirdNodes(f32 a_fFrameTime)
{
    CollectSeats();
    m_apLeaving.clear();
    for (CAnimatedNode* pBird : m_BirdNodes.GetLent())
    {
        const auto seat =
            std::ranges::find(m_aSeats, pBird->m_pParent, [](const Seat& r) -> CSGBranch* { return r.m_pNode; });
        if (seat == m_aSeats.end())
            m_apLeaving.push_back(pBird);
        else
            m_aSeats.erase(seat);
    }
    for (CAnimatedNode* pBird : m_apLeaving)
        TakeBirdNode(*pBird);
    for (const Seat& rSeat : m_aSeats)
        if (CAnimatedNode* pBird = m_BirdNodes.Lend())
        {
            rSeat.m_pNode->AddChild(*pBird);
            pBird->ResetMatrix();
            pBird->SetPosition({0.0f, rSeat.m_fHeight, 0.0f});
            pBird->SetHidden(false);
            if (const gfx::Clip* pClip = m_pBirdAnims ? m_pBirdAnims->GetEntry(rSeat.m_ui32Clip) : nullptr;
                pClip != pBird->GetAnimation())
                pBird->SetAnimationNow(pClip,
                                       std::fmod(pBird->GetAnimationLocalTime(), pClip ? pClip->m_fDuration : 1.0f));
        }
    for (CAnimatedNode* pBird : m_BirdNodes.GetLent())
        pBird->AdvanceAnimationTime(a_fFrameTime);
}

// --- Effects

static void PlaySoundAt(CKSound* a_pSound, const CKVector3& a_vPlace, f32 a_fSpread)
{
    if (!a_pSound)
        return;
    a_pSound->SetPitch(RandAround(1.0f, a_fSpread));
    a_pSound->SetPosition(a_vPlace);
    a_pSound->m_ui32Flags |= CKSound::k_MultiVoice;
    a_pSound->Play();
}

void CKGrpQ4BirdCage::PlayBreakSound(const CKVector3& a_vPlace) const
{
    PlaySoundAt(GetListItem(m_pSoundList, 0), a_vPlace, m_fBreakSoundSpread);
}

void CKGrpQ4BirdCage::PlayChirp(const CKVector3& a_vPlace) const
{
    PlaySoundAt(GetListItem(m_pSoundList, 1 + std::size_t(RandInt()) % 3), a_vPlace, m_Tuning.m_fChirpPitchSpread);
}

// Away from the blow, or to all sides.
void CKGrpQ4BirdCage::ScatterStraw(const CKVector3& a_vPlace, const CKVector3& a_vDirection) const
{
    if (m_pBreakFx)
        m_pBreakFx->AddTrailParticle(a_vPlace);
    for (u32 i = 0; m_pBurstFx && i < m_ui8BurstCount; ++i)
    {
        const auto spread = [] { return 2.0f * RandSpread(); };
        CKVector3 vWay = a_vDirection == CKVector3{} ? CKVector3{spread(), 1.0f, spread()}
                                                     : CKVector3{a_vDirection.x, 0.5f, a_vDirection.z};
        NormalizeVector3(vWay);
        m_pBurstFx->StartBurst(a_vPlace, vWay * m_fBurstForce);
    }
}

void CKGrpQ4BirdCage::AddFlightTrail(const CKVector3& a_vPlace) const
{
    AddGlint(a_vPlace);
    if (m_pFlightFx)
        m_pFlightFx->AddTrailParticle(a_vPlace);
}

void CKGrpQ4BirdCage::AddGlint(const CKVector3& a_vPlace) const
{
    constexpr u8 k_ui8Room = 64;
    if (!m_apGlints[0])
        return;
    CParticlesNodeFx* pSecond = m_apGlints[1];
    (pSecond && pSecond->m_ui8PointCount < k_ui8Room ? pSecond : m_apGlints[0])->AddTrailParticle(a_vPlace);
}
