// Sectors that hold more than scenery, or whose objects the level uses. Worth running under ThreadSanitizer too.

#include "core/CKClass.h"
#include "engine/CKBundle.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGroupRoot.h"
#include "levelobjects/CKHkDynamicObject.h"
#include "render/CKPBuffer.h"
#include "render/CPostRenderingFx.h"
#include "tests/fuzz/HostileWorld.h"

namespace
{
// Writes its letter into a diary when it is updated, with a sign at its birth and death.
class Diarist : public CKClass<Diarist, CKHkBase, 2, 1200>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override
    {
        Super::TransferBody(a_rIo);
        a_rIo.Fields(m_cLetter);
    }
    void OnBirth() override { s_sDiary += {'+', m_cLetter}; }
    void OnDeath() override { s_sDiary += {'-', m_cLetter}; }
    void Update(const CKTimer&) override { s_sDiary += m_cLetter; }

    char m_cLetter = '?';
    static inline std::string s_sDiary;
};
const CKClassDescriptor<Diarist> s_Diarist;

class SectorObjects : public HostileWorld
{
protected:
    Diarist* AddDiarist(char a_cLetter, const CKSector* a_pSector, CKGrpBase* a_pGroup)
    {
        Diarist* pDiarist = m_rFirst.New<Diarist>();
        pDiarist->m_cLetter = a_cLetter;
        a_pGroup->AddMember(pDiarist);
        if (a_pSector)
        {
            pDiarist->m_ui32Sector = a_pSector->m_ui16Index;
            m_rFirst.AddToSector(*a_pSector, pDiarist);
        }
        return pDiarist;
    }
    // The game goes on while the worker reads. Answers the births and deaths on the way.
    std::string Visit(i32 a_i32Sector)
    {
        Diarist::s_sDiary.clear();
        Pages().m_pLevel->RequestSector(a_i32Sector, false);
        while (!Pages().m_pLevel->IsSectorLoaded(a_i32Sector))
            Run(1);
        std::string sNews;
        for (std::size_t i = 0; (i = Diarist::s_sDiary.find_first_of("+-", i)) != std::string::npos; ++i)
            sNews += Diarist::s_sDiary.substr(i, 2);
        return sNews;
    }
    std::string WhoRuns()
    {
        Diarist::s_sDiary.clear();
        Run(1);
        std::ranges::sort(Diarist::s_sDiary);
        return Diarist::s_sDiary;
    }

    CKSector& m_rSector = *m_rFirst.NewSector();
};
} // namespace

TEST_F(SectorObjects, GameObjectsComeAndGoWithTheirSector)
{
    AddDiarist('d', m_rFirst.NewSector(), m_rFirst.m_pActors);
    AddDiarist('c', &m_rSector, m_rFirst.m_pActors);
    AddDiarist('b', &m_rSector, m_rFirst.m_pActors);
    AddDiarist('a', nullptr, m_rFirst.m_pActors);
    Start();
    EXPECT_EQ(WhoRuns(), "a");
    for (u32 i = 0; i < 2; ++i)
    {
        EXPECT_EQ(Visit(1), "+c+b");
        EXPECT_EQ(WhoRuns(), "abc");
        EXPECT_EQ(Visit(2), "-c-b+d");
        EXPECT_EQ(WhoRuns(), "ad");
        EXPECT_EQ(Visit(0), "-d");
        EXPECT_EQ(WhoRuns(), "a");
        EXPECT_EQ(Get<CKGrpStorage>()->m_pFirstMember->m_pNextSibling, nullptr);
    }
    Visit(1);
    Diarist::s_sDiary.clear();
    GoToSecondLevel();
    EXPECT_EQ(std::ranges::count(Diarist::s_sDiary, '-'), 3);
}

TEST_F(SectorObjects, GroupComesAndGoesWithItsBundle)
{
    auto* pGroup = m_rFirst.NewGroup<CKGrpStorage>();
    m_rFirst.AddToSector(m_rSector, pGroup);
    m_rFirst.AddToSector(m_rSector, pGroup->m_pBundle);
    AddDiarist('b', &m_rSector, pGroup);
    AddDiarist('a', nullptr, m_rFirst.m_pActors);
    Start();
    for (const i32 i32Sector : {1, 0, 1, 0})
    {
        Visit(i32Sector);
        EXPECT_EQ(WhoRuns(), i32Sector == 1 ? "ab" : "a");
        bool bListed = false;
        for (const CKGrpBase* pChild : Get<CKGroupRoot>()->GetChildGroups())
            bListed |= pChild == Get<CKGrpStorage>(1);
        EXPECT_EQ(bListed, i32Sector == 1);
    }
}

TEST_F(SectorObjects, SectorClosesNoRingInTheListsOfItsLevel)
{
    auto* pGroup = m_rFirst.NewGroup<CKGrpStorage>();
    Diarist* pInSector = AddDiarist('b', &m_rSector, pGroup);
    pInSector->m_pNextUpdate = pInSector->m_pNextSibling = AddDiarist('a', nullptr, pGroup);
    Start();
    ASSERT_EQ(Get<CKGrpStorage>(1)->m_pFirstMember, Get<Diarist>(0));
    for (const i32 i32Sector : {1, 0, 1, 0})
    {
        Visit(i32Sector);
        EXPECT_EQ(WhoRuns(), i32Sector == 1 ? "ab" : "a");
        Get<CKGroupRoot>()->RegisterForSave(CKLoadContext::Profile);
        for (const bool bOn : {false, true}) // also puts it into the list while it is away
            Pages().m_pCoreManager->SetObjectActiveIfChanged(Get<Diarist>(1), bOn, Get<CKGrpStorage>(1));
    }
}

TEST_F(SectorObjects, SectorThatIsGivenUpLeavesNobodyBehind)
{
    AddDiarist('b', &m_rSector, m_rFirst.m_pActors);
    AddDiarist('a', nullptr, m_rFirst.m_pActors);
    Start();
    const std::filesystem::path path = m_Data.m_Path / "LVL001/STR01_01.KWN";
    std::filesystem::resize_file(path, std::filesystem::file_size(path) - 12);
    Pages().m_pLevel->RequestSector(1, true);
    EXPECT_EQ(WhoRuns(), "a");
}

TEST_F(SectorObjects, LevelMayUseANodeOfASectorAtAnyTime)
{
    auto* pSpinner = m_rFirst.AddActor<CKHkDynamicObject>();
    pSpinner->m_pNode = m_rFirst.New<CNode>();
    m_rSector.m_pSceneRoot->AddChild(*pSpinner->m_pNode);
    Start();
    Get<CKHkDynamicObject>()->m_ui32Sector = 0;
    Get<CKHkDynamicObject>()->OnSectorLoaded(0);
    for (u32 i = 0; i < 10; ++i)
        Visit(i % 2);
    EXPECT_EQ(Get<CKHkDynamicObject>()->m_pNode->GetSectorNumber(), 1);
}

TEST_F(SectorObjects, ScreenEffectMayComeWithASector)
{
    auto* pEffect = m_rFirst.New<CPostRenderingFx>();
    pEffect->m_pPBuffer = m_rFirst.New<CKPBuffer>();
    m_rFirst.AddToSector(m_rSector, pEffect);
    m_rFirst.AddToSector(m_rSector, pEffect->m_pPBuffer);
    Start();
    for (u32 i = 0; i < 10; ++i)
        Visit(i % 2);
    EXPECT_EQ(Get<CPostRenderingFx>()->m_pPBuffer, Get<CKPBuffer>());
}
