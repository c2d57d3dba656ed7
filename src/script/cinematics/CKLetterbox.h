#pragma once

// The two bars and the fade that frame scenes: pictures of the level, which may lack them.

#include "core/CKMath.h"

class CBillboard2d;
class CKBodyIo;

class CKLetterbox
{
public:
    struct Look
    {
        f32 GetShownHeight() const { return m_BarColour.a != 0 ? m_fBarHeight - m_fOutside : 0.0f; }
        void Join(const Look& a_rOther); // of two scenes, what hides more of the picture

        f32 m_fBarHeight = 0.0f; // in pictures
        f32 m_fOutside = 0.0f;   // how much of it is above or below the picture
        CKColour m_BarColour = {0, 0, 0, 0};
        CKColour m_FadeColour = {0, 0, 0, 0};
    };

    void TransferBody(CKBodyIo& a_rIo);
    void Unload() { *this = {}; }
    void Show(const Look& a_rLook);
    f32 GetShownHeight() const { return m_Shown.GetShownHeight(); }

    CBillboard2d* m_pUpperBar = nullptr;
    CBillboard2d* m_pLowerBar = nullptr;
    CBillboard2d* m_pFade = nullptr;

private:
    static void Place(CBillboard2d* a_pPicture, CKColour a_Colour, f32 a_fHeight, f32 a_fCentre);

    Look m_Shown;
};
