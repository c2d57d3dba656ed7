#pragma once

#include "core/CKBaseObject.h"

#include <array>
#include <vector>

// A half of the space that its parent splits. The file's builder chose what the values and the other objects stand for.
class CKBsptreeNode : public CKClass<CKBsptreeNode, CKBaseObject, 12, 475>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;

    std::array<u8, 8> m_aSplitterData = {};
    u32 m_ui32Splitter = 0;
    u8 m_ui8Splitter = 16;
    std::array<CKBsptreeNode*, 2> m_apChildren = {}; // null: none on that side
    std::array<CKBaseObject*, 2> m_apObjects = {};
    std::vector<u32> m_aValues;
};

// A level's binary space partition.
class CKBsptree : public CKClass<CKBsptree, CKBaseObject, 12, 476>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    CKBsptreeNode* m_pRoot = nullptr;
    std::array<u32, 4> m_aValues = {};
};
