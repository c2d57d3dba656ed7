#pragma once

// Lets scripts play sequences of particles, and tells them when one is over.

#include "engine/CKHkBase.h"
#include "events/CKEventList.h"

class CKParticlesSequencerCpnt;

class CKHkParticlesSequencer : public CKClass<CKHkParticlesSequencer, CKHkBase, 2, 251>
{
public:
    enum Message : u16
    {
        k_MsgPlay = 0x900,   // a sequence, from 1 on
        k_MsgMoveTo = 0x901, // a CKMarkerBeacon
        k_MsgStopAll = 0x902,
        k_MsgAttachTo = 0x903, // a scene node
    };
    enum Value : u32 // conditions for scripts
    {
        k_IsSilent = 20,
        k_Plays = 21, // the sequence of the argument, from 1 on
        k_HasPlayed = 22,
    };
    static constexpr u32 k_ui32SelectedSequence = 100; // for the game's progress, from 1 on

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Notify(u32 a_ui32Kind) override;
    i32 ApplyState(const CKStateRecord& a_rState) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelRestart() override;
    void OnLevelStop() override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    CKParticlesSequencerCpnt* m_pSequencer = nullptr;
    i32 m_i32DefaultSequence = -1; // from 0 on; -1: none
    CKEventList m_EndEvents;       // one that a message has started is over

private:
    bool IsSilent() const;
    bool Plays(u32 a_ui32Sequence) const;
    bool HasPlayed(u32 a_ui32Sequence) const;
    void PlaySelected();

    i32 m_i32Sequence = -1;
    i32 m_i32Lasting = -1; // by the level's beginning or the game's progress, not by a message
    bool m_bAwaited = false;
};
