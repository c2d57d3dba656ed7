#pragma once

// The signs of the displays: what a player has, and what is collected in the world.

#include "platform/gfx/Image.h"

// A heart in its socket. Quarters: 1 to 4, clockwise from the lower left.
gfx::Image PaintHeart(u32 a_ui32Quarters);
gfx::Image PaintHeartSocket(u32 a_ui32Quarters);

gfx::Image PaintPenny();
gfx::Image PaintClover();   // more for each penny
gfx::Image PaintHoneyPot(); // strength
gfx::Image PaintChalkBag(); // a firm grip
gfx::Image PaintFizz();     // the potion
gfx::Image PaintStrawBall();
gfx::Image PaintChaff(); // a scarecrow's head
gfx::Image PaintJoss();
gfx::Image PaintOrla();
gfx::Image PaintSeal(); // on what one has

// Bars: what is left, in front of what there is room for.
gfx::Image PaintBarFill(CKColour a_Colour);
gfx::Image PaintBarRoom();
