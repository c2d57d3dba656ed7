#pragma once

// A file taken apart into the bodies of its objects, which may then grow and shrink.

#include "engine/CKLoadTables.h"
#include "fuzz/Archive.h"

class Bodies
{
public:
    struct Body
    {
        // Puts other bytes in the place of some. The chunks around them stay sound.
        void Replace(std::size_t a_Place, std::size_t a_Count, std::span<const u8> a_aNew);

        CKFullClassId m_ClassId = 0;
        std::vector<u8> m_aBefore; // headers, since the last body
        std::vector<u8> m_aBytes;
    };

    // As far as the engine would find them. Sounds and films have none.
    Bodies(const Archive& a_rWorld, const Archive::File& a_rFile);
    // A block of a saved game, which begins at this place.
    Bodies(std::span<const u8> a_aBytes, u32 a_ui32Block);
    std::vector<u8> Join() const;

    std::vector<Body> m_aBodies;

private:
    class StandIn;

    void FindInGame(CKBodyIo& a_rIo);
    void FindInTexts(CKBodyIo& a_rIo);
    void FindInLevel(CKBodyIo& a_rIo);
    void FindInSector(CKBodyIo& a_rIo, const Archive& a_rWorld);
    void FindByTables(CKBodyIo& a_rIo, CKLoadTables& a_rTables, CKLevelFile a_eFile);
    void Take(CKBodyIo& a_rIo, CKFullClassId a_ClassId);

    std::span<const u8> m_aFile;
    std::size_t m_Taken = 0; // bytes of it
};
