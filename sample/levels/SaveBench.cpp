#include "sample/levels/SaveBench.h"

#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "showcase/CKHkShowSavePlace.h"

void AddSaveBench(World& a_rWorld, Workshop& a_rShop, const Place& a_rPlace, const char* a_szName, u32 a_ui32Start,
                  const Words& a_raTitle)
{
    Stage& rStage = a_rShop.m_Stage;
    const Place spot = rStage.m_Land.Drop(a_rPlace);
    rStage.m_Ground.AddPatch({.m_Place = spot, .m_vSize = {3.6f, 3.6f}, .m_Tint = Rgb(0xD8C8A8), .m_fRounding = 1.8f});
    rStage.Put(MakeBench(), spot.At(0, -1.7f));
    Model lantern;
    lantern.Add(MakeLantern(k_Candlelight), Place{PutLampPost(rStage, spot.At(2.5f, -2.2f))});
    rStage.Put(std::move(lantern));

    const Setting& rSetting = rStage.m_Setting;
    const i32 sector = rSetting.m_FindSector ? Stage::GetSectorNumber(rSetting.m_FindSector(spot.m_vPoint)) : 0;
    auto* pSave = rStage.m_rLevel.AddActor<CKHkShowSavePlace>();
    pSave->m_vPlace = spot.m_vPoint;
    pSave->m_vFacing = GetBearing(spot.m_fHeading);
    pSave->m_pSpawnPoint = a_rWorld.AddStart(rStage.m_rLevel, sector, a_szName, a_ui32Start);
    pSave->m_pSpawnPoint->m_pTitle = a_rWorld.AddText(a_raTitle);
}
