#pragma once

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <array>
#include <vector>

// A level's partition in the horizontal plane. The file's builder chose what the values and other objects stand for.
class CKQuadtree : public CKClass<CKQuadtree, CKBaseObject, 12, 383>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;

    std::array<CKBaseObject*, 2> m_apObjects = {};
    u32 m_ui32Value = 0;
    std::vector<std::array<u8, 12>> m_aRecords;
    std::vector<std::array<u8, 6>> m_aEntries;
    std::array<u32, 3> m_aValues = {};
    std::array<u8, 2> m_aUpdateFlags = {}; // 1: some agent's rectangle has changed
};

// A rectangle of the tree and its quadrants.
class CKQuadtreeCell : public CKClass<CKQuadtreeCell, CKBaseObject, 12, 382>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;

    std::array<CKBaseObject*, 2> m_apObjects = {};
    CKVector2 m_vMinimum; // x, z
    CKVector2 m_vMaximum;
    CKQuadtree* m_pTree = nullptr;
    CKBaseObject* m_pParent = nullptr;
    std::array<CKQuadtreeCell*, 4> m_apChildren = {};
    std::vector<u32> m_aValues;
};
