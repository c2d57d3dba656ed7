#include "mechanisms/CKHkPressionStone.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CSGHotSpot.h"

// What is seen and heard when it falls asleep, and wakes up.

void CKHkPressionStone::CancelActivation()
{
    m_bFallsAsleep = false;
    if (std::exchange(m_bAsleep, false))
        PlayEffects();
}

void CKHkPressionStone::ShowLook()
{
    if (m_pAnimNode && m_pAnims)
        m_pAnimNode->SetAnimationNow(m_pAnims->GetAnimation(m_bAsleep, 0));
}

// True while it feels nothing: with another look, or on the way there.
bool CKHkPressionStone::UpdateLook(f32 a_fSeconds)
{
    if (m_bFallsAsleep && (m_bPressed || !(m_bHeldDown || m_bLocked)))
    {
        m_bAsleep = true;
        m_bFallsAsleep = false;
        PlayEffects();
        OnHeroLeaves();
    }
    if (m_fEffectTimer > 0.0f)
        StepEffects(a_fSeconds);
    const gfx::Clip* pWanted = m_pAnims ? m_pAnims->GetAnimation(m_bAsleep, 0) : nullptr;
    if (!m_pAnimNode || !pWanted)
        return false;
    if (m_pAnimNode->GetAnimation() == pWanted)
        return m_bAsleep;
    m_pAnimNode->AdvanceAnimationTime(a_fSeconds);
    if (m_pAnimNode->IsAnimationEnding(a_fSeconds))
        m_pAnimNode->SetAnimationNow(pWanted);
    return true;
}

// One burst after the other, from the first hot spot to the last.
void CKHkPressionStone::PlayEffects()
{
    constexpr f32 k_fBeforeFirst = 0.99f; // intervals
    if (m_fEffectInterval > 0.0f)
    {
        m_fEffectTimer = (f32(m_apHotSpots.size()) + k_fBeforeFirst) * m_fEffectInterval;
        return;
    }
    for (const CSGHotSpot* pHotSpot : m_apHotSpots)
        Burst(pHotSpot);
    if (m_apHotSpots.empty() && m_pFxNode)
        m_pFxNode->StartBurst();
}

void CKHkPressionStone::StepEffects(f32 a_fSeconds)
{
    const auto count = [this] // a tiny interval may round up
    { return u32(std::min(m_fEffectTimer / m_fEffectInterval, f32(m_apHotSpots.size()))); };
    const u32 before = count();
    m_fEffectTimer = std::max(m_fEffectTimer - a_fSeconds, 0.0f);
    if (m_apHotSpots.empty())
        return m_fEffectTimer > 0.0f ? void() : Burst(nullptr);
    for (u32 left = before; left > count(); --left)
        Burst(m_apHotSpots[m_apHotSpots.size() - left]);
}

void CKHkPressionStone::Burst(const CSGHotSpot* a_pHotSpot)
{
    if (CKSound* pSound = GetListItem(m_pSounds, 1))
        pSound->Play();
    CKVector3 vPlace;
    if (!m_pFxNode)
        return;
    if (a_pHotSpot && a_pHotSpot->GetWorldPosition(vPlace))
        m_pFxNode->StartBurst(vPlace);
    else
        m_pFxNode->StartBurst();
}
