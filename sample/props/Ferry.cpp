#include "sample/props/Ferry.h"

#include "authoring/Curves.h"
#include "authoring/stage/Solids.h"
#include "render/CKSpline4.h"
#include "render/CSGRootNode.h"
#include "sample/props/Ledges.h"
#include "showcase/CKHkShowCurveRider.h"

namespace
{
constexpr f32 k_fSize = 1.6f, k_fThickness = 0.2f, k_fRope = 3.1f;

Model MakeGallows(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    const CKVector3 vBeam = k_vUpwards * k_fRope, vOut = GetUnit(a_vTo - a_vFrom) * 1.2f;
    const CKVector3 vSide = CrossVector3(k_vUpwards, GetUnit(vOut)) * 1.25f; // clear of the ledges
    Model gallows;
    gallows.AddBeam(k_Timber, a_vFrom - vOut + vBeam, a_vTo + vOut + vBeam, 0.2f);
    for (const CKVector3& vEnd : {a_vFrom - vOut, a_vTo + vOut})
    {
        const CKVector3 vTop = vEnd + vBeam - k_vUpwards * 0.15f;
        gallows.AddBeam(k_Timber, vTop - vSide * 1.15f, vTop + vSide * 1.15f, 0.17f);
        for (const CKVector3& vPost : {vTop - vSide, vTop + vSide})
            gallows.AddBeam(k_Timber, {vPost.x, -0.3f, vPost.z}, vPost, 0.17f);
    }
    return gallows;
}

Model MakeBoard()
{
    Model board;
    board.AddBox(k_Planks, k_vUpwards * -k_fThickness, {k_fSize, k_fThickness, k_fSize});
    board.AddPlatform(k_vUpwards * -k_fThickness, {k_fSize, k_fThickness, k_fSize});
    const f32 half = 0.5f * k_fSize;
    for (f32 x : {-half, half})
    {
        AddStripes(board, {x, -0.08f, -half}, {x, -0.08f, half});
        for (f32 z : {-half, half})
            board.AddBeam(k_Linen, {x, 0, z}, {0, k_fRope, 0}, 0.045f);
    }
    return board;
}
} // namespace

void AddFerry(Stage& a_rStage, const Place& a_rPlace, const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    SampleLevel& rLevel = a_rStage.m_rLevel;
    a_rStage.Put(MakeGallows(a_vFrom, a_vTo), a_rPlace);
    Model board = MakeBoard();
    const Model::Solid ground = board.m_aSolids.front();
    const CKVector3 vFrom = a_rPlace.ToWorld(a_vFrom), vTo = a_rPlace.ToWorld(a_vTo);
    CNode* pNode = a_rStage.AddMovable(std::move(board), *rLevel.m_pSceneRoot, {vFrom, a_rPlace.m_fHeading});
    AddMovingPlatform(rLevel, *pNode, ground);

    auto* pRider = rLevel.AddActor<CKHkShowCurveRider>();
    auto* pWay = rLevel.New<CKSpline4>();
    MakeCurve(*pWay, std::array{vFrom, MixVector3(vFrom, vTo, 1.0f / 3.0f), MixVector3(vFrom, vTo, 2.0f / 3.0f), vTo});
    pRider->m_pNode = pNode;
    pRider->m_pCurve = pWay;
    pRider->m_fSpeed = 0.9f;
    pRider->m_bShuttles = true;
}
