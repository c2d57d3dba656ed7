#include "sample/Festival.h"

#include "render/CSGRootNode.h"
#include "sample/Copies.h"
#include "sample/Figure.h"
#include "sample/Lights.h"
#include "showcase/CKHkShowCloneColours.h"

namespace
{
constexpr CKColour k_aClothes[] = {{214, 56, 44, 255},   {52, 104, 204, 255}, {244, 196, 48, 255}, {60, 160, 84, 255},
                                   {238, 236, 226, 255}, {150, 76, 176, 255}, {240, 128, 40, 255}};

// The same in every run, 0 to 1.
f32 GetChance(u32 a_ui32Index, u32 a_ui32Question)
{
    return GetNoise(i32(a_ui32Index), i32(a_ui32Question), 1, 1 << 16);
}

// In rows, and not quite straight.
CKVector3 GetPlaceInField(u32 a_ui32Index, u32 a_ui32Columns, u32 a_ui32Rows, f32 a_fSpacing)
{
    const f32 x = f32(a_ui32Index % a_ui32Columns) - f32(a_ui32Columns - 1) * 0.5f;
    const f32 z = f32(a_ui32Index / a_ui32Columns) - f32(a_ui32Rows - 1) * 0.5f;
    const CKVector3 vOff = {GetChance(a_ui32Index, 0) - 0.5f, 0, GetChance(a_ui32Index, 1) - 0.5f};
    return (CKVector3{x, 0, z} + vOff * 0.5f) * a_fSpacing;
}

// Its tunic is of the cloth, so that every clone can have it in another colour.
CloneModel AddVillagerModel(SampleLevel& a_rLevel, const figure::Look& a_rLook, const gfx::Ref<gfx::Texture>& a_pCloth)
{
    constexpr f32 k_fDetail = 0.6f;
    const gfx::Ref<gfx::Mesh> pBody = figure::MakeBody(a_rLook, k_fDetail);
    for (gfx::Mesh::Part& rPart : pBody->m_aParts)
        if (rPart.m_pMaterial->m_Colour == a_rLook.m_Tunic)
            rPart.m_pMaterial->m_pTexture = a_pCloth;
    CloneModel model;
    model.m_aBones = figure::MakeSkeleton();
    AddCloneElement(a_rLevel, model, pBody);
    return model;
}

CNode* AddStatue(Scenery& a_rScenery, CSGBranch& a_rParent)
{
    CNode* pStatue = a_rScenery.AddNode(a_rParent, {}, 25.0f);
    ShapeBuilder stone(FindTextureByName("plaster"));
    stone.AddBlock({-0.8f, 0, -0.8f}, {0.8f, 0.1f, 0.8f}, 2.0f);
    stone.AddBlock({-0.35f, 0.1f, -0.35f}, {0.35f, 0.6f, 0.35f}, 2.0f);
    f32 height = 0.6f;
    for (f32 half : {0.22f, 0.08f, 0.08f, 0.18f, 0.28f, 0.33f, 0.36f}) // a cup
    {
        stone.AddBlock({-half, height, -half}, {half, height + 0.15f, half}, 2.0f);
        height += 0.15f;
    }
    a_rScenery.AddGeometry(*pStatue, stone);
    return pStatue;
}
} // namespace

CNode* AddLamp(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace,
               std::span<const CKColour> a_aColours)
{
    constexpr f32 k_fHeight = 3.0f;
    constexpr f32 k_fPeriod = 6.0f;
    constexpr CKBox k_Reach = {{1.5f, k_fHeight, 1.5f}, {-1.5f, -0.5f, -1.5f}};
    constexpr CKBox k_AroundStatue = {{0.8f, 1.7f, 0.8f}, {-0.8f, 0, -0.8f}};
    Scenery& rScenery = a_rLevel.m_Scenery;

    CNode* pLamp = rScenery.AddNode(a_rParent, a_vPlace);
    ShapeBuilder post(FindTextureByName("wood"));
    post.AddBlock({0.95f, 0, 0.0f}, {1.07f, k_fHeight, 0.12f}, 1.0f);
    post.AddBlock({-0.2f, k_fHeight - 0.15f, 0.02f}, {0.95f, k_fHeight - 0.05f, 0.1f}, 1.0f);
    rScenery.AddGeometry(*pLamp, post);

    CNode* pGlass = rScenery.AddNode(*pLamp, {0, k_fHeight - 0.35f, 0.06f});
    ShapeBuilder glass;
    glass.AddBlock({-0.15f, -0.2f, -0.15f}, {0.15f, 0.2f, 0.15f}, 1.0f);
    glass.GetMesh()->m_aParts[0].m_pMaterial->m_fAmbient = 2.5f; // glows
    rScenery.AddGeometry(*pGlass, glass);

    CNode* pStatue = AddStatue(rScenery, *pLamp);
    CLightSet* pSet = AddLightSet(a_rLevel, &k_AroundStatue, pStatue);
    LightWith(*pStatue, pSet);
    LightWith(*pGlass, pSet);

    const CKColour shine = a_aColours[0];
    CSGLight* pLight =
        AddLight(a_rLevel, *pLamp, k_Reach, 1, {shine.r, shine.g, shine.b, 110}, shine, {-0.3f, -1, 0.5f});
    pLight->m_LightSets = {pSet};
    if (a_aColours.size() > 1)
        CycleColours(*pLight, a_aColours, k_fPeriod);
    return pLamp;
}

void AddCrowd(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vCentre, u32 a_ui32Columns,
              u32 a_ui32Rows)
{
    constexpr f32 k_fSpacing = 1.15f;
    auto* pColours = a_rLevel.AddActor<CKHkShowCloneColours>();
    pColours->m_pCloth = a_rLevel.AddTexture("cloth", PaintGrain({235, 235, 235, 255}, 0.3f, 32));
    std::array<CloneModel, FigureMaker::k_ui32LookCount> aModels;
    for (u32 i = 0; i < aModels.size(); ++i)
        aModels[i] = AddVillagerModel(a_rLevel, FigureMaker::GetLook(i), pColours->m_pCloth);
    const u32 ui32Cheer = AddLoneClip(a_rLevel, figure::MakeCheer());
    if (CLightSet*& rpLights = GetCloneManager(a_rLevel).m_pOwnerLink; !rpLights)
        rpLights = AddLightSet(a_rLevel);

    for (u32 i = 0; i < a_ui32Columns * a_ui32Rows; ++i)
    {
        const CKVector3 vPlace = a_vCentre + GetPlaceInField(i, a_ui32Columns, a_ui32Rows, k_fSpacing);
        const CloneModel& rModel = aModels[u32(GetChance(i, 6) * 1000.0f) % aModels.size()];
        auto* pVillager = AddClone<CAnimatedClone>(a_rLevel, a_rParent, rModel, vPlace);
        pVillager->SetUniformScale(0.85f + 0.25f * GetChance(i, 2));
        pVillager->RotateInPlace({0, 1, 0}, 150.0f + 60.0f * GetChance(i, 3));
        PlayForEver(*pVillager, NewClipPlayer(a_rLevel, figure::k_BoneCount), ui32Cheer);
        pVillager->m_fSpeed = 0.6f + 0.8f * GetChance(i, 4);
        pColours->m_aWearers.push_back({pVillager, k_aClothes[u32(GetChance(i, 5) * 1000.0f) % std::size(k_aClothes)]});
    }
}

void AddCorn(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vCentre, u32 a_ui32Columns, u32 a_ui32Rows)
{
    constexpr f32 k_fSpacing = 0.5f;
    constexpr u32 k_ui32Stalks = 9;
    ShapeBuilder sheaf;
    for (u32 i = 0; i < k_ui32Stalks; ++i)
    {
        const f32 angle = k_fTwoPi * f32(i) / k_ui32Stalks;
        const CKVector3 vOut = {std::sin(angle), 0, std::cos(angle)};
        const CKVector3 vSide = CKVector3{vOut.z, 0, -vOut.x} * 0.025f;
        const CKVector3 vFoot = vOut * 0.06f;
        const CKVector3 vTip = vOut * 0.25f + CKVector3{0, 0.7f + 0.4f * GetChance(i, 0), 0};
        AddTwoSided(sheaf, {vTip - vSide * 0.3f, vFoot - vSide, vFoot + vSide, vTip + vSide * 0.3f});
    }
    CGeometry* pModel = a_rLevel.m_Scenery.AddGeometry(*a_rLevel.New<CNode>(), sheaf);
    pModel->m_Color = {240, 206, 104, 255};

    CKSpawnPool* pPool = AddSpawnPool(a_rLevel, 30.0f, 45.0f);
    AddSway(a_rLevel, *pPool, 12.0f, 2.5f, true, 5);
    for (u32 i = 0; i < a_ui32Columns * a_ui32Rows; ++i)
        AddSpawnNode<CSpawnNode>(a_rLevel, a_rParent, *pPool, *pModel,
                                 a_vCentre + GetPlaceInField(i, a_ui32Columns, a_ui32Rows, k_fSpacing));
}

static void AddFestival(World& a_rWorld)
{
    constexpr CKColour k_Red = {255, 110, 80, 255};
    constexpr CKColour k_Green = {110, 255, 130, 255};
    constexpr CKColour k_Blue = {110, 150, 255, 255};
    SampleLevel& rLevel = a_rWorld.GetLevel(1);
    CSGRootNode& rRoot = *rLevel.m_pSceneRoot;
    AddLamp(rLevel, rRoot, {3.4f, 0, 4}, std::array{k_Red});
    AddLamp(rLevel, rRoot, {-3.6f, 0, 4}, std::array{k_Blue});
    AddLamp(rLevel, rRoot, {-6.4f, 0, 5}, std::array{k_Green, k_Blue, k_Red});
    AddCrowd(rLevel, rRoot, {0, 0, 35}, 7, 5); // behind the crossing, where the cart turns
    AddCorn(rLevel, rRoot, {7.5f, 0, 4.5f}, 10, 6);
}
static const Topic s_Topic(Topic::Life, AddFestival);
