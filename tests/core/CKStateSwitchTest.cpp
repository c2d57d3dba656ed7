#include "core/CKStateSwitch.h"

#include "core/CKTimer.h"

#include <gtest/gtest.h>

#include <string>

namespace
{
// Opens in its first frame and stays open.
struct Door
{
    u8 StateShut(const CKTimer*, CKStatePhase a_ePhase, u8 a_ui8Other) { return Hear("shut", a_ePhase, a_ui8Other); }
    u8 StateOpen(const CKTimer*, CKStatePhase a_ePhase, u8 a_ui8Other) { return Hear("open", a_ePhase, a_ui8Other); }
    u8 Hear(const std::string& a_rName, CKStatePhase a_ePhase, u8 a_ui8Other)
    {
        m_sHeard += a_rName + "=+-"[static_cast<u8>(a_ePhase)] + std::to_string(a_ui8Other) + " ";
        return 1;
    }

    static constexpr CKStateSwitch<Door>::Handler k_aStates[] = {&Door::StateShut, &Door::StateOpen};
    CKStateSwitch<Door> m_States{*this, k_aStates};
    std::string m_sHeard;
};

TEST(CKStateSwitch, LeavesThenEntersWithinTheFrame)
{
    Door door;
    const CKTimer timer;
    door.m_States.Update(timer);
    door.m_States.SwitchTo(0);
    door.m_States.Update(timer);
    EXPECT_EQ(std::exchange(door.m_sHeard, ""), "shut+255 shut=0 shut-1 open+0 ");
    door.m_States.Update(timer);
    door.m_States.SwitchTo(k_ui8NoState);
    door.m_States.Update(timer);
    EXPECT_EQ(door.m_sHeard, "open=1 open-255 ");
}
} // namespace
