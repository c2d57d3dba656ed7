#include "levelobjects/collectibles/CKHkQ4BirdCage.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "levelobjects/collectibles/CKHkQ4BirdZone.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKSrvBeacon.h"
#include "world/CKSrvCollision.h"
#include "world/CKSrvPathFinding.h"
#include "world/CKVolumeMask.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkQ4BirdCage> s_Descriptor;

void CKHkQ4BirdCage::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pCollisionMesh);
}

CKGrpQ4BirdCage* CKHkQ4BirdCage::GetCages() const
{
    return CastTo<CKGrpQ4BirdCage>(m_pGroup);
}

f32 CKHkQ4BirdCage::GetPieceHeight() const
{
    return GetCages()->m_afPieceHeights[m_ui32Look];
}

f32 CKHkQ4BirdCage::GetBirdHeight() const
{
    return GetCages()->m_afBirdHeights[m_ui32Look];
}

// Heroes aim at the bird that is level with them.
i32 CKHkQ4BirdCage::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MsgCanBeTargeted)
    {
        auto* pCount = a_rPayload.GetRecord<CKAimCount>();
        if (pCount)
            pCount->m_ui8Count = 1;
        return pCount ? k_Handled : k_BadPayload;
    }
    if (a_ui16Message != k_MsgGetTargetPoint)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    auto* pRequest = a_rPayload.GetRecord<CKAimRequest>();
    if (!pRequest)
        return k_BadPayload;
    pRequest->m_vPoint = m_vPosition;
    const auto* pHero = CastTo<CKHeroAccess>(pRequest->m_pAsker);
    if (!pHero || m_ui32PieceCount == 0)
        return k_Handled;
    const f32 level = (pHero->GetPosition().y - m_vPosition.y - GetBirdHeight()) / GetPieceHeight();
    const f32 piece = std::clamp(std::round(level), 0.0f, f32(m_ui32PieceCount - 1));
    pRequest->m_vPoint = GetPlace(piece * GetPieceHeight() + GetBirdHeight());
    return k_Handled;
}

bool CKHkQ4BirdCage::IsReleasable() const
{
    constexpr f32 k_fNear = 1.0f;
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    return !pHeroes || std::ranges::none_of(pHeroes->GetAllHeroes(), [&](const CKHeroAccess* a_pHero)
                                            { return DistanceXZ(a_pHero->GetPosition(), m_vPosition) < k_fNear; });
}

// --- The stack

void CKHkQ4BirdCage::OnBirth()
{
    if (m_Beacon.IsNone() || !GetCages())
        return;
    Super::OnBirth();
    m_bDropping = false;
    Build();
}

void CKHkQ4BirdCage::OnDeath()
{
    Super::OnDeath();
    for (; m_ui32PieceCount > 0; --m_ui32PieceCount)
        GiveBack(m_aPieces[m_ui32PieceCount - 1]);
    if (!m_pCollisionMesh)
        return;
    m_pCollisionMesh->SetEnabled(false);
    m_pCollisionMesh->Follow(nullptr);
}

// When too few pieces are idle it stays empty, and is asked again in the next frame.
void CKHkQ4BirdCage::Build()
{
    CKGrpQ4BirdCage& rCages = *GetCages();
    const CKSrvBeacon& rBeacons = *Pages().m_pSrvBeacon;
    const auto place = rBeacons.FindPlace(m_Beacon);
    const CKHkQ4BirdZone* pZone = place ? rCages.GetZone(rCages.GetZoneOf(place->m_ui8Value)) : nullptr;
    const u32 ui32Birds = std::min(rBeacons.GetState(m_Beacon), k_ui32MostPieces);
    if (!pZone || ui32Birds == 0)
        return;
    m_vPosition = place->m_vPosition;
    m_vHeading = place->m_vDirection;
    m_ui32Zone = rCages.GetZoneOf(place->m_ui8Value);
    m_ui32Look = pZone->GetLook();
    auto& rPieces = rCages.m_aPieces[m_ui32Look];
    if (rPieces.m_ui32Idle < ui32Birds || rCages.m_Volumes.m_ui32Idle < ui32Birds)
        return;
    m_ui32PieceCount = ui32Birds;
    for (u32 i = 0; i < ui32Birds; ++i)
    {
        m_aPieces[i] = {rPieces.Lend(), rCages.m_Volumes.Lend()};
        m_aPieces[i].m_pVolume->m_pOwner = this;
        m_aPieces[i].m_pNode->SetHidden(false);
        Place(m_aPieces[i], f32(i) * GetPieceHeight());
    }
    SetVolumesEnabled(true);
    FitMesh();
    m_fChirpTimer = std::lerp(rCages.m_Tuning.m_fShortestSilence, rCages.m_Tuning.m_fLongestSilence, RandFraction());
}

void CKHkQ4BirdCage::Place(Piece& a_rPiece, f32 a_fHeight) const
{
    CKMatrix place;
    MakeFrameFromAt(place, m_vHeading, k_vWorldUp);
    SetMatrixPosition(place, GetPlace(a_fHeight));
    a_rPiece.m_pNode->SetModellingMatrix(place);
    SetMatrixPosition(place, GetPlace(a_fHeight + GetBirdHeight()));
    a_rPiece.m_pVolume->SetModellingMatrix(place);
}

void CKHkQ4BirdCage::SetVolumesEnabled(bool a_bOn) const
{
    CKSrvCollision& rCollision = *Pages().m_pSrvCollision;
    for (u32 i = 0; i < m_ui32PieceCount; ++i)
        if (a_bOn)
            rCollision.EnableTargetVolume(m_aPieces[i].m_pVolume);
        else
            rCollision.DisableTargetVolume(m_aPieces[i].m_pVolume);
}

// It lies on the highest piece, and its walls reach down to the foot of the stack.
void CKHkQ4BirdCage::FitMesh() const
{
    if (!m_pCollisionMesh)
        return;
    if (m_ui32PieceCount > 0)
        m_pCollisionMesh->SetWallExtents(-f32(m_ui32PieceCount) * GetPieceHeight());
    m_pCollisionMesh->Follow(m_ui32PieceCount > 0 ? m_aPieces[m_ui32PieceCount - 1].m_pNode : nullptr);
    m_pCollisionMesh->SetEnabled(m_ui32PieceCount > 0);
}

void CKHkQ4BirdCage::GiveBack(const Piece& a_rPiece) const
{
    CKGrpQ4BirdCage& rCages = *GetCages();
    Pages().m_pSrvCollision->DisableTargetVolume(a_rPiece.m_pVolume);
    a_rPiece.m_pNode->SetHidden(true);
    rCages.m_aPieces[m_ui32Look].GiveBack(a_rPiece.m_pNode);
    rCages.m_Volumes.GiveBack(a_rPiece.m_pVolume);
}

// --- Every frame

void CKHkQ4BirdCage::Update(const CKTimer& a_rTimer)
{
    if (m_Beacon.IsNone() || !GetCages())
        return;
    if (Pages().m_pSrvBeacon->GetState(m_Beacon) == 0)
        return GetCages()->ReleaseMember(*this);
    if (m_ui32PieceCount == 0)
        Build();
    if (m_bDropping)
        DropPieces(a_rTimer.FrameTime());
    else
        FeelBlows();
    if (m_ui32PieceCount > 0)
        Chirp(a_rTimer.FrameTime());
}

// One piece a blow: its contacts are those of pieces that have moved on since.
void CKHkQ4BirdCage::FeelBlows()
{
    for (u32 i = 0; i < m_ui32PieceCount; ++i)
    {
        const CKBoundingVolumeBase* pVolume = m_aPieces[i].m_pVolume;
        for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(pVolume))
        {
            constexpr u16 k_ui16Blow = VolumeMask::k_Strikes | VolumeMask::k_Presses | VolumeMask::k_Touches;
            const u16 ui16Mask = pContact->GetOther(pVolume)->m_ui16VolumeMask;
            if (pContact->IsActive() && ui16Mask & k_ui16Blow && ui16Mask & VolumeMask::k_Attacks)
                return BreakPiece(i, pContact->GetNormalFor(pVolume));
        }
    }
}

void CKHkQ4BirdCage::BreakPiece(u32 a_ui32Piece, const CKVector3& a_vDirection)
{
    CKGrpQ4BirdCage& rCages = *GetCages();
    const Piece broken = m_aPieces[a_ui32Piece];
    const CKVector3 vBird = broken.m_pVolume->GetPosition();
    rCages.ScatterStraw(vBird, a_vDirection);
    rCages.PlayBreakSound(vBird);
    GiveBack(broken);
    std::copy(m_aPieces.begin() + a_ui32Piece + 1, m_aPieces.begin() + m_ui32PieceCount,
              m_aPieces.begin() + a_ui32Piece);
    --m_ui32PieceCount;
    FitMesh();
    SetVolumesEnabled(false);
    m_bDropping = true;
    StoreCount();
    rCages.ReleaseBird(m_ui32Zone, vBird);
}

void CKHkQ4BirdCage::StoreCount()
{
    CKGrpQ4BirdCage& rCages = *GetCages();
    Pages().m_pSrvBeacon->SetState(m_Beacon, m_ui32PieceCount);
    CKQ4GameBirdZone* pRecord = rCages.GetZone(m_ui32Zone)->FindRecord();
    if (u8* pui8Birds = pRecord ? pRecord->FindBirdsAt(m_Beacon) : nullptr)
        *pui8Birds = u8(m_ui32PieceCount);
    if (m_ui32PieceCount > 0)
        return;
    CKPFPosition position = {m_vPosition};
    Pages().m_pSrvPathFinding->BlockCellAt(position, false);
    rCages.RefreshSectorBeacons(); // another cage may stand in the same cell
}

// Nobody strikes them until all have come to rest.
void CKHkQ4BirdCage::DropPieces(f32 a_fFrameTime)
{
    m_bDropping = false;
    for (u32 i = 0; i < m_ui32PieceCount; ++i)
    {
        const f32 rest = f32(i) * GetPieceHeight();
        const f32 height = m_aPieces[i].m_pNode->GetPosition().y - m_vPosition.y;
        const f32 next = std::max(height - a_fFrameTime * GetCages()->m_fPieceFallSpeed, rest);
        m_bDropping |= next > rest;
        Place(m_aPieces[i], next);
    }
    if (!m_bDropping)
        SetVolumesEnabled(true);
}

// The nearer somebody is, the more often.
void CKHkQ4BirdCage::Chirp(f32 a_fFrameTime)
{
    const CKGrpQ4BirdCage& rCages = *GetCages();
    const CKBirdTuning& rTuning = rCages.m_Tuning;
    for (u32 i = 0; i < m_ui32PieceCount; ++i)
        rCages.AddGlint(m_aPieces[i].m_pVolume->GetPosition());
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    f32 distance = rTuning.m_fChirpDistance;
    if (pHeroes)
        for (const CKHeroAccess* pHero : pHeroes->GetControlledHeroes())
            distance = std::min(distance, DistanceVector3(pHero->GetPosition(), m_vPosition));
    if (distance >= rTuning.m_fChirpDistance)
        return;
    m_fChirpTimer -= a_fFrameTime;
    if (m_fChirpTimer > 0.0f)
        return;
    m_fChirpTimer = std::lerp(rTuning.m_fShortestSilence, rTuning.m_fLongestSilence,
                              RandFraction() + distance / rTuning.m_fChirpDistance);
    rCages.PlayChirp(m_vPosition);
}
