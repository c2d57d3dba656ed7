#pragma once

// The files of the game's world: their names below the data root, and the head of the game file.

#include "core/CKBaseObject.h"

#include <span>
#include <string>
#include <vector>

std::string GetGameFileName();
std::string GetLevelFileName(i32 a_i32Level);
std::string GetSectorFileName(i32 a_i32Level, i32 a_i32SectorFile);
std::string GetTextFileName(u32 a_ui32Language);
std::string GetTextFileName(u32 a_ui32Language, i32 a_i32Level);
std::string GetSpeechFileName(u32 a_ui32Language, i32 a_i32Level); // in the language that it is spoken in

// Goes on behind a body. One that can't end where it says marks the data as damaged.
void PassBody(CKBodyIo& a_rIo);
// Whether a file of texts has all that it announces.
bool HoldsAllTexts(std::span<const u8> a_aBytes);

// Lists the objects that live as long as the game.
struct CKGameFileHeader
{
    struct Class
    {
        CKFullClassId m_FullId = 0;
        u32 m_ui32Count = 0;
        bool m_bCreated = false;         // otherwise the objects exist already
        std::vector<CKUniqueId> m_aUids; // of created objects
    };

    void TransferBody(CKBodyIo& a_rIo);

    u32 m_ui32ObjectCount = 0; // of all classes together
    CKUniqueId m_Id;
    u32 m_ui32GameManager = 0; // class id of the logic object that runs the game
    std::vector<Class> m_aClasses;
};
