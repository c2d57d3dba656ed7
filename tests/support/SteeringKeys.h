#pragma once

// Holds whatever keys lead a way of the world in the picture, as a player does who looks at it.

#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "tests/support/Hands.h"

#include <set>

class SteeringKeys
{
public:
    using Key = platform::Key;

    void Steer(const CKVector3& a_vWay) // none: stay
    {
        CKVector3 vAhead = FlattenXZ(Pages().m_pSrvCamera->GetCameraDirection());
        NormalizeVector3(vAhead);
        const CKVector3 vLeft = FlattenXZ(Pages().m_pSrvCamera->m_vRight); // which points there
        Steer(DotVector3(a_vWay, vLeft), DotVector3(a_vWay, vAhead));
    }
    void Steer(f32 a_fLeft, f32 a_fUp)
    {
        constexpr f32 k_fLeast = 0.3827f; // halfway between two keys and one
        Hold(Key::W, a_fUp > k_fLeast);
        Hold(Key::S, -a_fUp > k_fLeast);
        Hold(Key::A, a_fLeft > k_fLeast);
        Hold(Key::D, -a_fLeft > k_fLeast);
    }
    void Hold(Key a_eKey, bool a_bOn)
    {
        if (a_bOn ? m_Held.insert(a_eKey).second : m_Held.erase(a_eKey) != 0)
            a_bOn ? PressKey(a_eKey) : ReleaseKey(a_eKey);
    }
    void LetGo()
    {
        while (!m_Held.empty())
            Hold(*m_Held.begin(), false);
    }

private:
    std::set<Key> m_Held;
};
