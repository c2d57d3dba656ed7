// A ball on its way, at any frame rate.

#include "mechanisms/CKHkHeroBall.h"
#include "mechanisms/CKHkPlatform.h"
#include "render/CKDynamicBoundingSphere.h"
#include "tests/mechanisms/MecaMeadow.h"
#include "world/CKVolumeMask.h"

#include <array>

namespace
{
using Ball = CKHkHeroBall;
constexpr std::array k_afFrameRates = {15.0f, 30.0f, 60.0f, 144.0f};

class BallBox : public MecaMeadow
{
public:
    Ball& AddBall(const CKVector3& a_vPlace)
    {
        auto& rBall = Add<Ball>(a_vPlace);
        rBall.m_v3SpawnPoint = a_vPlace;
        rBall.m_ui32Flags |= Ball::k_Rolls | Ball::k_InPlayAtFirst;
        auto* pVolume = m_Draft.New<CKDynamicBoundingSphere>();
        pVolume->m_ui8VolumeFlags = CKBoundingVolumeBase::k_Moving | CKBoundingVolumeBase::k_Swept;
        pVolume->m_ui8VolumeKind = VolumeKind::k_Thing;
        pVolume->m_ui16VolumeMask = VolumeMask::k_Solid;
        pVolume->m_pOwner = &rBall;
        rBall.m_pNode->AddChild(*pVolume);
        rBall.m_pVolume = pVolume;
        Count(rBall.m_evSunk);
        Count(rBall.m_evPopped);
        return rBall;
    }
    // Its top rises by so much along z; its sides are walls.
    CDynamicGround& AddBlock(const CKVector3& a_vFoot, const CKVector3& a_vSize, f32 a_fRise = 0.0f)
    {
        CDynamicGround& rBlock = AddTop(AddNode(a_vFoot), 1.0f, a_vSize.y);
        const f32 x = a_vSize.x * 0.5f, z = a_vSize.z * 0.5f, low = a_vSize.y, high = low + a_fRise;
        rBlock.m_aVertices = {{-x, low, -z}, {x, low, -z}, {x, high, z}, {-x, high, z}};
        rBlock.m_aEdges = {{0, 1, -low, -low}, {1, 2, -low, -high}, {2, 3, -high, -high}, {3, 0, -high, -low}};
        rBlock.BuildIndex();
        return rBlock;
    }
    Ball& FindBall(f32 a_fX) // by where it begins
    {
        u32 i = 0;
        while (std::abs(Get<Ball>(i).m_v3SpawnPoint.x - a_fX) > 0.1f)
            ++i;
        return Get<Ball>(i);
    }
};

TEST(HeroBall, ComesToTheSamePlaceAtAnyFrameRate)
{
    constexpr f32 k_fStart = -12.0f;
    struct Lane // along z
    {
        const char* m_szName;
        CKVector3 m_vVelocity;
        void (*m_pBuild)(BallBox&, f32 a_fX);
        CKVector3 m_vEnd; // from its start
    };
    const Lane k_aLanes[] = {
        {"free", {0, 0, 6}, [](BallBox&, f32) {}, {0, 0, 7.2f}},
        {"kerb",
         {0, 0, 6},
         [](BallBox& b, f32 x) {
             b.AddBlock({x, 0, -8}, {3, 0.2f, 1});
         },
         {0, 0, 8.0f}},
        {"block",
         {0, 0, 6},
         [](BallBox& b, f32 x) {
             b.AddBlock({x, 0, -8}, {3, 1.0f, 1});
         },
         {0, 0, 1.1f}},
        {"corner",
         {1.5f, 0, 5},
         [](BallBox& b, f32 x)
         {
             b.AddBlock({x, 0, -8}, {3, 1.0f, 1});
             b.AddBlock({x + 1.5f, 0, -11}, {0.4f, 1.0f, 5});
         },
         {0.4f, 0, 1.8f}},
        {"ramp",
         {0, 0, 5},
         [](BallBox& b, f32 x) {
             b.AddBlock({x, 0, -7}, {3, 0.001f, 6}, 2.0f);
         },
         {0, 0, -0.4f}},
        {"shot",
         {0, 6, 8},
         [](BallBox& b, f32 x) {
             b.AddBlock({x, 0, -4}, {3, 1.0f, 1});
         },
         {0, 0, 0.5f}},
        {"platform",
         {},
         [](BallBox& b, f32 x)
         {
             auto& rPlatform = b.Add<CKHkPlatform>({x, 0, k_fStart});
             rPlatform.m_apMeshes = {&b.AddTop(*rPlatform.m_pNode, 2.0f, 0.5f)};
             rPlatform.m_vStart = {x, 0, k_fStart};
             rPlatform.m_vTravel = {0, 0, 6};
             rPlatform.m_fLength = 6.0f;
             rPlatform.SetModes(CKHkPlatform::Mode::ToEnd, CKHkPlatform::Mode::ToEnd);
         },
         {0, 0, 6.0f}},
    };
    for (const f32 rate : k_afFrameRates)
    {
        BallBox box;
        const auto getX = [&](u32 a_ui32Lane) { return -15.0f + 4.5f * f32(a_ui32Lane); };
        for (u32 i = 0; i < std::size(k_aLanes); ++i)
        {
            box.AddBall({getX(i), 0.0f, k_fStart});
            k_aLanes[i].m_pBuild(box, getX(i));
        }
        box.Open(rate);
        box.GetHero().PlaceAt({0, 0, 18}, {0, 0, 1});
        for (u32 i = 0; i < std::size(k_aLanes); ++i)
            if (k_aLanes[i].m_vVelocity != CKVector3())
                box.FindBall(getX(i)).AddImpulse(k_aLanes[i].m_vVelocity);
        box.Wait(8.0f);
        for (u32 i = 0; i < std::size(k_aLanes); ++i)
        {
            const CKVector3 v = box.FindBall(getX(i)).GetPosition() - CKVector3{getX(i), 0, k_fStart};
            EXPECT_LT(DistanceXZ(v, k_aLanes[i].m_vEnd), 0.35f)
                << k_aLanes[i].m_szName << " at " << rate << ": " << v.x << ", " << v.z;
            EXPECT_TRUE(box.FindBall(getX(i)).IsInPlay());
        }
    }
}
} // namespace
