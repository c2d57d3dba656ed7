#include "authoring/Copies.h"

#include "render/CAnimatedClone.h"
#include "render/CBackgroundManager.h"
#include "render/CClone.h"
#include "render/CCloneManager.h"
#include "render/CGeometry.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKGraphic.h"
#include "render/CKSpawnPool.h"
#include "render/CKSpawnPoolParams.h"
#include "render/CMultiGeometryBasic.h"
#include "render/CRenderer.h"
#include "render/CSkinGeometry.h"
#include "render/CSpawnAnimatedNode.h"
#include "render/CSpawnManager.h"
#include "render/CSpawnNode.h"
#include "render/CSpawnPoolRenderParam.h"
#include "render/CTextureDictionary.h"
#include "render/CZoneNode.h"
#include "render/TextureIo.h"
#include "tests/render/SceneFixture.h"

namespace
{
constexpr CKColour k_White;
constexpr CKColour k_Red = {255, 0, 0, 255};
constexpr CKVector3 k_vLeft = {2, 0, 8};
constexpr CKVector3 k_vMiddle = {0, 0, 8};
constexpr CKVector3 k_vRight = {-2, 0, 8};
constexpr CKVector3 k_vUp = {0, 2, 0};
const std::vector<gfx::Hierarchy::Node> k_aOneBone = {{0, true, false}};

class CopiesTest : public SceneFixture
{
protected:
    static void TieToBone(gfx::Mesh& a_rMesh)
    {
        a_rMesh.m_pSkin = std::make_unique<gfx::Skin>();
        a_rMesh.m_pSkin->m_aInverseBind.resize(1);
        a_rMesh.m_pSkin->m_aVertices.resize(a_rMesh.m_aPositions.size(), {{0}, {1.0f}});
    }
    // Holds the bone up.
    u32 AddLift() { return AddLoneClip(Draft(), {100.0f, {{{0.0f, {{}, k_vUp}}}}, {}, 1.0f, k_vUp}); }
    // Seen from up to a metre around the origin.
    CZoneNode* AddZone(const CKVector3& a_vPlace)
    {
        auto* pVolume = Draft().New<CMultiGeometryBasic>();
        pVolume->m_ui8ShapeVariant = CMultiGeometryBasic::k_Box;
        pVolume->m_Box = {{1, 1, 1}, {-1, -1, -1}};
        auto* pZone = AddSquare<CZoneNode>(a_vPlace);
        pZone->m_ZoneVolumes = {pVolume};
        return pZone;
    }

    static CRenderer& Renderer() { return *Pages().m_pGraphic->m_pRenderer; }
    // Objects come in another order than they were made in.
    template <class Node>
    static Node& GetAt(const CKVector3& a_vPlace)
    {
        u32 i = 0;
        while (Get<Node>(i).GetPosition() != a_vPlace)
            ++i;
        return Get<Node>(i);
    }
};
} // namespace

TEST_F(CopiesTest, ClonesAreDrawnWhereTheirNodesAreSeen)
{
    auto* pTextures = Draft().New<CTextureDictionary>();
    pTextures->AddTexture("cloth", gfx::Image(2, 2));
    Draft().m_Contents.m_apObjects.push_back(pTextures);
    CloneModel model;
    AddCloneElement(Draft(), model, MakeSquare(FindTextureByName("cloth")));
    for (const CKVector3& vPlace : {k_vLeft, k_vMiddle, k_vRight, -k_vMiddle})
        AddClone<CClone>(Draft(), Root(), model, vPlace)->SetCloneTag(7);
    Load();
    CCloneManager& rManager = *Renderer().m_pCloneManager;
    const std::vector<CNode*>& rapClones = rManager.m_aClones;
    const gfx::Texture* pCloth = FindTextureByName("cloth").Get();
    EXPECT_EQ(rapClones[0]->GetCloneTag(), 7);

    rManager.SetInstanceValue(rapClones[1], pCloth, k_Red);
    Step();
    EXPECT_TRUE(Shows(k_vLeft, k_White));
    EXPECT_TRUE(Shows(k_vMiddle, k_Red));
    EXPECT_TRUE(Shows(k_vRight, k_White));
    EXPECT_FALSE(rManager.m_pInstanceSet->m_aInstances[3].m_bActive) << "behind the camera";

    rapClones[0]->SetHidden(true);
    rapClones[2]->SetFlags(CNode::k_DistanceGiven | CNode::k_DistanceUsed, true);
    rapClones[3]->SetPosition(k_vMiddle + k_vUp);
    EXPECT_FALSE(rManager.ResetInstanceValues(nullptr));
    EXPECT_TRUE(rManager.ResetInstanceValues(pCloth));
    Step();
    EXPECT_TRUE(Shows(k_vLeft, k_Nothing));
    EXPECT_TRUE(Shows(k_vMiddle, k_White));
    EXPECT_TRUE(Shows(k_vRight, k_Nothing));
    EXPECT_TRUE(Shows(k_vMiddle + k_vUp, k_White));

    rapClones[1]->Unload();
    Pages().m_pSceneRoot->AddChild(*rapClones[1]);
    rapClones[1]->AfterLoad(CKLoadContext::Level);
    Step();
    EXPECT_TRUE(Shows(k_vMiddle, k_White)) << "its sector has come again";
}

TEST_F(CopiesTest, AnimatedClonesHavePosesOfTheirOwn)
{
    CloneModel model;
    model.m_aBones = k_aOneBone;
    const gfx::Ref<gfx::Mesh> pMesh = MakeSquare();
    TieToBone(*pMesh);
    AddCloneElement(Draft(), model, pMesh);
    PlayForEver(*AddClone<CAnimatedClone>(Draft(), Root(), model, k_vLeft), NewClipPlayer(Draft(), 1), AddLift());
    AddClone<CAnimatedClone>(Draft(), Root(), model, k_vRight);
    Load();
    Step();
    EXPECT_TRUE(Shows(k_vLeft, k_Nothing));
    EXPECT_TRUE(Shows(k_vLeft + k_vUp, k_White));
    EXPECT_TRUE(Shows(k_vRight, k_White));
}

TEST_F(CopiesTest, ClonesWithoutTheirInstancesAreRefused)
{
    CCloneManager& rManager = GetCloneManager(Draft());
    AddClone<CClone>(Draft(), Root(), {}, k_vLeft);
    rManager.m_pInstanceSet->m_aInstances.emplace_back();
    std::vector<u8> aBytes;
    rManager.m_aClones = {nullptr};
    auto out = CKBodyIo::Write(aBytes, nullptr, CKLoadContext::Level);
    rManager.TransferBody(out);
    auto in = CKBodyIo::Read(aBytes, nullptr, CKLoadContext::Level);
    rManager.TransferBody(in);
    EXPECT_FALSE(rManager.m_pInstanceSet);
}

TEST_F(CopiesTest, SpawnNodesFadeWithTheDistance)
{
    CKSpawnPool* pPool = AddSpawnPool(Draft(), 8.0f, 12.0f);
    CGeometry* pModel = NewSquare();
    const std::pair<CKVector3, CKColour> aCases[] = {
        {{0, 0, 8}, k_White}, {{2, 0, 10}, {127, 127, 172, 255}}, {{-2, 0, 12}, k_Nothing}};
    for (const auto& [vPlace, want] : aCases)
        AddSpawnNode<CSpawnNode>(Draft(), Root(), *pPool, *pModel, vPlace);
    AddSpawnNode<CSpawnNode>(Draft(), Root(), *pPool, *pModel, {0, 2, 7})->m_Binding.m_ui32Variant = 5;
    Load();
    Step();
    for (const auto& [vPlace, want] : aCases)
        EXPECT_TRUE(Shows(vPlace, want)) << vPlace.z;
    EXPECT_TRUE(Shows({0, 2, 7}, k_Nothing)) << "no such variant";
}

TEST_F(CopiesTest, SpawnNodesBowWhereTheyArePushedAndComeToRest)
{
    CKSpawnPool* pPool = AddSpawnPool(Draft(), 50.0f, 60.0f);
    AddSway(Draft(), *pPool, 30.0f, 0.5f, false, 1);
    for (const CKVector3& vPlace : {k_vMiddle, k_vRight})
        AddSpawnNode<CSpawnNode>(Draft(), Root(), *pPool, *NewSquare(), vPlace)->SetRotation({0, 1, 0}, 70.0f);
    Draft().m_pGraphic->m_pRenderer->m_pSpawnManager->m_aTouchers = {{AddSquare(k_vMiddle + CKVector3{1, 0, 0})}};
    Load();
    CNode& rWalker = Get<CNode>();
    const CSpawnNode& rBush = GetAt<CSpawnNode>(k_vMiddle);
    const CKVector3& vUp = rBush.GetWorldMatrix().up;
    Step(2);
    for (u32 i = 0; i < 8; ++i)
    {
        rWalker.SetPosition(rWalker.GetPosition() - CKVector3{0.125f, 0, 0});
        Step();
    }
    EXPECT_LT(vUp.x, -0.3f);
    EXPECT_NEAR(vUp.z, 0.0f, 1e-4f);
    EXPECT_EQ(GetAt<CSpawnNode>(k_vRight).GetWorldMatrix().up.y, 1.0f) << "shares the slot, but isn't touched";
    Step(32);
    EXPECT_EQ(vUp.y, 1.0f) << "who stands still pushes no more";
}

TEST_F(CopiesTest, SpawnNodesSwayByThemselvesWhileTheLevelRuns)
{
    CKSpawnPool* pPool = AddSpawnPool(Draft(), 50.0f, 60.0f);
    AddSway(Draft(), *pPool, 30.0f, 0.25f, true, 2);
    for (const CKVector3& vPlace : {k_vLeft, k_vRight})
        AddSpawnNode<CSpawnNode>(Draft(), Root(), *pPool, *NewSquare(), vPlace);
    Load();
    const CKVector3& vUp = Get<CSpawnNode>(0).GetWorldMatrix().up;
    Renderer().m_pSpawnManager->OnSectorLoadedEarly(3); // has no variant
    Renderer().m_pSpawnManager->OnSectorLoadedEarly(0);
    Step(20); // more than a period
    EXPECT_NE(vUp, Get<CSpawnNode>(1).GetWorldMatrix().up);
    Renderer().m_pSpawnManager->OnLevelStop();
    Step();
    EXPECT_EQ(vUp.y, 1.0f);
}

TEST_F(CopiesTest, AnimatedSpawnNodesShareSkeletons)
{
    CKSpawnPool* pPool = AddSpawnPool(Draft(), 50.0f, 60.0f);
    pPool->m_ui32Flags = CKSpawnPool::k_InStep;
    for (u32 i = 0; i < 2; ++i)
        pPool->m_aInstances.push_back({gfx::Hierarchy::CreateFrame(k_aOneBone), NewClipPlayer(Draft(), 1)});
    pPool->m_pAnimationSource = Draft().New<CAnimatedNode>();
    PlayForEver(*pPool->m_pAnimationSource, pPool->m_aInstances[0].m_pController, AddLift());
    auto* pModel = NewSquare<CSkinGeometry>();
    TieToBone(*pModel->GetRenderGeometry());
    for (const CKVector3& vPlace : {k_vLeft, k_vMiddle, k_vRight})
        AddSpawnNode<CSpawnAnimatedNode>(Draft(), Root(), *pPool, *pModel, vPlace)
            ->AttachToBone(0, *AddSquare(k_vUp * 0.6f));
    Load();
    Step(4);
    for (const CKVector3& vPlace : {k_vLeft, k_vMiddle, k_vRight})
    {
        EXPECT_TRUE(Shows(vPlace + k_vUp, k_White));
        EXPECT_TRUE(Shows(vPlace + k_vUp * 1.6f, k_White)) << "what it carries";
    }
    const auto& raInstances = Get<CKSpawnPool>().m_aInstances;
    EXPECT_GT(raInstances[0].m_fTime, 0.0f);
    EXPECT_EQ(raInstances[0].m_fTime, raInstances[1].m_fTime) << "two copies move the time on once";
    EXPECT_EQ(GetAt<CSpawnAnimatedNode>(k_vLeft).m_pHierarchy, GetAt<CSpawnAnimatedNode>(k_vRight).m_pHierarchy);
}

TEST_F(CopiesTest, ZoneNodesAreSeenFromInside)
{
    AddZone(k_vMiddle);
    Load();
    for (const auto& [z, want] : {std::pair{1.5f, k_Nothing}, {1.0f, k_White}, {-2.0f, k_Nothing}})
    {
        Pages().m_pViewManager->m_pCameraNode->SetPosition({0, 0, z});
        Step();
        EXPECT_TRUE(Shows(k_vMiddle, want)) << z;
    }
}

TEST_F(CopiesTest, AZoneRulesItsBackgroundWhicheverComesFirst)
{
    AddZone(k_vLeft)->SetFlags(CZoneNode::k_RulesBackground, true);
    CRenderer& rDrafted = *Draft().m_pGraphic->m_pRenderer;
    rDrafted.m_pBackgroundManager->m_aRecords = {{AddSquare(k_vMiddle)}};
    rDrafted.AddUpdateManager(*rDrafted.m_pBackgroundManager);
    Load();
    CSGMovable& rCamera = *Pages().m_pViewManager->m_pCameraNode;
    for (CNode* pFirst : std::initializer_list<CNode*>{&Get<CNode>(), &Get<CZoneNode>()})
    {
        Pages().m_pSceneRoot->AddChild(*pFirst);
        for (const auto& [z, want] : {std::pair{0.0f, k_White}, {1.5f, k_Nothing}, {1.0f, k_White}, {-2.0f, k_Nothing}})
        {
            rCamera.SetPosition({0, 0, z});
            Step();
            EXPECT_TRUE(Shows(k_vMiddle, want)) << z;
        }
    }
    Pages().m_pSceneRoot->RemoveChild(Get<CZoneNode>());
    Step(2);
    EXPECT_TRUE(Shows(k_vMiddle, k_White)) << "the zone has left the scene";
}
