// What is left of the castle: its outer wall behind the terraces, a chapel, and the court with the keep.

#include "sample/levels/hill/Hill.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/Ruins.h"

#include <tuple>

namespace
{
class Castle
{
public:
    explicit Castle(Workshop& a_rShop) : m_rShop(a_rShop) {}

    void AddOuterWall();
    void AddChapel();
    void AddCourt();
    void AddLookout();

private:
    void PutWall(const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fHeight = k_fRampartHeight)
    {
        m_rStage.Put(MakeRampart(a_vFrom, a_vTo, a_fHeight, m_Dice));
    }

    Workshop& m_rShop;
    Stage& m_rStage = m_rShop.m_Stage;
    Dice m_Dice{102};
};

// Behind the two upper terraces, where the hill looks as if one could walk up. It stays level over the gap.
void Castle::AddOuterWall()
{
    constexpr f32 k_fWall = Hill::k_fInner + 0.2f, k_fLevel = 0.0f; // from this x on
    constexpr f32 k_fRampBack = Hill::k_fRampZ + Hill::k_fRampHalfWidth;
    PutWall({k_fWall, Hill::k_fStore, k_fWall}, {k_fLevel, Hill::k_fChapel, k_fWall});
    PutWall({k_fLevel, Hill::k_fChapel, k_fWall}, {-k_fWall, Hill::k_fChapel, k_fWall});
    PutWall({-k_fWall, Hill::k_fChapel, k_fWall}, {-k_fWall, Hill::k_fChapel, k_fRampBack + 1.5f});
    for (const Place& rFoot : {Place{{k_fWall, 0, k_fWall}}, {{-k_fWall, 0, k_fWall}}})
    {
        Model tower = MakeWatchtower(k_fRampartHeight + 3.0f, m_Dice);
        m_rStage.Put(GiveWay(std::move(tower)), rFoot); // two who fight before it are seen from behind it
    }
    m_rStage.Put(MakeWatchtower(k_fRampartHeight + 1.5f, m_Dice), Place{{-k_fWall, 0, k_fRampBack + 1.8f}}, 0.8f);
    m_rStage.Put(GiveWay(MakeRampart({-k_fWall + 0.5f, 16.5f, k_fRampBack + 0.9f},
                                     {-Hill::k_fCourtSize - 1.0f, Hill::k_fCourt, k_fRampBack + 0.9f}, 1.6f, m_Dice)));
}

void Castle::AddChapel()
{
    Dice dice(112); // leave the walls with windows standing
    const Place chapel = m_rStage.Put(MakeChapelRuin({12.0f, 4.2f}, dice), Place{{-31.3f, 0, 14.0f}, -90.0f});
    m_rStage.m_Ground.AddPatch(
        {.m_Place = chapel, .m_vSize = {11.0f, 4.6f}, .m_Tint = Rgb(0xC4BCB0), .m_fRounding = 0.5f, .m_bPaved = true});
}

// Walls on three sides, with a gateway at the head of the ramp.
void Castle::AddCourt()
{
    constexpr f32 k_fWall = Hill::k_fCourtSize + 0.8f, k_fHigh = 5.0f, k_fPaving = 2.0f * Hill::k_fCourtSize;
    constexpr f32 k_fGateBack = Hill::k_fRampZ + Hill::k_fRampHalfWidth + 0.8f;
    const auto getCorner = [](f32 a_fX, f32 a_fZ) { return CKVector3{a_fX, Hill::k_fCourt, a_fZ}; };
    m_rStage.m_Ground.AddPatch({.m_Place = m_rStage.m_Land.Drop(Place()),
                                .m_vSize = {k_fPaving, k_fPaving},
                                .m_Tint = Rgb(0xC4BCB0),
                                .m_fRounding = 1.0f,
                                .m_bPaved = true});
    PutWall(getCorner(k_fWall, -k_fWall), getCorner(k_fWall, k_fWall), k_fHigh);
    PutWall(getCorner(k_fWall, k_fWall), getCorner(-k_fWall, k_fWall), k_fHigh);
    // Two who fight by the gateway are seen from the ramp. So it is lower there, but nobody gets over it.
    constexpr f32 k_fLow = 3.2f, k_fLowFrom = 4.5f;
    Dice dice(141);
    for (const auto& [from, to, height] : {std::tuple(k_fWall, k_fLowFrom, k_fHigh), {k_fLowFrom, k_fGateBack, k_fLow}})
        m_rStage.Put(GiveWay(MakeRampart(getCorner(-k_fWall, from), getCorner(-k_fWall, to), height, dice)));
    for (const CKVector2& v : {CKVector2{k_fWall, k_fWall}, {-k_fWall, k_fWall}, {k_fWall + 0.8f, -k_fWall}})
        m_rStage.Put(MakeWatchtower(k_fHigh + 2.5f, m_Dice), Place{{v.x, 0, v.y}});
    Model turret = MakeWatchtower(k_fHigh, m_Dice);
    turret.m_aSolids.front().m_bGivesWay = true; // who fights beside it, with his friend farther in
    m_rStage.Put(turret, Place{{-k_fWall, 0, k_fGateBack + 0.4f}}, 0.52f);
    m_rStage.Put(MakeKeep(m_Dice), Place{k_vKeep, 180.0f});
    // Right at the wall, or with room for somebody behind them.
    for (const CKVector3& v : {CKVector3{-11.2f, 0, 12.7f}, {-10.1f, 0, 12.7f}, {11.8f, 0, 3.0f}, {-7.0f, 0, 12.0f}})
        m_rStage.Put(MakeBarrel(), Place{v});
    m_rStage.Put(MakeCrates(), Place{{11.2f, 0, 10.8f}, 20.0f});
    for (const f32 x : {-8.5f, 8.5f})
        PutLamp(m_rStage, Place{{x, 0, 2.0f}, 180.0f});
}

// The court's front edge, high above where the way began.
void Castle::AddLookout()
{
    constexpr f32 k_fFence = Hill::k_fCourtSize + 0.3f;
    const CKVector3 avFence[] = {{k_fFence, 0, -k_fFence}, {-k_fFence, 0, -k_fFence}};
    PutFence(m_rStage, avFence);
}
} // namespace

void AddCastle(Workshop& a_rShop)
{
    Castle castle(a_rShop);
    castle.AddOuterWall();
    castle.AddChapel();
    castle.AddCourt();
    castle.AddLookout();
}
