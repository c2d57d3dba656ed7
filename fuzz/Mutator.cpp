#include "fuzz/Mutator.h"

#include "core/CKBodyIo.h"
#include "core/CKClassRegistry.h"
#include "core/CKYellowPages.h"

#include <algorithm>
#include <bit>
#include <cfloat>
#include <cmath>

extern "C" std::size_t LLVMFuzzerMutate(u8* a_pBytes, std::size_t a_Size, std::size_t a_MaxSize);

namespace
{
constexpr std::size_t k_Window = 8;

u32 GetWord(const std::vector<u8>& a_raBytes, std::size_t a_Place)
{
    u32 ui32Word = 0;
    std::memcpy(&ui32Word, a_raBytes.data() + a_Place, sizeof(ui32Word));
    return ui32Word;
}

void SetWord(std::vector<u8>& a_raBytes, std::size_t a_Place, u32 a_ui32Word, std::size_t a_Size = sizeof(u32))
{
    std::memcpy(&a_raBytes[a_Place], &a_ui32Word, a_Size);
}

bool LooksLikeReference(u32 a_ui32Word)
{
    constexpr u32 k_ui32MostOfOneClass = 24;
    const CKFullClassId classId = GetClassOfRef(a_ui32Word);
    return GetIndexOfRef(a_ui32Word) < k_ui32MostOfOneClass && GetCategoryOf(classId) != 0 &&
           Pages().m_pClassRegistry->IsRegistered(GetCategoryOf(classId), GetClassIdOf(classId));
}

bool LooksLikeFloat(u32 a_ui32Word)
{
    const f32 size = std::abs(std::bit_cast<f32>(a_ui32Word));
    return size >= 0.01f && size <= 10000.0f;
}

template <class Function>
std::vector<std::size_t> FindWords(const std::vector<u8>& a_raBytes, Function a_IsWanted)
{
    std::vector<std::size_t> aPlaces;
    for (std::size_t i = 0; i + sizeof(u32) <= a_raBytes.size(); ++i)
        if (const u32 ui32Word = GetWord(a_raBytes, i); ui32Word != 0 && a_IsWanted(ui32Word))
            aPlaces.push_back(i);
    return aPlaces;
}

// A body begins with the place of its end.
void MoveBodyEnds(std::vector<u8>& a_raBytes, std::size_t a_From, std::size_t a_Distance)
{
    constexpr std::size_t k_LongestBody = 4096;
    for (std::size_t i = 0; i + sizeof(u32) <= a_raBytes.size(); ++i)
        if (const std::size_t end = GetWord(a_raBytes, i);
            end >= std::max(a_From, i + sizeof(u32)) && end <= std::min(a_raBytes.size(), i + k_LongestBody))
        {
            SetWord(a_raBytes, i, u32(end + a_Distance));
            i += sizeof(u32) - 1;
        }
}
} // namespace

void Mutator::Mutate(Archive& a_rWorld, std::string_view a_sKind)
{
    Archive::File* pFile = PickFile(a_rWorld, a_sKind);
    if (!pFile)
        return;
    m_aRefs = {k_ui32NullRef};
    for (const Archive::File& rFile : a_rWorld.m_aFiles)
        for (const std::size_t place : FindWords(rFile.m_aBytes, LooksLikeReference))
            m_aRefs.push_back(GetWord(rFile.m_aBytes, place));

    Bytes& raBytes = pFile->m_aBytes;
    if (Pick(100) == 0)
        return raBytes.resize(Pick(raBytes.size()));
    if (Pick(3) == 0)
    {
        LengthenList(raBytes);
        if (Pick(2) == 0)
            return;
    }
    m_aRefPlaces = FindWords(raBytes, [](u32 w) { return w == k_ui32NullRef || LooksLikeReference(w); });
    m_aFloatPlaces = FindWords(raBytes, LooksLikeFloat);
    // A damaged body spoils only itself, so one run can try many. The first two may also hit what holds a file
    // together.
    constexpr std::pair<void (Mutator::*)(Bytes&), std::size_t> k_aMostChanges[] = {{&Mutator::ChangeBytes, 4},
                                                                                    {&Mutator::ChangeInteger, 8},
                                                                                    {&Mutator::ChangeReference, 12},
                                                                                    {&Mutator::ChangeFloat, 32}};
    const std::size_t kinds = 1 + Pick(15); // a bit for each
    const std::size_t restraint = Pick(4);  // few changes keep what the input has reached
    for (std::size_t i = 0; i < std::size(k_aMostChanges); ++i)
        for (std::size_t count = kinds >> i & 1 ? 1 + (Pick(k_aMostChanges[i].second) >> restraint) : 0; count > 0;
             --count)
            (this->*k_aMostChanges[i].first)(raBytes);
}

// The larger, the likelier.
Archive::File* Mutator::PickFile(Archive& a_rWorld, std::string_view a_sKind)
{
    Archive::File* pPicked = nullptr;
    std::size_t total = 0;
    for (Archive::File& rFile : a_rWorld.m_aFiles)
        if (rFile.m_aBytes.size() > k_Window && (a_sKind == "all" || a_sKind == rFile.GetKind()))
        {
            const auto weight = std::size_t(std::sqrt(rFile.m_aBytes.size()));
            total += weight;
            if (Pick(total) < weight)
                pPicked = &rFile;
        }
    return pPicked;
}

// Seldom in the long stretches of empty class tables and save slots.
std::size_t Mutator::PickPlace(const Bytes& a_raBytes)
{
    constexpr std::size_t k_Around = 16;
    const std::size_t tries = Pick(16) == 0 ? 1 : 200;
    std::size_t place = 0;
    for (std::size_t i = 0; i < tries; ++i)
    {
        place = Pick(a_raBytes.size() - k_Window + 1);
        const auto first = a_raBytes.begin() + std::ptrdiff_t(place - std::min(place, k_Around));
        if (std::any_of(first, a_raBytes.begin() + std::ptrdiff_t(place + k_Window), [](u8 b) { return b > 1; }))
            break;
    }
    return place;
}

// Takes a small number for a count, and gives it more elements: references, or copies of what follows.
void Mutator::LengthenList(Bytes& a_raBytes)
{
    constexpr u32 k_ui32LargestCount = 8;
    const std::size_t width = Pick(2) == 0 ? sizeof(u32) : 1 + Pick(2);
    const auto getCount = [&](std::size_t a_Place) { return GetWord(a_raBytes, a_Place) & ~0u >> (32 - 8 * width); };
    std::size_t place = PickPlace(a_raBytes);
    for (std::size_t tries = 50; tries > 0 && getCount(place) > k_ui32LargestCount; --tries)
        place = PickPlace(a_raBytes);
    const std::size_t more = 1 + Pick(3);
    SetWord(a_raBytes, place, getCount(place) + u32(more), width);
    place += width;

    const std::size_t elementSize = sizeof(u32) * (Pick(2) == 0 ? 1 : 1 + Pick(16));
    Bytes aNew(more * elementSize);
    const bool bReferences = Pick(2) == 0;
    for (std::size_t i = 0; i < aNew.size(); i += sizeof(u32))
        SetWord(aNew, i,
                bReferences ? m_aRefs[Pick(m_aRefs.size())]
                            : GetWord(a_raBytes, std::min(place + i % elementSize, a_raBytes.size() - sizeof(u32))));
    MoveBodyEnds(a_raBytes, place, aNew.size());
    a_raBytes.insert(a_raBytes.begin() + std::ptrdiff_t(place), aNew.begin(), aNew.end());
}

// The fuzzer's own changes know what the code has compared.
void Mutator::ChangeBytes(Bytes& a_raBytes)
{
    const std::size_t size = std::size_t(1) << Pick(4);
    LLVMFuzzerMutate(&a_raBytes[PickPlace(a_raBytes)], size, size);
}

// To nothing, to a neighbour, or to what another one refers to: mostly of the same category, or it would be refused.
void Mutator::ChangeReference(Bytes& a_raBytes)
{
    if (m_aRefPlaces.empty())
        return;
    const std::size_t place = m_aRefPlaces[Pick(m_aRefPlaces.size())];
    const CKObjectRef old = GetWord(a_raBytes, place);
    CKObjectRef ref = k_ui32NullRef;
    for (std::size_t tries = Pick(4) * 10; tries > 0; --tries)
    {
        ref = m_aRefs[Pick(m_aRefs.size())];
        if (ref != old && (old == k_ui32NullRef || GetCategoryOf(ref) == GetCategoryOf(old)))
            break;
    }
    if (ref != k_ui32NullRef && Pick(4) == 0)
        ref = MakeObjectRef(GetClassOfRef(ref), u32(Pick(4)));
    SetWord(a_raBytes, place, ref);
}

void Mutator::ChangeFloat(Bytes& a_raBytes)
{
    constexpr f32 k_afValues[] = {0.0f, 1.0f, 1e-9f, FLT_TRUE_MIN, 1e5f, 1e10f, 1e20f, FLT_MAX, INFINITY, NAN};
    const bool bAnywhere = m_aFloatPlaces.empty() || Pick(4) == 0;
    const std::size_t place = bAnywhere ? PickPlace(a_raBytes) : m_aFloatPlaces[Pick(m_aFloatPlaces.size())];
    const f32 value = k_afValues[Pick(std::size(k_afValues))];
    SetWord(a_raBytes, place, std::bit_cast<u32>(Pick(3) == 0 ? -value : value));
}

void Mutator::ChangeInteger(Bytes& a_raBytes)
{
    constexpr u32 k_aui32Values[] = {0, 1, 2, 3, 5, 16, 64, 127, 128, 0x7FFF, 0x8000, 0x7FFFFFFF, 0x80000000, ~1u, ~0u};
    const std::size_t place = PickPlace(a_raBytes);
    const u32 ui32Old = GetWord(a_raBytes, place);
    const u32 aui32New[] = {k_aui32Values[Pick(std::size(k_aui32Values))], ui32Old + 1, ui32Old - 1,
                            ui32Old ^ 1u << Pick(8)};
    SetWord(a_raBytes, place, aui32New[Pick(std::size(aui32New))], std::size_t(1) << Pick(3));
}
