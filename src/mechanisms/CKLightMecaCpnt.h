#pragma once

// What a puzzle of light shares: the pieces that rays can find, the motes that drift in them, and the mark at the end
// of the one that a player steers.

#include "core/CKMath.h"
#include "mechanisms/CKMecaCpntBase.h"

#include <array>
#include <vector>

class CFogBoxNodeFx;
class CKHkLightBase;
class CNode;

class CKLightMecaCpnt : public CKClass<CKLightMecaCpnt, CKMecaCpntBase, 6, 7>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Init() override;
    void Unload() override { m_ppElements.clear(); }

    void AddElement(CKHkLightBase& a_rElement);
    void RemoveElement(CKHkLightBase& a_rElement);
    // The nearest one that the ray would reach, within so many metres. Null: it shines on.
    CKHkLightBase* FindAimedElement(const CKHkLightBase& a_rRay, f32 a_fLength) const;

    void AssignFogBox(const CKHkLightBase& a_rUser, const CKMatrix& a_rPlace, f32 a_fLength);
    void ReleaseFogBox(const CKHkLightBase& a_rUser);
    void ShowEndMarker(const CKHkLightBase& a_rUser, const CKMatrix& a_rPlace);
    void HideEndMarker(const CKHkLightBase& a_rUser);

    struct FogSlot
    {
        CFogBoxNodeFx* m_pFogBox = nullptr;
        const CKHkLightBase* m_pUser = nullptr;
    };
    std::array<FogSlot, 10> m_aFogSlots; // they may name the same node
    CNode* m_pEndMarker = nullptr;
    u32 m_ui32Setting = 0;   // kept from the file
    bool m_bInertia = false; // of its turning mirrors
    bool m_bFreeAim = true;

private:
    std::vector<CKHkLightBase*> m_ppElements;
    const CKHkLightBase* m_pEndMarkerUser = nullptr;
};
