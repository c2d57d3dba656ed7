// Where the game is saved: a bench under a lamp, in each valley.

#include "render/CSGRootNode.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "showcase/CKHkShowSavePlace.h"

namespace
{
struct SavePlace
{
    Valley m_eValley;
    f32 m_fX; // along the valley
    f32 m_fAside;
    const char* m_szName;
    u32 m_ui32Start; // never changes
    Words m_aTitle;
};

void Add(World& a_rWorld, Workshop& a_rShop, const SavePlace& a_rPlace)
{
    Stage& rStage = a_rShop.m_Stage;
    const Road& rRoad = GetRoad();
    const Place spot =
        rStage.m_Land.Drop(rRoad.Beside(rRoad.FindAlong(a_rPlace.m_eValley, a_rPlace.m_fX), a_rPlace.m_fAside));
    rStage.m_Ground.AddPatch({.m_Place = spot, .m_vSize = {3.6f, 3.6f}, .m_Tint = Rgb(0xD8C8A8), .m_fRounding = 1.8f});
    rStage.Put(MakeBench(), spot.At(0, -1.7f));
    Model lantern;
    lantern.Add(MakeLantern(Rgb(0xFFDC88)), Place{PutLampPost(rStage, spot.At(2.5f, -2.2f))});
    rStage.Put(std::move(lantern));

    auto* pSave = rStage.m_rLevel.AddActor<CKHkShowSavePlace>();
    pSave->m_vPlace = spot.m_vPoint;
    pSave->m_vFacing = GetBearing(spot.m_fHeading);
    pSave->m_pSpawnPoint = a_rWorld.AddStart(rStage.m_rLevel, Stage::GetSectorNumber(a_rPlace.m_eValley),
                                             a_rPlace.m_szName, a_rPlace.m_ui32Start);
    pSave->m_pSpawnPoint->m_pTitle = a_rWorld.AddText(a_rPlace.m_aTitle);
}
} // namespace

void AddSavePlaces(World& a_rWorld, Workshop& a_rShop)
{
    const SavePlace aPlaces[] = {
        {k_Village, -14.0f, 4.6f, "village bench", 2, {u"By the village road", u"Au bord du village"}},
        {k_Fields, 4.0f, 4.8f, "fields bench", 3, {u"The fields", u"Les champs"}},
        {k_Lakeside, -16.0f, 5.0f, "lakeside bench", 4, {u"The lakeside", u"Au bord du lac"}},
    };
    for (const SavePlace& rPlace : aPlaces)
        Add(a_rWorld, a_rShop, rPlace);
}
