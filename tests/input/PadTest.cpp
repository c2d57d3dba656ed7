#include "core/CKClass.h"
#include "input/CKVibrationData.h"
#include "tests/input/InputBox.h"

namespace
{
class ListeningGame : public CKClass<ListeningGame, EmptyGame, 12, 1201>
{
public:
    void OnInputAction(u32 a_ui32Kind, u32 a_ui32Command) override { m_aCommands.push_back(a_ui32Command); }
    void OnPadRemoved(const CKPadDevice& a_rPad) override { m_aRemoved.push_back(a_rPad.m_Guid); }

    std::vector<u32> m_aCommands;
    std::vector<CKPadGuid> m_aRemoved;
};
const CKClassDescriptor<ListeningGame> s_Game;

class PadTest : public InputBox
{
protected:
    PadTest() : InputBox(ListeningGame::k_FullClassId) { Step(); }

    ListeningGame& m_rGame = *CastTo<ListeningGame>(Pages().m_pGameManager);
    std::optional<VirtualPad> m_First{std::in_place};
    std::optional<VirtualPad> m_Second{std::in_place};
};

TEST_F(PadTest, EachPlayerHasOneBesideTheKeys)
{
    EXPECT_EQ(m_rInput.GetPadChoiceCount(), 3);
    EXPECT_EQ(m_rInput.FindEnumeratedPad(m_rInput.GetPadGuid(1)), 1);
    m_First->Move(PadAxis::LeftX, -0.5f);
    m_First->Move(PadAxis::LeftY, 0.2f);
    m_Second->Press(PadButton::West);
    PressKey(Key::Digit2);
    Step();
    EXPECT_EQ(State(GameAction::k_Left), 128);
    EXPECT_EQ(State(GameAction::k_Down), 0) << "below the filter";
    EXPECT_EQ(m_rInput.GetActionMap(k_GameControls)->GetActionFilterLevel(GameAction::k_Left), 64);
    EXPECT_EQ(State(GameAction::k_Left, 1), 0);
    EXPECT_EQ(State(GameAction::k_Hit), 0);
    EXPECT_EQ(State(GameAction::k_Hit, 1), 255);
    EXPECT_EQ(m_rGame.m_aCommands, std::vector{14u}) << "the key, but not half a stick";

    m_rInput.AssignPadChoice(0, 2);
    EXPECT_FALSE(m_rInput.GetPad(1).m_bConnected);
    m_Second->Tap(PadButton::South);
    Step();
    EXPECT_EQ(State(GameAction::k_Jump), 255);
    EXPECT_EQ(State(GameAction::k_Hit), 0) << "was down before";
    EXPECT_EQ(State(GameAction::k_Left), 0);
}

TEST_F(PadTest, APlayerWhoLosesItGoesOnWithTheKeys)
{
    const CKPadGuid guid = m_rInput.GetPadGuid(0);
    EXPECT_NE(m_rInput.GetPadChoiceName(guid), "_none");
    m_First->Move(PadAxis::LeftY, -1.0f);
    Step();
    EXPECT_EQ(State(GameAction::k_Up), 255);

    m_First.reset();
    PressKey(Key::S);
    Step();
    EXPECT_EQ(m_rGame.m_aRemoved, std::vector{guid});
    EXPECT_EQ(State(GameAction::k_Up), 0);
    EXPECT_EQ(State(GameAction::k_Down), 255);
    EXPECT_EQ(m_rInput.GetPadGuid(0), CKPadGuid());
    EXPECT_EQ(m_rInput.GetPadChoiceName(guid), "_none");
    EXPECT_TRUE(m_rInput.GetPad(1).m_bConnected);

    m_First.emplace();
    Step();
    m_First->Press(PadButton::Start);
    Step();
    EXPECT_EQ(State(GameAction::k_Pause), 255);

    m_rInput.AssignPadChoice(0, 0);
    m_Second.reset();
    Step();
    m_Second.emplace();
    Step();
    EXPECT_FALSE(m_rInput.GetPad(0).m_bConnected);
    EXPECT_TRUE(m_rInput.GetPad(1).m_bConnected) << "it was the second player's";
}

TEST_F(PadTest, IconsShowWhatThePlayerUsedLast)
{
    const CKInputIconFrame frame = *m_rInput.GetInputIconFrame(GameAction::k_Hit);
    const auto getGlyph = [&] { return m_rInput.GetActionIconGlyph(frame.m_ui32SetHash, frame.m_ui32Action, 0); };
    EXPECT_EQ(getGlyph(), 0xE004);
    TapKey(Key::W);
    Step();
    EXPECT_EQ(getGlyph(), 0xE112);
    EXPECT_EQ(m_rInput.GetActionIconGlyph(frame.m_ui32SetHash, 44 + GameAction::k_Right, 1), 0xE043);
    m_First->Tap(PadButton::South);
    Step();
    EXPECT_EQ(getGlyph(), 0xE004);
    TapKey(Key::Right); // in a menu it's everybody's
    Step();
    EXPECT_EQ(m_rInput.GetActionIconGlyph(frame.m_ui32SetHash, 44 + frame.m_ui32Action, 0), 0xE004);
    EXPECT_EQ(getGlyph(), 0xE004) << "and nobody's in particular";

    EXPECT_EQ(m_rInput.GetActionIconGlyphAt(k_GameControls, GameAction::k_Hit, 0, 1), 0xE113);
    EXPECT_EQ(m_rInput.GetActionIconGlyphAt(k_GameControls, 30, 0, 1), '?');
    EXPECT_EQ(m_rInput.GetInputIconFrame(104)->m_ui32Group, k_MenuControls);
    EXPECT_FALSE(m_rInput.GetInputIconFrame(44));
}

TEST_F(PadTest, VibratesAsLongAsItIsTold)
{
    CKVibrationData hum;
    hum.m_pOwner = &m_rGame;
    hum.m_ui8StrongMotor = hum.m_ui8WeakMotor = 100;
    m_rInput.StartVibration(hum);
    m_rInput.StartTimedVibration(&m_rGame, 1, 0, 1, 255, 0.25f);
    Step(15);
    EXPECT_EQ(m_First->m_ui8StrongMotor, 100);
    EXPECT_EQ(m_First->m_ui8WeakMotor, 255);
    EXPECT_EQ(m_Second->m_ui8WeakMotor, 0);
    Step(2);
    EXPECT_EQ(m_First->m_ui8WeakMotor, 100);
    m_rInput.OnWindowActivate(false);
    EXPECT_EQ(m_First->m_ui8StrongMotor, 0) << "another window has the focus";
    m_rInput.OnWindowActivate(true);
    EXPECT_EQ(m_First->m_ui8StrongMotor, 100);

    m_Engine.Loop().Freeze();
    Step();
    EXPECT_EQ(m_First->m_ui8StrongMotor, 0) << "rests in the pause";
    m_Engine.Loop().Unfreeze();
    for (u8 key = 1; key <= 5; ++key)
        m_rInput.StartTimedVibration(&m_rGame, key, 1, 0, key, 10.0f);
    Step();
    EXPECT_EQ(m_First->m_ui8StrongMotor, 100);
    EXPECT_EQ(m_Second->m_ui8StrongMotor, 4) << "the sixth is dropped";

    m_rInput.StopVibration(&m_rGame, 0);
    Step();
    EXPECT_EQ(m_First->m_ui8StrongMotor, 0);
    hum.m_ui8Pad = CKVibrationData::k_ui8AllPads;
    m_rInput.StartVibration(hum);
    Step();
    EXPECT_EQ(m_First->m_ui8StrongMotor + m_Second->m_ui8StrongMotor, 200);
    m_rInput.SetVibrationEnabled(false);
    m_rInput.StartVibration(hum);
    Step();
    EXPECT_EQ(m_First->m_ui8StrongMotor + m_Second->m_ui8StrongMotor, 0);
}
} // namespace
