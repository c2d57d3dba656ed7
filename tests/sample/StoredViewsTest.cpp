// Goes through the views that all levels have stored, for scenes, places and contests: none stands in scenery, or so
// near to something that it hides the picture.

#include "authoring/stage/Place.h"
#include "camera/CKCamera.h"
#include "camera/CKCameraPath.h"
#include "camera/CKCameraSector.h"
#include "camera/CKSrvCamera.h"
#include "contests/CKHkHonours.h"
#include "contests/CKHkVarnithGameChar.h"
#include "contests/CKHkVarnithGameFrog.h"
#include "contests/CKHkVarnithGameHammer.h"
#include "contests/CKHkVarnithGameRace.h"
#include "contests/CKHkVarnithGameRope.h"
#include "core/CKFileManager.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLevel.h"
#include "engine/CKLevel.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSector.h"
#include "render/CGeometry.h"
#include "render/CKSplineBase.h"
#include "render/CSGRootNode.h"
#include "render/CSGSectorRoot.h"
#include "showcase/CShowObstacles.h"
#include "tests/sample/SharedWorld.h"
#include "tests/support/EngineBox.h"

#include <bitset>

namespace
{
struct View
{
    CKVector3 m_vEye;
    CKVector3 m_vTarget;
    bool m_bClears = false;         // what gives way isn't drawn before whom it watches
    std::bitset<45> m_Covered = {}; // of the points that are spread over its picture, row by row
};

class StoredViews : public testing::Test
{
protected:
    using Triangle = std::array<CKVector3, 3>;
    static constexpr f32 k_fNear = 1.5f;

    void Collect()
    {
        m_aViews.clear();
        for (const CKCamera* p : Find<CKCamera>())
            if (p->m_v3Eye != CKVector3() && !(p->m_ui32Flags & CKCamera::k_WatchesTarget)) // or it is placed in play
                m_aViews.push_back({p->m_v3Eye, p->m_v3TargetPoint, (p->m_ui32Flags & CKCamera::k_KeepsTarget) != 0});
        for (const CKCameraSector* pSector : Find<CKCameraSector>())
            for (const CKCameraTrackBase* pCamera : pSector->m_apCameras)
                if (const auto* p = CastTo<CKCamera>(pCamera); p && p->m_ui32Flags & CKCamera::k_WatchesTarget)
                    m_aViews.push_back({p->m_v3Eye, (pSector->m_Box.minimum + pSector->m_Box.maximum) * 0.5f, true});
        for (const CKCameraPath* p : Find<CKCameraPath>())
            for (f32 share = 0.0f; p->m_pTargetCurve && share <= 1.0f; share += 0.1f)
                m_aViews.push_back({p->m_pCurve->GetPointAt(share * p->m_pCurve->GetLength()),
                                    p->m_pTargetCurve->GetPointAt(share * p->m_pTargetCurve->GetLength())});
        using Char = CKHkVarnithGameChar;
        using Hammer = CKHkVarnithGameHammer;
        using Race = CKHkVarnithGameRace;
        AddContest<CKHkHonours>({{&CKHkHonours::m_vEye, &CKHkHonours::m_vTarget}});
        AddContest<CKHkVarnithGameFrog>({{&CKHkVarnithGameFrog::m_vEye, &CKHkVarnithGameFrog::m_vTarget}});
        AddContest<CKHkVarnithGameRope>({{&CKHkVarnithGameRope::m_vEye, &CKHkVarnithGameRope::m_vTarget}});
        AddContest<Char>({{&Char::m_vEye, &Char::m_vTarget}, {&Char::m_vPromptEye, &Char::m_vPromptTarget}});
        AddContest<Hammer>(
            {{&Hammer::m_vWaitEye, &Hammer::m_vWaitTarget}, {&Hammer::m_vLandEye, &Hammer::m_vLandTarget}});
        AddContest<Race>({{&Race::m_vFinishEye, &Race::m_vFinishTarget}});
    }

    void LookAt(CSGLeaf& a_rNode) // and all below it
    {
        if (a_rNode.IsHidden())
            return;
        a_rNode.UpdateWorldMatrix();
        if (const auto* pNode = CastTo<CNode>(&a_rNode))
            for (CGeometry* p = pNode->m_pFirstGeometry; p; p = p->m_pNextGeometry)
                if (const gfx::Mesh* pMesh = p->GetRenderGeometry();
                    pMesh && !pMesh->m_pSkin && !p->GetBlendState().m_bBlended)
                    LookAt(*p, *pMesh);
        if (const auto* pBranch = CastTo<CSGBranch>(&a_rNode))
            for (CSGLeaf* p = pBranch->m_pFirstChild; p; p = p->m_pNextSibling)
                LookAt(*p);
    }

    std::vector<View> m_aViews;

private:
    template <class T>
    static std::vector<T*> Find()
    {
        return Pages().m_pLoadingManager->GetObjectsOfClass<T>();
    }
    template <class Contest>
    void AddContest(std::initializer_list<std::pair<CKVector3 Contest::*, CKVector3 Contest::*>> a_aViews)
    {
        for (const Contest* p : Find<Contest>())
            for (const auto& [pEye, pTarget] : a_aViews)
                m_aViews.push_back({p->*pEye, p->*pTarget});
    }

    void LookAt(CGeometry& a_rGeometry, const gfx::Mesh& a_rMesh)
    {
        const CKSphere sphere = a_rGeometry.GetWorldBoundingSphere();
        const CKMatrix place = a_rGeometry.m_pAtomic->GetFrame()->m_World;
        for (View& rView : m_aViews)
        {
            if (!IsWithinDistance(rView.m_vEye, sphere.centre, sphere.radius + k_fNear) ||
                (rView.m_bClears && CastTo<CShowObstacles>(&a_rGeometry)))
                continue;
            for (const gfx::Mesh::Part& rPart : a_rMesh.m_aParts)
                for (std::size_t i = 2;
                     i < rPart.m_aIndices.size() && !(rView.m_bClears && rPart.m_pMaterial->m_bGivesWay);
                     i += a_rMesh.m_bStrip ? 1 : 3)
                {
                    Triangle triangle;
                    for (std::size_t corner = 0; corner < 3; ++corner)
                        triangle[corner] = TransformPoint(place, a_rMesh.m_aPositions[rPart.m_aIndices[i - corner]]);
                    Cover(rView, triangle);
                }
        }
    }
    static void Cover(View& a_rView, const Triangle& a_rTriangle)
    {
        const auto& [vA, vB, vC] = a_rTriangle;
        const auto isBeyond = [&](f32 CKVector3::*a_pAxis)
        {
            const auto [low, high] = std::minmax({vA.*a_pAxis, vB.*a_pAxis, vC.*a_pAxis});
            return low > a_rView.m_vEye.*a_pAxis + k_fNear || high < a_rView.m_vEye.*a_pAxis - k_fNear;
        };
        if (isBeyond(&CKVector3::x) || isBeyond(&CKVector3::y) || isBeyond(&CKVector3::z))
            return;
        const CKVector3 vAt = GetUnit(a_rView.m_vTarget - a_rView.m_vEye);
        const CKVector3 vRight = GetUnit(CrossVector3(k_vWorldUp, vAt)), vUp = CrossVector3(vAt, vRight);
        for (u32 i = 0; i < a_rView.m_Covered.size(); ++i)
            if (IsHit(a_rView.m_vEye, vAt + vRight * (0.2f * (f32(i % 9) - 4.0f)) + vUp * (0.2f * (f32(i / 9) - 2.0f)),
                      a_rTriangle))
                a_rView.m_Covered.set(i);
    }
    static bool IsHit(const CKVector3& a_vEye, const CKVector3& a_vWay, const Triangle& a_rTriangle)
    {
        const CKVector3 vB = a_rTriangle[1] - a_rTriangle[0], vC = a_rTriangle[2] - a_rTriangle[0];
        const CKVector3 vTo = a_vEye - a_rTriangle[0], vAcross = CrossVector3(a_vWay, vC), vUp = CrossVector3(vTo, vB);
        const f32 volume = DotVector3(vB, vAcross);
        const f32 b = DotVector3(vTo, vAcross) / volume, c = DotVector3(a_vWay, vUp) / volume;
        const f32 depth = DotVector3(vC, vUp) / volume;
        return b >= 0.0f && c >= 0.0f && b + c <= 1.0f && depth > 0.0f && depth < k_fNear; // false for nan
    }
};
} // namespace

TEST_F(StoredViews, HaveNothingRightBeforeThem)
{
    constexpr std::size_t k_Most = 4;
    const TempFolder data("StoredViewsTest");
    LinkSampleWorld(data.m_Path);
    EngineBox engine(CKFullClassId(0), {64, 36});
    Pages().m_pFileManager->SetDataRoot(data.m_Path.string());
    CKLoadingManager& rLoading = *Pages().m_pLoadingManager;
    ASSERT_EQ(rLoading.LoadGameFile(), 1);
    std::size_t views = 0;
    for (const CKGameLevel* pLevel : Pages().m_pGameManager->m_pGameStructure->m_Levels)
    {
        ASSERT_EQ(rLoading.ImportKLevel(pLevel->m_i32LevelNumber), 1);
        Collect();
        LookAt(*Pages().m_pSceneRoot);
        for (const CKSector* pSector : Pages().m_pLevel->m_apSectors)
            if (const i32 sector = pSector->m_ui16Index; sector > 0)
            {
                Pages().m_pLevel->RequestSector(sector, true);
                LookAt(*pSector->m_pSceneRoot);
            }
        for (const View& r : m_aViews)
            EXPECT_TRUE(r.m_Covered.count() <= k_Most && !r.m_Covered[r.m_Covered.size() / 2])
                << "level " << pLevel->m_i32LevelNumber << ", from " << r.m_vEye.x << ", " << r.m_vEye.y << ", "
                << r.m_vEye.z << " to " << r.m_vTarget.x << ", " << r.m_vTarget.y << ", " << r.m_vTarget.z;
        views += m_aViews.size();
        rLoading.UnloadAll();
    }
    EXPECT_GT(views, 100u);
}
