#pragma once

// Gives a skeleton its pose. Controllers form a tree: leaves play clips, blenders mix what two others show.

#include "core/CKBaseObject.h"
#include "platform/gfx/Clip.h"
#include "render/CNodeMask.h"

#include <memory>

class CAnimatedNode;

// What a controller shows in this picture.
struct CAnimPose
{
    const gfx::KeyFrame* FindNode(u32 a_ui32Node) const
    {
        return m_aNodeMask.Has(a_ui32Node) ? m_pInterpolator->FindNode(a_ui32Node) : nullptr;
    }

    gfx::Interpolator* m_pInterpolator = nullptr; // null: nothing
    CNodeMask m_aNodeMask;
    f32 m_fWeight = 0.0f;
};

class CAnimControllerBase : public CKClass<CAnimControllerBase, CKBaseObject, 13, 38>
{
public:
    enum Flag : u32
    {
        k_SkeletonPose = 1 << 0, // writes into the skeleton's own interpolator
        k_Held = 1 << 1,         // shows a captured pose
        k_Output = 1 << 2,       // shows something
        k_Overlay = 1 << 3,      // lies over what others show, and isn't enough alone
        k_FullOutput = 1 << 4,
        k_Enabled = 1 << 5,
        k_ClipChanged = 1 << 6,
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    // Keeps the pose that is being shown: of the first one that shows something whole, from the given controller
    // upwards. False: none does.
    virtual bool CapturePose(CAnimControllerBase* a_pChain);
    virtual void Reset(); // plays nothing any more

    // The pose is computed once in a picture, however many nodes ask for it.
    CAnimPose Evaluate();
    virtual void UpdateTime() = 0;                   // in place of it, when nobody sees the figure
    void RefreshFlags();                             // what it will show; also once
    virtual const CKSphere* GetBoundingSphere() = 0; // around the model in that pose; null when unknown
    // Which one down the tree computed the pose of the last picture; null: nobody.
    virtual CAnimControllerBase* GetActiveController() { return IsEvaluated() ? this : nullptr; }

    const CNodeMask& GetNodeMask() const { return m_aNodeMask; }
    const CNodeMask& GetEffectiveMask() const { return m_aEffectiveMask; }
    bool Has(Flag a_eFlag) const { return m_ui32Flags & a_eFlag; }
    void SetFlag(Flag a_eFlag, bool a_bOn)
    {
        m_ui32Flags = a_bOn ? m_ui32Flags | a_eFlag : m_ui32Flags & ~u32(a_eFlag);
    }

    CAnimControllerBase* m_pNext = nullptr; // the one above, that mixes this one with others
    u32 m_ui32Flags = k_Enabled;            // Flag
    CAnimatedNode* m_pOwner = nullptr;      // whose skeleton it moves
    CKSphere m_vSphere;
    CNodeMask m_aNodeMask;      // which nodes it moves
    CNodeMask m_aEffectiveMask; // and which of them it did
    u8 m_ui8FirstNode = 0;      // of those that it has room for
    u8 m_ui8NodeCount = 0;
    f32 m_fWeight = 0.0f; // of what it showed last

protected:
    virtual CAnimPose ComputePose() = 0;
    virtual void UpdateFlags() = 0;

    gfx::Interpolator* GetInterpolator() const;
    bool IsEvaluated() const;
    void MarkEvaluated();
    void ForgetEvaluation(CAnimControllerBase& a_rOther) { a_rOther.m_ui16EvalStamp = 0; }

private:
    std::unique_ptr<gfx::Interpolator> m_pInterpolator;
    u16 m_ui16EvalStamp = 0; // CKGraphic's frame stamp
    u16 m_ui16FlagStamp = 0;
};
