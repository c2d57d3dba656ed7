#pragma once

// Switches particle nodes on and off by a time table, once or again and again.

#include "core/CKCpntBase.h"
#include "core/CKMath.h"

#include <vector>

class CKHkBase;
class CParticlesNodeFx;
class CSGBranch;

struct CKParticleSequence
{
    enum class Action : u32
    {
        None,
        Start,
        Stop,
        Burst,
    };
    struct Key
    {
        void TransferBody(CKBodyIo& a_rIo);

        f32 m_fTime = 0.0f;
        f32 m_fOffset = 0.0f; // drawn anew for every round
        f32 m_fSpread = 0.0f; // the key comes so much earlier or later at the most
    };
    struct Emitter
    {
        CParticlesNodeFx* m_pNode = nullptr;
        std::vector<Action> m_aeActions; // one a key
        CKMatrix m_Local;
    };

    void TransferBody(CKBodyIo& a_rIo);
    void DrawOffsets();

    bool m_bLoop = false;
    f32 m_fLength = 0.0f;
    std::vector<Key> m_aKeys;
    std::vector<Emitter> m_aEmitters;
    CKMatrix m_Matrix;
};

class CKParticlesSequencerCpnt : public CKClass<CKParticlesSequencerCpnt, CKCpntBase, 6, 50>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    void PlaySequence(u32 a_ui32Sequence); // in place of the one that plays
    void StopAll();                        // and what flies is gone
    void Update(const CKTimer& a_rTimer);
    bool IsPlaying() const { return m_pCurrent != nullptr; }
    i32 GetLastSequence() const { return m_i32Last; } // that plays, or has played; -1: none

    // Of the sequence that plays: its emitters stand relative to a matrix, or hang from a node until it ends.
    void MoveEmitters(const CKMatrix& a_rMatrix);
    void AttachEmittersTo(CSGBranch& a_rNode);
    void EndIfEmitterInSector(u32 a_ui32Sector); // which goes away

    std::vector<CParticlesNodeFx*> m_apNodes; // all that the sequences use
    std::vector<CKParticleSequence> m_aSequences;
    const CKHkBase* m_pOwnerObject = nullptr; // its sector has the emitters while they hang from nobody else

private:
    void FireKey(std::size_t a_Key);
    void End(bool a_bHide);
    void DetachEmitters();

    CKParticleSequence* m_pCurrent = nullptr;
    i32 m_i32Last = -1;
    std::size_t m_NextKey = 0;
    f32 m_fTime = 0.0f;
    bool m_bAttached = false;
};
