#pragma once

// Fills gauges: a pie or a bar whose mesh is bent to what is left. Their nodes may be null, and a second geometry may
// be missing: then nothing happens.

#include "core/CKMath.h"
#include "platform/gfx/Texture.h"

class CNode;

// One picture of a texture that holds several, row by row.
struct CKSheetCell
{
    gfx::UvRect GetRect() const;

    u8 m_ui8Columns = 1;
    u8 m_ui8Rows = 1;
    u8 m_ui8Cell = 0;
};

struct CKBarGauge
{
    f32 m_fWidth = 1.0f;
    f32 m_fSlant = 0.0f;     // the upper edge is so far to the right of the lower one
    bool m_bToRight = false; // it shrinks towards its right end
};

// The first geometry: its middle, then at least two points of the rim. 1 is the whole pie; what is left ends at the
// top.
void SetRadialGaugeFill(CNode* a_pNode, f32 a_fFill, const CKSheetCell& a_rCell = {});
// The first geometry or the second: a quad, from its top left corner to the right and around.
void SetBarGaugeFill(CNode* a_pNode, const CKBarGauge& a_rBar, f32 a_fFill, const CKSheetCell& a_rCell = {},
                     bool a_bSecond = false);
void SetQuadAtlasCell(CNode* a_pNode, const CKSheetCell& a_rCell); // the second geometry, a quad like that

void SetChildMaterialTextures(CNode* a_pNode, gfx::Ref<gfx::Texture> a_pFirst, gfx::Ref<gfx::Texture> a_pSecond);
