#include "input/CKSrvInput.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKSrvInput> s_Descriptor;

namespace
{
using enum CKSrvInput::Block;
using enum CKInputBlockSequential::Success;
using namespace GameAction;

struct BlockPlan
{
    u32 m_ui32Index = 0;
    u32 m_ui32Players = 1; // so many blocks in a row
    CKInputBlockSequential::Success m_eSuccess = EachStep;
    std::initializer_list<Id> m_aSteps;
};

constexpr u32 k_ui32Single = 1;
constexpr u32 k_ui32Pair = 2;

const BlockPlan k_aPlans[] = {
    {k_Own, k_ui32Pair, WhileHeld, {k_Hit}},
    {k_Pump, k_ui32Pair, EachStep, {k_Hit}},
    {k_EventButton, k_ui32Single, WhileHeld, {k_Jump}},
    {k_HammerSpin, k_ui32Single, EachStep, {k_Up, k_Right, k_Down, k_Left}},
    {k_Rope, k_ui32Pair, EachStep, {k_Jump}},
    {k_Rope + 2, k_ui32Pair, EachStep, {k_Hit}},
    {k_Rope + 4, k_ui32Pair, EachStep, {k_Grab}},
    {k_Rope + 6, k_ui32Pair, EachStep, {k_Special}},
    {k_Dive, k_ui32Pair, EachStep, {k_Grab}},
    {k_Dive + 2, k_ui32Pair, EachStep, {k_Grab}},
    {k_Dive + 4, k_ui32Pair, EachStep, {k_Grab}},
    {k_Duel, k_ui32Pair, EachStep, {k_Left}},
    {k_Duel + 2, k_ui32Pair, EachStep, {k_Right}},
    {k_Run, k_ui32Pair, EachStep, {k_Hit}},
    {k_Hop, k_ui32Single, EachStep, {k_Jump}},
    {k_Hop + 1, k_ui32Single, EachStep, {k_Hit}},
    {k_Hop + 2, k_ui32Single, EachStep, {k_Grab}},
    {k_Javelin, k_ui32Single, EachStep, {k_Jump, k_Hit, k_Jump, k_Hit, k_Jump}},
    {k_Javelin + 1, k_ui32Single, EachStep, {k_Grab, k_Special, k_Grab, k_Special, k_Grab}},
    {k_Javelin + 2, k_ui32Single, EachStep, {k_Jump, k_Grab, k_Hit, k_Special, k_Jump}},
    {k_ChariotJump, k_ui32Pair, WhileHeld, {k_Target}},
    {k_ChariotJump + 2, k_ui32Pair, WhileHeld, {k_CallHero}},
    {k_ChariotPrompt, k_ui32Pair, WhileHeld, {k_Grab}},
    {k_ChariotShove, k_ui32Pair, WhileHeld, {k_Special}},
    {k_ChariotAttack, k_ui32Pair, WhileHeld, {k_Hit}},
    {k_ChariotLash, k_ui32Pair, EachStep, {k_Jump}},
    {k_Dance, k_ui32Single, EachStep, {k_Grab}}, // the buttons that lie that way: the stick ends a dance
    {k_Dance + 1, k_ui32Single, EachStep, {k_Jump}},
    {k_Dance + 2, k_ui32Single, EachStep, {k_Hit}},
    {k_Dance + 3, k_ui32Single, EachStep, {k_Special}},
    {k_Attack, k_ui32Pair, EachStep, {k_Special}},
    {k_CombinedSpin, k_ui32Single, LastStep, {k_CursorLeft, k_CursorUp, k_CursorRight, k_CursorDown}},
    {k_CombinedSpin + 1, k_ui32Single, LastStep, {k_CursorLeft, k_CursorUp, k_CursorRight, k_CursorDown}},
    {k_SpinBoost, k_ui32Single, EachStep, {k_Special}},
    {k_SpinBoost + 1, k_ui32Single, EachStep, {k_Special}},
};
} // namespace

CKSrvInput::CKSrvInput()
{
    for (const BlockPlan& rPlan : k_aPlans)
        for (u32 player = 0; player < rPlan.m_ui32Players; ++player)
            m_aBlocks[rPlan.m_ui32Index + player] = CKInputBlockSequential(rPlan.m_eSuccess, rPlan.m_aSteps, player);
    Pages().m_pSrvInput = this;
}

CKSrvInput::~CKSrvInput()
{
    Pages().m_pSrvInput = nullptr;
}

// The blocks and their steps stay where they are: icons point at them.
void CKSrvInput::Reset()
{
    for (const BlockPlan& rPlan : k_aPlans)
        for (u32 player = 0; player < rPlan.m_ui32Players; ++player)
            m_aBlocks[rPlan.m_ui32Index + player].SetPlayer(player == 0);
    for (CKInputBlockSequential& rBlock : m_aBlocks)
    {
        rBlock.Deactivate();
        rBlock.SetEnabled(true);
    }
    m_fIconScale = m_fActiveFactor = 1.0f;
}

CKInputBlockSequential* CKSrvInput::GetBlock(u32 a_ui32Index)
{
    return a_ui32Index < m_aBlocks.size() ? &m_aBlocks[a_ui32Index] : nullptr;
}

void CKSrvInput::UpdateBlocks(const CKTimer& a_rTimer)
{
    for (CKInputBlockSequential& rBlock : m_aBlocks)
        rBlock.UpdateTimed(a_rTimer);
}

void CKSrvInput::RewindBlocks()
{
    for (CKInputBlockSequential& rBlock : m_aBlocks)
        rBlock.Rewind();
}
