#pragma once

#include "platform/gfx/Raster.h"

#include <array>

namespace gfx
{

class Frame;

// Looks along its frame's `at`, with `up` up: the frame's `right` then points to the left of the picture.
class Camera
{
public:
    void SetRasters(Ref<Raster> a_pColour, Ref<Raster> a_pDepth); // on any thread; counts from the next Begin
    Ref<Raster> GetColour() const;
    Ref<Raster> GetDepth() const;

    // These need the context. Begin also fails without a colour raster and inside another Begin.
    bool Begin();
    void End();
    bool Clear(CKColour a_Colour, bool a_bColour, bool a_bDepth); // outside Begin and End
    bool Show();                                                  // the colour raster in the window
    static Camera* GetCurrent();                                  // between Begin and End
    static Raster* GetTarget();                                   // the colour raster that it draws in

    f32 FindThinning(const CKVector3& a_vPlace) const; // of a figure that stands there: 1 if it isn't drawn at all
    // A point becomes (x z, y z, z): x and y 0 to 1 from the top left of the picture, z the depth.
    CKMatrix GetView() const;
    // Near, then far; each top left, top right, bottom right, bottom left.
    std::array<CKVector3, 8> GetCorners() const;

    Frame* m_pFrame = nullptr;
    CKVector2 m_vWindow = {1.0f, 1.0f}; // half the picture's width and height at distance 1
    f32 m_fNear = 0.1f;
    f32 m_fFar = 100.0f;
    f32 m_fClearing = 0.0f;               // nearer to the lens, materials that give way aren't drawn...
    std::array<CKSphere, 2> m_aPeepholes; // ...nor before these places. Without a clearing, neither counts
    f32 m_fKeptBelow = -1000.0f;          // the foot of what gives way, up to this height, is always drawn
    bool m_bRightIsRight = false;         // for flat scenes: +right to the right of the picture

private:
    Ref<Raster> m_pColour;
    Ref<Raster> m_pDepth;
};

} // namespace gfx
