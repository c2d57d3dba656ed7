#pragma once

// The collision meshes of a part of a sector. While the sector is there, it keeps them where their nodes are and shows
// those that are switched on to the collision service, highest first.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <vector>

class CCollisionMeshBase;

class CKMeshKluster : public CKClass<CKMeshKluster, CKBaseObject, 12, 66>
{
public:
    static constexpr u8 k_ui8FileOwned = 2;

    bool IsScenery() const override { return true; }
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;

    void OnSectorIn();
    void OnSectorOut();
    void Refresh(const CKTimer& a_rTimer); // once a frame while the sector is there

    CKMeshKluster* m_pNext = nullptr; // of the sector
    CKBox m_Bounds;
    std::vector<CCollisionMeshBase*> m_apMeshes;
    std::vector<CCollisionMeshBase*> m_apSecondMeshes; // are moved as well, and seen by nobody
    std::vector<CCollisionMeshBase*> m_apThirdMeshes;

private:
    void Rebuild();
    void SortActive();
    void ShowActive();

    std::vector<CCollisionMeshBase*> m_apActive;
    u8 m_ui8Parity = 0;
};
