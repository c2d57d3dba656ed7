#pragma once

// A bolt out of the sky: an animated model, one metre long, that is stretched between two points or hangs from one.

#include "core/CKMath.h"
#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"

class CAnimatedNode;
class CAnimationDictionary;

class CKLightningObjectFxData : public CKClass<CKLightningObjectFxData, CKFxDataBase, 12, 102>
{
public:
    enum Mode : u8
    {
        k_RandomPhase = 1 << 0, // of the animation
        // Of the next play alone, like the fields below.
        k_BetweenPoints = 1 << 1, // else it hangs from the first one
        k_Shifted = 1 << 2,       // the points lie anywhere along a line
        k_Coloured = 1 << 3,
        k_OfOnePlay = k_BetweenPoints | k_Shifted | k_Coloured,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;

    f32 m_fAnimationSpeed = 1.0f;
    f32 m_fDuration = 0.35f;
    f32 m_fWidth = 1.0f;
    f32 m_fLength = 1.0f; // of one that hangs
    CKColour m_Colour;
    u8 m_ui8Mode = 0;

    // Set by who plays it. A bolt between the points follows them.
    CKVector3 m_vStart;
    CKVector3 m_vEnd;
    CKVector3 m_vShift;  // the line's direction
    f32 m_fShift = 0.0f; // how far
};

class CKLightningObjectNodeFx : public CKClass<CKLightningObjectNodeFx, CKNodeFxBase, 12, 101>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Prepare() override;
    void Stop() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;

    CAnimationDictionary* m_pClips = nullptr; // the first one

private:
    const CKLightningObjectFxData& GetData() const { return *static_cast<const CKLightningObjectFxData*>(m_pFxData); }
    CAnimatedNode* GetFigure() const;
    void Paint(CKColour a_Colour);
    void Place();

    f32 m_fTime = 0.0f;
    u8 m_ui8Mode = 0;   // CKLightningObjectFxData::Mode
    CKVector3 m_vStart; // where it hangs
    CKVector3 m_vStartShift;
    CKVector3 m_vEndShift;
};
