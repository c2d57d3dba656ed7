// The organ by the lake, played by stepping onto its plates.

#include "engine/CKLoadingManager.h"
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
    void StepOn(const CKVector3& a_vPlate)
    {
        CKHeroAccess& rHero = *CKQ4GameManager::Get()->GetHeroGroup()->GetLeader();
        rHero.PlaceAt(a_vPlate + k_vWorldUp * 0.06f, rHero.GetDirection());
        Wait(0.4f);
    }
    void Play(std::span<const u8> a_aui8Notes)
    {
        constexpr f32 k_fUntilNextVerse = 2.6f;
        for (const u8 ui8Note : a_aui8Notes)
            StepOn(GetOrgan().m_aKeys[ui8Note].m_vPlate);
        Wait(k_fUntilNextVerse);
    }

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
    StepOn(GetOrgan().m_vAskPlate);
    for (const u8 ui8Length : aui8Verses)
        Play(std::span(aui8Wrong).first(ui8Length));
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
} // namespace
