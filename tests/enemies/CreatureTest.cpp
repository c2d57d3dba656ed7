// Those who live on their own: how they wander, walk their paths, flee and watch.

#include "authoring/Scripts.h"
#include "core/CKMessage.h"
#include "enemies/CKPathStepCpnt.h"
#include "render/CKFlaggedPath.h"
#include "render/CKLine.h"
#include "tests/enemies/CreatureBox.h"

namespace
{
using Creature = CKHkMovableCharacter;

CKBox MakeArea(const CKVector3& a_vMiddle, f32 a_fWidth, f32 a_fHeight)
{
    CKBox area;
    SetBoxFromCentre(area, a_vMiddle + k_vWorldUp * (0.5f * a_fHeight),
                     {0.5f * a_fWidth, 0.5f * a_fHeight, 0.5f * a_fWidth});
    return area;
}

TEST(CreatureTest, AllStayInTheirAreasAndGoOn)
{
    constexpr f64 k_fMinutes = 2.0;
    constexpr f32 k_fLongestLeg = 10.0f;
    CreatureBox box;
    box.m_Team.m_rGroup.m_apHeroes[0]->m_pNode->SetPosition({-19.0f, 0.0f, 19.0f});
    struct Kind
    {
        void (*m_pLet)(Creature&, const CKBox&);
        CKVector3 m_vMiddle;
        f32 m_fWidth;
    };
    const Kind k_aKinds[] = {{LetGraze, {-14.0f, 0, -14.0f}, 4.0f},
                             {LetGraze, {9.0f, 0, 9.0f}, 16.0f},
                             {LetFly, {-10.0f, 0, 0.0f}, 10.0f},
                             {LetFly, {0, 0, 0}, 32.0f}};
    for (const Kind& rKind : k_aKinds)
        rKind.m_pLet(box.Add(rKind.m_vMiddle + k_vWorldUp * (rKind.m_pLet == LetFly ? 5.0f : 0.0f)),
                     MakeArea(rKind.m_vMiddle, rKind.m_fWidth, 12.0f));
    box.Start();
    for (const f64 rate : {15.0, 60.0, 144.0})
    {
        SCOPED_TRACE(rate);
        std::array<f32, std::size(k_aKinds)> afLegs = {}, afLongest = {}, afGone = {};
        std::array<CKVector3, std::size(k_aKinds)> avTargets, avPlaces;
        for (f64 time = 0.0; time < 60.0 * k_fMinutes; time += 1.0 / rate)
        {
            box.LetLive(1.0 / rate);
            for (std::size_t i = 0; i < std::size(k_aKinds); ++i)
            {
                const Creature& rCreature = box.Get(i);
                const CKVector3 vPlace = box.GetPlace(i);
                ASSERT_TRUE(IsPointInBox(rCreature.m_Area, vPlace)) << i << ": " << vPlace.x << ", " << vPlace.z;
                const bool bNew = rCreature.GetTarget() != avTargets[i] || rCreature.GetState() == Creature::k_Pauses;
                afLegs[i] = bNew ? 0.0f : afLegs[i] + f32(1.0 / rate);
                afLongest[i] = std::max(afLongest[i], afLegs[i]);
                afGone[i] += time > 0.0 ? DistanceVector3(vPlace, avPlaces[i]) : 0.0f;
                avTargets[i] = rCreature.GetTarget();
                avPlaces[i] = vPlace;
            }
        }
        for (std::size_t i = 0; i < std::size(k_aKinds); ++i)
        {
            EXPECT_LT(afLongest[i], k_fLongestLeg) << i;
            EXPECT_GT(afGone[i], 60.0f * f32(k_fMinutes) * box.Get(i).m_Values.m_fMoveSpeed * 0.4f) << i;
        }
    }
}

// --- Paths

// Ten metres to and fro, or round, with stations and a flag that counts who passes.
class Patrol : public CreatureBox
{
public:
    explicit Patrol(std::initializer_list<f32> a_afStations, bool a_bTurnsBack = true)
    {
        auto* pLine = m_Draft.New<CKLine>();
        pLine->SetPoints({{0, 0, 5.0f}, {10.0f, 0, 5.0f}});
        Creature& rWalker = Add({0, 0, 5.0f});
        LetPatrol(m_Draft, rWalker, *pLine, std::span(a_afStations.begin(), a_afStations.size()));
        if (a_bTurnsBack)
            rWalker.m_ui32Behaviour |= Creature::k_AvoidsCells;
        rWalker.m_pPath->m_aFlagDistances = {7.0f};
        rWalker.m_pPath->m_aFlagEvents.resize(1);
        Scripts scripts(m_Draft);
        scripts.AddTrigger(scripts.AddDomain())
            .When(rWalker.m_pPath->m_aFlagEvents[0])
            .Send(m_rPassed, CKCounterBase::k_MsgAdd, 1);
        Start();
    }
    f32 Walk(f64 a_fSeconds)
    {
        Play(a_fSeconds);
        return GetPlace().x;
    }
    void GoOn() { SendMessage(Get(), Creature::k_MsgGoOn); }
    i32 CountPassed()
    {
        return static_cast<CKIntegerCounter*>(
                   Pages().m_pLoadingManager->GetObjectsOfFile(CKIntegerCounter::k_FullClassId, CKLevelFile::Level)[0])
            ->GetValue();
    }

private:
    CKIntegerCounter& m_rPassed = Scripts(m_Draft).AddCounter(0, 100);
};

TEST(CreatureTest, WaitsAtStationsUntilItIsToldToGoOn)
{
    constexpr f32 k_fNear = 0.01f;
    Patrol patrol({2.0f, 4.0f, 10.0f});
    EXPECT_NEAR(patrol.Walk(4.0), 2.0f, k_fNear);
    EXPECT_EQ(patrol.Get().GetState(), Creature::k_Pauses);
    patrol.GoOn();
    EXPECT_NEAR(patrol.Walk(4.0), 4.0f, k_fNear);
    patrol.GoOn();
    EXPECT_NEAR(patrol.Walk(8.0), 10.0f, k_fNear);
    patrol.GoOn(); // from here, and past the next two
    patrol.GoOn();
    patrol.GoOn();
    EXPECT_NEAR(patrol.Walk(12.0), 2.0f, k_fNear + 2.0f);
}

TEST(CreatureTest, PassesAFlagOnceEachTime)
{
    for (const bool bTurnsBack : {true, false})
    {
        SCOPED_TRACE(bTurnsBack);
        Patrol patrol({}, bTurnsBack);
        patrol.Get().m_Values.m_fPauseChance = -1.0f;
        patrol.Walk(7.0);
        EXPECT_EQ(patrol.CountPassed(), 1);
        patrol.Walk(4.0); // 14 m
        EXPECT_EQ(patrol.CountPassed(), bTurnsBack ? 2 : 1);
        patrol.Loop().OnLevelRestart();
        EXPECT_LT(patrol.Walk(1.0), 2.0f);
        EXPECT_EQ(patrol.CountPassed(), bTurnsBack ? 2 : 1);
    }
}
} // namespace
