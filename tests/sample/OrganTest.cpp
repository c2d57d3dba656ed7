// The organ by the lake, played by stepping onto its plates.

#include "engine/CKLoadingManager.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "sample/levels/valleys/StageWagon.h"
#include "sample/levels/valleys/ValleyLand.h"
#include "script/CKSrvCinematic.h"
#include "showcase/CKHkShowMover.h"
#include "showcase/CKHkShowOrgan.h"
#include "tests/sample/LonePlace.h"
#include "tests/support/EngineBox.h"
#include "tests/support/WrittenWorld.h"
#include "world/CCollisionMeshBase.h"

#include <gtest/gtest.h>

namespace
{
class OrganTest : public testing::Test
{
protected:
    void SetUp() override
    {
        WriteLonePlace(m_Data.m_Path, {Land(GetLieOfValleys)},
                       [](Workshop& a_rShop)
                       {
                           a_rShop.AddHeroes(GetLakeStage().At(0, 7.0f));
                           AddStageWagon(a_rShop);
                           a_rShop.Finish();
                       });
        StartWrittenWorld(m_Data.m_Path);
        Wait(0.5f);
    }

    void Wait(f32 a_fSeconds)
    {
        constexpr f32 k_fStep = 1.0f / 16.0f;
        for (; a_fSeconds > 0.0f; a_fSeconds -= k_fStep)
        {
            Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
            m_Engine.StepFrame(k_fStep);
        }
    }
    void StepOn(const CKVector3& a_vPlate, u32 a_ui32Player = 0)
    {
        CKHeroAccess& rHero = *Heroes().GetControlledHeroes()[a_ui32Player];
        rHero.PlaceAt(a_vPlate + k_vWorldUp * 0.06f, rHero.GetDirection());
        Wait(0.4f);
    }
    void Play(std::span<const u8> a_aui8Notes, u32 a_ui32Player = 0)
    {
        for (const u8 ui8Note : a_aui8Notes)
            StepOn(GetOrgan().m_aKeys[ui8Note].m_vPlate, a_ui32Player);
    }
    void HearVerse() { Wait(9.0f); }
    static CKGrpQ4Hero& Heroes() { return *CKQ4GameManager::Get()->GetHeroGroup(); }

    template <class T>
    static auto GetAll()
    {
        return Pages().m_pLoadingManager->GetObjectsOfFile(T::k_FullClassId, CKLevelFile::Level);
    }
    static CKHkShowOrgan& GetOrgan() { return static_cast<CKHkShowOrgan&>(*GetAll<CKHkShowOrgan>().front()); }
    static bool IsWagonAway()
    {
        for (CKBaseObject* pObject : GetAll<CKHkShowMover>())
            if (const auto& rMover = static_cast<CKHkShowMover&>(*pObject); rMover.m_pNode && rMover.m_pBarrier)
                return (rMover.m_pBarrier->m_ui16Flags & CCollisionMeshBase::k_Enabled) == 0;
        return false;
    }

private:
    const TempFolder m_Data{"OrganTest"};
    EngineBox m_Engine{CKFullClassId(0)};
};

TEST_F(OrganTest, OnlyItsTuneMovesTheWagon)
{
    const std::vector<u8> aui8Tune = GetOrgan().m_aui8Tune, aui8Verses = GetOrgan().m_aui8Verses;
    std::vector<u8> aui8Wrong = aui8Tune;
    aui8Wrong.back() ^= 1;
    Play(std::array<u8, 1>{3}); // any plate makes it begin
    HearVerse();
    for (const u8 ui8Length : aui8Verses)
    {
        Play(std::span(aui8Wrong).first(ui8Length));
        HearVerse();
    }
    EXPECT_FALSE(IsWagonAway());
    EXPECT_FALSE(Pages().m_pSrvCinematic->HidesHud());

    Play(aui8Tune); // the other verses were right
    EXPECT_TRUE(Pages().m_pSrvCinematic->HidesHud());
    Wait(25.0f); // the fireworks
    EXPECT_FALSE(Pages().m_pSrvCinematic->HidesHud());
    EXPECT_TRUE(IsWagonAway());
    CKQ4GameManager::Get()->RequestLevel(1);
    Wait(1.0f);
    EXPECT_TRUE(IsWagonAway()) << "for good";
}

TEST_F(OrganTest, FollowersKeepOffItsPlates)
{
    for (const CKHkShowOrgan::Key& rKey : GetOrgan().m_aKeys)
    {
        StepOn(rKey.m_vPlate);
        Wait(3.0f);
        for (const CKHeroAccess* pFollower : Heroes().GetOtherHeroes())
            for (const CKHkShowOrgan::Key& rOther : GetOrgan().m_aKeys)
                EXPECT_GT(DistanceXZ(pFollower->GetPosition(), rOther.m_vPlate), GetOrgan().m_fPlateRadius);
    }
}

TEST_F(OrganTest, NeitherPlayerSpoilsTheOthersNotes)
{
    CKQ4GameManager::Get()->SetPlayerCount(2);
    Heroes().HandleMessage(CKGrpHeroBase::k_MsgAutoFocusOff, {}); // no picture is drawn, and nobody seen
    Wait(0.2f);
    const auto play = [&](u32 a_ui32Player, u8 a_ui8Note) { Play(std::array{a_ui8Note}, a_ui32Player); };
    const auto listens = [] { return !GetOrgan().m_aKeys[1].m_pLight->IsHidden(); };
    const auto isLit = [](u32 a_ui32Verse) { return GetOrgan().m_apLamps[a_ui32Verse]->IsEmitting(); };
    Play(std::array<u8, 1>{3}); // any plate makes it begin
    HearVerse();
    play(1, 1); // he stands ready
    play(0, 0);
    Wait(1.0f);
    play(0, 3);
    EXPECT_TRUE(listens());
    EXPECT_FALSE(isLit(0));
    play(1, 2);
    EXPECT_TRUE(isLit(0));

    HearVerse();
    play(0, 0);
    play(0, 3); // his own
    EXPECT_FALSE(listens());
}
} // namespace
