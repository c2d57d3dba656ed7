#pragma once

// The animation clips of a level or sector.

#include "core/CKBaseObject.h"
#include "platform/gfx/Clip.h"

#include <memory>
#include <vector>

class CSectorAnimation : public CKClass<CSectorAnimation, CKBaseObject, 13, 55>
{
public:
    void Unload() override; // whoever plays one of them plays nothing any more
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    bool Holds(const gfx::Clip* a_pClip) const;

    std::vector<std::unique_ptr<gfx::Clip>> m_apAnimations; // null for a damaged one
};
