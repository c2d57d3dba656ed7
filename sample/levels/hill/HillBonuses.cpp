// Pennies show the safe way up, and off the way lies what makes heroes stronger.

#include "authoring/Scripts.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/hill/Hill.h"
#include "script/speech/CKSekens.h"

namespace
{
using Game = CKQ4GameManager;

constexpr i32 k_i32InRow = 8;

void PutRow(Stage& a_rStage, f32 a_fFrom, f32 a_fTo, f32 a_fAside)
{
    std::vector<CKVector3> avPlaces;
    for (i32 i = 0; i < k_i32InRow; ++i)
    {
        const f32 along = std::lerp(a_fFrom, a_fTo, f32(i) / f32(k_i32InRow - 1));
        avPlaces.push_back(a_rStage.m_Land.Drop(GetHillWay(along).At(a_fAside, 0)).m_vPoint);
    }
    PutBonuses(a_rStage, Game::k_Coin, avPlaces);
}

// Along the planks.
void PutRowOverGap(Stage& a_rStage)
{
    std::vector<CKVector3> avPlaces;
    for (i32 i = 0; i < k_i32InRow; ++i)
        avPlaces.push_back({std::lerp(Hill::k_fGapFrom, Hill::k_fGapTo, (f32(i) + 0.5f) / f32(k_i32InRow)),
                            Hill::k_fPlanks, Hill::k_fPlanksZ});
    PutBonuses(a_rStage, Game::k_Coin, avPlaces);
}

void SayWhatHoneyDoes(SampleLevel& a_rLevel, const CKVector3& a_vPot)
{
    constexpr f32 k_fReach = 1.0f;
    Scripts scripts(a_rLevel);
    scripts.AddTrigger(scripts.AddDomain())
        .When(scripts.AddZone(CKSphere{a_vPot, k_fReach}).m_EnteredEvents)
        .Send(*a_rLevel.m_Speech.Add({{{k_Orla,
                                        {u"More honey in our pots! Now we can\\ncarry a scarecrow for longer.",
                                         u"Plus de miel dans nos pots ! On porte\\n"
                                         u"un épouvantail plus longtemps."}}}},
                                     {.m_ui32Flags = k_ui32ToItsEnd, .m_szOnce = "first honey"}),
              CKSekens::k_MessagePlay);
}
} // namespace

void AddHillBonuses(Workshop& a_rShop)
{
    Stage& rStage = a_rShop.m_Stage;
    AddBonuses(a_rShop);
    PutBonuses(rStage, Game::k_Coin, GetCleanStones(rStage.m_Land)); // before the toll gate
    PutBonuses(rStage, Game::k_Coin, GetBarrelBays(rStage.m_Land));  // beside what rolls down the first ramp
    PutRowOverGap(rStage);
    PutRow(rStage, 192.0f, 206.0f, -1.4f); // past the saw
    PutRow(rStage, 270.0f, 287.0f, 0.0f);  // up to the court

    const auto putUpgrade = [&](u8 a_ui8Kind, const char* a_szName, const CKVector3& a_vPlace, f32 a_fAbove = 0.0f) {
        PutUpgrade(a_rShop.m_rWorld, rStage, a_ui8Kind, a_szName, rStage.m_Land.Drop(a_vPlace) + k_vUpwards * a_fAbove);
    };
    putUpgrade(Game::k_HealthMaximum, "hill pie", {-28.2f, 0, -30.8f}, k_fHillLedge); // on the toll house's store
    const CKVector3 vHoney = {30.2f, 0, -12.6f};                                      // between shed and hay
    putUpgrade(Game::k_GaugeUpgrade, "hill honey", vHoney);
    SayWhatHoneyDoes(a_rShop.m_rLevel, rStage.m_Land.Drop(vHoney));
    putUpgrade(Game::k_SpecialItem, "hill chalk", {-3.8f, 0, Hill::k_fWay}); // walled up in the gap
    const CKVector3 vGallery = rStage.m_Land.Drop(CKVector3{-30.4f, 0, 10.4f}) + k_vUpwards * k_fHillLedge;
    PutBonuses(rStage, Game::k_TenCoins, {&vGallery, 1}); // in the chapel
}
