#include "fuzz/Mutator.h"

#include "core/CKBodyIo.h"
#include "engine/CKSaveSlotJob.h"

#include <algorithm>
#include <bit>
#include <cfloat>
#include <cmath>
#include <map>

namespace
{
// Beyond the end there are zeros, and nothing is set.
u32 GetWord(const std::vector<u8>& a_raBytes, std::size_t a_Place, std::size_t a_Size = sizeof(u32))
{
    u32 ui32Word = 0;
    std::memcpy(&ui32Word, a_raBytes.data() + a_Place, std::min(a_Size, a_raBytes.size() - a_Place));
    return ui32Word;
}

void SetWord(std::vector<u8>& a_raBytes, std::size_t a_Place, u32 a_ui32Word, std::size_t a_Size = sizeof(u32))
{
    std::memcpy(a_raBytes.data() + a_Place, &a_ui32Word, std::min(a_Size, a_raBytes.size() - a_Place));
}

bool LooksLikeFloat(u32 a_ui32Word)
{
    const f32 size = std::abs(std::bit_cast<f32>(a_ui32Word));
    return size >= 0.01f && size <= 10000.0f;
}

// The larger, the likelier; but a mesh mustn't take all the turns from the small bodies around it.
std::size_t GetWeight(const std::vector<u8>& a_raBytes)
{
    return std::size_t(std::sqrt(a_raBytes.size()));
}
} // namespace

// Null when nothing has a weight.
template <class List, class Function>
auto* Mutator::PickWeighted(List& a_rList, Function a_GetWeight)
{
    decltype(a_rList.data()) pPicked = nullptr;
    std::size_t total = 0;
    for (auto& rElement : a_rList)
        if (const std::size_t weight = a_GetWeight(rElement); weight != 0 && Pick(total += weight) < weight)
            pPicked = &rElement;
    return pPicked;
}

// Anywhere, if there is no such word.
template <class Function>
std::size_t Mutator::PickWord(const Bytes& a_raBytes, Function a_IsWanted)
{
    std::size_t picked = PickPlace(a_raBytes);
    for (std::size_t i = 0, found = 0; i < a_raBytes.size(); ++i)
        if (a_IsWanted(GetWord(a_raBytes, i)) && Pick(++found) == 0)
            picked = i;
    return picked;
}

void Mutator::Mutate(Archive& a_rWorld, std::string_view a_sKind)
{
    Archive::File* pFile = PickFile(a_rWorld, a_sKind);
    if (!pFile)
        return;
    ListReferences(a_rWorld);
    if (pFile->GetKind() == "save" && Pick(12) != 0)
        return ChangeSave(pFile->m_aBytes);
    Bodies bodies(a_rWorld, *pFile);
    if (bodies.m_aBodies.empty() || Pick(12) == 0)
        return ChangeWhole(pFile->m_aBytes);
    ChangeBodies(bodies);
    pFile->m_aBytes = bodies.Join();
}

void Mutator::Cross(Archive& a_rWorld, const Archive& a_rOther, std::string_view a_sKind)
{
    Archive::File* pFile = PickFile(a_rWorld, a_sKind);
    const auto other = std::ranges::find(a_rOther.m_aFiles, pFile ? pFile->m_sName : "", &Archive::File::m_sName);
    if (!pFile || other == a_rOther.m_aFiles.end())
        return;
    Bodies bodies(a_rWorld, *pFile);
    const Bodies donors(a_rOther, *other);
    const std::size_t oneIn = 1 + Pick(16);
    for (Body& rBody : bodies.m_aBodies)
    {
        const auto isOfClass = [&](const Body& r) { return r.m_ClassId == rBody.m_ClassId; };
        if (const Body* pDonor = Pick(oneIn) == 0 ? PickWeighted(donors.m_aBodies, isOfClass) : nullptr)
            rBody.m_aBytes = pDonor->m_aBytes;
    }
    pFile->m_aBytes = bodies.Join();
}

Archive::File* Mutator::PickFile(Archive& a_rWorld, std::string_view a_sKind)
{
    return PickWeighted(a_rWorld.m_aFiles, [&](const Archive::File& r)
                        { return a_sKind == "all" || a_sKind == r.GetKind() ? GetWeight(r.m_aBytes) : 0; });
}

// Seldom in the long stretches of empty class tables and save slots.
std::size_t Mutator::PickPlace(const Bytes& a_raBytes)
{
    constexpr std::size_t k_Around = 16;
    constexpr std::size_t k_LongStretch = 512;
    std::size_t place = 0;
    for (std::size_t tries = a_raBytes.size() < k_LongStretch || Pick(16) == 0 ? 1 : 200; tries > 0; --tries)
    {
        place = Pick(a_raBytes.size());
        if (std::any_of(a_raBytes.data() + place - std::min(place, k_Around),
                        a_raBytes.data() + std::min(place + k_Around, a_raBytes.size()), [](u8 b) { return b > 1; }))
            break;
    }
    return place;
}

// To nothing or to another object: mostly of the same category, or it would be refused.
u32 Mutator::PickReference(u32 a_ui32Old)
{
    CKObjectRef ref = k_ui32NullRef;
    for (std::size_t tries = Pick(4) * 20; tries > 0; --tries)
    {
        ref = m_aRefs[Pick(m_aRefs.size())];
        if (ref != a_ui32Old && (a_ui32Old == k_ui32NullRef || GetCategoryOf(ref) == GetCategoryOf(a_ui32Old)))
            break;
    }
    return ref;
}

void Mutator::ListReferences(const Archive& a_rWorld)
{
    m_aRefs = {k_ui32NullRef};
    std::map<CKFullClassId, u32> counts;
    for (const Archive::File& rFile : a_rWorld.m_aFiles)
        for (const Body& rBody : Bodies(a_rWorld, rFile).m_aBodies)
            m_aRefs.push_back(MakeObjectRef(rBody.m_ClassId, counts[rBody.m_ClassId]++));
    std::ranges::sort(m_aRefs);
}

// One of its blocks, which all have fixed places.
void Mutator::ChangeSave(Bytes& a_raBytes)
{
    using namespace CKSaveFile;
    struct Block
    {
        i32 m_i32Stream; // where the positions in it count from
        i32 m_i32Start;
        i32 m_i32Size;
    };
    std::vector<Block> aBlocks = {{k_i32ProfileFlagOffset + 1, 0, k_i32ProfileBlockSize},
                                  {k_i32OptionFlagOffset + 1, 0, k_i32OptionBlockSize}};
    const std::size_t size = a_raBytes.size();
    a_raBytes.resize(k_i32Size);
    for (i32 i = 0; i < k_i32SlotCount * k_i32LevelCount; ++i)
        if (const Block block = {GetLevelStatesOffset(i / k_i32LevelCount), i % k_i32LevelCount * k_i32LevelStateSize,
                                 k_i32LevelStateSize};
            GetWord(a_raBytes, std::size_t(block.m_i32Stream + block.m_i32Start)) != 0)
            aBlocks.push_back(block);

    const Block block = aBlocks[Pick(aBlocks.size())];
    const std::span aOld(&a_raBytes[std::size_t(block.m_i32Stream)], std::size_t(block.m_i32Start + block.m_i32Size));
    Bytes aNew(aOld.begin(), aOld.end());
    if (Bodies bodies(aOld, u32(block.m_i32Start)); !bodies.m_aBodies.empty() && Pick(4) != 0)
    {
        ChangeBodies(bodies);
        aNew = bodies.Join();
    }
    else
        ChangeWhole(aNew);
    aNew.resize(aOld.size());
    std::ranges::copy(aNew, aOld.begin());
    a_raBytes.resize(std::max(size, std::size_t(block.m_i32Stream) + aOld.size()));
}

// A damaged one spoils only itself, so one run can try many.
void Mutator::ChangeBodies(Bodies& a_rBodies)
{
    for (std::size_t count = PickFew(12); count > 0; --count)
        ChangeBody(*PickWeighted(a_rBodies.m_aBodies, [](const Body& r) { return 1 + GetWeight(r.m_aBytes); }));
}

// Headers, the ends of bodies, and files that have no bodies.
void Mutator::ChangeWhole(Bytes& a_raBytes)
{
    Body whole;
    whole.m_aBytes = std::move(a_raBytes);
    if (Pick(2) == 0)
        ChangeBody(whole);
    else
        for (std::size_t count = PickFew(8); count > 0; --count)
            ChangeInteger(whole);
    a_raBytes = std::move(whole.m_aBytes);
}

void Mutator::ChangeBody(Body& a_rBody)
{
    using Change = std::pair<void (Mutator::*)(Body&), std::size_t>;
    static constexpr std::array<Change, 5> k_aWeights = {{{&Mutator::ChangeInteger, 12},
                                                          {&Mutator::ChangeFloat, 9},
                                                          {&Mutator::ChangeReference, 6},
                                                          {&Mutator::ChangeList, 3},
                                                          {&Mutator::ChangeLength, 2}}};
    for (std::size_t count = PickFew(6); count > 0; --count)
        if (a_rBody.m_aBytes.empty())
            a_rBody.m_aBytes.resize(PickFew(64));
        else
            (this->*PickWeighted(k_aWeights, [](const Change& r) { return r.second; })->first)(a_rBody);
}

void Mutator::ChangeInteger(Body& a_rBody)
{
    constexpr u32 k_aui32Limits[] = {16, 64, 127, 128, 256, 0x7FFF, 0x8000, 0x7FFFFFFF, 0x80000000, ~1u, ~0u};
    const std::size_t place = PickPlace(a_rBody.m_aBytes);
    const u32 ui32Old = GetWord(a_rBody.m_aBytes, place);
    const u32 aui32New[] = {k_aui32Limits[Pick(std::size(k_aui32Limits))],
                            u32(Pick(8)),
                            u32(m_Random()),
                            ui32Old + 1,
                            ui32Old - 1,
                            ui32Old ^ 1u << Pick(8),
                            ui32Old ^ 1u << Pick(8) ^ 1u << Pick(16)};
    SetWord(a_rBody.m_aBytes, place, aui32New[Pick(std::size(aui32New))], std::size_t(1) << Pick(3));
}

// To a value that is out of all bounds, or to one that might as well stand there.
void Mutator::ChangeFloat(Body& a_rBody)
{
    constexpr f32 k_afWild[] = {0.0f, 1e-9f, FLT_TRUE_MIN, 1e5f, 1e10f, 1e20f, FLT_MAX, INFINITY, NAN};
    constexpr f32 k_afTame[] = {0.01f, 0.1f, 0.5f, 1.0f, 2.0f, 5.0f, 30.0f, 180.0f};
    const bool bZeros = Pick(3) == 0;
    const std::size_t place = PickWord(a_rBody.m_aBytes, [=](u32 w) { return bZeros ? w == 0 : LooksLikeFloat(w); });
    const f32 tame = k_afTame[Pick(std::size(k_afTame))];
    const f32 old = std::bit_cast<f32>(GetWord(a_rBody.m_aBytes, place));
    const f32 afNew[] = {k_afWild[Pick(std::size(k_afWild))], k_afWild[Pick(std::size(k_afWild))], tame, old + tame};
    const f32 value = afNew[Pick(std::size(afNew))];
    SetWord(a_rBody.m_aBytes, place, std::bit_cast<u32>(Pick(3) == 0 ? -value : value));
}

void Mutator::ChangeReference(Body& a_rBody)
{
    const std::size_t place = PickWord(a_rBody.m_aBytes, [&](u32 w) { return std::ranges::binary_search(m_aRefs, w); });
    SetWord(a_rBody.m_aBytes, place, PickReference(GetWord(a_rBody.m_aBytes, place)));
}

// Takes a small number for a count, and gives it one element less, or more of them: references, zeros, or copies of
// what follows.
void Mutator::ChangeList(Body& a_rBody)
{
    constexpr u32 k_ui32LargestCount = 8;
    Bytes& raBytes = a_rBody.m_aBytes;
    const std::size_t width = Pick(2) == 0 ? sizeof(u32) : 1 + Pick(2);
    const u32 ui32Mask = ~0u >> (32 - 8 * width);
    const u32 ui32Least = u32(Pick(2));
    const std::size_t place = PickWord(raBytes, [=](u32 w) { return (w & ui32Mask) - ui32Least < k_ui32LargestCount; });
    const std::size_t first = std::min(place + width, raBytes.size());
    const std::size_t elementSize = Pick(2) == 0 ? sizeof(u32) : Pick(2) == 0 ? sizeof(u32) * PickFew(24) : PickFew(32);
    const u32 ui32Count = GetWord(raBytes, place, width);
    if (ui32Count != 0 && Pick(4) == 0)
    {
        SetWord(raBytes, place, ui32Count - 1, width);
        return a_rBody.Replace(first, std::min(elementSize, raBytes.size() - first), {});
    }

    const std::size_t more = Pick(16) == 0 ? 1 + Pick(70) : PickFew(3);
    SetWord(raBytes, place, ui32Count + u32(more), width);
    Bytes aNew(more * elementSize);
    if (Pick(3) == 0)
        for (std::size_t i = 0; i < aNew.size(); i += sizeof(u32))
            SetWord(aNew, i, PickReference(k_ui32NullRef));
    else if (Pick(3) != 0)
        for (std::size_t i = 0; i < aNew.size(); ++i)
            aNew[i] = raBytes[std::min(first + i % elementSize, raBytes.size() - 1)];
    a_rBody.Replace(first, 0, aNew);
}

// Ends it early, or makes room for what a changed flag asks for.
void Mutator::ChangeLength(Body& a_rBody)
{
    const std::size_t size = a_rBody.m_aBytes.size();
    const std::size_t place = PickPlace(a_rBody.m_aBytes);
    if (Pick(2) == 0)
        return a_rBody.Replace(place, size - place, {});
    constexpr u8 k_aui8Fillings[] = {0, 1, 0x3F, 0xFF};
    const Bytes aNew(sizeof(u32) * PickFew(32), k_aui8Fillings[Pick(std::size(k_aui8Fillings))]);
    a_rBody.Replace(Pick(2) == 0 ? place : size, 0, aNew);
}
