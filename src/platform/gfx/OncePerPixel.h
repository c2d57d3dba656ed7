#pragma once

namespace gfx
{

// While one lives, a pixel takes the colour of a single draw: the first that is seen there, of all that are drawn this
// way until the depths are cleared.
class OncePerPixel
{
public:
    OncePerPixel() { s_bOn = true; }
    ~OncePerPixel() { s_bOn = false; }
    OncePerPixel(const OncePerPixel&) = delete;
    OncePerPixel& operator=(const OncePerPixel&) = delete;

    static bool IsOn() { return s_bOn; }

private:
    static inline bool s_bOn = false;
};

} // namespace gfx
