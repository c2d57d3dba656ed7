#pragma once

// What heroes climb about on. Each stands on its foot, in its model's own place.

#include "sample/props/Palette.h"

// A body, and what lies on top of it.
struct BlockStuff
{
    Finish m_Body = k_Masonry;
    Finish m_Top = {Stuff::Foliage, Rgb(0x84B848)}; // turf
};
constexpr BlockStuff k_Boards = {k_Timber, k_Planks};

Model MakeBlock(const CKVector3& a_vFoot, const CKVector3& a_vSize, u16 a_ui16Surface = 0,
                const BlockStuff& a_rStuff = {});
// Its edges can be caught: they have stripes, as high as a hand.
Model MakeLedge(const CKVector3& a_vFoot, const CKVector3& a_vSize, const BlockStuff& a_rStuff = {});
void AddStripes(Model& a_rModel, const CKVector3& a_vFrom, const CKVector3& a_vTo);
