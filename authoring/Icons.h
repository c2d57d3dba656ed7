#pragma once

// Draws small pictures from simple shapes, one over the other:
//
//     IconPainter coin;
//     coin.LayBody(Disc({}, 0.8f), k_Gold);
//     coin.Lay(Bar({0, -0.3f}, {0, 0.3f}, 0.1f), k_Ink);
//
// The picture reaches from -1 to 1, upwards.

#include "core/CKMath.h"
#include "platform/gfx/Image.h"

#include <functional>

using IconShape = std::function<f32(CKVector2)>; // how far a point is from its edge; negative inside

IconShape Disc(CKVector2 a_vMiddle, f32 a_fRadius);
IconShape Bar(CKVector2 a_vFrom, CKVector2 a_vTo, f32 a_fRadius);
IconShape Box(CKVector2 a_vMiddle, CKVector2 a_vHalf, f32 a_fRounding = 0.0f);
IconShape HeartShape(CKVector2 a_vTip, f32 a_fSize); // twice as wide as high above its tip
IconShape Star(CKVector2 a_vMiddle, f32 a_fRadius);  // of five points
IconShape Join(IconShape a_A, IconShape a_B);
IconShape Common(IconShape a_A, IconShape a_B);
IconShape Cut(IconShape a_From, IconShape a_What);
IconShape Grow(IconShape a_Shape, f32 a_fBy);

class IconPainter
{
public:
    explicit IconPainter(i32 a_i32Size = 128);

    void Lay(const IconShape& a_rShape, CKColour a_Colour, f32 a_fSoftness = 0.0f);
    // Round and lit from above, with an outline.
    void LayBody(const IconShape& a_rShape, CKColour a_Colour, f32 a_fOutline = 0.07f);
    void KeepOnly(const IconShape& a_rShape);

    const gfx::Image& GetPicture() const { return m_Picture; }

private:
    template <class Function>
    void ForEachPixel(const IconShape& a_rShape, f32 a_fSoftness, Function a_Function);

    gfx::Image m_Picture;
};
