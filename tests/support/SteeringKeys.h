#pragma once

// Holds whatever keys lead a way of the world in the picture, as a player does who looks at it.

#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "tests/support/Hands.h"

#include <array>
#include <set>

class SteeringKeys
{
public:
    using Key = platform::Key;

    explicit SteeringKeys(u32 a_ui32Player = 0) : m_aeKeys(k_aeKeys[a_ui32Player]) {}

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
        Hold(m_aeKeys[0], a_fUp > k_fLeast);
        Hold(m_aeKeys[1], -a_fUp > k_fLeast);
        Hold(m_aeKeys[2], a_fLeft > k_fLeast);
        Hold(m_aeKeys[3], -a_fLeft > k_fLeast);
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
    using Keys = std::array<Key, 4>; // up, down, left, right
    static constexpr Keys k_aeKeys[] = {{Key::W, Key::S, Key::A, Key::D}, {Key::Up, Key::Down, Key::Left, Key::Right}};

    const Keys& m_aeKeys;
    std::set<Key> m_Held;
};
