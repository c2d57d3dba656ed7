#pragma once

// Tells each player who comes near a place what he can do there, unless something more urgent offers itself. Somebody
// switches it off once it has been done.

#include "core/CKShapes.h"
#include "engine/CKHkBase.h"

class CKHeroAccess;
class CKLocText;

class CKHkShowHint : public CKClass<CKHkShowHint, CKHkBase, 2, 484>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnLevelStart() override { m_bDone = false; }
    void Update(const CKTimer& a_rTimer) override;

    CKSphere m_Where;
    CKLocText* m_pText = nullptr;

protected:
    virtual bool IsFor(const CKHeroAccess& a_rHero) const;

    bool m_bDone = false;
};
