// The sunbeam of the court, as a player leads it.

#include "engine/CKLoadingManager.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkFixedMirror.h"
#include "mechanisms/CKHkLightRay.h"
#include "mechanisms/CKHkLightReceptacle.h"
#include "mechanisms/CKHkOrientableMirror.h"
#include "render/CNode.h"
#include "sample/levels/grounds/Court.h"
#include "sample/levels/grounds/Grounds.h"
#include "tests/sample/Climber.h"
#include "tests/sample/LonePlace.h"

class LightBay : public Climber
{
protected:
    // He takes the crank, and turns until the light gets there.
    void Aim(CKHkOrientableMirror& a_rMirror, const CKHkLightBase& a_rTarget)
    {
        const CKMatrix& rPlace = a_rMirror.m_pNode->GetWorldMatrix();
        const CKVector3 vStand = rPlace.position - rPlace.at * 1.15f;
        Begin({vStand.x, 0, vStand.z}, rPlace.at);
        TapKey(Key::F);
        Go({}, 1.8f);
        ASSERT_TRUE(a_rMirror.IsTurned());
        for (u32 i = 0; i < 600 && a_rMirror.m_pRay->GetAimedElement() != &a_rTarget; ++i)
        {
            const CKMatrix& rRay = a_rMirror.m_pRay->m_pNode->GetWorldMatrix();
            const CKVector3 vMiss = GetUnit(a_rTarget.GetAimSpot() - rRay.position) - rRay.up;
            const f32 left = DotVector3(vMiss, CrossVector3(k_vWorldUp, rRay.up));
            // As keys say it: the stick goes along the picture, not along the ground.
            const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
            CKVector3 vKeys;
            if (std::abs(left) > 0.02f)
                vKeys += rCamera.m_vRight * std::copysign(1.0f, left);
            if (std::abs(vMiss.y) > 0.02f)
                vKeys += GetUnit(FlattenXZ(rCamera.GetCameraDirection())) * std::copysign(1.0f, vMiss.y);
            Go(vKeys, 0.02f);
        }
        Go({}, 0.1f);
        EXPECT_EQ(a_rMirror.m_pRay->GetAimedElement(), &a_rTarget);
        TapKey(Key::F);
        Go({}, 1.0f);
        EXPECT_FALSE(a_rMirror.IsTurned());
        EXPECT_EQ(GetHero().GetOwner(), nullptr);
    }
};

TEST_F(LightBay, TwoTurnedMirrorsLeadTheSunToTheLock)
{
    WriteLonePlace(m_Data.m_Path, MakeGreen(0.0f),
                   [](Workshop& a_rShop)
                   {
                       a_rShop.AddHeroes({{0, 0, 6.0f}, 180.0f});
                       AddLightBays(a_rShop, a_rShop.m_Stage.m_Land.Drop(Place()));
                       a_rShop.Finish();
                   });
    Start();
    m_bDraws = true;
    auto* pFirst = &Get<CKHkOrientableMirror>(0);
    auto* pSecond = &Get<CKHkOrientableMirror>(1);
    Go({}, 2.0f);
    if (!pFirst->IsLit())
        std::swap(pFirst, pSecond);
    auto& rFixed = Get<CKHkFixedMirror>();
    auto& rLock = Get<CKHkLightReceptacle>();
    EXPECT_TRUE(pFirst->IsLit());
    EXPECT_FALSE(pSecond->IsLit());
    Aim(*pFirst, rFixed);
    Go({}, 2.0f); // it takes a second from one to the next
    EXPECT_TRUE(rFixed.IsLit());
    EXPECT_TRUE(pSecond->IsLit());
    EXPECT_FALSE(rLock.IsLit());
    Aim(*pSecond, rLock);
    Go({}, 2.0f);
    EXPECT_TRUE(rLock.IsLit());
    EXPECT_FALSE(Get<CKHkDoor>().IsClosed());

    // All that hangs on the sun goes dark; the lock was opened for good.
    for (CKBaseObject* pObject :
         Pages().m_pLoadingManager->GetObjectsOfFile(CKHkLightRay::k_FullClassId, CKLevelFile::Level))
        if (auto* pRay = static_cast<CKHkLightRay*>(pObject); pRay->m_ui8EnableBits != 0)
            pRay->SwitchOff();
    EXPECT_FALSE(pFirst->IsLit() || rFixed.IsLit() || pSecond->IsLit());
    EXPECT_TRUE(rLock.IsLit());
}
