#pragma once

// Boxes full of drifting sprites: mist in a hollow, dust in a beam of light, bubbles in a column. The particles of one
// box are simulated, and every box that is seen shows them in its place. All of them are one draw.
//
// Boxes come from the file, or from owners who place them while the game runs.

#include "core/CKApproach.h"
#include "fx/nodes/CNodeFxBase.h"
#include "platform/gfx/Texture.h"
#include "render/CDrawMode.h"

#include <array>
#include <vector>

namespace gfx
{
class ParticleTank;
}

class CFogBoxNodeFx : public CKClass<CFogBoxNodeFx, CNodeFxBase, 11, 26>
{
public:
    enum FogFlag : u32 // in the node's flags
    {
        k_Animated = 1 << 9, // the picture
        k_BoxesOnNode = 1 << 10,
        k_StartsEmpty = 1 << 11, // only owners bring boxes
        k_Rotates = 1 << 13,
        k_RunsWhilePaused = 1 << 14,
        k_FadesNear = 1 << 15,
        k_Beam = 1 << 16, // drifting ones stay where they are when their box turns, and thin out towards its edges
    };
    enum class Motion : u8
    {
        Drift,
        Ring,
        Grid,
        Rise, // along the box's `at`, as strong as messages want it
        Still
    };
    enum Message : u16
    {
        k_MsgShow = 0x1A00,
        k_MsgFade = 0x1A01,
    };
    struct Box
    {
        CKMatrix m_Matrix;
        const CKBaseObject* m_pOwner = nullptr;
        f32 m_fLength = 1.0f;   // stretches it along its `at`
        f32 m_fDistance = 0.0f; // of its surface from the camera
    };
    struct Tone // of the palette
    {
        f32 m_fSeconds = 1.0f; // until the next one
        f32 m_fSecondsVariation = 0.0f;
        CKColour m_ColourA; // somewhere between them
        CKColour m_ColourB;
    };
    using Channels = std::array<f32, 4>;
    struct Particle
    {
        CKSmoothedPoint m_Motion; // in box space, or of a beam in the world
        CKVector3 m_vHome;
        f32 m_fPhase = 0.0f; // of a ring: radians
        f32 m_fTurnSpeed = 0.0f;
        f32 m_fSway = 0.0f;
        f32 m_fSwayFrequency = 0.0f;
        f32 m_fRotation = 0.0f; // degrees
        f32 m_fRotationSpeed = 0.0f;
        u32 m_ui32Tone = 0;
        Channels m_afColour{};
        Channels m_afTargetColour{};
        f32 m_fColourSpeed = 0.0f;
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void QueueForRender(const CRenderView& a_rView) override;

    // An owner has one box and may move it in every frame. False when there is no room for another.
    bool PlaceBox(const CKBaseObject* a_pOwner, const CKMatrix& a_rMatrix, f32 a_fLength = 1.0f);
    void RemoveBox(const CKBaseObject* a_pOwner);
    void ScatterParticles(bool a_bOn, u32 a_ui32Box); // of a beam, over a box

    std::vector<Box> m_aBoxes;
    u32 m_ui32ActiveBoxes = 0; // the first ones
    std::vector<Particle> m_aParticles;
    std::vector<u8> m_aui8Alphas; // of still ones
    gfx::Ref<gfx::Texture> m_pTexture;
    Motion m_eMotion = Motion::Drift;
    CDrawMode m_eDrawMode = CDrawMode::Blended;
    std::array<u8, 3> m_aui8Grid = {1, 1, 1};
    CKVector3 m_vHalf = {4.0f, 1.5f, 4.0f};
    CKVector2 m_vSize = {2.5f, 2.5f}; // of a sprite
    std::vector<Tone> m_aTones;
    f32 m_fSpeed = 0.3f;
    f32 m_fSpeedVariation = 0.1f;
    f32 m_fRotationSpeed = 0.0f;
    f32 m_fRotationSpeedVariation = 0.0f;
    f32 m_fRotation = 0.0f;
    f32 m_fRotationVariation = 0.0f;
    f32 m_fGridJitter = 0.0f;
    f32 m_fReserved = 0.0f; // kept for the file
    f32 m_fSpin = 0.0f;     // of rising ones: degrees per second
    f32 m_fIntensityOn = 1.0f;
    CKApproach m_Intensity = {1.0f, 1.0f, 1.0f};
    f32 m_fSway = 0.0f;
    f32 m_fSwayVariation = 0.0f;
    f32 m_fSwayFrequency = 0.0f;
    f32 m_fSwayFrequencyVariation = 0.0f;
    f32 m_fNear = 2.0f; // nobody has a sprite in his eye
    f32 m_fNearRange = 4.0f;
    u8 m_ui8NearExponent = 1;
    // Frames of the picture: each is an index of a pair of corners in the table.
    std::vector<CKVector2> m_avCorners;
    std::vector<u8> m_aui8Frames;
    f32 m_fFrameInterval = 0.1f;
    u8 m_ui8Columns = 1;
    u8 m_ui8Rows = 1;

private:
    struct Sprite
    {
        CKVector3 m_vPoint;
        CKColour m_Colour;
        f32 m_fRotation = 0.0f;
        f32 m_fDistance = 0.0f;
    };

    void TransferParticles(CKBodyIo& a_rIo, u32 a_ui32Count);
    void TransferLook(CKBodyIo& a_rIo);
    Box* FindBox(const CKBaseObject* a_pOwner);
    CKVector3 PickPoint(f32 a_fLength = 1.0f) const;
    f32 PickSpeed() const;
    void Place(u32 a_ui32Particle);
    void PlaceOnGrid(u32 a_ui32Particle);
    void Colour(u32 a_ui32Particle);
    void ColourByHeight(Particle& a_rParticle) const;

    bool IsInView(Box& a_rBox, const CRenderView& a_rView) const;
    u32 WriteBoxes(gfx::ParticleTank& a_rTank, const CRenderView& a_rView);
    u32 WriteBox(gfx::ParticleTank& a_rTank, u32 a_ui32First, const Box& a_rBox, const CKMatrix& a_rSpace);
    CKMatrix GetSpace(const Box& a_rBox, const Box& a_rSimulated) const;
    f32 GetNearFade(f32 a_fDistance) const;
    void ShowNextFrame(gfx::ParticleTank& a_rTank);

    void Simulate(Box& a_rBox);
    void ChangeColour(Particle& a_rParticle) const;
    bool Advance(Particle& a_rParticle) const; // true: it has arrived
    void Move(Particle& a_rParticle, const Box& a_rBox, Sprite& a_rSprite);
    void MoveInBeam(Particle& a_rParticle, const Box& a_rBox, Sprite& a_rSprite) const;
    void EnterBeam(Particle& a_rParticle, const Box& a_rBox) const;
    void Rise(Particle& a_rParticle, const Box& a_rBox, Sprite& a_rSprite) const;

    std::vector<Sprite> m_aSprites; // of one box
    f32 m_fClock = 0.0f;
    f32 m_fNextFrameTime = 0.0f;
    u32 m_ui32Frame = 0;
};
