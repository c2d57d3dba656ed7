#pragma once

// The OpenGL calls that some work makes, to be made again with nothing around them: what a picture costs the processor
// at the least.

#include <functional>
#include <vector>

class GlTape
{
public:
    void Record(const std::function<void()>& a_rWork); // in place of what was there
    void Play() const;                                 // and shows the picture

    // From now on a draw call draws one triangle. A program that paints in place of a graphics card then does what a
    // card's driver does, and little else.
    static void LeaveOutTriangles();

private:
    std::vector<std::function<void()>> m_aCalls;
};
