#pragma once

// Plays a world that a test has written.

#include "core/CKFileManager.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKLoadingManager.h"

#include <gtest/gtest.h>

#include <filesystem>

// As the program does it, once there is an engine.
inline void StartWrittenWorld(const std::filesystem::path& a_rFolder)
{
    Pages().m_pFileManager->SetDataRoot(a_rFolder.string());
    ASSERT_EQ(1, Pages().m_pLoadingManager->LoadGameFile());
    Pages().m_pGameManager->StartGame();
}
