#pragma once

// Asks the zones of the loaded sectors who is there, before the game's objects move on.

#include "core/CKBaseObject.h"

#include <vector>

class CKDetectedMovable;
class CSGLeaf;

class CKSrvDetect : public CKClass<CKSrvDetect, CKSrvBase, 1, 19>
{
public:
    CKSrvDetect();
    ~CKSrvDetect() override;

    void Unload() override { m_apFollowed.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;
    void Notify(u32 a_ui32Kind) override;
    void OnLanguageLoaded(u32 a_ui32Value, u32 a_ui32Unused) override { BeginAnew(); }
    void PrepareEvent() override { BeginAnew(); } // see CKDetectorBase
    void OnSectorLoadedEarly(u32 a_ui32Sector) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Update(const CKTimer& a_rTimer) override;

    void NotePlaced(const CSGLeaf& a_rNode); // somebody has put it where it is: it has passed nothing on its way

    // For whoever leads or joins; see CKDetectedMovable.
    std::vector<CKDetectedMovable*> m_apFollowed;

private:
    template <class Function>
    void ForEachDetector(Function a_Function) const;
    void BeginAnew();
};
