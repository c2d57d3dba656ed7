#pragma once

// Writes the files of a world from its objects, through the field lists that read them again. An object brings along
// whatever it refers to; the order in which objects are given and found is their order in the file.
//
// The game file comes first: levels refer to its objects by id.

#include "core/CKBaseObject.h"

#include <filesystem>
#include <map>
#include <unordered_set>
#include <vector>

class CKWorldWriter
{
public:
    using Objects = std::vector<CKBaseObject*>;

    struct Level
    {
        // For the level's own file: the objects that no other one refers to. Those that exist for the whole game, such
        // as managers and services, are listed to have a body in this level; of several of one class all, in order.
        Objects m_apObjects = {};
        // By the number of the sector's file: the sector's scene root and klusters. What only they use goes into that
        // file too if it can come and go: nodes, geometries, materials, dictionaries and the like.
        std::map<i32, Objects> m_aapSectors = {};
        CKUniqueId m_Id = {};
        u32 m_ui32ReserveSize = 0;
    };

    explicit CKWorldWriter(std::filesystem::path a_Folder) : m_Folder(std::move(a_Folder)) {}

    // These answer false when something can't be written, and say why on standard error.
    bool WriteGame(CKFullClassId a_GameManager, const Objects& a_rapObjects, const CKUniqueId& a_rId = {});
    bool WriteLevel(i32 a_i32Level, const Level& a_rLevel);
    bool WriteTexts(u32 a_ui32Language, const Objects& a_rapObjects);
    bool WriteTexts(u32 a_ui32Language, i32 a_i32Level, const Objects& a_rapObjects);

private:
    bool WriteTexts(const std::string& a_sName, CKLoadContext a_eContext, const Objects& a_rapObjects) const;
    bool WriteFile(const std::string& a_sName, const std::vector<u8>& a_raBytes) const;

    std::filesystem::path m_Folder;
    std::unordered_set<const CKBaseObject*> m_GameObjects;
};
