#include "tests/support/DrawCount.h"

#include "platform/gfx/Gl.h"

#include <utility>

namespace
{
DrawCount s_Count;

void Count(GLenum a_Mode, GLsizei a_Corners, GLsizei a_Copies = 1)
{
    ++s_Count.m_ui32Draws;
    const GLsizei triangles = a_Mode == GL_TRIANGLES ? a_Corners / 3 : a_Mode == GL_LINES ? 0 : a_Corners - 2;
    s_Count.m_ui32Triangles += u32(triangles * a_Copies);
}

// Listens to a function of the graphics library. Before its first call the pointer leads to somebody who puts the
// function there, so he finds everything as it was.
template <auto& Function, auto CountCall, class... Arguments>
void Watch(void (*)(Arguments...))
{
    static void (*s_pOriginal)(Arguments...) = Function;
    Function = [](Arguments... a_Arguments)
    {
        CountCall(a_Arguments...);
        const auto pCounter = std::exchange(Function, s_pOriginal);
        Function(a_Arguments...);
        s_pOriginal = std::exchange(Function, pCounter);
    };
}

bool WatchAll()
{
    Watch<epoxy_glDrawArrays, [](GLenum a_Mode, GLint, GLsizei a_Corners) { Count(a_Mode, a_Corners); }>(
        epoxy_glDrawArrays);
    Watch<epoxy_glDrawArraysInstanced, [](GLenum a_Mode, GLint, GLsizei a_Corners, GLsizei a_Copies)
          { Count(a_Mode, a_Corners, a_Copies); }>(epoxy_glDrawArraysInstanced);
    Watch<epoxy_glDrawElements, [](GLenum a_Mode, GLsizei a_Corners, GLenum, const void*)
          { Count(a_Mode, a_Corners); }>(epoxy_glDrawElements);
    Watch<epoxy_glDrawElementsInstanced, [](GLenum a_Mode, GLsizei a_Corners, GLenum, const void*, GLsizei a_Copies)
          { Count(a_Mode, a_Corners, a_Copies); }>(epoxy_glDrawElementsInstanced);
    Watch<epoxy_glDrawElementsBaseVertex, [](GLenum a_Mode, GLsizei a_Corners, GLenum, const void*, GLint)
          { Count(a_Mode, a_Corners); }>(epoxy_glDrawElementsBaseVertex);
    return true;
}
} // namespace

DrawCount DrawCount::Get()
{
    [[maybe_unused]] static const bool s_bWatching = WatchAll();
    return s_Count;
}
