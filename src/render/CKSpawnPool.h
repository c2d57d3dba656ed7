#pragma once

// What the many copies of one kind of scenery share: how they sway and fade, and a few animated skeletons.

#include "core/CKBaseObject.h"
#include "platform/gfx/Frame.h"

#include <vector>

class CAnimatedNode;
class CKAnmKeyFrameController;
class CKSpawnPoolParams;
class CSpawnPoolRenderParam;
struct CRenderView;

class CKSpawnPool : public CKClass<CKSpawnPool, CKBaseObject, 13, 47>
{
public:
    enum Flag : u32
    {
        k_InStep = 1 << 0, // no random start times
    };
    struct Instance
    {
        std::unique_ptr<gfx::Frame> m_pSkeleton;
        CKAnmKeyFrameController* m_pController = nullptr;
        f32 m_fTime = 0.0f;
        u16 m_ui16FrameStamp = 0; // of the picture that it is posed for
    };

    void Unload() override; // takes back the skeletons that it has lent
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    void StartVariant(u32 a_ui32Variant); // if it moves by itself
    void StopAll();

    u32 AssignInstance(); // in turn
    // Lends the node the instance's skeleton for this picture. The first one to come poses it.
    void BindInstance(CAnimatedNode& a_rNode, const CRenderView& a_rView, u32 a_ui32Instance);

    CAnimatedNode* m_pAnimationSource = nullptr; // all instances play its default animation
    u32 m_ui32Flags = 0;                         // Flag
    // By variant; variants are numbered like the sectors in which they stand.
    std::vector<CKSpawnPoolParams*> m_apReactions;
    std::vector<CSpawnPoolRenderParam*> m_apDistances;
    std::vector<Instance> m_aInstances;

private:
    u32 m_ui32NextInstance = 0;
};
