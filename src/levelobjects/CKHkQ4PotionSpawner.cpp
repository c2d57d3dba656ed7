#include "levelobjects/CKHkQ4PotionSpawner.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "levelobjects/CKGrpBonus.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "levelobjects/CKHkBasicBonus.h"

static const CKClassDescriptor<CKHkQ4PotionSpawner> s_Descriptor;

void CKHkQ4PotionSpawner::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pSounds, m_vPosition, m_fRespawnDelay, m_SpawnEvents);
}

i32 CKHkQ4PotionSpawner::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgSwitchOn:
        SetArmed((a_rPayload.GetValue().m_ui32 & 0xFF) != 0);
        return k_Handled;
    case k_MsgSwitchOff:
        Spawn();
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

void CKHkQ4PotionSpawner::OnLevelRestart()
{
    Despawn();
    m_fRespawnTimer = 0.0f;
}

void CKHkQ4PotionSpawner::Activate()
{
    Super::Activate();
    if (m_ui32Flags & k_SpawnsAtOnce)
        Spawn();
}

void CKHkQ4PotionSpawner::Deactivate()
{
    Super::Deactivate();
    Despawn();
}

void CKHkQ4PotionSpawner::SetArmed(bool a_bArmed)
{
    SetFlags(k_Armed, a_bArmed);
    if (!a_bArmed)
        Despawn();
}

void CKHkQ4PotionSpawner::Spawn()
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    const auto* pBonuses = pGame ? CastTo<CKGrpBonus>(pGame->m_pBonusGroup) : nullptr;
    if (!pBonuses || m_pBonus || !(m_ui32Flags & k_Armed) ||
        (pGame->m_pPotionGroup && pGame->m_pPotionGroup->IsActive()))
        return;
    m_pBonus = pBonuses->TakeBonus(CKQ4GameManager::k_Potion, m_vPosition, true);
    if (!m_pBonus)
        return;
    m_SpawnEvents.Send(this);
    for (const Sound eSound : {k_Appears, k_IsThere})
        if (CKSound* pSound = GetListItem(m_pSounds, eSound))
            pSound->SetPosition(m_vPosition);
    PlayListSound(m_pSounds, k_Appears);
    LoopListSound(m_pSounds, k_IsThere);
}

void CKHkQ4PotionSpawner::Despawn()
{
    if (m_pBonus && IsStillThere())
        m_pBonus->Hide();
    m_pBonus = nullptr;
    StopListSound(m_pSounds, k_IsThere);
}

// Its pool may have taken it back since, and put it somewhere else.
bool CKHkQ4PotionSpawner::IsStillThere() const
{
    constexpr f32 k_fSame = 0.1f;
    return !m_pBonus->IsCollected() && !m_pBonus->IsHidden() && DistanceXZ(m_pBonus->GetPlace(), m_vPosition) < k_fSame;
}

void CKHkQ4PotionSpawner::Update(const CKTimer& a_rTimer)
{
    if (!(m_ui32Flags & k_Armed))
        return;
    if (m_pBonus)
    {
        if (IsStillThere())
            return;
        if (m_pBonus->IsCollected())
            m_fRespawnTimer = m_fRespawnDelay;
        Despawn();
    }
    if (!(m_ui32Flags & k_Respawns))
        return;
    m_fRespawnTimer -= a_rTimer.FrameTime();
    if (m_fRespawnTimer <= 0.0f)
        Spawn();
}
