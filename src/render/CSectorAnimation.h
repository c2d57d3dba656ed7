#pragma once

// The animation clips of a level or sector.

#include "core/CKBaseObject.h"
#include "platform/gfx/Clip.h"

#include <memory>
#include <vector>

class CSectorAnimation : public CKClass<CSectorAnimation, CKBaseObject, 13, 55>
{
public:
    void Unload() override { m_apAnimations.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    std::vector<std::unique_ptr<gfx::Clip>> m_apAnimations; // null for a damaged one
};
