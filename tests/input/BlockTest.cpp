#include "input/CKSrvInput.h"
#include "tests/input/InputBox.h"

namespace
{
class BlockTest : public InputBox
{
protected:
    CKInputBlockSequential& Activate(u32 a_ui32Block)
    {
        CKInputBlockSequential& rBlock = *Pages().m_pSrvInput->GetBlock(a_ui32Block);
        rBlock.Activate();
        return rBlock;
    }

    // Holds each key for two frames: what the block says in them.
    std::string Play(const CKInputBlockSequential& a_rBlock, const std::vector<Key>& a_aKeys)
    {
        std::string sAnswers;
        for (const Key eKey : a_aKeys)
        {
            PressKey(eKey);
            for (u32 i = 0; i < 2; ++i)
            {
                Step();
                sAnswers += a_rBlock.HasSucceeded() ? 'x' : '-';
            }
            ReleaseKey(eKey);
            Step();
            EXPECT_FALSE(a_rBlock.HasSucceeded());
        }
        return sAnswers;
    }
};

TEST_F(BlockTest, SucceedsWhileHeldWithEachStepOrAtTheEnd)
{
    using enum Key;
    struct Case
    {
        u32 m_ui32Block;
        std::vector<Key> m_aKeys;
        const char* m_szAnswers;
        f32 m_fProgress;
    };
    const Case aCases[] = {
        {8, {Space, F}, "xx--", 1},
        {11, {Space, RightControl, RightControl}, "--x-x-", 2},
        {9, {W, S, D, S, A, W}, "x---x-x-x-x-", 5},
        {59, {Digit1, Digit2, Digit3, Digit4}, "------x-", 4},
        {36, {Space}, "--", 0},
    };
    for (const Case& rCase : aCases)
    {
        CKInputBlockSequential& rBlock = Activate(rCase.m_ui32Block);
        EXPECT_EQ(Play(rBlock, rCase.m_aKeys), rCase.m_szAnswers) << rCase.m_ui32Block;
        EXPECT_EQ(rBlock.GetProgress(), rCase.m_fProgress) << rCase.m_ui32Block;
    }
    EXPECT_EQ(Pages().m_pSrvInput->GetBlock(62), nullptr);
}

TEST_F(BlockTest, HearsOnlyItsPlayerAndOnlyInPlay)
{
    CKInputBlockSequential& rRun = Activate(CKSrvInput::k_Run);
    rRun.SetPlayer(false);
    EXPECT_EQ(Play(rRun, {Key::F, Key::RightShift}), "--x-");
    rRun.SetEnabled(false);
    EXPECT_EQ(Play(rRun, {Key::RightShift}), "--");

    Pages().m_pSrvInput->OnLevelRestart();
    EXPECT_EQ(Play(rRun, {Key::F}), "--");
    rRun.Activate();
    m_Engine.Loop().Freeze();
    EXPECT_EQ(Play(rRun, {Key::F}), "--");
    m_Engine.Loop().Unfreeze();
    EXPECT_EQ(Play(rRun, {Key::F}), "x-");
}

TEST_F(BlockTest, TellsIconsWhichButtonIsNext)
{
    CKInputBlockSequential& rCharge = Activate(CKSrvInput::k_Javelin);
    u8 count = 2;
    rCharge.CountSteps(count);
    EXPECT_EQ(count, 5);
    Play(rCharge, {Key::Space});
    const CKInputStep* pStep = nullptr;
    EXPECT_EQ(rCharge.GetCurrentStepGlyph(pStep), CKInputBinding(Key::F).GetGlyph(0));
    EXPECT_TRUE(pStep->IsWaiting());
    EXPECT_EQ(rCharge.FindStepGlyph(0, pStep), CKInputBinding(Key::Space).GetGlyph(0));
    EXPECT_TRUE(pStep->IsHeldOrDone());
    EXPECT_EQ(rCharge.FindStepGlyph(5, pStep), k_ui16NoGlyph);
}
} // namespace
