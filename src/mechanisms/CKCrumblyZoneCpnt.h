#pragma once

// The dust that a level's crumbling zones share. It also has them mark again what one of them has unmarked for another.

#include "mechanisms/CKMecaCpntBase.h"

#include "core/CKMath.h"

#include <vector>

class CParticlesNodeFx;

class CKCrumblyZoneCpnt : public CKClass<CKCrumblyZoneCpnt, CKMecaCpntBase, 6, 3>
{
public:
    struct Emission
    {
        CKVector3 m_vPosition; // in the world
        CKVector3 m_vDirection;
        CKVector3 m_vExtents; // half the box in which it begins
        f32 m_fSpeed = 0.0f;  // 0: the emitter's own, and so are direction and box
    };
    struct Entry
    {
        void TransferBody(CKBodyIo& a_rIo);

        CParticlesNodeFx* m_pNode = nullptr;
        std::vector<Emission> m_aPending = {}; // one a frame, the last one first
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgRestore, for all zones
    void UnloadCpntData() override { m_pEntries.clear(); }
    void OnLevelStart() override;
    void Update(const CKTimer& a_rTimer) override;

    void RequestEmission(u32 a_ui32Entry, const Emission& a_rEmission);
    void ToggleDustPoolRefresh() { m_ePathRefresh = m_ePathRefresh == Refresh::Now ? Refresh::Again : Refresh::Next; }
    bool IsPathRefreshDue() const { return m_ePathRefresh >= Refresh::Now; }

    // Aims the node, and changes its emitter for as much as the emission says.
    static void Prepare(CParticlesNodeFx& a_rNode, const Emission& a_rEmission);

    std::vector<Entry> m_pEntries;

private:
    enum class Refresh : u8 // of path marks
    {
        None,
        Next, // from the next frame on
        Now,
        Again, // now and in the next frame
    };

    Refresh m_ePathRefresh = Refresh::None;
};
