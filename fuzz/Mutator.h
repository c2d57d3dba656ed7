#pragma once

// Damages the files of a world. Their bodies say where they end, so most bytes are changed in place: one byte more
// or less would only ever reach the first check.

#include "fuzz/Archive.h"

#include <random>

class Mutator
{
public:
    explicit Mutator(u32 a_ui32Seed) : m_Random(a_ui32Seed) {}

    // Some changes to one file of this kind, or of any for "all".
    void Mutate(Archive& a_rWorld, std::string_view a_sKind);

private:
    using Bytes = std::vector<u8>;

    Archive::File* PickFile(Archive& a_rWorld, std::string_view a_sKind);
    std::size_t PickPlace(const Bytes& a_raBytes);
    std::size_t Pick(std::size_t a_Count) { return m_Random() % a_Count; }

    void LengthenList(Bytes& a_raBytes);
    void ChangeBytes(Bytes& a_raBytes);
    void ChangeReference(Bytes& a_raBytes);
    void ChangeFloat(Bytes& a_raBytes);
    void ChangeInteger(Bytes& a_raBytes);

    std::minstd_rand m_Random;
    std::vector<u32> m_aRefs;              // what looks like a reference in any of the files
    std::vector<std::size_t> m_aRefPlaces; // in the file that is being changed
    std::vector<std::size_t> m_aFloatPlaces;
};
