#include "sample/figures/Figure.h"

#include "authoring/Copies.h"
#include "authoring/Creatures.h"
#include "authoring/Lights.h"
#include "authoring/Sculptor.h"
#include "authoring/Shadows.h"
#include "authoring/Sprites.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CSkinGeometry.h"
#include "sample/figures/FigurePaint.h"
#include "showcase/CKHkShowGait.h"

using namespace figure;

FigureMaker::FigureMaker(SampleLevel& a_rLevel)
    : m_rLevel(a_rLevel), m_pClips(a_rLevel.New<CAnimationDictionary>()), m_pShadow(a_rLevel.New<CKShadowCpnt>())
{
    MakeShadows(a_rLevel, a_rLevel.AddTexture("blob", PaintBlob()));
    m_pShadow->m_fWidth = m_pShadow->m_fLength = 1.0f;
    m_pShadow->m_Colour.a = 150;
    m_pClips->m_ui32Rows = CKHkShowGait::k_MoveCount;
    for (auto pMake : {MakeIdle, MakeWave, MakeWalk, MakeRun}) // in the order of the moves
        m_pClips->m_aui32References.push_back(AddLoneClip(a_rLevel, pMake()));
}

const Look& FigureMaker::GetLook(u32 a_ui32Number)
{
    // Blue, yellow and green with brass belong to the heroes, who are to be found among the others at a glance.
    constexpr CKColour k_Red = {206, 62, 50, 255}, k_Clay = {206, 116, 76, 255}, k_Green = {76, 150, 84, 255};
    constexpr CKColour k_Yellow = {246, 196, 66, 255}, k_Plum = {146, 82, 156, 255}, k_Teal = {52, 158, 160, 255};
    constexpr CKColour k_Linen = {240, 230, 206, 255}, k_Slate = {72, 80, 108, 255}, k_Earth = {150, 118, 80, 255};
    constexpr CKColour k_Ginger = {204, 104, 44, 255}, k_Brown = {98, 62, 40, 255}, k_Black = {54, 44, 46, 255};
    constexpr CKColour k_Grey = {218, 216, 214, 255};
    constexpr CKColour k_Fair = {252, 206, 172, 255}, k_Tanned = {228, 170, 126, 255}, k_Dark = {170, 116, 82, 255};
    static constexpr Look k_aLooks[k_ui32LookCount] = {
        {k_Linen, k_Earth, k_Green, k_Brown, k_Fair, Head::Cap, Load::Lantern},
        {k_Red, k_Linen, k_Yellow, k_Ginger, k_Fair, Head::Plaits, Load::Basket},
        {k_Green, k_Slate, k_Red, k_Grey, k_Tanned, Head::StrawHat, Load::Lantern, true},
        {k_Clay, k_Slate, k_Linen, k_Black, k_Dark, Head::Plaits, Load::Basket},
        {k_Plum, k_Linen, k_Yellow, k_Grey, k_Fair, Head::Bun, Load::Lantern},
        {k_Teal, k_Earth, k_Yellow, k_Ginger, k_Tanned, Head::Cap, Load::Basket, true}};
    return k_aLooks[a_ui32Number % k_ui32LookCount];
}

CAnimatedNode* FigureMaker::AddBody(CSGBranch& a_rParent, const CKVector3& a_vPlace, const Look& a_rLook, f32 a_fDetail)
{
    constexpr CKBox k_AroundFigure = {{0.4f, 1.7f, 0.4f}, {-0.4f, 0, -0.4f}};
    auto* pFigure = m_rLevel.m_Scenery.New<CAnimatedNode>();
    pFigure->SetPosition(a_vPlace);
    a_rParent.AddChild(*pFigure);
    const gfx::Ref<gfx::Mesh> pBody = MakeBody(a_rLook, a_fDetail);
    PaintInOne(m_rLevel, *pBody);
    m_rLevel.m_Scenery.AddGeometry<CSkinGeometry>(*pFigure, pBody);
    pFigure->CreateSkeleton(MakeSkeleton());
    ConnectBlender(*pFigure, *m_rLevel.New<CKBlenderController>(), *m_rLevel.New<CKAnmKeyFrameController>(),
                   *m_rLevel.New<CKAnmKeyFrameController>());

    CLightSet* pLights = AddLightSet(m_rLevel, &k_AroundFigure, pFigure);
    LightWith(*pFigure, pLights);
    CNode* pLoad = AddLoad(*pFigure, a_rLook.m_eLoad);
    LightWith(*pLoad, pLights);
    if (a_rLook.m_eLoad == Load::Lantern)
        m_rLevel.m_Scenery.AddGeometry(*pLoad, MakeLanternGlass());
    LetGiveWay(m_rLevel.m_Scenery, *pFigure);
    return pFigure;
}

CAnimatedNode* FigureMaker::Add(CSGBranch& a_rParent, const CKVector3& a_vPlace, const Look& a_rLook, f32 a_fDetail)
{
    CAnimatedNode* pFigure = AddBody(a_rParent, a_vPlace, a_rLook, a_fDetail);
    auto* pGait = m_rLevel.AddActor<CKHkShowGait>();
    pGait->m_pNode = pFigure;
    pGait->m_pClips = m_pClips;
    pGait->m_pShadow = m_pShadow;
    pGait->m_fWalkStride = k_fWalkStride;
    pGait->m_fRunStride = k_fRunStride;
    return pFigure;
}

CKHkMovableCharacter& FigureMaker::AddCharacter(CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fHeading,
                                                const Look& a_rLook)
{
    if (!m_pCharacterClips)
    {
        m_pCharacterClips = m_rLevel.New<CAnimationDictionary>();
        for (auto pMake : {MakeIdle, MakeWalk, MakeRun, MakeWave, MakeChat}) // in the order of the gaits
            m_pCharacterClips->m_aui32References.push_back(AddLoneClip(m_rLevel, pMake()));
        m_pCharacterClips->m_ui32Rows = static_cast<u32>(m_pCharacterClips->m_aui32References.size());
    }
    auto& rCharacter = *m_rLevel.AddActor<CKHkMovableCharacter>();
    rCharacter.m_pNode = AddBody(a_rParent, a_vPlace, a_rLook, 0.6f);
    rCharacter.m_pNode->SetRotation(k_vWorldUp, a_fHeading);
    rCharacter.m_pAnimations = m_pCharacterClips;
    rCharacter.m_pShadow = m_pShadow;
    return rCharacter;
}

void FigureMaker::FitGaits(CKHkMovableCharacter& a_rCharacter)
{
    ::FitGaits(a_rCharacter, k_fWalkStride / k_fStrideSeconds, k_fRunStride / k_fStrideSeconds);
}

CNode* FigureMaker::AddLoad(CAnimatedNode& a_rFigure, Load a_eLoad)
{
    auto* pLoad = m_rLevel.m_Scenery.New<CNode>();
    const gfx::Ref<gfx::Mesh> pMesh = MakeLoad(a_eLoad);
    PaintInOne(m_rLevel, *pMesh);
    m_rLevel.m_Scenery.AddGeometry(*pLoad, pMesh);
    a_rFigure.AttachToBone(k_Load, *pLoad);
    return pLoad;
}
