#pragma once

// A scene node that hangs from another one, or from a bone of it.

#include "render/CSGMovable.h"

#include <span>

class CSGBranch;
struct CRenderView;

class CSGLeaf : public CKClass<CSGLeaf, CSGMovable, 11, 8>
{
public:
    static constexpr u8 k_ui8FileOwned = 2;

    enum NodeFlag : u32
    {
        k_SelfAnimated = 1 << 0, // animated nodes
        k_AnimationPaused = 1 << 1,
        k_Hidden = 1 << 2, // with everything below it
        k_Collectable = 1 << 3,
        k_CullMode = 3 << 4,      // CNode::CullMode
        k_MovingLight = 1 << 4,   // lights
        k_DistanceGiven = 1 << 7, // both: not drawn beyond the draw distance
        k_DistanceUsed = 1 << 8,
        k_ControllerKind = 3 << 9, // animated nodes: who plays the animations
        k_SingleController = 1 << 9,
        k_BlendDriver = 2 << 9,
        k_RulesBackground = 1 << 12, // zone nodes
        k_AlwaysAnimated = 1 << 13,  // animated nodes: also unseen
        k_Covered = 1u << 31,        // hidden by what it follows in a movie, whatever the game wants
    };
    static constexpr u8 k_ui8NoBone = 255;
    static constexpr i32 k_i32NoSector = -2;

    ~CSGLeaf() override;
    void Unload() override;
    void ReleaseLinks() override { Unload(); }
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override {}

    bool IsHidden() const { return m_ui32Flags & (k_Hidden | k_Covered); }
    void SetHidden(bool a_bHidden) { SetFlags(k_Hidden, a_bHidden); }
    void SetFlags(u32 a_ui32Flags, bool a_bOn)
    {
        m_ui32Flags = a_bOn ? m_ui32Flags | a_ui32Flags : m_ui32Flags & ~a_ui32Flags;
    }
    virtual void SetRunsByItself(bool a_bOn) { SetFlags(1, a_bOn); }
    bool IsInPicture() const; // the last picture shows it
    virtual i32 GetSectorNumber() const;

    // Every frame, from the scene's root down: whoever is visible queues what it has to draw.
    virtual void QueueForRender(const CRenderView& a_rView);

    void UpdateWorldMatrix() override; // also those of its ancestors
    // The same for this node and everything below it, where something has moved. True when this node had.
    virtual bool UpdateWorldMatrices(bool a_bForce) { return RefreshWorldMatrix(a_bForce); }
    bool RefreshWorldMatrix(bool a_bForce);
    void ComputeWorldMatrix(); // from the parent's, which must be up to date

    // Children that are marked as collectable, as many as there is room for. Answers their number.
    virtual u32 CollectFlaggedChildren(std::span<CSGLeaf*> a_apOut) const { return 0; }

    void SetParent(CSGBranch* a_pParent, u8 a_ui8Bone); // this end of the link only; AddChild ties both

    CSGLeaf* m_pNextSibling = nullptr;
    CSGBranch* m_pParent = nullptr;
    u32 m_ui32Flags = 0; // NodeFlag
    u8 m_ui8BoneIndex = k_ui8NoBone;
    u16 m_ui16FrameStamp = 0; // CKGraphic's at the last picture that shows the node; 0: none yet

protected:
    void Stamp();
    void LeaveParent();
};
