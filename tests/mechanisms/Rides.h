#pragma once

// Ends a ride at every moment and in every way, and looks whether the heroes have everything back. For all mechanisms
// that take heroes over:
//
//     struct SwingRide : Ride { ... };
//     TEST(SwingTest, GivesHeroesBack)
//     {
//         SwingRide ride;
//         EndRideAtEveryMoment(ride);
//     }

#include "camera/CKSrvCamera.h"
#include "core/CKMessage.h"
#include "engine/CKCoreManager.h"
#include "hero/CKHitRecords.h"
#include "tests/mechanisms/MecaMeadow.h"

class Ride
{
public:
    enum class Moment : u8
    {
        WalkingThere,
        Seated,
        UnderWay,
        Leaving,
        Count
    };
    virtual ~Ride() = default;

    virtual void Build(MecaMeadow& a_rBox) = 0; // around the meadow's middle
    virtual void Begin() = 0;                   // brings whoever it is there
    virtual void Steer() {}                     // in every frame, as players do who want to get on
    virtual void LetKeysGo() {}
    virtual bool IsAt(Moment a_eMoment) = 0; // now
    virtual bool Has(Moment a_eMoment) { return true; }
    virtual bool IsOver() = 0;

    MecaMeadow* m_pBox = nullptr;
};

// Strikes so hard that nobody is safe.
class Batter : public CKClass<Batter, CKHkMecaBase, 2, 1010>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override
    {
        auto* pHit = a_ui16Message == k_MsgGetHit ? a_rPayload.GetRecord<CKHitQuery>() : nullptr;
        if (!pHit)
            return Super::HandleMessage(a_ui16Message, a_rPayload);
        pHit->m_fSpeed = 3.0f;
        pHit->m_fVerticalSpeed = 3.0f;
        pHit->m_fBrakeFactor = 5.0f;
        pHit->m_bForced = true;
        return k_Handled;
    }
};
inline const CKClassDescriptor<Batter> s_BatterDescriptor;

class RideEnder
{
public:
    explicit RideEnder(Ride& a_rRide) : m_rRide(a_rRide)
    {
        a_rRide.m_pBox = &m_Box;
        a_rRide.Build(m_Box);
        m_Box.Add<Batter>({15, 0, 15});
        m_Box.Open(30.0f);
    }

    void TryAll()
    {
        struct Ending
        {
            const char* m_szName;
            void (RideEnder::*m_pEnd)();
        };
        constexpr Ending k_aEndings[] = {
            {"its own end", &RideEnder::PlayOn},       {"a blow", &RideEnder::Strike},
            {"a restart", &RideEnder::Restart},        {"a scene", &RideEnder::HoldHeroes},
            {"a lost sector", &RideEnder::LoseSector}, {"a second player", &RideEnder::BringSecondPlayer}};
        constexpr const char* k_aszMoments[] = {"walking there", "seated", "under way", "leaving"};
        GoAway();
        const std::size_t cells = CountOpenCells();
        for (u32 i = 0; i < u32(Ride::Moment::Count); ++i)
            for (const Ending& rEnding : k_aEndings)
            {
                const auto eMoment = Ride::Moment(i);
                SCOPED_TRACE(std::string(k_aszMoments[i]) + ", " + rEnding.m_szName);
                if (!m_rRide.Has(eMoment))
                    continue;
                m_rRide.Begin();
                ASSERT_TRUE(PlayUntil([&] { return m_rRide.IsAt(eMoment); })) << "never gets there";
                (this->*rEnding.m_pEnd)();
                m_rRide.LetKeysGo();
                GoAway();
                ExpectAllBack();
                EXPECT_EQ(CountOpenCells(), cells);
                if (testing::Test::HasFailure())
                    return;
            }
    }

private:
    template <class Condition>
    bool PlayUntil(Condition a_IsTrue)
    {
        constexpr f32 k_fLongest = 40.0f;
        for (f32 time = 0.0f; time < k_fLongest && !testing::Test::HasFatalFailure(); time += f32(m_Box.m_fFrame))
        {
            if (a_IsTrue())
                return true;
            m_rRide.Steer();
            m_Box.Wait(f32(m_Box.m_fFrame));
        }
        return false;
    }
    std::span<CKHeroAccess* const> GetHeroes() { return m_Box.GetGroup().GetAllHeroes(); }

    // --- The ways out

    void PlayOn()
    {
        EXPECT_TRUE(PlayUntil([this] { return m_rRide.IsOver(); })) << "goes on for ever";
        EXPECT_EQ(m_Box.GetGroup().GetLeader(), &m_Box.GetHero()) << "his player hasn't got him back";
    }
    void Strike()
    {
        for (CKHeroAccess* pHero : GetHeroes())
            if (pHero->GetOwner())
                pHero->QueueHit(&m_Box.Get<Batter>());
        m_Box.Wait(0.3f);
    }
    void Restart() { m_Box.Loop().OnLevelRestart(); }
    void HoldHeroes()
    {
        CKCoreManager& rCore = *Pages().m_pCoreManager;
        for (const bool bHeld : {true, false})
        {
            for (CKHkHeroBase* pHero : m_Box.GetGroup().m_apHeroes)
                rCore.SetObjectHeld(m_Box.GetGroup(), pHero, bHeld);
            m_Box.Wait(0.3f);
        }
    }
    void LoseSector()
    {
        m_Box.Leave();
        m_Box.Return();
    }
    void BringSecondPlayer()
    {
        CKQ4GameManager::Get()->SetPlayerCount(2);
        m_Box.Wait(0.5f);
    }

    // Whoever is free leaves, before he is taken again.
    void GoAway()
    {
        constexpr f32 k_fStaysFree = 2.5f, k_fLongest = 20.0f;
        f32 free = 0.0f;
        for (f32 time = 0.0f; time < k_fLongest && free < k_fStaysFree; time += 0.1f)
        {
            bool bAll = true;
            for (CKHeroAccess* pHero : GetHeroes())
            {
                const CKVector3 vAway = {-14.0f + 1.5f * f32(pHero->GetHeroIndex()), 0, -14.0f};
                bAll = bAll && !pHero->GetOwner();
                if (!pHero->GetOwner() && DistanceVector3(pHero->GetPosition(), vAway) > 4.0f)
                    pHero->PlaceAt(vAway, {0, 0, 1});
            }
            free = bAll ? free + 0.1f : 0.0f;
            m_Box.Wait(0.1f);
        }
        CKQ4GameManager::Get()->SetPlayerCount(1);
        m_Box.Wait(0.2f);
        m_Box.GetGroup().SwitchControl(m_Box.GetGroup().m_ui8LeaderIndex, 0);
        m_Box.Wait(0.3f);
    }
    void ExpectAllBack()
    {
        for (CKHeroAccess* pAccess : GetHeroes())
        {
            SCOPED_TRACE(pAccess->GetHeroIndex());
            CKHkQ4Hero& rHero = m_Box.GetHero(pAccess->GetHeroIndex());
            EXPECT_FALSE(rHero.GetOwner());
            EXPECT_FALSE(rHero.IsSuspended());
            EXPECT_FALSE(rHero.IsInvulnerable());
            EXPECT_FALSE(rHero.m_Flags.Has(HeroBehaviour::ShadowHidden));
            EXPECT_EQ(rHero.m_pNode->m_pParent, Pages().m_pSceneRoot);
            EXPECT_FALSE(rHero.m_pNode->IsHidden());
            EXPECT_LT(DistanceVector3(rHero.m_pNode->GetWorldPosition(), rHero.GetPosition() + rHero.m_vNodeOffset),
                      0.2f);
        }
        CKGrpQ4Hero& rGroup = m_Box.GetGroup();
        EXPECT_FALSE(rGroup.IsHeroSwitchLocked());
        EXPECT_FALSE(rGroup.IsInputLocked());
        EXPECT_TRUE(Pages().m_pSrvCamera->m_Holders.IsEmpty());
        const CKVector3 vBefore = rGroup.GetLeader()->GetPosition();
        PressKey(platform::Key::W);
        m_Box.Wait(0.5f);
        ReleaseKey(platform::Key::W);
        EXPECT_GT(DistanceXZ(rGroup.GetLeader()->GetPosition(), vBefore), 0.5f) << "his player can't move him";
    }
    std::size_t CountOpenCells()
    {
        std::size_t open = 0;
        for (const CKPFGraphNode* pNode : Pages().m_pSrvPathFinding->m_apNodes)
            pNode->m_Area.ForCells(pNode->m_Box, [&](CKPFCell a_Cell)
                                   { open += pNode->m_Area.m_Grid.IsOpen(a_Cell, m_Box.GetHero(1).GetPathAgent()); });
        return open;
    }

    MecaMeadow m_Box;
    Ride& m_rRide;
};

inline void EndRideAtEveryMoment(Ride& a_rRide)
{
    RideEnder(a_rRide).TryAll();
}
