#include "platform/gfx/OncePerPixel.h"

#include "platform/gfx/Gl.h"

namespace gfx
{

OncePerPixel::OncePerPixel()
{
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_EQUAL, 0, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
}

OncePerPixel::~OncePerPixel()
{
    glDisable(GL_STENCIL_TEST);
}

} // namespace gfx
