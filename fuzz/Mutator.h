#pragma once

// Damages the files of a world. Mostly it works inside of bodies and keeps what holds a file together: one byte more
// or less would only ever reach the first check.

#include "fuzz/Bodies.h"

#include <random>

class Mutator
{
public:
    explicit Mutator(u32 a_ui32Seed) : m_Random(a_ui32Seed) {}

    // Some changes to one file of this kind, or of any for "all".
    void Mutate(Archive& a_rWorld, std::string_view a_sKind);
    // Some of its bodies give way to the other world's of the same class.
    void Cross(Archive& a_rWorld, const Archive& a_rOther, std::string_view a_sKind);

private:
    using Bytes = std::vector<u8>;
    using Body = Bodies::Body;

    std::size_t Pick(std::size_t a_Count) { return m_Random() % a_Count; }
    std::size_t PickFew(std::size_t a_Most) { return 1 + (Pick(a_Most) >> Pick(4)); }
    template <class List, class Function>
    auto* PickWeighted(List& a_rList, Function a_GetWeight);
    Archive::File* PickFile(Archive& a_rWorld, std::string_view a_sKind);
    std::size_t PickPlace(const Bytes& a_raBytes);
    template <class Function>
    std::size_t PickWord(const Bytes& a_raBytes, Function a_IsWanted);
    u32 PickReference(u32 a_ui32Old);

    void ListReferences(const Archive& a_rWorld);
    void ChangeSave(Bytes& a_raBytes);
    void ChangeBodies(Bodies& a_rBodies);
    void ChangeWhole(Bytes& a_raBytes);
    void ChangeBody(Body& a_rBody);

    void ChangeInteger(Body& a_rBody);
    void ChangeFloat(Body& a_rBody);
    void ChangeReference(Body& a_rBody);
    void ChangeList(Body& a_rBody);
    void ChangeLength(Body& a_rBody);

    std::minstd_rand m_Random;
    std::vector<u32> m_aRefs; // to the objects that have a body in any of the files
};
