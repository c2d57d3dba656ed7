#pragma once

// Somebody who wants a hero, and gives him back when asked.

#include "engine/CKMessages.h"
#include "levelobjects/guides/CKHkLinkedBeacon.h"
#include "tests/hero/HeroBox.h"

class HeroTaker : public CKClass<HeroTaker, CKHkLinkedBeacon, 2, 1000>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override
    {
        if (a_ui16Message == k_MsgHeroGrab)
            ++m_ui32Grabs;
        if (a_ui16Message == k_MsgHeroRelease)
            a_rPayload.GetObject<CKHeroAccess>()->DetachFromOwner();
        return k_Handled;
    }

    // Whatever he is doing, he goes there, and is free again.
    void Lead(HeroBox& a_rBox, CKHkQ4Hero& a_rHero, const CKVector3& a_vTarget)
    {
        constexpr u32 k_ui32Most = 640;
        ASSERT_TRUE(a_rHero.AttachToOwner(*this, CKHeroAccess::k_AttachAlways));
        a_rHero.SetMovementOwnerDriven(true);
        a_rHero.StartOwnerPathMove(a_vTarget, a_rHero.GetDirection());
        u32 frames = 0;
        while (!a_rHero.UpdateOwnerPathMove() && ++frames < k_ui32Most)
            a_rBox.StepFrame();
        EXPECT_LT(frames, k_ui32Most);
        EXPECT_EQ(a_rHero.GetOwner(), this);
        EXPECT_EQ(a_rHero.GetAct(), HeroAct::Idle);
        EXPECT_LT(DistanceXZ(a_rHero.GetPosition(), a_vTarget), 0.1f);
        EXPECT_EQ(a_rHero.m_pNode->m_pParent, Pages().m_pSceneRoot);
        EXPECT_FALSE(a_rHero.m_pNode->IsHidden());
        a_rHero.DetachFromOwner();
    }

    u32 m_ui32Grabs = 0;
};
