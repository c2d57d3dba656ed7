#include "fx/nodes/CParticlesNodeFx.h"
#include "tests/fx/EffectBox.h"

namespace
{
using Node = CParticlesNodeFx;

class Particles : public EffectBox
{
protected:
    // In sight, ten times a second one particle that lives for half a second.
    Node& AddNode(u32 a_ui32Flags = 0)
    {
        auto pEmitter = std::make_unique<gfx::Emitter>(200);
        pEmitter->m_i32PerEmission = 1;
        pEmitter->m_fEmissionGap = 0.1f;
        pEmitter->m_fLife = 0.5f;
        Node& rNode = *AddParticlesNode(Draft(), Root(), {0, 0, 5}, std::move(pEmitter), nullptr);
        rNode.SetFlags(a_ui32Flags, true);
        ++m_ui32Nodes;
        return rNode;
    }
    // After loading. The scene has the last one first.
    Node& GetNode(u32 a_ui32Node = 0) { return Get<Node>(m_ui32Nodes - 1 - a_ui32Node); }
    u32 Count(u32 a_ui32Node = 0) { return GetNode(a_ui32Node).GetEmitter()->GetLiveCount(); }

private:
    u32 m_ui32Nodes = 0;
};
} // namespace

TEST_F(Particles, KeepComingUntilTheyAreSwitchedOff)
{
    AddNode().SetEmitting(true);
    AddNode();
    Play();
    Step(2.0f);
    EXPECT_NEAR(5, Count(), 1);
    EXPECT_EQ(0, Count(1));

    GetNode().SetEmitting(false);
    Step(0.25f);
    EXPECT_NEAR(3, Count(), 1);
    Step(0.5f);
    EXPECT_EQ(0, Count());
    EXPECT_EQ(0, GetNode().GetEmitter()->m_ui32Flags);

    GetNode().StartBurst(); // nobody has seen it yet
    GetNode().SetEmitting(true);
    Step(1.0f);
    EXPECT_NEAR(5, Count(), 1);
    GetNode().StopAndClear();
    EXPECT_EQ(0, Count());
}

TEST_F(Particles, AreSeenWhereTheirNodeIsCarriedFromOutOfSight)
{
    AddNode().SetEmitting(true);
    Play();
    GetNode().SetPosition({0, -500, 5});
    Step(1.0f / 30.0f); // whoever is new is drawn once, wherever he is
    GetNode().SetPosition({0, 0, 5});
    Step(2.0f);
    EXPECT_NEAR(5, Count(), 1);
    EXPECT_NEAR(0.0f, GetNode().m_pFirstGeometry->m_pAtomic->m_WorldSphere.centre.y, 1.0f);
}

TEST_F(Particles, ComeOnceInABurst)
{
    AddNode().GetEmitter()->m_i32PerEmission = 20;
    Node& rUnseen = AddNode(Node::k_UpdateUnseen | Node::k_PerPoint);
    rUnseen.m_ui8PerEmission = 3;
    rUnseen.GetEmitter()->m_Points.emplace();
    Play();
    for (const f32 fps : {15.0f, 100.0f})
    {
        GetNode(0).StartBurst();
        for (const CKVector3& vPlace : {CKVector3{0, 0, -5}, {0, 0, 5}})
            GetNode(1).StartBurst(vPlace);
        Step(0.3f, fps);
        EXPECT_EQ(20, Count(0)) << fps;
        EXPECT_EQ(6, Count(1)) << fps;
        Step(0.5f, fps);
        EXPECT_EQ(0, Count(0)) << fps;
        EXPECT_EQ(0, Count(1)) << fps;
    }
}

TEST_F(Particles, StandStillWithTheWorld)
{
    AddNode().SetEmitting(true);
    AddNode(Node::k_RunsWhilePaused);
    Play();
    Step(0.3f);
    Pages().m_pClock->Pause();
    const u32 before = Count();
    GetNode(0).StartBurst();
    GetNode(1).StartBurst();
    Step(0.2f);
    EXPECT_EQ(before, Count());
    EXPECT_EQ(1, Count(1));
    Step(1.0f);
    EXPECT_EQ(before, Count());
    EXPECT_EQ(0, Count(1));
    Pages().m_pClock->Run();
    Step(0.1f);
    EXPECT_EQ(before + 1, Count());
}

// From a figure's bones or from points that stand in the file.
TEST_F(Particles, ComeFromPoints)
{
    Node& rFixed = AddNode(Node::k_PerPoint);
    rFixed.GetEmitter()->m_Points.emplace();
    for (f32 x : {-1.0f, 0.0f, 1.0f})
        rFixed.AddParticle({x, 0, 5});
    rFixed.SetEmitting(true);
    Play();
    Step(0.05f);
    EXPECT_NEAR(1.0f, GetNode().m_pFirstGeometry->m_pAtomic->m_WorldSphere.radius, 1.0f);
    EXPECT_EQ(0, Count() % 3);
    EXPECT_NE(0, Count());

    for (u32 i = 3; i < gfx::Emitter::Points::k_ui32Capacity; ++i)
        EXPECT_TRUE(GetNode().AddParticle({}));
    EXPECT_FALSE(GetNode().AddParticle({}));
}

TEST_F(Particles, LeaveATrailAsDenseAtAnyFrameRate)
{
    gfx::Emitter& rEmitter = *AddNode().GetEmitter();
    rEmitter.m_Points.emplace();
    rEmitter.m_fEmissionGap = 0.0f;
    rEmitter.m_fLife = 1.5f;
    Play();
    for (const f32 fps : {20.0f, 100.0f})
    {
        f32 left = 1.0f;
        StepWhile(
            [&]
            {
                GetNode().AddTrailParticle({left, 0, 5});
                return (left -= 1.0f / fps) > 0.0f;
            },
            fps);
        m_Box.StepFrame();
        const u32 count = Count();
        EXPECT_NEAR(30, count, 3) << fps;
        Step(0.1f, fps);
        EXPECT_EQ(count, Count()) << "nobody moves any more";
        Step(2.0f, fps);
    }
}
