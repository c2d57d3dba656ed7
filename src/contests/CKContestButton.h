#pragma once

// One button that is pressed, held, and let go. What somebody does with it in a pause counts for nothing: it waits
// until it is pressed anew.

#include "core/CKTypes.h"

class CKContestButton
{
public:
    enum class Grip : u8
    {
        Unknown,
        Up,
        Held,
        LetGo, // in this frame
    };

    void Forget() { m_eGrip = Grip::Unknown; }
    Grip Hear(bool a_bDown) // in every frame
    {
        if (m_eGrip == Grip::Held)
            m_eGrip = a_bDown ? Grip::Held : Grip::LetGo;
        else if (m_eGrip != Grip::Unknown && a_bDown)
            m_eGrip = Grip::Held;
        else if (!a_bDown)
            m_eGrip = Grip::Up;
        return m_eGrip;
    }

private:
    Grip m_eGrip = Grip::Unknown;
};
