#pragma once

// Ribbons that follow fists, weapons and balls: each is drawn between two points that move, and remembers where they
// were. All of a node's ribbons are one strip, its first geometry's.
//
// A trail's number that doesn't exist is passed over; k_ui8None is such a number.

#include "fx/nodes/CNodeFxBase.h"

#include <array>
#include <span>
#include <vector>

class CSGHotSpot;

class CTrailNodeFx : public CKClass<CTrailNodeFx, CNodeFxBase, 11, 27>
{
public:
    enum PointSource : u32 // in the node's flags: where a trail's two points are
    {
        k_Bones = 0 << 9, // of the figure that the node hangs from
        k_FixedPoints = 1 << 9,
        k_HotSpots = 2 << 9,
        k_PointSource = 3 << 9,
    };
    static constexpr u8 k_ui8None = 255;

    struct Trail
    {
        std::array<u8, 2> m_aui8Bones{};
        CKColour m_Colour;
        std::array<CSGHotSpot*, 2> m_apHotSpots{};
        u32 m_ui32HistoryLength = 0; // points kept of each edge
        u32 m_ui32VertexCount = 0;   // of the strip: half on each edge

        std::array<CKVector3, 2> m_avPoints; // k_FixedPoints
        bool m_bRecording = false;
        bool m_bColourChanged = false;
        u8 m_ui8Closing = 0;                // pictures until a trail that was switched off has gone
        bool m_bBeginsAnew = false;         // with the next picture
        std::vector<CKVector3> m_avHistory; // of the first edge, then of the second; newest first

        std::span<CKVector3> GetEdge(u32 a_ui32Edge)
        {
            return std::span(m_avHistory).subspan(a_ui32Edge * m_ui32HistoryLength, m_ui32HistoryLength);
        }
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void QueueForRender(const CRenderView& a_rView) override;

    u8 FindIdleTrail() const; // the first that doesn't record, or none
    bool IsRecording(u32 a_ui32Trail) const;
    // A trail that is switched on begins where its points are now. One that is switched off shrinks and goes, at once
    // with a restart.
    void SetRecording(u32 a_ui32Trail, bool a_bOn, bool a_bRestart = false);
    void SetPoints(u32 a_ui32Trail, const CKVector3& a_vA, const CKVector3& a_vB); // k_FixedPoints, in the world
    void SetColour(u32 a_ui32Trail, CKColour a_Colour);
    void ResetHistory(u32 a_ui32Trail); // without length, where its points are now

    std::vector<Trail> m_aTrails;

private:
    Trail* GetTrail(u32 a_ui32Trail); // null without
    bool Advance(Trail& a_rTrail);
    bool FindPoints(const Trail& a_rTrail, std::array<CKVector3, 2>& a_ravPoints) const;
    void WriteStrip();
    void StandInWorld();
};
