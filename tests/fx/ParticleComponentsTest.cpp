// Bursts that effects share, sequences, and particles that are placed by messages.

#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKParticlesEffectFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKParticlesSequencerCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "levelobjects/CKHkParticlesSequencer.h"
#include "tests/fx/EffectBox.h"
#include "world/CKMarkerBeacon.h"

namespace
{
class ParticleComponents : public EffectBox
{
protected:
    static std::unique_ptr<gfx::Emitter> MakeEmitter(f32 a_fLife)
    {
        auto pEmitter = std::make_unique<gfx::Emitter>(500);
        pEmitter->m_i32PerEmission = 4;
        pEmitter->m_fLife = a_fLife;
        return pEmitter;
    }
    static u32 Count(const CParticlesNodeFx& a_rNode) { return a_rNode.GetEmitter()->GetLiveCount(); }
};
} // namespace

TEST_F(ParticleComponents, BurstsKeepTheirSettings)
{
    AddBurstSource(Draft(), MakeEmitter(1.0f), nullptr)->m_pTarget->m_pParticleNode->m_ui8PerEmission = 4;
    Play();
    auto& rSource = Get<CKParticlesCpnt>();
    const CParticlesNodeFx& rNode = *rSource.m_pParticleNode;
    CKParticleSettings large;
    large.m_ui32Mask = CKParticleSettings::k_PerEmission;
    large.m_i32PerEmission = 100;

    for (f32 x : {-1.0f, 1.0f})
        rSource.EmitBurst({x, 0, 5});
    rSource.EmitBurst({0, 0, 5}, {}, &large);
    m_Box.StepFrame();
    EXPECT_EQ(8u, Count(rNode)) << "those alike come at once";
    m_Box.StepFrame();
    EXPECT_EQ(108u, Count(rNode)) << "the other one a frame later";
    rSource.EmitBurst({0, 0, 5});
    m_Box.StepFrame();
    EXPECT_EQ(112u, Count(rNode)) << "with the node's own settings again";

    rSource.EmitBurst({0, 0, 5});
    m_Box.Loop().OnLevelRestart();
    m_Box.StepFrame();
    EXPECT_EQ(0u, Count(rNode));
}

// Two nodes, half a second apart; the second one emits at a point of its own. The round lasts a second.
TEST_F(ParticleComponents, SequencesGoByTheirKeys)
{
    using Action = CKParticleSequence::Action;
    auto* pSequencer = Draft().New<CKParticlesSequencerCpnt>();
    Draft().m_Contents.m_apObjects.push_back(pSequencer);
    CKParticleSequence& rSequence = pSequencer->m_aSequences.emplace_back();
    rSequence.m_fLength = 1.0f;
    rSequence.m_aKeys = {{0.0f}, {0.5f}};
    for (u32 i = 0; i < 2; ++i)
    {
        CParticlesNodeFx* pNode = AddParticlesNode(Draft(), Root(), {}, MakeEmitter(0.3f), nullptr);
        pSequencer->m_apNodes.push_back(pNode);
        rSequence.m_aEmitters.push_back({pNode, {Action::None, Action::None}, {}});
        rSequence.m_aEmitters[i].m_aeActions[i] = Action::Burst;
        rSequence.m_aEmitters[i].m_Local.position = {0, 0, 5};
    }
    CParticlesNodeFx& rAtPoint = *pSequencer->m_apNodes[1];
    rAtPoint.m_ui8PerEmission = 4;
    rAtPoint.GetEmitter()->m_Points.emplace();
    rAtPoint.AddParticle({0, 0, 5});
    Play();
    auto& rSequencer = Get<CKParticlesSequencerCpnt>();
    const auto step = [&](f32 a_fSeconds)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += f32(EngineBox::k_fFrameTime))
        {
            rSequencer.Update(Pages().m_pClock->GetTimer());
            m_Box.StepFrame();
        }
        return std::pair(Count(*rSequencer.m_apNodes[0]), Count(*rSequencer.m_apNodes[1]));
    };
    rSequencer.PlaySequence(1);
    EXPECT_FALSE(rSequencer.IsPlaying()) << "there is no such sequence";
    rSequencer.PlaySequence(0);
    EXPECT_EQ(std::pair(4u, 0u), step(0.1f));
    EXPECT_EQ(std::pair(0u, 4u), step(0.5f));
    EXPECT_TRUE(rSequencer.IsPlaying());
    step(0.5f);
    EXPECT_FALSE(rSequencer.IsPlaying());

    rSequencer.m_aSequences[0].m_bLoop = true;
    rSequencer.PlaySequence(0);
    EXPECT_EQ(std::pair(4u, 0u), step(2.1f));
    EXPECT_EQ(std::pair(0u, 4u), step(0.5f));
    rSequencer.StopAll();
    EXPECT_EQ(std::pair(0u, 0u), step(0.1f));
    EXPECT_EQ(-1, rSequencer.GetLastSequence());

    CKHkParticlesSequencer player; // for scripts
    player.m_pSequencer = &rSequencer;
    CKMarkerBeacon marker;
    marker.m_vPosition = {1, 2, 0};
    SendMessage(player, CKHkParticlesSequencer::k_MsgPlay, 1u);
    EXPECT_EQ(k_Handled, SendMessage(player, CKHkParticlesSequencer::k_MsgMoveTo, &marker));
    EXPECT_EQ(CKVector3(1, 2, 5), rSequencer.m_apNodes[0]->GetPosition());
}

TEST_F(ParticleComponents, WhoeverSharesDataHasAnEffectOfHisOwn)
{
    auto* pData = Draft().New<CKParticlesEffectFxData>();
    Draft().m_Contents.m_apObjects.push_back(pData);
    AddParticlesEffects(Draft(), *pData, 2, *MakeEmitter(0.2f), nullptr);
    Play();
    auto& rData = Get<CKParticlesEffectFxData>();
    CNode aUsers[2];
    std::array<CKParticlesEffectNodeFx*, 2> apEffects;
    for (u32 i = 0; i < 2; ++i)
    {
        rData.m_Placement.position.x = f32(i);
        apEffects[i] = Pages().m_pSrvFx->Take<CKParticlesEffectNodeFx>(&rData, &aUsers[i]);
    }
    Step(0.1f);
    for (u32 i = 0; i < 2; ++i)
        EXPECT_EQ(f32(i), apEffects[i]->m_pParticleNode->GetPosition().x);
    apEffects[0]->Release(&aUsers[0]); // it would go on for ever
    Step(0.1f);
    EXPECT_TRUE(apEffects[0]->IsFree());
    EXPECT_TRUE(apEffects[1]->IsReservedBy(&aUsers[1]));
}

TEST_F(ParticleComponents, AnEffectThatLastsFollowsItsMessages)
{
    auto* pData = Draft().New<CKParticlesEffectFxData>();
    pData->m_ui8ParticleFlags = CKParticlesEffectFxData::k_OnTarget;
    Draft().m_Contents.m_apObjects.push_back(pData);
    AddParticlesEffects(Draft(), *pData, 1, *MakeEmitter(0.2f), nullptr);
    Play();
    auto& rData = Get<CKParticlesEffectFxData>();
    const auto& rPlayer = Get<CKParticlesEffectNodeFx>();
    const CParticlesNodeFx& rNode = *rPlayer.m_pParticleNode;
    CKMarkerBeacon marker;
    marker.m_vPosition = {1, 2, 5};

    EXPECT_EQ(k_Handled, SendMessage(rData, CKFxDataBase::k_MsgPlay));
    EXPECT_TRUE(rPlayer.IsFree()) << "nobody said where";
    for (u32 i = 0; i < 2; ++i) // the second one takes the place of the first
        SendMessage(rData, CKFxDataBase::k_MsgPlay, &marker);
    Step(3.0f);
    EXPECT_TRUE(rPlayer.IsReservedBy(&rData));
    EXPECT_EQ(marker.m_vPosition, rNode.GetPosition());
    EXPECT_NE(0u, Count(rNode));

    CNode carrier;
    Pages().m_pSceneRoot->AddChild(carrier);
    SendMessage(rData, CKFxDataBase::k_MsgPlayOnTarget, &carrier);
    EXPECT_EQ(&carrier, rNode.m_pParent);
    SendMessage(rData, CKFxDataBase::k_MsgStop);
    EXPECT_TRUE(rPlayer.IsFree());
    EXPECT_NE(&carrier, rNode.m_pParent) << "it mustn't go with the target";
    Step(0.5f);
    EXPECT_EQ(0u, Count(rNode));
}
