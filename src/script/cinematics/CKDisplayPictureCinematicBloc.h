#pragma once

// Shows a picture on the screen: it fades in, stays for a while and fades out, and may slide meanwhile.

#include "core/CKMath.h"
#include "script/cinematics/CKCinematicBlocBase.h"

class CBillboard2d;

class CKDisplayPictureCinematicBloc : public CKClass<CKDisplayPictureCinematicBloc, CKCinematicBlocBase, 8, 22>
{
public:
    enum PictureFlag : u32 // in m_ui32Flags
    {
        k_Moves = 1 << 9,
        k_Removed = 1 << 10, // with the end of the step; else it stays as long as the scene
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void OnSceneEnd() override { Remove(); }

    void SetVideoShowing(bool a_bShowing); // nobody shall see the picture beside the film

    CBillboard2d* m_pPicture = nullptr;
    CKColour m_Colour = {255, 255, 255, 255}; // the alphas below are used instead of its own
    f32 m_fHeight = 0.0f;
    f32 m_fWidth = 0.0f;
    f32 m_fFadeTime = 0.0f;    // for both fades together
    f32 m_fDisplayTime = 0.0f; // between them
    f32 m_fMoveTime = 0.0f;
    CKVector2 m_vStart;
    CKVector2 m_vEnd;
    u8 m_ui8StartAlpha = 0;
    u8 m_ui8ShownAlpha = 255;
    u8 m_ui8EndAlpha = 0;

protected:
    void OnStart() override;
    void OnUpdate(const CKTimer& a_rTimer) override;
    void OnEnd(End a_eEnd) override;

private:
    enum class Phase : u8
    {
        FadesIn,
        Stays,
        FadesOut,
        Over,
    };

    void Fade(f32 a_fTime);
    bool Approach(u8 a_ui8Alpha, f32 a_fTime); // true: it is there
    void Move(f32 a_fTime);
    void ShowAlpha() const;
    void Remove();

    Phase m_ePhase = Phase::Over;
    f32 m_fAlpha = 0.0f;
    f32 m_fStayed = 0.0f; // seconds between the fades
    f32 m_fMoved = 0.0f;  // share of the way
    bool m_bShown = false;
    bool m_bVideoShowing = false;
};
