#pragma once

// A group of triggers that are switched on and off together. While it is off, so are the domains below it, whatever
// their own state says.

#include "core/CKBaseObject.h"

#include <vector>

class CKTrigger;

class CKTriggerDomain : public CKClass<CKTriggerDomain, CKBaseObject, 12, 163>
{
public:
    enum Flag : u32
    {
        k_Active = 1 << 0,
        k_ActiveAtStart = 1 << 1,
        k_OneTriggerOnly = 1 << 2, // the first one that acts is the frame's last
    };
    enum Message : u16
    {
        k_MsgActivate = 0x2200,
        k_MsgDeactivate = 0x2201,
        k_MsgToggle = 0x2202,
    };
    static constexpr u32 k_ui32IsActive = 1; // a condition for scripts

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;

    bool IsActive() const { return m_ui32Flags & k_Active; }
    // Switched on, all triggers below forget what was fired meanwhile, unless it stays fired.
    void SetActive(bool a_bActive);

    // Once a frame, while it is active: domains below first.
    void RunTriggers();

    void StartLevel();
    void RestartLevel();
    void StopLevel();

    std::vector<CKTrigger*> m_apTriggers;
    std::vector<CKTriggerDomain*> m_apSubDomains;
    CKBaseObject* m_pGovernor = nullptr; // has switched the domain already when the level starts
    u32 m_ui32Flags = 0;
    CKTriggerDomain* m_pParent = nullptr;

private:
    void NotifyActivated();
    void ConsumeEvents();
    void ResetActive();
};
