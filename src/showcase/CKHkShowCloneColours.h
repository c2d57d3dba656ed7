#pragma once

// Dresses clones who only look on, each in a colour of its own.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"
#include "platform/gfx/Texture.h"

#include <vector>

class CKHkShowCloneColours : public CKClass<CKHkShowCloneColours, CKHkBase, 2, 350>
{
public:
    struct Wearer
    {
        CNode* m_pClone = nullptr;
        CKColour m_Colour;
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    gfx::Ref<gfx::Texture> m_pCloth; // what is coloured
    std::vector<Wearer> m_aWearers;
};
