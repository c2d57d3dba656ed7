#include "game/manager/CKContestClock.h"

#include <algorithm>

bool CKContestClock::Advance(f32 a_fSeconds)
{
    if (m_eMode == Mode::Up)
        m_fTime += a_fSeconds;
    if (m_eMode != Mode::Down)
        return false;
    m_fTime = std::max(m_fTime - a_fSeconds, 0.0f);
    if (m_fTime > 0.0f)
        return false;
    Stop();
    return true;
}
