#pragma once

#include "engine/CKLoadingManager.h"
#include "mechanisms/push/CKGrpPushStack.h"
#include "mechanisms/push/CKHkPushStack.h"
#include "tests/sample/Climber.h"

#include <algorithm>

// Pushes bales about, as a player does who looks where they are.
class BalePusher : public Climber
{
protected:
    static CKHkPushStack& FindBale(const CKVector3& a_vHome)
    {
        const auto apBales = Get<CKGrpPushStack>().GetStacks();
        return **std::ranges::min_element(
            apBales, {}, [&](const CKHkPushStack* a_pBale) { return DistanceXZ(a_pBale->m_v3HomePosition, a_vHome); });
    }
    void Push(const CKHkPushStack& a_rBale, const CKVector3& a_vWay, u32 a_ui32Cells)
    {
        const CKVector3 vFrom = a_rBale.GetFoot();
        Begin(vFrom - k_vWorldUp * m_fGround - a_vWay * 0.9f, a_vWay);
        PressKey(Key::F);
        Go({}, 0.8f);
        ASSERT_TRUE(a_rBale.IsHeld());
        for (u32 i = 0; i < 20 * a_ui32Cells && DistanceXZ(a_rBale.GetFoot(), vFrom) < f32(a_ui32Cells) - 0.7f; ++i)
            Go(a_vWay, 0.1f);
        Go({}, 1.0f);
        ReleaseKey(Key::F);
        Go({}, 1.0f);
        ASSERT_FALSE(a_rBale.IsHeld());
        ASSERT_LT(DistanceXZ(a_rBale.GetFoot(), vFrom + a_vWay * f32(a_ui32Cells)), 0.01f);
    }
};
