#pragma once

// Asks the zones of the loaded sectors who is there, before the game's objects move on.

#include "core/CKBaseObject.h"

#include <vector>

class CKDetectedMovable;

class CKSrvDetect : public CKClass<CKSrvDetect, CKSrvBase, 1, 19>
{
public:
    CKSrvDetect();
    ~CKSrvDetect() override;

    void Unload() override { m_apFollowed.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;
    void Notify(u32 a_ui32Kind) override;
    void OnLanguageLoaded(u32 a_ui32Value, u32 a_ui32Unused) override; // all zones begin anew
    void OnSectorLoadedEarly(u32 a_ui32Sector) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Update(const CKTimer& a_rTimer) override;

    // For whoever leads, joins or is put somewhere; see CKDetectedMovable.
    std::vector<CKDetectedMovable*> m_apFollowed;

private:
    template <class Function>
    void ForEachDetector(Function a_Function) const;
};
