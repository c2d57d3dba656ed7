#include "sample/props/Festival.h"

#include "authoring/Copies.h"
#include "authoring/Lights.h"
#include "authoring/Pictures.h"
#include "authoring/Sculptor.h"
#include "authoring/stage/Daylight.h"
#include "authoring/stage/Land.h"
#include "render/CAnimatedClone.h"
#include "render/CCloneManager.h"
#include "render/CSGLight.h"
#include "render/CSGRootNode.h"
#include "render/CSpawnNode.h"
#include "sample/figures/FarFigure.h"
#include "sample/figures/Figure.h"
#include "sample/figures/FigurePaint.h"
#include "sample/props/Plants.h"
#include "showcase/CKHkShowCloneColours.h"

namespace
{
constexpr CKColour k_aClothes[] = {{214, 56, 44, 255},   {52, 104, 204, 255}, {244, 196, 48, 255}, {60, 160, 84, 255},
                                   {238, 236, 226, 255}, {150, 76, 176, 255}, {240, 128, 40, 255}};

// Its tunic is of the cloth, so that every clone can have it in another colour.
CloneModel AddVillagerModel(SampleLevel& a_rLevel, const figure::Look& a_rLook, const gfx::Ref<gfx::Texture>& a_pCloth,
                            bool a_bFarAway)
{
    constexpr f32 k_fDetail = 0.4f;
    const gfx::Ref<gfx::Mesh> pBody = a_bFarAway ? figure::MakeFarBody(a_rLook) : figure::MakeBody(a_rLook, k_fDetail);
    figure::PaintInOne(a_rLevel, *pBody, a_rLook.m_Tunic);
    for (gfx::Mesh::Part& rPart : pBody->m_aParts)
        if (rPart.m_pMaterial->m_Colour == a_rLook.m_Tunic)
            rPart.m_pMaterial->m_pTexture = a_pCloth;
    CloneModel model;
    model.m_aBones = figure::MakeSkeleton();
    model.m_ui32Value = gfx::InstanceSet::Instance::k_AsAWhole;
    AddCloneElement(a_rLevel, model, pBody);
    return model;
}

gfx::Ref<gfx::Mesh> MakeCup()
{
    constexpr CKColour k_Silver = {250, 250, 250, 255};
    Sculptor cup;
    cup.AddColumn(k_Silver, {{0.6f, 0},
                             {0.9f, 0.3f},
                             {0.92f, 0.36f},
                             {0.8f, 0.33f},
                             {0.55f, 0.28f},
                             {0.4f, 0.14f},
                             {0.32f, 0.05f},
                             {0.22f, 0.09f},
                             {0.12f, 0.06f},
                             {0.05f, 0.22f},
                             {0, 0.25f}});
    return cup.GetMesh();
}

gfx::Ref<gfx::Mesh> MakeGlobe()
{
    Sculptor globe;
    globe.AddEgg({}, {0, -0.38f, 0}, {0.3f, 0.33f, 0.3f});
    globe.GetMesh()->m_aParts[0].m_pMaterial->m_fAmbient = 1.2f; // glows
    globe.AddColumn({40, 36, 40, 255}, {{0, 0.02f}, {-0.05f, 0.1f}, {-0.12f, 0.2f}});
    return globe.GetMesh();
}
} // namespace

void AddLamp(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fHeight,
             std::span<const CKColour> a_aColours)
{
    constexpr f32 k_fPeriod = 6.0f;
    constexpr CKBox k_Reach = {{2.6f, 3.0f, 2.6f}, {-2.6f, -1.5f, -2.6f}};
    constexpr CKBox k_AroundCup = {{0.3f, 0.9f, 0.3f}, {-0.3f, 0, -0.3f}};
    Scenery& rScenery = a_rLevel.m_Scenery;

    // The light and its set stay with the level, whatever becomes of the parent.
    CNode* pSpot = rScenery.AddNode(*a_rLevel.m_pSceneRoot, a_vPlace);
    CLightSet* pSet = AddLightSet(a_rLevel, &k_AroundCup, pSpot);
    const CKColour shine = a_aColours[0];
    CSGLight* pLight =
        AddLight(a_rLevel, *pSpot, k_Reach, 1, {shine.r, shine.g, shine.b, 215}, shine, {0.5f, -1, -0.3f});
    pLight->m_LightSets = {pSet};
    if (a_aColours.size() > 1)
        CycleColours(*pLight, a_aColours, k_fPeriod);

    for (const auto& [pMesh, height] : {std::pair(MakeCup(), 0.0f), {MakeGlobe(), a_fHeight}})
    {
        CNode* pNode = rScenery.AddNode(a_rParent, a_vPlace + k_vUpwards * height);
        rScenery.AddMaterial(*rScenery.AddGeometry(*pNode, pMesh))->m_ui32Flags |= CMaterial::k_GivesWay;
        LightWith(*pNode, pSet);
    }
}

void AddCrowd(SampleLevel& a_rLevel, CSGBranch& a_rParent, std::span<const Place> a_aPlaces, bool a_bFarAway)
{
    auto* pColours = a_rLevel.AddActor<CKHkShowCloneColours>();
    pColours->m_pCloth = a_rLevel.AddTexture("cloth", PaintGrain({235, 235, 235, 255}, 0.3f, 32));
    std::vector<CloneModel> aModels(a_bFarAway ? FigureMaker::k_ui32LookCount / 2 : FigureMaker::k_ui32LookCount);
    for (u32 i = 0; i < aModels.size(); ++i)
        aModels[i] = AddVillagerModel(a_rLevel, FigureMaker::GetLook(i), pColours->m_pCloth, a_bFarAway);
    const u32 ui32Cheer = AddLoneClip(a_rLevel, figure::MakeCheer());
    if (CLightSet*& rpLights = GetCloneManager(a_rLevel).m_pOwnerLink; !rpLights)
        rpLights = AddLightSet(a_rLevel);

    Dice dice(21);
    for (const Place& rPlace : a_aPlaces)
    {
        auto* pVillager = AddClone<CAnimatedClone>(a_rLevel, a_rParent, dice.Pick(aModels), rPlace.m_vPoint);
        pVillager->SetModellingMatrix(rPlace.GetMatrix(dice.Roll(0.85f, 1.1f)));
        PlayForEver(*pVillager, NewClipPlayer(a_rLevel, figure::k_BoneCount), ui32Cheer);
        pVillager->m_fSpeed = dice.Roll(0.6f, 1.4f);
        pColours->m_aWearers.push_back({pVillager, dice.Pick(k_aClothes)});
    }
}

void AddCorn(SampleLevel& a_rLevel, CSGBranch& a_rParent, std::span<const Place> a_aPlaces, const Land* a_pLand)
{
    constexpr Finish k_Corn = {Stuff::Wheat, Rgb(0xF4CC68)};
    Model sheaves;
    for (const Place& rPlace : {Place{{0.1f, 0, -1.1f}, 20}, Place{{-0.1f, 0, 0}, 65}, Place{{0, 0, 1.1f}, 115}})
        sheaves.Add(MakeTuft(k_Corn, 1.7f, 1.15f), rPlace);
    Model::Part& rSheaves = sheaves.m_Parts.at(k_Corn.m_eStuff);
    rSheaves.AddBacks(); // what fades has one alpha reference only
    Daylight().Illuminate(rSheaves);
    Scenery& rScenery = a_rLevel.m_Scenery;
    CGeometry* pModel = rScenery.AddGeometry(*a_rLevel.New<CNode>(), rSheaves.MakeMesh(GetTexture(k_Corn.m_eStuff)));
    rScenery.AddMaterial(*pModel)->m_ui32Flags |= CMaterial::k_Alpha;

    CKSpawnPool* pPool = AddSpawnPool(a_rLevel, 60.0f, 80.0f);
    AddSway(a_rLevel, *pPool, 7.0f, 2.5f, true, 5);
    for (const Place& rPlace : a_aPlaces)
    {
        CKMatrix place = rPlace.GetMatrix();
        if (a_pLand)
        {
            place.up = a_pLand->GetNormal(rPlace.m_vPoint);
            place.right = GetUnit(CrossVector3(place.up, place.at));
            place.at = CrossVector3(place.right, place.up);
        }
        AddSpawnNode<CSpawnNode>(a_rLevel, a_rParent, *pPool, *pModel, rPlace.m_vPoint)->SetModellingMatrix(place);
    }
}
