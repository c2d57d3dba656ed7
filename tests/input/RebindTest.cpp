#include "core/CKBodyIo.h"
#include "tests/input/InputBox.h"

namespace
{
class RebindTest : public InputBox
{
protected:
    CKInput::RebindResult Capture()
    {
        Step();
        return m_rInput.CaptureRebind(false, {&m_pJump, 1});
    }

    // As the options screen does, which the player has answered with Return.
    CKInput::RebindResult BindJumpTo(Key a_eKey)
    {
        Step(2);
        TapKey(Key::Return);
        EXPECT_EQ(Capture(), CKInput::k_Waiting);
        EXPECT_EQ(Capture(), CKInput::k_Waiting);
        TapKey(a_eKey);
        return Capture();
    }

    bool Does(Key a_eKey, GameAction::Id a_eAction)
    {
        Step();
        TapKey(a_eKey);
        Step();
        return State(a_eAction) != 0;
    }

    CKInputControl* const m_pJump = m_rInput.GetActionMap(k_GameControls)->GetActionControl(GameAction::k_Jump);
};

TEST_F(RebindTest, TwoActionsOfAPlayerExchangeTheirKeys)
{
    EXPECT_EQ(BindJumpTo(Key::F), CKInput::k_KeyTaken);
    EXPECT_EQ(State(MenuAction::k_Shortcut), 0) << "the menu doesn't hear the key";
    EXPECT_TRUE(Does(Key::F, GameAction::k_Jump));
    EXPECT_FALSE(Does(Key::F, GameAction::k_Hit));
    EXPECT_TRUE(Does(Key::Space, GameAction::k_Hit));
    EXPECT_FALSE(Does(Key::Space, GameAction::k_Jump));
    EXPECT_TRUE(Does(Key::F, GameAction::k_Jump) && State(MenuAction::k_Shortcut)) << "and keeps its own";
}

TEST_F(RebindTest, APlayersKeysGoBackToTheUsualOnes)
{
    EXPECT_EQ(BindJumpTo(Key::X), CKInput::k_KeyTaken);
    CKInputControl* pOther = m_rInput.GetActionMap(k_GameControls)->GetActionControl(44 + GameAction::k_Jump);
    Step(2);
    m_rInput.CaptureRebind(true, {&pOther, 1});
    TapKey(Key::Space); // which nobody uses now
    Step();
    EXPECT_EQ(m_rInput.CaptureRebind(true, {&pOther, 1}), CKInput::k_KeyTaken);
    m_rInput.RestoreDefaultKeys(0);
    EXPECT_TRUE(Does(Key::Space, GameAction::k_Jump));
    EXPECT_EQ(State(GameAction::k_Jump, 1), 0);
    TapKey(Key::X);
    Step();
    EXPECT_EQ(State(GameAction::k_Jump, 1), 255) << "the other player's stay";
}

TEST_F(RebindTest, SomeKeysCantBeHad)
{
    EXPECT_EQ(BindJumpTo(Key::RightControl), CKInput::k_KeyRefused);
    EXPECT_EQ(BindJumpTo(Key::Escape), CKInput::k_Waiting);
    EXPECT_TRUE(Does(Key::Space, GameAction::k_Jump));
}

TEST_F(RebindTest, OnlyASoundLayoutIsRead)
{
    std::vector<u8> aGood;
    CKBodyIo writer = CKBodyIo::Write(aGood, nullptr, CKLoadContext::Options);
    m_rInput.TransferBody(writer);
    ASSERT_EQ(aGood.size(), 3u + 132 * 3);
    ASSERT_EQ(BindJumpTo(Key::X), CKInput::k_KeyTaken);
    for (const u32 offset : {0u, 1u, 2u, 3u, 5u}) // version, count, kind, code
    {
        std::vector<u8> aBytes = aGood;
        aBytes[offset] = 9;
        CKBodyIo reader = CKBodyIo::Read(aBytes, nullptr, CKLoadContext::Options);
        m_rInput.TransferBody(reader);
        EXPECT_TRUE(Does(Key::X, GameAction::k_Jump)) << offset;
    }
    CKBodyIo reader = CKBodyIo::Read(aGood, nullptr, CKLoadContext::Options);
    m_rInput.TransferBody(reader);
    EXPECT_TRUE(Does(Key::Space, GameAction::k_Jump));
    EXPECT_FALSE(Does(Key::X, GameAction::k_Jump));
}
} // namespace
