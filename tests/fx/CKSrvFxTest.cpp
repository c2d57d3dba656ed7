#include "fx/CKSrvFx.h"

#include "core/CKBodyIo.h"
#include "core/CKTimer.h"
#include "fx/CKNode2dFxBase.h"
#include "tests/fx/EffectBox.h"
#include "ui/CManager2d.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CBillboard2d.h"
#include "world/CKMarkerBeacon.h"

namespace
{
class ToyFx : public CKClass<ToyFx, CKNodeFxBase, 12, 1010>
{
public:
    void Prepare() override { Note("prepare"), Super::Prepare(); }
    void Stop() override { Note("stop"), Super::Stop(); }
    void UpdateEffect(const CKTimer&) override { Note("update"); }
    void FreezeEffect() override { Note("freeze"); }
    void UnfreezeEffect() override { Note("unfreeze"); }

    std::string TakeNotes() { return std::exchange(m_sNotes, {}); }

private:
    void Note(const char* a_szWhat) { m_sNotes += std::string(m_sNotes.empty() ? "" : " ") + a_szWhat; }

    std::string m_sNotes;
};
class SharedToyFx : public CKClass<SharedToyFx, ToyFx, 12, 1011>
{
};
class ToyFxData : public CKClass<ToyFxData, CKFxDataBase, 12, 1012>
{
public:
    CKFullClassId GetNodeFxClassId() const override { return ToyFx::k_FullClassId; }
};
class SharedToyFxData : public CKClass<SharedToyFxData, CKFxDataBase, 12, 1013>
{
public:
    CKFullClassId GetNodeFxClassId() const override { return SharedToyFx::k_FullClassId; }
    bool IsSingleInstance() const override { return true; }
};
class FlatToyFx : public CKClass<FlatToyFx, CKNode2dFxBase, 12, 1014>
{
};
const CKClassDescriptor<ToyFx> s_Toy;
const CKClassDescriptor<SharedToyFx> s_SharedToy;
const CKClassDescriptor<ToyFxData> s_ToyData;
const CKClassDescriptor<SharedToyFxData> s_SharedToyData;

class Pools : public EffectBox
{
protected:
    static CKSrvFx& Service() { return *Pages().m_pSrvFx; }
    static ToyFx* GetInstance(u32 a_ui32Class, u32 a_ui32Instance)
    {
        return static_cast<ToyFx*>(Service().m_aClasses[a_ui32Class].m_aVariants[0].m_apInstances[a_ui32Instance]);
    }
    // The data stay the same object, as an owner's do.
    ToyFx* Take(u8 a_ui8Variant, CKBaseObject& a_rOwner)
    {
        m_Data.m_ui8Variant = a_ui8Variant;
        return Service().Take<ToyFx>(&m_Data, &a_rOwner);
    }

    ToyFxData m_Data;
    CKMarkerBeacon m_Anna;
    CKMarkerBeacon m_Bert;
};
} // namespace

// They are counted in a byte.
TEST(CKSrvFxBody, HasRoomFor255PooledEffects)
{
    for (const std::size_t last : {55, 56})
    {
        CKSrvFx::FxClass players;
        for (const std::size_t count : {std::size_t(200), last})
            players.m_aVariants.push_back({.m_apInstances = std::vector<CKFxBase*>(count)});
        CKSrvFx service;
        service.m_aClasses = {players};
        std::vector<u8> aBytes;
        CKBodyIo io = CKBodyIo::Write(aBytes, nullptr, CKLoadContext::Level);
        service.TransferBody(io);
        EXPECT_EQ(io.IsDamaged(), last == 56);
    }
}

TEST_F(Pools, LendTheFirstFreePlayer)
{
    AddFxPool<ToyFx>(Draft(), m_Data, 2);
    // The same class may be listed again, with other variants.
    Draft().GetService<CKSrvFx>()->m_aClasses.push_back({{{7, {Draft().New<ToyFx>()}}}, ToyFx::k_FullClassId});
    Play();
    ToyFx* const pFirst = GetInstance(0, 0);
    ToyFx* const pSecond = GetInstance(0, 1);

    EXPECT_EQ(pFirst, Take(0, m_Anna));
    EXPECT_EQ("prepare", pFirst->TakeNotes());
    EXPECT_EQ(pSecond, Take(0, m_Bert));
    EXPECT_EQ(nullptr, Take(0, m_Bert)) << "all are lent out";
    EXPECT_EQ(GetInstance(1, 0), Take(7, m_Bert));
    EXPECT_EQ(nullptr, Take(3, m_Anna)) << "the level has no such pool";
    EXPECT_EQ(nullptr, Service().Take<ToyFx>(nullptr, &m_Anna));
    EXPECT_EQ(nullptr, Service().Take<SharedToyFx>(&m_Data, &m_Anna)) << "the data name another player";

    pFirst->Release(&m_Bert);
    EXPECT_TRUE(pFirst->IsReservedBy(&m_Anna));
    pFirst->Stop();
    EXPECT_EQ(nullptr, Take(0, m_Bert)) << "who has stopped is still reserved";
    pFirst->Release(&m_Anna);
    EXPECT_EQ(pFirst, Take(0, m_Bert));
    pFirst->Release(&m_Bert);
    EXPECT_EQ(nullptr, Take(0, m_Bert)) << "it runs on";
    pSecond->ReleaseAndStop(&m_Bert);
    EXPECT_EQ(pSecond, Service().AcquireEffect(&m_Data, &m_Anna));
}

TEST_F(Pools, StopAndFreezeWithTheLevel)
{
    AddFxPool<ToyFx>(Draft(), m_Data, 3);
    Play();
    ToyFx& rRuns = *Take(0, m_Anna);
    ToyFx& rStopped = *Take(0, m_Anna);
    rStopped.Stop();
    rRuns.TakeNotes();
    rStopped.TakeNotes();
    const auto expectNotes = [&](const char* a_szRuns)
    {
        EXPECT_EQ(a_szRuns, rRuns.TakeNotes());
        EXPECT_EQ("", rStopped.TakeNotes());
        EXPECT_EQ("", GetInstance(0, 2)->TakeNotes());
    };
    Service().Update(Pages().m_pClock->GetTimer());
    expectNotes("update");
    Service().Freeze();
    expectNotes("freeze");
    Service().Unfreeze();
    expectNotes("unfreeze");
    Pages().m_pClock->Pause();
    Service().Update(Pages().m_pClock->GetTimer());
    expectNotes("");

    Service().OnLevelRestart();
    expectNotes("stop");
    for (u32 i = 0; i < 3; ++i)
        EXPECT_TRUE(GetInstance(0, i)->IsFree());
    EXPECT_FALSE(rRuns.IsReservedBy(&m_Anna));
}

TEST_F(Pools, ShareSinglePlayers)
{
    SharedToyFxData data;
    AddFxPool<SharedToyFx>(Draft(), data, 1);
    Play();
    auto* pShared = static_cast<ToyFx*>(Service().AcquireEffect(&data, &m_Anna));
    ASSERT_NE(nullptr, pShared);
    EXPECT_EQ("prepare", pShared->TakeNotes());
    EXPECT_EQ(pShared, Service().AcquireEffect(&data, &m_Bert));
    EXPECT_EQ("", pShared->TakeNotes()) << "it goes on, for somebody else";
    EXPECT_EQ(&m_Bert, pShared->m_pOwner);
}

TEST_F(Pools, FlatEffectsAreWidgetsWhileTheyAreShown)
{
    CScene2d scene;
    CBillboard2d picture;
    Play();
    CScene2d* pOldScene = std::exchange(Pages().m_pManager2d->m_pSceneA, &scene);
    FlatToyFx effect;
    effect.m_pWidget = &picture;
    effect.Prepare();
    EXPECT_FALSE(effect.IsFree());
    effect.Show();
    EXPECT_EQ(&picture, scene.GetFirstWidget());
    effect.FreezeEffect();
    EXPECT_EQ(nullptr, scene.GetFirstWidget());
    effect.UnfreezeEffect();
    EXPECT_EQ(&picture, scene.GetFirstWidget());
    effect.Hide();
    effect.Stop();
    EXPECT_TRUE(effect.IsFree());
    Pages().m_pManager2d->m_pSceneA = pOldScene;
}
