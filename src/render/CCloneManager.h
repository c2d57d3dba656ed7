#pragma once

// Draws all clones of the level that can be seen, with one call for each element that they share.

#include "platform/gfx/InstanceSet.h"
#include "render/CGraphicSubManagerBase.h"

class CNode;

class CCloneManager : public CKClass<CCloneManager, CGraphicSubManagerBase, 13, 3>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    bool IsActive() override;
    void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) override; // after the walk through the scene
    CBlendState GetBlendState() override;
    void Draw(const CKTimer& a_rTimer) override;

    // Colours the first material with this texture, for one clone alone. Other nodes stay as they are.
    void SetInstanceValue(CNode* a_pClone, const gfx::Texture* a_pTexture, CKColour a_Color);
    // All materials with the texture become white for all clones. False: there is none.
    bool ResetInstanceValues(const gfx::Texture* a_pTexture);

    std::unique_ptr<gfx::InstanceSet> m_pInstanceSet; // null in a level without clones
    std::vector<CNode*> m_aClones;                    // by instance

private:
    void BindClones();
    void SwitchOffLighting();
};
