#pragma once

class CMaterial;
namespace gfx
{
class Atomic;
}

// Draws the first part of a mesh as a mirror of the P-buffer's copy of the picture, and the material's own reflection
// over it if it has one. The vertices are computed on the processor.
void DrawChrome(const gfx::Atomic& a_rAtomic, CMaterial& a_rMaterial);
