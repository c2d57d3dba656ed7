// The orchard of the practice green: a bed for each kind of bonus, plates that throw some, one that fills the beds
// again, mounds with something below, a rack that sells apples, and caged larks.

#include "authoring/Scripts.h"
#include "levelobjects/CKGrpBonusPool.h"
#include "sample/levels/AppleRack.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/BuriedSacks.h"
#include "sample/levels/ElderFizz.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/Furniture.h"
#include "sample/props/Plants.h"
#include "showcase/CKHkShowSower.h"

namespace
{
using Game = CKQ4GameManager;

constexpr f32 k_fBedWidth = 3.2f;

struct Bed
{
    u8 m_ui8Kind;
    u32 m_ui32Count;
    const char* m_szName = nullptr; // of an upgrade
};
constexpr Bed k_aBeds[] = {
    {Game::k_Coin, 5},
    {Game::k_TenCoins, 2},
    {Game::k_HealthPoint, 3},
    {Game::k_Triple, 1},
    {Game::k_Potion, 1},
    {Game::k_Tenfold, 1},
    {Game::k_HealthMaximum, 1, "orchard pie"},
    {Game::k_GaugeUpgrade, 1, "orchard honey"},
    {Game::k_SpecialItem, 1, "orchard chalk"},
};

void AddBed(Workshop& a_rShop, const Place& a_rPlace, const Bed& a_rBed)
{
    Stage& rStage = a_rShop.m_Stage;
    rStage.m_Ground.AddPatch({.m_Place = a_rPlace,
                              .m_vSize = {k_fBedWidth, 1.5f},
                              .m_Tint = Rgb(0x94683C),
                              .m_fRounding = 0.6f,
                              .m_fFurrows = 0.5f});
    if (a_rBed.m_szName)
        return PutUpgrade(a_rShop.m_rWorld, rStage, a_rBed.m_ui8Kind, a_rBed.m_szName, a_rPlace.m_vPoint);
    std::vector<CKVector3> avPlaces;
    for (u32 i = 0; i < a_rBed.m_ui32Count; ++i)
        avPlaces.push_back(a_rPlace.At(k_fBedWidth * ((f32(i) + 0.5f) / f32(a_rBed.m_ui32Count) - 0.5f), 0).m_vPoint);
    PutBonuses(rStage, a_rBed.m_ui8Kind, avPlaces);
}

CKSphere PutPlate(Workshop& a_rShop, const Place& a_rPlace, u32 a_ui32Ring)
{
    return {a_rShop.m_Stage.Put(MakePlate(Rgb(a_ui32Ring)), a_rPlace).m_vPoint, k_fPlateRadius};
}

void PutSacks(Workshop& a_rShop, const Place& a_rMiddle)
{
    using Sacks = BuriedSacks;
    struct Spot
    {
        CKVector2 m_vPlace;
        Sacks::Content m_eContent;
    };
    constexpr Spot k_aSpots[] = {{{-5.7f, 2.8f}, Sacks::k_Pennies},  {{-2.9f, 3.1f}, Sacks::k_Doubtful},
                                 {{-0.1f, 2.8f}, Sacks::k_Doubtful}, {{2.7f, 3.1f}, Sacks::k_Doubtful},
                                 {{-1.6f, 5.3f}, Sacks::k_Doubtful}, {{1.3f, 5.4f}, Sacks::k_Doubtful},
                                 {{-6.1f, 5.1f}, Sacks::k_Unburied}, {{5.2f, 2.4f}, Sacks::k_Unburied}};
    const Sacks sacks(a_rShop);
    for (const Spot& rSpot : k_aSpots)
        sacks.Put(a_rMiddle.At(rSpot.m_vPlace.x, rSpot.m_vPlace.y, 70.0f * rSpot.m_vPlace.x), rSpot.m_eContent);
}
} // namespace

void AddOrchard(Workshop& a_rShop, const Place& a_rMiddle)
{
    constexpr f32 k_fAcross = 4.1f, k_fAlong = 2.3f, k_fFirst = 0.8f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    AddStorm(a_rShop);
    for (u32 i = 0; i < std::size(k_aBeds); ++i)
        AddBed(a_rShop, a_rMiddle.At(k_fAcross * (f32(i % 3) - 1.0f), k_fFirst - k_fAlong * f32(i / 3)), k_aBeds[i]);
    Dice dice(83);
    for (const f32 x : {-5.4f, 0.0f, 5.4f})
        a_rShop.m_Stage.Put(MakeOak(Rgb(0x88B048), dice), a_rMiddle.At(x, -7.6f), 0.5f);
    AddOrchardLarks(a_rShop, a_rMiddle);
    PutSacks(a_rShop, a_rMiddle);
    AddAppleRack(a_rShop, a_rMiddle.At(6.2f, 4.4f, -90));

    constexpr f32 k_fEver = 3.0f;
    for (const BonusLayout eLayout : {k_ThrownAround, k_ThrownAhead})
    {
        const f32 side = eLayout == k_ThrownAround ? -1.0f : 1.0f;
        const Place plate = a_rMiddle.At(side * 4.6f, 7.2f);
        auto& rSower = *rLevel.AddActor<CKHkShowSower>();
        rSower.m_Plate = PutPlate(a_rShop, plate, 0xF0B838);
        rSower.m_fInterval = k_fEver;
        rSower.m_pBonuses = AddBonusData(rLevel, {{Game::k_Coin, 5, 9, eLayout}, {Game::k_HealthPoint, 1, 1, eLayout}});
        rSower.m_vFrom = a_rMiddle.At(side * 4.6f, 5.2f).m_vPoint;
        rSower.m_vDirection = a_rMiddle.At(0, -1).m_vPoint - a_rMiddle.m_vPoint;
    }

    Scripts scripts(rLevel);
    ScriptTrigger refill = scripts.AddTrigger(scripts.AddDomain());
    refill.When(scripts.AddZone(PutPlate(a_rShop, a_rMiddle.At(0, 7.2f), 0x58A858)).m_EnteredEvents);
    for (CKGrpBase* pPool : rLevel.m_pGameManager->m_pBonusGroup->GetChildGroups())
        refill.Send(*pPool, CKGrpBonusPool::k_MsgPutBack);
}
