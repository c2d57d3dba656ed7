#include "engine/CKLevelStates.h"

#include "core/CKBits.h"
#include "core/CKMemoryStream.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKPlayerBase.h"
#include "engine/CKSavingManager.h"

#include <algorithm>

using CKSaveFile::k_i32LevelStateSize;
using CKSaveFile::k_i32LevelStatesSize;

void CKLevelStates::Init()
{
    m_Buffer.Init(k_i32LevelStatesSize, 1);
    m_Buffer.SetSize(k_i32LevelStatesSize);
}

bool CKLevelStates::Remembers() const
{
    constexpr i32 k_i32MaskBits = 32;
    return m_rGame.m_i32NumCurrentLevel >= 0 && m_rGame.m_i32NumCurrentLevel < k_i32MaskBits;
}

// At the level's place in the buffer.
bool CKLevelStates::OpenCurrent(CKMemoryStream& a_rStream)
{
    const i32 i32Position = m_rGame.m_i32NumCurrentLevel * k_i32LevelStateSize;
    const i32 i32Size = std::max(m_Buffer.GetSize(), i32Position + k_i32LevelStateSize);
    return m_Buffer.SetSize(i32Size) && a_rStream.Open(m_Buffer, CKStreamAccess::Update) &&
           a_rStream.Seek(i32Position) == 0;
}

bool CKLevelStates::Store()
{
    if (!Remembers())
        return true;
    CKMemoryStream stream;
    if (!OpenCurrent(stream))
        return false;
    // The player is among those who store, so the bit is set first.
    u32& rui32StoredLevels = m_rGame.GetCurrentPlayer()->m_ui32StoredLevels;
    const u32 ui32Before = rui32StoredLevels;
    SetBit(rui32StoredLevels, static_cast<u32>(m_rGame.m_i32NumCurrentLevel), true);
    if (Pages().m_pSavingManager->SaveSealed(stream, CKLoadContext::LevelState, k_i32LevelStateSize) == 1)
        return true;
    rui32StoredLevels = ui32Before;
    return false;
}

bool CKLevelStates::Restore()
{
    CKMemoryStream stream;
    return Remembers() && OpenCurrent(stream) &&
           (m_rGame.GetCurrentPlayer()->m_ui32StoredLevels >> m_rGame.m_i32NumCurrentLevel & 1) != 0 &&
           Pages().m_pLoadingManager->LoadFromStream(stream, CKLoadContext::LevelState, k_i32LevelStateSize) == 1;
}

std::span<const u8> CKLevelStates::GetBytes()
{
    return {m_Buffer.GetData(), k_i32LevelStatesSize};
}

void CKLevelStates::SetBytes(std::span<const u8> a_aBytes)
{
    std::fill_n(m_Buffer.GetData(), m_Buffer.GetSize(), 0);
    std::ranges::copy(a_aBytes, m_Buffer.GetData());
}
