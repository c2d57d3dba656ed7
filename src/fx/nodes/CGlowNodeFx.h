#pragma once

// Halos around lamps and shining windows, all in one draw. They may flicker, and they may shine in one direction only:
// then they are strongest when one looks straight at them.

#include "fx/nodes/CNodeFxBase.h"
#include "platform/gfx/Texture.h"

#include <vector>

namespace gfx
{
class ParticleTank;
}

class CGlowNodeFx : public CKClass<CGlowNodeFx, CNodeFxBase, 11, 11>
{
public:
    enum GlowFlag : u32 // in the node's flags
    {
        k_Directed = 1 << 9,
        k_OwnDirections = 1 << 10, // each point has its own; else all shine along the node's right axis
        k_DirectedSize = 1 << 11,  // what the direction rules
        k_DirectedAlpha = 1 << 12,
        k_DirectedRotation = 1 << 13,
        k_PointsOnNode = 1 << 14, // they move with it; else they stand in the world
        k_Flickers = 1 << 15,
        k_KeepsShape = 1 << 16, // a flicker changes width and height alike
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void QueueForRender(const CRenderView& a_rView) override;

    std::vector<CKVector3> m_avPoints;
    std::vector<CKVector3> m_avDirections; // one for each point, if they have their own
    f32 m_fSize = 0.8f;
    CKColour m_Colour;
    gfx::Ref<gfx::Texture> m_pTexture;
    // Of a flicker. It happens to a size, or an alpha, when a number between 0 and 1 is drawn that reaches the
    // threshold.
    f32 m_fSizeThreshold = 0.0f;
    f32 m_fSizeFlicker = 0.1f; // by this share
    f32 m_fAlphaThreshold = 0.0f;
    u8 m_ui8AlphaMiddle = 200;
    u8 m_ui8AlphaSpread = 30;

private:
    struct Look
    {
        CKVector2 m_vSize;
        f32 m_fAlpha = 0.0f;
        f32 m_fRotation = 0.0f;
    };

    // What the last flicker has made of it.
    struct Flicker
    {
        f32 m_fAlpha = k_fOwnAlpha;
        CKVector2 m_vSize = {1.0f, 1.0f}; // shares
    };
    static constexpr f32 k_fOwnAlpha = -1.0f;

    void PlacePoints(gfx::ParticleTank& a_rTank);
    void FlickerOn(const CKTimer& a_rTimer);
    void Shine(gfx::ParticleTank& a_rTank) const;
    void ShineEach(gfx::ParticleTank& a_rTank) const;
    Look MakeLook(f32 a_fFacing, const Flicker& a_rFlicker) const; // 1: one looks straight at it
    Flicker MakeFlicker() const;

    f32 m_fFlickerWait = 0.0f;
    std::vector<Flicker> m_aFlickers; // one for each direction, or one for all
};
