#include "sample/props/Layout.h"

#include "authoring/Curves.h"
#include "render/CKSpline4.h"
#include "render/CSGRootNode.h"
#include "sample/props/Furniture.h"
#include "showcase/CKHkShowCurveRider.h"

Model GiveWay(Model a_Model)
{
    for (Model::Solid& rSolid : a_Model.m_aSolids)
        rSolid.m_bGivesWay = true;
    return a_Model;
}

void PutFence(Stage& a_rStage, std::span<const CKVector3> a_avCorners)
{
    constexpr f32 k_fLongestField = 2.6f;
    CKVector3 vPost = a_rStage.m_Land.Drop(a_avCorners.front());
    for (std::size_t i = 1; i < a_avCorners.size(); ++i)
    {
        const f32 fields = std::ceil(DistanceXZ(a_avCorners[i - 1], a_avCorners[i]) / k_fLongestField);
        for (f32 field = 1.0f; field <= fields; ++field)
        {
            const CKVector3 vNext =
                a_rStage.m_Land.Drop(MixVector3(a_avCorners[i - 1], a_avCorners[i], field / fields));
            a_rStage.Put(MakeFence(std::exchange(vPost, vNext), vNext));
        }
    }
    a_rStage.Put(MakeFence(vPost, vPost));
}

void PutBorderFence(Stage& a_rStage, const Place& a_rMiddle, f32 a_fFromTurn, f32 a_fToTurn, f32 a_fReach)
{
    constexpr f32 k_fFrom = 6.0f, k_fStep = 0.2f, k_fTurn = 10.0f, k_fInside = 0.35f;
    std::vector<CKVector3> avCorners;
    for (f32 turn = a_fFromTurn; turn < a_fToTurn + 1.0f; turn += k_fTurn)
    {
        const Place ray = a_rMiddle.At(0, 0, turn);
        f32 along = k_fFrom;
        while (along < a_fReach && a_rStage.m_Land.GetLeeway(ray.At(0, along).m_vPoint) > k_fInside)
            along += k_fStep;
        if (along < a_fReach)
            avCorners.push_back(ray.At(0, along).m_vPoint);
    }
    PutFence(a_rStage, avCorners);
}

void PutFootpath(Stage& a_rStage, const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    constexpr f32 k_fWidth = 1.4f;
    a_rStage.m_Ground.AddPatch({Place{(a_vFrom + a_vTo) * 0.5f}.Facing(a_vTo),
                                {k_fWidth, DistanceXZ(a_vFrom, a_vTo) + k_fWidth},
                                Rgb(0xCCAC7C),
                                k_fWidth * 0.5f});
}

CKVector3 PutLampPost(Stage& a_rStage, const Place& a_rPlace)
{
    return a_rStage.Put(MakeLampPost(), a_rPlace).ToWorld(k_vLampHook);
}

CKVector3 PutLamp(Stage& a_rStage, const Place& a_rPlace)
{
    Model lamp = MakeLampPost();
    lamp.Add(MakeLantern(k_Candlelight), Place{k_vLampHook});
    return a_rStage.Put(lamp, a_rPlace).ToWorld(k_vLampHook);
}

void AddCircler(Stage& a_rStage, Model a_Model, const Place& a_rMiddle, f32 a_fRadius, f32 a_fSpeed)
{
    CNode* pNode = a_rStage.AddMovable(std::move(a_Model), *a_rStage.m_rLevel.m_pSceneRoot, a_rMiddle.At(a_fRadius, 0));
    AddCircler(a_rStage, *pNode, a_rMiddle, a_fRadius, a_fSpeed);
}

void AddCircler(Stage& a_rStage, CNode& a_rNode, const Place& a_rMiddle, f32 a_fRadius, f32 a_fSpeed)
{
    const f32 r = a_fRadius;
    std::vector<CKVector3> avCorners;
    for (const CKVector3& v : {CKVector3{r, 0, 0}, {r, 0, r}, {-r, 0, r}, {-r, 0, -r}, {r, 0, -r}})
        avCorners.push_back(a_rMiddle.ToWorld(v));
    auto* pWay = a_rStage.m_rLevel.New<CKSpline4>();
    MakeRoundTrip(*pWay, avCorners, 0.95f * r);
    auto* pRider = a_rStage.m_rLevel.AddActor<CKHkShowCurveRider>();
    pRider->m_pNode = &a_rNode;
    pRider->m_pCurve = pWay;
    pRider->m_fSpeed = a_fSpeed;
}
