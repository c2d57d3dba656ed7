// Corner K: swallows circle over the grass, where puffballs grow. Whoever strikes one finds a penny in it, and it grows
// again.

#include "authoring/Scripts.h"
#include "enemies/CKHkMovableCharacter.h"
#include "render/CSGRootNode.h"
#include "sample/figures/Animals.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/Furniture.h"
#include "sample/props/Plants.h"

namespace
{
void LetGrowAgain(SampleLevel& a_rLevel, CKHkMovableCharacter& a_rPuffball)
{
    constexpr f32 k_fSeconds = 15.0f;
    Scripts scripts(a_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKTimeCounter& rTime = scripts.AddTimer(k_fSeconds);
    scripts.AddTrigger(rDomain).When(a_rPuffball.m_evOnDestroyed).Send(rTime, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain)
        .WhenScripted(rTime.m_EndEvents)
        .Send(a_rPuffball, CKHkMovableCharacter::k_MsgShow, true);
}

void AddPuffballs(Workshop& a_rShop, AnimalMaker& a_rAnimals, const Place& a_rBed)
{
    constexpr CKVector2 k_avPlaces[] = {{-2.3f, 0.3f}, {0.1f, -0.7f}, {2.2f, 0.5f}};
    a_rShop.m_Stage.m_Ground.AddPatch(
        {.m_Place = a_rBed, .m_vSize = {6.6f, 3.0f}, .m_Tint = Rgb(0x6C9438), .m_fRounding = 1.4f});
    CKBonusData* pPenny = AddBonusData(a_rShop.m_rLevel, {{CKQ4GameManager::k_Coin, 1, 1, k_ThrownAround}});
    for (const CKVector2& v : k_avPlaces)
    {
        CKHkMovableCharacter& rPuffball =
            a_rAnimals.AddPuffball(*a_rShop.m_rLevel.m_pSceneRoot, a_rShop.m_Stage.m_Land.Drop(a_rBed.At(v.x, v.y)));
        rPuffball.m_pBonus = pPenny;
        LetGrowAgain(a_rShop.m_rLevel, rPuffball);
    }
}

// Their sky reaches over the neighbours' hedge: they need room to turn.
void AddSwallows(Workshop& a_rShop, AnimalMaker& a_rAnimals, const Place& a_rMiddle)
{
    constexpr u32 k_ui32Swallows = 6;
    constexpr f32 k_fHeight = 13.0f;
    CKBox sky;
    SetBoxFromCentre(sky, a_rMiddle.ToWorld({6.0f, 0.5f * k_fHeight, 0}), {12.0f, 0.5f * k_fHeight, 11.0f});
    for (u32 i = 0; i < k_ui32Swallows; ++i)
        a_rAnimals.AddSwallow(*a_rShop.m_rLevel.m_pSceneRoot,
                              a_rMiddle.Around(60.0f * f32(i), 5.0f).ToWorld({0, 5.0f + 0.5f * f32(i), 0}), sky);
}
} // namespace

void AddCompanionsGreen(Workshop& a_rShop, const Place& a_rMiddle)
{
    AnimalMaker animals(a_rShop.m_rLevel, a_rShop.m_Sounds);
    AddPuffballs(a_rShop, animals, a_rMiddle.At(0, -3.0f));
    AddSwallows(a_rShop, animals, a_rMiddle);
    a_rShop.m_Stage.Put(MakeBench(), a_rMiddle.At(-5.2f, 3.0f, 90));
}
