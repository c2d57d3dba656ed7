#pragma once

// Knows the level's clips by number: which bank, and which one in it.

#include "core/CKBaseObject.h"

#include <vector>

class CSectorAnimation;
namespace gfx
{
struct Clip;
}

class CAnimationManager : public CKClass<CAnimationManager, CKBaseObject, 13, 8>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;
    static constexpr u32 k_ui32NoAnimation = 0xFFFFFFFF;
    static constexpr u32 MakeReference(u32 a_ui32Bank, u32 a_ui32Index) { return a_ui32Bank << 24 | a_ui32Index; }

    void Unload() override { m_apDictionaries.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    const gfx::Clip* GetAnimation(u32 a_ui32Reference) const; // null where there is none

    std::vector<CSectorAnimation*> m_apDictionaries; // by bank
};
