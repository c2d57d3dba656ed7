#pragma once

// The scene nodes that a level's zones watch: those of heroes, usually. A node is followed while somebody wants it to
// be, and counts while its sector is loaded.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <vector>

class CSGLeaf;
class CSGMovable;

class CKDetectedMovable : public CKClass<CKDetectedMovable, CKBaseObject, 12, 161>
{
public:
    struct Entry
    {
        void TransferBody(CKBodyIo& a_rIo);

        bool Counts() const { return m_bEnabled && m_bLive; }
        CKVector3 GetPosition() const; // where it is now

        CSGMovable* m_pNode = nullptr;
        u32 m_ui32Sector = 0;
        bool m_bLive = true; // followed
        bool m_bEnabled = false;
        CKVector3 m_vPosition; // in the last frame
    };

    void Unload() override { m_aEntries.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;

    // Null does nothing.
    void StartTracking(const CSGMovable* a_pNode);
    void StopTracking(const CSGMovable* a_pNode);
    void NotePlaced(const CSGLeaf& a_rNode); // it, and what hangs from it, has passed nothing on its way here

    void RefreshPositions();
    void EnableSector(u32 a_ui32Sector);
    void DisableSector(u32 a_ui32Sector);

    std::vector<Entry> m_aEntries;
};
