// Files in which every value could be true by itself, but not beside the others. Where nothing is expected, the
// sanitizers and the time limit judge.

#include "authoring/Copies.h"
#include "engine/CKLevel.h"
#include "engine/CKSector.h"
#include "engine/CKWorldFiles.h"
#include "platform/video/Film.h"
#include "render/CAnimationManager.h"
#include "render/CClone.h"
#include "render/CCloneManager.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKGraphic.h"
#include "render/CKIKChain.h"
#include "render/CKSpawnPool.h"
#include "render/CKSpawnPoolParams.h"
#include "render/CMaterial.h"
#include "render/CParticleGeometry.h"
#include "render/CRasterManager.h"
#include "render/CRenderer.h"
#include "render/CSGSectorRoot.h"
#include "render/CSectorAnimation.h"
#include "render/CSkinGeometry.h"
#include "render/CSpawnAnimatedNode.h"
#include "render/CSpawnManager.h"
#include "render/CSpawnNode.h"
#include "render/CSpawnPoolRenderParam.h"
#include "render/CTextureDictionary.h"
#include "render/TankIo.h"
#include "render/TextureIo.h"
#include "render/curves/CKQuakeCpntUpdater.h"
#include "tests/render/SceneFixture.h"
#include "tests/support/Folders.h"
#include "tests/support/ObjectFile.h"

namespace
{

constexpr CKVector3 k_vAhead = {0, 0, 8};
const std::vector<gfx::Hierarchy::Node> k_aOneBone = {{0, true, false}};

class DamagedScenery : public SceneFixture
{
protected:
    u32 AddClip() { return AddLoneClip(Draft(), {1.0f, {{{0.0f, {}}}}, {}, 1.0f, {}}); }
    CAnimatedNode* AddFigure(CKAnmKeyFrameController* a_pController)
    {
        auto* pFigure = AddSquare<CAnimatedNode>(k_vAhead);
        pFigure->CreateSkeleton(k_aOneBone);
        pFigure->m_pController = a_pController;
        return pFigure;
    }
    // Each one names the one before. Answers the last.
    template <class Geometry = CGeometry>
    CGeometry* AddChain(CGeometry* a_pEnd, CGeometry* CGeometry::*a_pLink, u32 a_ui32Length)
    {
        while (a_ui32Length-- > 0)
        {
            CGeometry* pGeometry = Draft().New<Geometry>();
            pGeometry->*a_pLink = std::exchange(a_pEnd, pGeometry);
        }
        return a_pEnd;
    }

    void GoToSector(i32 a_i32Sector)
    {
        Pages().m_pLevel->RequestSector(a_i32Sector, true);
        Pages().m_pLevel->Update(Pages().m_pClock->GetTimer());
        Step(2);
    }
    void LoadGame(const CKWorldWriter::Objects& a_rapObjects)
    {
        m_Draft.reset();
        m_Box.Restart(0);
        Pages().m_pFileManager->SetDataRoot(m_Data.m_Path.string());
        ASSERT_TRUE(CKWorldWriter(m_Data.m_Path).WriteGame(EmptyGame::k_FullClassId, a_rapObjects));
        ASSERT_EQ(Pages().m_pLoadingManager->LoadGameFile(), 1);
        m_Draft.emplace();
    }
};
} // namespace

TEST_F(DamagedScenery, AManagerIsReadOnce)
{
    AddClone<CClone>(Draft(), Root(), {}, k_vAhead);
    Draft().m_Contents.m_apObjects.push_back(&GetCloneManager(Draft()));
    Draft().m_Contents.m_apObjects.push_back(Draft().New<CCloneManager>());
    Load();
    Step();
}

TEST_F(DamagedScenery, ClipsArentPlayedAfterTheirSector)
{
    CKSector* pSector = Draft().NewSector();
    CKAnmKeyFrameController* pShared = NewClipPlayer(Draft(), 1);
    AddFigure(pShared);
    CAnimatedNode* pVisitor = AddFigure(pShared);
    pSector->m_pSceneRoot->AddChild(*pVisitor);
    PlayForEver(*pVisitor, pShared, AddClip());
    Draft().AddToSector(*pSector, Draft().m_pGraphic->m_pAnimationManager->m_apDictionaries[0]);
    Load();
    GoToSector(1);
    EXPECT_TRUE(Get<CAnimatedNode>(0).GetAnimation());
    GoToSector(0);
    EXPECT_FALSE(Get<CAnimatedNode>(0).GetAnimation());
    EXPECT_FALSE(Get<CAnimatedNode>(1).m_pDefaultAnimation) << "a spawn pool may ask for it";
}

TEST_F(DamagedScenery, SkeletonsGoWithTheirPool)
{
    CKSpawnPool* pPool = AddSpawnPool(Draft(), 50.0f, 60.0f);
    pPool->m_aInstances.push_back({gfx::Hierarchy::CreateFrame(k_aOneBone), NewClipPlayer(Draft(), 1)});
    CSkinGeometry* pModel = NewSquare<CSkinGeometry>();
    gfx::Mesh& rMesh = *pModel->GetRenderGeometry();
    rMesh.m_pSkin = std::make_unique<gfx::Skin>(gfx::Skin{{{}}, {rMesh.m_aPositions.size(), {{0}, {1.0f}}}});
    AddSpawnNode<CSpawnAnimatedNode>(Draft(), Root(), *pPool, *pModel, k_vAhead);
    Draft().AddToSector(*Draft().NewSector(), pPool);
    Load();
    for (const i32 i32Sector : {1, 0, 1})
    {
        GoToSector(i32Sector);
        EXPECT_EQ(Get<CSpawnAnimatedNode>().m_pHierarchy != nullptr, i32Sector == 1);
    }
}

TEST_F(DamagedScenery, AShakeMayArriveWhileItIsPlayed)
{
    CKSpawnPool* pPool = AddSpawnPool(Draft(), 50.0f, 60.0f);
    AddSway(Draft(), *pPool, 30.0f, 1.0f, true, 1);
    AddSpawnNode<CSpawnNode>(Draft(), Root(), *pPool, *NewSquare(), k_vAhead);
    Draft().AddToSector(*Draft().NewSector(), pPool->m_apReactions[0]->m_aSlots[0].m_pUpdater->m_pQuake);
    Load();
    Pages().m_pGraphic->OnSectorLoadedEarly(0);
    GoToSector(1);
}

TEST_F(DamagedScenery, ASectorThatIsCutShortLeavesTheLevelItsNodes)
{
    CSGSectorRoot* pSectorRoot = Draft().NewSector()->m_pSceneRoot;
    pSectorRoot->m_pFirstChild = &Root();
    Draft().NewSector()->m_pSceneRoot->AddChild(Root());
    Draft().m_Contents.m_apObjects.push_back(&Root());
    Load([=] { pSectorRoot->m_pFirstChild = nullptr; });
    const std::filesystem::path path =
        Pages().m_pFileManager->ResolvePath(GetSectorFileName(1, Pages().m_pLevel->GetSectorFile(1)));
    std::filesystem::resize_file(path, std::filesystem::file_size(path) - 6); // the last category
    GoToSector(1);
    EXPECT_EQ(Pages().m_pLevel->m_i32CurrentSector, 0);
    EXPECT_TRUE(Pages().m_pSceneRoot->m_pParent) << "or the scene is hung from itself with the next sector";
    GoToSector(2);
}

TEST_F(DamagedScenery, NodesOfTheGameFileLetGoOfEachOther)
{
    CSGBranch parent;
    CSGLeaf stranger;
    stranger.m_pParent = &parent;
    LoadGame({&parent, &stranger});
}

TEST_F(DamagedScenery, LevelsDontReachTheSceneryOfTheGameFile)
{
    struct Outsider : CKAnmKeyFrameController
    {
        u8 IsFileOwned() const override { return 0; }
    };
    CKAnmKeyFrameController lasting;
    LoadGame({&lasting});
    std::array<Outsider, 2> aOutsiders;
    for (const bool bFirstLevel : {true, false})
    {
        CAnimatedNode* pFigure = AddFigure(&aOutsiders[0]);
        AddFigure(&aOutsiders[1]);
        Draft().m_Contents.m_apObjects.push_back(&aOutsiders[0]);
        if (bFirstLevel)
            PlayForEver(*pFigure, &aOutsiders[0], AddClip());
        Load([&] { aOutsiders[0].m_pOwner = nullptr; });
        Step();
        m_Draft.emplace();
    }
}

TEST_F(DamagedScenery, MeshesArePassedOnWithoutRecursion)
{
    constexpr u32 k_ui32Many = 32000;
    CGeometry* pLast = AddChain(NewSquare(), &CGeometry::m_pSharedGeometry, k_ui32Many);
    pLast = AddChain<CSkinGeometry>(pLast, &CGeometry::m_pSharedGeometry, k_ui32Many);
    pLast = AddChain<CParticleGeometry>(pLast, &CGeometry::m_pSharedGeometry, k_ui32Many);
    auto* pMaterial = Draft().New<CMaterial>(); // asks for the mesh before any link is checked

    CGeometry* pFirst = Draft().New<CGeometry>();
    pMaterial->SetGeometry(pFirst);
    pFirst->m_pSharedGeometry = pLast;
    Draft().m_Contents.m_apObjects.push_back(pMaterial);
    Load();
}

TEST_F(DamagedScenery, ManyNodesMayNameTheSameGeometries)
{
    constexpr u32 k_ui32Many = 5000;
    CGeometry* pModel = NewSquare();
    CGeometry* pFirst = AddChain(nullptr, &CGeometry::m_pNextGeometry, k_ui32Many);
    for (CGeometry* pGeometry = pFirst; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
        pGeometry->m_pSharedGeometry = pModel;
    for (u32 i = 0; i < k_ui32Many; ++i)
        AddSquare(k_vAhead)->m_pFirstGeometry = pFirst;
    Load();
}

TEST_F(DamagedScenery, ManyEmptyTexturesAreSoonGone)
{
    CRasterManager& rRasters = *Draft().m_pGraphic->m_pRasterManager;
    rRasters.m_pDictionary = Draft().New<CTextureDictionary>();
    rRasters.m_aEntries.resize(300000, {"", false});
    Load();
}

TEST(DamagedSizes, StayWithinTheBudget)
{
    constexpr i32 k_i32Side = 256;
    constexpr u64 k_ui64Cost = gfx::GetPixelCost(k_i32Side, k_i32Side); // of each of these
    constexpr u32 k_ui32Particles = k_ui64Cost / gfx::GetParticleCost(1);

    CParticleGeometry tank;
    tank.SetTank(std::make_unique<gfx::ParticleTank>(k_ui32Particles, gfx::ParticleTank::k_Positions));
    CGeometry copy;
    copy.m_pSharedGeometry = &tank;
    CParticleGeometry emitter;
    emitter.SetEmitter(std::make_unique<gfx::Emitter>(k_ui32Particles / 2)); // and as many in its tank
    CTextureDictionary pictures;
    pictures.AddTexture("picture", gfx::Image(k_i32Side, k_i32Side));
    const gfx::Expense others(gfx::k_ui64Budget - 4 * k_ui64Cost); // there is room for one more

    {
        ObjectFile file({&tank, &copy, &emitter, &pictures});
        EXPECT_FALSE(file.Read());
        EXPECT_TRUE(file.GetCopy(tank).m_pAtomic);
        EXPECT_FALSE(file.GetCopy(copy).m_pAtomic);
        EXPECT_FALSE(file.GetCopy(emitter).m_pAtomic);
        EXPECT_FALSE(file.GetCopy(pictures).GetTextures().Find("picture"));
    }
    EXPECT_TRUE(gfx::CanAfford(k_ui64Cost)) << "what is gone costs nothing";
}

TEST_F(DamagedScenery, RastersStayWithinTheBudget)
{
    CRasterManager& rRasters = *Draft().m_pGraphic->m_pRasterManager;
    rRasters.m_pDictionary = Draft().New<CTextureDictionary>();
    rRasters.m_aEntries = {{"first", true, 16384, 12000}, {"second", true, 16384, 12000}};
    Load();
    EXPECT_TRUE(FindTextureByName("first"));
    EXPECT_FALSE(FindTextureByName("second"));
}

TEST(DamagedEmitter, DoesntSpendItsTimeOnParticlesThatDieAtBirth)
{
    gfx::Emitter emitter(k_ui32MostParticles);
    emitter.m_i32PerEmission = k_ui32MostParticles;
    emitter.m_fEmissionGap = 1e-20f;
    gfx::Atomic atomic;
    for (u32 i = 0; i < 10; ++i)
        emitter.Update(atomic, emitter.m_fLife);
    EXPECT_EQ(emitter.GetLiveCount(), 0u);
}

TEST(DamagedBoneChain, HasNoMoreLimitsThanItsBodyHolds)
{
    std::vector<u8> aBytes(300, 0xFF); // 255 sets of 255 joints
    CKIKChain chain;
    CKBodyIo io = CKBodyIo::Read(aBytes, nullptr, CKLoadContext::Level);
    chain.TransferBody(io);
    std::size_t limits = 0;
    for (const CKIKJointSet& rSet : chain.m_apSets)
        limits += rSet.m_aLimits.size();
    EXPECT_LT(limits, aBytes.size());
}

TEST(DamagedFilm, HasNoPicturesLargerThanAnyScreen)
{
    audio::Output output;
    EXPECT_FALSE(video::Film::Open(GetTestData("huge-picture.png"), {}, output)); // 8000 by 8000, in 8 kilobytes
}
