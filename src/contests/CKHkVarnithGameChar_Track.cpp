// The track that comes along, and what lies on it.

#include "contests/CKHkChar.h"
#include "contests/CKHkVarnithGameChar.h"
#include "fx/Chance.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "render/CNode.h"
#include "render/NodeAlpha.h"
#include "world/CCollisionMeshBase.h"

#include <algorithm>
#include <cmath>

static constexpr f32 k_fOpaque = 255.0f;

// --- Pieces

CNode* CKHkVarnithGameChar::GetPiece(std::size_t a_Slot) const
{
    return GetListItem(m_aSlots[a_Slot].m_apNodes, m_aui32Variants[a_Slot]);
}

void CKHkVarnithGameChar::ShowPiece(std::size_t a_Slot, bool a_bOn)
{
    if (CNode* pPiece = GetPiece(a_Slot))
        pPiece->SetHidden(!a_bOn);
    if (CCollisionMeshBase* pMesh = GetListItem(m_aSlots[a_Slot].m_apMeshes, m_aui32Variants[a_Slot]); pMesh && a_bOn)
        pMesh->SetEnabled(true);
}

// One behind the other, also where one is missing.
void CKHkVarnithGameChar::PlacePieces()
{
    for (std::size_t i = 0; i < k_PieceCount; ++i)
        if (CNode* pPiece = GetPiece((m_Head + i) % k_PieceCount))
            pPiece->SetPosition(m_vStart + CKVector3{0, 0, m_fHead + k_fPieceLength * f32(i)});
}

void CKHkVarnithGameChar::ResetTrack()
{
    m_Head = 0;
    m_fHead = 0.0f;
    m_ui32Position = 0;
    for (const Slot& rSlot : m_aSlots)
    {
        for (CNode* pPiece : rSlot.m_apNodes)
            if (pPiece)
                pPiece->SetHidden(true);
        for (CCollisionMeshBase* pMesh : rSlot.m_apMeshes)
            if (pMesh)
                pMesh->SetEnabled(false);
    }
    for (std::size_t slot = 0; slot < k_PieceCount; ++slot)
    {
        m_aui32Variants[slot] = slot < m_aui32Sequence.size() ? m_aui32Sequence[slot] : u32(slot);
        ShowPiece(slot, true);
    }
    PlacePieces();
}

// Round and round.
u32 CKHkVarnithGameChar::FollowSequence(u32 a_ui32Position) const
{
    return a_ui32Position >= m_ui32LoopEnd && m_ui32LoopStart < m_ui32LoopEnd
               ? a_ui32Position + m_ui32LoopStart - m_ui32LoopEnd - (m_ui32LoopStart > 0 ? 1 : 0)
               : a_ui32Position;
}

// The nearest one becomes the farthest.
void CKHkVarnithGameChar::Scroll(f32 a_fSeconds)
{
    if (m_eShot == Shot::Closing)
        return;
    m_fHead -= a_fSeconds * m_fScrollSpeed;
    const f32 behind = k_fPieceLength + (m_eShot == Shot::Wreck ? m_fWreckMargin : 0.0f);
    if (m_fHead < -behind && m_ui32Position + k_PieceCount < m_aui32Sequence.size())
    {
        ShowPiece(m_Head, false);
        const u32 next = FollowSequence(m_ui32Position + k_PieceCount);
        m_aui32Variants[m_Head] = next < m_aui32Sequence.size() ? m_aui32Sequence[next] : 0;
        ShowPiece(m_Head, true);
        m_Head = (m_Head + 1) % k_PieceCount;
        m_fHead += k_fPieceLength;
        m_ui32Position = FollowSequence(m_ui32Position + 1);
    }
    PlacePieces();
}

// --- Things on it

static CNode* GetMainNode(const CKHkCrumblyZone& a_rObject)
{
    return a_rObject.m_pIntactNode ? a_rObject.m_pIntactNode : a_rObject.m_pNode;
}

CKVector3 CKHkVarnithGameChar::GetObjectPoint(u32 a_ui32Object) const
{
    const CKHkCrumblyZone* pObject = m_apObjects[a_ui32Object];
    const CNode* pNode = pObject ? GetMainNode(*pObject) : nullptr;
    return pNode ? pNode->GetPosition() : CKVector3{0, 0, -1000.0f};
}

void CKHkVarnithGameChar::PlaceObject(u32 a_ui32Object, const CKVector3& a_vPoint) const
{
    if (const CKHkCrumblyZone* pObject = m_apObjects[a_ui32Object])
        for (CNode* pNode : {GetMainNode(*pObject), pObject->m_pCrumbledNode})
            if (pNode)
                pNode->SetPosition(a_vPoint);
}

void CKHkVarnithGameChar::UpdateObjects(const CKContestTime& a_rTime)
{
    const bool bVault = IsComplete() && (m_apChariots[0]->IsVaulting() || m_apChariots[1]->IsVaulting());
    if (bVault)
    {
        ClearObjects(false);
        ClearPrompts();
    }
    else if (!m_bStopped)
    {
        Collide(a_rTime.m_ui32Sixtieths);
        for (u32 i = 0; i < a_rTime.m_ui32Sixtieths && !m_bStopped; ++i)
            if (m_fLastSpawn + std::lerp(m_fShortestPause, m_fLongestPause, RandFraction()) < m_fTime)
                Spawn();
    }
    if (!m_bStopped && !bVault)
        UpdatePrompts(a_rTime.m_fGame);
    MoveObjects(a_rTime.m_fGame);
}

void CKHkVarnithGameChar::Collide(u32 a_ui32Sixtieths)
{
    for (std::size_t i = m_aui32Active.size(); i-- > 0;)
    {
        const u32 object = m_aui32Active[i];
        Object& rState = m_aObjects[object];
        if (CKHkCrumblyZone* pObject = m_apObjects[object];
            pObject && pObject->m_ui16RaceUse != k_Scenery && rState.m_fAlpha == k_fOpaque && IsComplete())
            for (CKHkChar* pChariot : m_apChariots)
                Meet(*pObject, object, *pChariot, a_ui32Sixtieths);
        if (GetObjectPoint(object).z >= m_vStart.z - k_fPieceLength)
            continue;
        rState.m_fWantedAlpha = 0.0f;
        m_aui32Active.erase(m_aui32Active.begin() + std::ptrdiff_t(i));
    }
}

// An obstacle hurts as long as it touches, whatever the frame rate.
void CKHkVarnithGameChar::Meet(CKHkCrumblyZone& a_rObject, u32 a_ui32Object, CKHkChar& a_rChariot, u32 a_ui32Sixtieths)
{
    constexpr f32 k_fHalfPony = 1.0f;
    const CKVector3 vObject = GetObjectPoint(a_ui32Object), vChariot = a_rChariot.GetPoint();
    if (vObject.z <= vChariot.z || vObject.z >= vChariot.z + m_fObjectLength ||
        std::abs(vObject.x - vChariot.x) >= m_fObstacleHalfWidth + k_fHalfPony)
        return;
    if (a_rObject.m_ui16RaceUse == k_Item)
    {
        m_aObjects[a_ui32Object] = {};
        TakeItem(vObject);
        return a_rObject.CrumbleFrom(vChariot, false);
    }
    for (u32 i = 0; i < a_ui32Sixtieths; ++i)
    {
        a_rChariot.Damage(CKHkChar::k_ByObstacle);
        a_rObject.CrumbleFrom(vChariot, false);
    }
    if (a_ui32Sixtieths > 0)
        a_rChariot.Bump(vObject.x >= vChariot.x ? 1.0f : -1.0f);
}

void CKHkVarnithGameChar::TakeItem(const CKVector3& a_vPoint)
{
    const u32 prompt = u32(RandInt()) * k_PromptCount / (k_i32RandMax + 1);
    Shake(k_ItemQuake);
    if (m_aPrompts[prompt].m_eState != PromptState::None)
        return;
    if (prompt == k_Basket)
        m_fBasketAlpha = m_fWantedBasketAlpha = k_fOpaque;
    PlayRaceSound(k_FirstItem + prompt, a_vPoint);
    SetPromptState(prompt, PromptState::Flies, &a_vPoint);
    m_aPrompts[prompt].m_fTime = 0.0f;
}

void CKHkVarnithGameChar::Spawn()
{
    constexpr f32 k_fFarAway = 180.0f;
    if (m_apObjects.empty())
        return;
    const u32 object = u32(RandInt()) * u32(m_apObjects.size()) / (k_i32RandMax + 1);
    if (!m_apObjects[object] || std::ranges::find(m_aui32Active, object) != m_aui32Active.end())
        return;
    m_apObjects[object]->Rearm();
    PlaceObject(object, {m_vStart.x + DrawLane(m_apObjects[object]->m_ui16RaceUse == k_Obstacle), m_vStart.y,
                         m_vStart.z + k_fFarAway});
    m_aui32Active.push_back(object);
    m_aObjects[object] = {k_fOpaque, k_fOpaque};
    m_fLastSpawn = m_fTime;
}

// An obstacle leaves no gap at the edge that is too narrow for a cart.
f32 CKHkVarnithGameChar::DrawLane(bool a_bObstacle) const
{
    constexpr f32 k_fNearEdge = 3.8f, k_fShift = 3.2f;
    if (RandPercent(m_ui8CentreChance))
        return m_fCentreOffset + m_fCentreSpread * RandSpread();
    const f32 side = RandChance(0.5f) ? -1.0f : 1.0f;
    f32 aside = m_fSideOffset + m_fSideSpread * RandSpread();
    if (a_bObstacle && aside > k_fNearEdge - m_fObstacleHalfWidth)
    {
        aside = k_fHalfTrack - m_fObstacleHalfWidth;
        if (RandPercent(m_ui8EdgeShiftChance))
            aside -= k_fShift;
    }
    return side * aside;
}

// They fade as fast as ever while the game is slow.
void CKHkVarnithGameChar::MoveObjects(f32 a_fSeconds)
{
    const bool bSlow = m_eShot == Shot::Counter || m_eShot == Shot::Wreck;
    const f32 fade = a_fSeconds * m_fFadeRate / (bSlow ? std::max(m_fSlowMotion, 0.05f) : 1.0f);
    for (u32 i = 0; i < m_apObjects.size(); ++i)
    {
        CKHkCrumblyZone* pObject = m_apObjects[i];
        if (!pObject)
            continue;
        PlaceObject(i, GetObjectPoint(i) - CKVector3{0, 0, a_fSeconds * m_fScrollSpeed});
        Object& rState = m_aObjects[i];
        const u8 ui8Alpha = u8(rState.m_fAlpha);
        CNode* const pRemains = pObject->m_ui16RaceUse == k_Scenery ? pObject->m_pCrumbledNode : nullptr;
        for (CNode* pNode : {pObject->m_pIntactNode, pRemains}) // what is left of all others stays
        {
            SetChildrenAlpha(pNode, ui8Alpha);
            if (pNode && ui8Alpha == 0)
                pNode->SetHidden(true); // with all that hangs from it
        }
        rState.m_fAlpha = std::max(rState.m_fAlpha - fade, rState.m_fWantedAlpha);
    }
}

void CKHkVarnithGameChar::ClearObjects(bool a_bReposition)
{
    constexpr CKVector3 k_vFarAway = {0, 0, 180.0f};
    for (u32 i = 0; i < m_apObjects.size(); ++i)
    {
        if (a_bReposition)
        {
            PlaceObject(i, m_vStart + k_vFarAway);
            if (m_apObjects[i] && m_apObjects[i]->m_pCrumbledNode)
                m_apObjects[i]->m_pCrumbledNode->SetHidden(true);
        }
        if (a_bReposition || (m_apObjects[i] && m_apObjects[i]->m_ui16RaceUse == k_Item))
            m_aObjects[i].m_fAlpha = 0.0f;
        m_aObjects[i].m_fWantedAlpha = 0.0f;
    }
    m_aui32Active.clear();
}

// --- What somebody wants to know of them

template <class Function>
void CKHkVarnithGameChar::ForObjects(Use a_eUse, Function a_Function) const
{
    for (const u32 object : m_aui32Active)
        if (m_apObjects[object] && m_apObjects[object]->m_ui16RaceUse == a_eUse)
            a_Function(GetObjectPoint(object));
}

bool CKHkVarnithGameChar::FindObstacle(const CKVector3& a_vPoint, Search a_eSearch, CKVector3& a_rvFound,
                                       f32 a_fView) const
{
    constexpr f32 k_fHalfCart = 1.0f;
    bool bFound = false;
    ForObjects(k_Obstacle,
               [&](const CKVector3& a_vObstacle)
               {
                   const f32 half = 0.5f * m_fObjectLength;
                   const bool bThere = a_eSearch == Search::Beside
                                           ? !bFound && std::abs(a_vPoint.z + half - a_vObstacle.z) < half
                                           : a_vObstacle.z > a_vPoint.z && a_vObstacle.z < m_vStart.z + a_fView &&
                                                 (!bFound || a_vObstacle.z < a_rvFound.z);
                   if (!bThere || std::abs(a_vObstacle.x - a_vPoint.x) >= m_fObstacleHalfWidth + k_fHalfCart)
                       return;
                   a_rvFound = a_vObstacle;
                   bFound = true;
               });
    return bFound;
}

bool CKHkVarnithGameChar::IsObstacleBetween(const CKVector3& a_vPoint, f32 a_fToX) const
{
    constexpr f32 k_fView = 30.0f, k_fHalfCart = 1.0f;
    const f32 from = a_vPoint.x + (a_vPoint.x < a_fToX ? -k_fHalfCart : k_fHalfCart);
    bool bFound = false;
    ForObjects(k_Obstacle,
               [&](const CKVector3& a_vObstacle)
               {
                   bFound = bFound || (a_vObstacle.z < m_vStart.z + k_fView && a_vObstacle.x > std::min(from, a_fToX) &&
                                       a_vObstacle.x < std::max(from, a_fToX));
               });
    return bFound;
}

bool CKHkVarnithGameChar::FindItem(const CKVector3& a_vPoint, f32 a_fZ, CKVector3& a_rvFound) const
{
    constexpr f32 k_fNear = 1.0f;
    bool bFound = false;
    ForObjects(k_Item,
               [&](const CKVector3& a_vItem)
               {
                   if (bFound || std::abs(a_vItem.x - a_vPoint.x) <= m_fObstacleHalfWidth ||
                       std::abs(a_vItem.z - a_fZ) >= k_fNear)
                       return;
                   a_rvFound = a_vItem;
                   bFound = true;
               });
    return bFound;
}

bool CKHkVarnithGameChar::IsItemAhead(f32 a_fNearest, f32 a_fFarthest) const
{
    bool bFound = false;
    ForObjects(k_Item,
               [&](const CKVector3& a_vItem)
               {
                   const f32 ahead = a_vItem.z - m_vStart.z;
                   bFound = bFound || (ahead > a_fNearest && ahead < a_fFarthest);
               });
    return bFound;
}
