#pragma once

// Offers something to whoever stands there, and tells when he takes it: a stall, a desk.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"
#include "events/CKEventList.h"
#include "input/CKInputActions.h"

#include <array>

class CKLocTextAccessor;

class CKHkShowOffer : public CKClass<CKHkShowOffer, CKHkBase, 2, 404>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Update(const CKTimer& a_rTimer) override;

    CKSphere m_Place;
    CKLocTextAccessor* m_pPrompt = nullptr; // names the button for a blow
    CKEventList m_TakenEvents;

private:
    std::array<bool, k_ui32InputPlayerCount> m_abOffered = {}; // to each player's hero, in the last frame
};
