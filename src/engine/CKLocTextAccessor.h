#pragma once

// The texts that an object of a level shows.

#include "core/CKCpntBase.h"

#include <vector>

class CKLocText;

class CKLocTextAccessor : public CKClass<CKLocTextAccessor, CKCpntBase, 6, 57>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override { m_apTexts.clear(); }

    // A single text stands for all. Null without texts.
    const CKLocText* GetText(std::size_t a_Index) const;

    std::vector<CKLocText*> m_apTexts;
};
