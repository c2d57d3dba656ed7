#pragma once

// Where followers walk: points on a circle around each driven hero, beside and behind him, that are worked out anew in
// every frame. A follower keeps his point unless another one is clearly better.

#include "world/CKGroundHit.h"
#include "world/CKPFCellGrid.h"

#include <array>
#include <span>
#include <vector>

class CKGrpHeroBase;
class CKHkHeroBase;
struct CKPFPassability;

struct CKFormationPoint
{
    static constexpr u8 k_ui8Extra = 255; // found beside the circle

    CKVector3 m_vPosition;
    f32 m_fScore = 0.0f; // lower is better
    u8 m_ui8Index = k_ui8Extra;
    bool m_bUsable = false;
    CKGroundHit m_GroundHit;
};

class CKHeroFormation
{
public:
    static constexpr u8 k_ui8NoPoint = 255;

    void Init(u32 a_ui32HeroSlots, u32 a_ui32PointsPerHero);
    void Reset();
    void PlaceFollowers(const CKGrpHeroBase& a_rGroup); // once a frame
    // Null when there is no room.
    const CKFormationPoint* AssignPoint(const CKHkHeroBase& a_rHero);
    // He has got another leader.
    void ReleasePoint(u32 a_ui32Hero) { m_aui8PointOfHero[a_ui32Hero] = k_ui8NoPoint; }

private:
    static constexpr std::size_t k_PlayerCount = 2;

    void PlacePoints(const CKGrpHeroBase& a_rGroup, const CKHkHeroBase& a_rLeader,
                     std::span<CKFormationPoint> a_aPoints);
    void SpreadPoints(const CKGrpHeroBase& a_rGroup, const CKHkHeroBase& a_rLeader,
                      std::span<CKFormationPoint> a_aPoints, bool a_bWanted) const;
    void SearchAround(const CKGrpHeroBase& a_rGroup, const CKHkHeroBase& a_rLeader,
                      std::span<CKFormationPoint> a_aUnusable, u32 a_ui32Missing, const CKPFPassability& a_rAgent);

    std::array<std::vector<CKFormationPoint>, k_PlayerCount> m_aPoints;
    std::vector<u8> m_aui8PointOfHero;
    std::vector<CKPFCell> m_aBlocked; // during a search
    CKVector3 m_vLastCameraForward;
};
