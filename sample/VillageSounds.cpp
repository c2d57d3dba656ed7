// What is heard in the village: music, a fountain, birds, a bell and a crier.

#include "render/CSGRootNode.h"
#include "sample/Figure.h"
#include "sample/Sculptor.h"
#include "sample/Sounds.h"
#include "sample/World.h"

// Answers the bell, which hangs from a frame.
static CNode* AddBell(Scenery& a_rScenery, CSGBranch& a_rParent, const CKVector3& a_vPlace)
{
    constexpr f32 k_fHeight = 3.6f;
    CNode* pFrame = a_rScenery.AddNode(a_rParent, a_vPlace);
    ShapeBuilder wood(FindTextureByName("wood"));
    for (const f32 x : {-0.8f, 0.8f})
        wood.AddBlock({x - 0.1f, 0, -0.1f}, {x + 0.1f, k_fHeight, 0.1f}, 1.0f);
    wood.AddBlock({-1.1f, k_fHeight, -0.14f}, {1.1f, k_fHeight + 0.2f, 0.14f}, 1.0f);
    a_rScenery.AddGeometry(*pFrame, wood);

    const ShapeBuilder bronze =
        Turn("path", 14, {{0.01f, -0.7f}, {0.44f, -0.8f}, {0.29f, -0.55f}, {0.25f, -0.2f}, {0.17f, -0.05f}, {0, 0}});
    CNode* pBell = a_rScenery.AddNode(*pFrame, {0, k_fHeight, 0});
    a_rScenery.AddGeometry(*pBell, bronze);
    return pBell;
}

// Somebody on a stone, who faces against z. Answers the mouth.
static CNode* AddCrier(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace)
{
    constexpr CKVector3 k_vMouth = {0, 0.085f, 0.17f}; // from the neck
    Scenery& rScenery = a_rLevel.m_Scenery;
    rScenery.AddWall(a_rParent, a_vPlace - CKVector3{0.5f, 0, 0.5f}, a_vPlace + CKVector3{0.5f, 0.5f, 0.5f});
    CAnimatedNode* pFigure =
        FigureMaker(a_rLevel).Add(a_rParent, a_vPlace + CKVector3{0, 0.5f, 0}, FigureMaker::GetLook(0));
    pFigure->SetRotation({0, 1, 0}, 180.0f);
    auto* pHead = rScenery.New<CNode>();
    pFigure->AttachToBone(figure::k_Head, *pHead);

    Sculptor mouth;
    mouth.AddEgg({70, 20, 24, 255}, {}, {0.045f, 0.04f, 0.02f});
    CNode* pMouth = rScenery.AddNode(*pHead, k_vMouth);
    rScenery.AddGeometry(*pMouth, mouth.GetMesh());
    return pMouth;
}

static void AddVillageSounds(World& a_rWorld)
{
    SampleLevel& rLevel = a_rWorld.GetLevel(1);
    Scenery& rScenery = rLevel.m_Scenery;
    CSGRootNode& rRoot = *rLevel.m_pSceneRoot;
    Sounds sounds(a_rWorld, rLevel);
    sounds.AddMusic(std::array{ComposeJig(), ComposeWaltz()});
    sounds.AddSplashing(rScenery.AddNode(rRoot, {-9, 1, 12})); // the fountain
    sounds.AddChime(AddBell(rScenery, rRoot, {6.5f, 0, 32.5f}));
    for (const CKVector3& vTreeTop : {CKVector3{-5, 5, 10}, {18, 6, 20}, {15, 6, -6}})
        sounds.AddBird(rScenery.AddNode(rRoot, vTreeTop));
    sounds.AddCrier(AddCrier(rLevel, rRoot, {-2.9f, 0, 27}),
                    "hear ye, hear ye! the trials begin at noon, and all may come.");
}
static const Topic s_Topic(Topic::Life, AddVillageSounds);
