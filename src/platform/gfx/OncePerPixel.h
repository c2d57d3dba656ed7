#pragma once

namespace gfx
{

// While one lives, a pixel takes the colour of a single draw: the first that is seen there, of all that are drawn this
// way until the depths are cleared. Needs the context.
class OncePerPixel
{
public:
    OncePerPixel();
    ~OncePerPixel();
    OncePerPixel(const OncePerPixel&) = delete;
    OncePerPixel& operator=(const OncePerPixel&) = delete;
};

} // namespace gfx
