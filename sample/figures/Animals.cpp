#include "sample/figures/Animals.h"

#include "authoring/Creatures.h"
#include "authoring/Lights.h"
#include "authoring/World.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "fx/signs/CKInputIconFx.h"
#include "render/CAnimatedClone.h"
#include "render/CAnimationDictionary.h"
#include "render/CCloneManager.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CSkinGeometry.h"
#include "sample/figures/AnimalParts.h"
#include "sample/figures/FigurePaint.h"
#include "sample/figures/HeroEffects.h"
#include "sample/props/Signs.h"

AnimalMaker::AnimalMaker(SampleLevel& a_rLevel, Sounds& a_rSounds)
    : m_rLevel(a_rLevel), m_rSounds(a_rSounds), m_pShadow(a_rLevel.New<CKShadowCpnt>())
{
    m_pShadow->m_fWidth = 0.8f;
    m_pShadow->m_fLength = 1.1f;
    m_pShadow->m_Colour.a = 140;
    if (CLightSet*& rpLights = GetCloneManager(a_rLevel).m_pOwnerLink; !rpLights)
        rpLights = AddLightSet(a_rLevel);
}

CAnimationDictionary* AnimalMaker::AddGaits(animal::Parts& a_rParts)
{
    auto* pClips = m_rLevel.New<CAnimationDictionary>();
    const std::vector<u32> aui32Clips = AddClips(m_rLevel, a_rParts.m_aClips);
    for (const u8 ui8Clip : a_rParts.m_aui8Gaits)
        pClips->m_aui32References.push_back(aui32Clips[ui8Clip]);
    pClips->m_ui32Rows = static_cast<u32>(a_rParts.m_aui8Gaits.size());
    return pClips;
}

CKHkMovableCharacter& AnimalMaker::AddClone(CSGBranch& a_rParent, Kind& a_rKind, animal::Parts (*a_pMake)(),
                                            const Place& a_rPlace)
{
    if (!a_rKind.m_pClips)
    {
        animal::Parts parts = a_pMake();
        figure::PaintInOne(m_rLevel, *parts.m_pMesh);
        a_rKind.m_Model.m_aBones = parts.m_aBones;
        a_rKind.m_Model.m_ui32Value = gfx::InstanceSet::Instance::k_GivesWay;
        AddCloneElement(m_rLevel, a_rKind.m_Model, parts.m_pMesh);
        a_rKind.m_pClips = AddGaits(parts);
    }
    const std::size_t bones = a_rKind.m_Model.m_aBones.size();
    auto& rFigure = *::AddClone<CAnimatedClone>(m_rLevel, a_rParent, a_rKind.m_Model, a_rPlace.m_vPoint);
    rFigure.SetRotation(k_vUpwards, a_rPlace.m_fHeading);
    ConnectBlender(rFigure, *m_rLevel.New<CKBlenderController>(), *NewClipPlayer(m_rLevel, bones),
                   *NewClipPlayer(m_rLevel, bones));
    auto& rAnimal = *m_rLevel.AddActor<CKHkMovableCharacter>();
    rAnimal.m_pNode = &rFigure;
    rAnimal.m_pAnimations = a_rKind.m_pClips;
    rAnimal.m_pShadow = m_pShadow;
    return rAnimal;
}

CKHkMovableCharacter& AnimalMaker::AddSheep(CSGBranch& a_rParent, const Place& a_rPlace, const CKBox& a_rPasture,
                                            f32 a_fSize)
{
    CKHkMovableCharacter& rSheep = AddClone(a_rParent, m_Sheep, animal::MakeSheep, a_rPlace);
    LetGraze(rSheep, a_rPasture);
    FitGaits(rSheep, animal::k_fSheepWalk * a_fSize, animal::k_fSheepRun * a_fSize);
    rSheep.m_Values.m_fScale = a_fSize;
    rSheep.m_pSounds = m_rSounds.AddSheep();
    return rSheep;
}

CKHkMovableCharacter& AnimalMaker::AddSwallow(CSGBranch& a_rParent, const CKVector3& a_vPlace, const CKBox& a_rSky)
{
    CKHkMovableCharacter& rSwallow = AddClone(a_rParent, m_Swallow, animal::MakeSwallow, {a_vPlace});
    LetFly(rSwallow, a_rSky);
    rSwallow.m_pSounds = m_rSounds.AddSwallow();
    return rSwallow;
}

CKHkMovableCharacter& AnimalMaker::AddPuffball(CSGBranch& a_rParent, const Place& a_rPlace)
{
    constexpr CKBox k_Around = {{0.4f, 0.8f, 0.4f}, {-0.4f, 0, -0.4f}};
    animal::Parts parts = animal::MakePuffball();
    figure::PaintInOne(m_rLevel, *parts.m_pMesh);
    auto& rFigure = *m_rLevel.m_Scenery.New<CAnimatedNode>();
    rFigure.SetPosition(a_rPlace.m_vPoint);
    rFigure.SetRotation(k_vUpwards, a_rPlace.m_fHeading);
    a_rParent.AddChild(rFigure);
    m_rLevel.m_Scenery.AddGeometry<CSkinGeometry>(rFigure, parts.m_pMesh);
    figure::LetGiveWay(m_rLevel.m_Scenery, rFigure);
    rFigure.CreateSkeleton(parts.m_aBones);
    ConnectBlender(rFigure, *m_rLevel.New<CKBlenderController>(), *m_rLevel.New<CKAnmKeyFrameController>(),
                   *m_rLevel.New<CKAnmKeyFrameController>());
    LightWith(rFigure, AddLightSet(m_rLevel, &k_Around, &rFigure));

    auto& rPuffball = *m_rLevel.AddActor<CKHkMovableCharacter>();
    rPuffball.m_pNode = &rFigure;
    rPuffball.m_pShadow = m_pShadow;
    LetBurst(m_rLevel, rPuffball, animal::k_fPuffball);
    rPuffball.m_ui32Behaviour |= CKHkMovableCharacter::k_PlaysClips | CKHkMovableCharacter::k_VariesClips;
    rPuffball.m_pAnimations = AddGaits(parts);
    rPuffball.m_pDestroyEffect = AddSporeBurst(m_rLevel, m_rSounds);
    rPuffball.m_pPromptIcon = AddInputIcon(m_rLevel, GameAction::k_Hit);
    rPuffball.m_pPromptIcon->m_vOffset = {0.0f, 1.2f, 0.0f};
    return rPuffball;
}
