#pragma once

// Two ribbons behind something that flies, one behind each of its wings. Each is drawn between two points, remembers a
// stretch of their way and is pulled along from then on. It widens with age, and both keep their distance.

#include "core/CKMath.h"
#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"

#include <array>
#include <vector>

class CKHedgeHopTrailFxData : public CKClass<CKHedgeHopTrailFxData, CKFxDataBase, 12, 181>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;

    f32 m_fLength = 4.0f; // of the stretch
    f32 m_fFadeSpeed = 255.0f;
    // The width grows so fast, up to a limit: the largest at the old end, and by a share smaller at every point from
    // there on.
    f32 m_fSpreadSpeed = 0.3f;
    f32 m_fLargestWidth = 0.5f;
    f32 m_fSmallestWidth = 0.1f;
    f32 m_fWidthTaper = 15.0f; // percent
    // So fast the ribbons are pushed apart where they are nearer than this, which grows at every point from the head
    // on.
    f32 m_fSeparationSpeed = 1.0f;
    f32 m_fLeastSeparation = 0.3f;
    f32 m_fSeparationGrowth = 10.0f; // percent
    f32 m_fSeparationLimit = 1.0f;
    std::array<f32, 3> m_afReserved{}; // kept for the file
};

class CKHedgeHopTrailNodeFx : public CKClass<CKHedgeHopTrailNodeFx, CKNodeFxBase, 12, 177>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Prepare() override; // begins to record
    void Stop() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;

    // In every frame, from the first one on: where the edges of ribbon 0 or 1 are now, in the world.
    void SetPoints(u32 a_ui32Ribbon, const CKVector3& a_vA, const CKVector3& a_vB, const CKBaseObject* a_pOwner);
    void FadeOut(const CKBaseObject* a_pOwner); // and stop; so does one that is released

    u32 m_ui32VertexCount = 64; // of a ribbon in the node's strip: half on each edge
    u32 m_ui32HistoryLength = 8;

private:
    struct Point
    {
        CKVector3 m_vA;
        CKVector3 m_vB;
    };
    struct Ribbon
    {
        Point m_Source;
        std::vector<Point> m_aHistory; // newest first
        u32 m_ui32Count = 0;           // of those; one more than there are: it is pulled along
    };

    const CKHedgeHopTrailFxData& GetData() const { return *static_cast<const CKHedgeHopTrailFxData*>(m_pFxData); }
    void Record(Ribbon& a_rRibbon) const;
    static void Pull(std::vector<Point>& a_raHistory, f32 a_fWay);
    void Widen(Ribbon& a_rRibbon, f32 a_fSeconds) const;
    void Separate(f32 a_fSeconds);
    void WriteStrip();

    std::array<Ribbon, 2> m_aRibbons;
    std::vector<CKVector3> m_avEdge; // room for the points of one
    bool m_bRecording = false;
    f32 m_fAlpha = 255.0f;
};
