#include "bench/GlTape.h"

#include "bench/Allocations.h"
#include "core/CKTypes.h"
#include "platform/gfx/Gl.h"

#include <SDL.h>

#include <algorithm>
#include <type_traits>

namespace
{
std::vector<std::function<void()>>* s_paCalls = nullptr;

// Stands in a function's place while the tape runs. The functions are pointers, which find their targets when they are
// first called; so the same work has to have run before.
template <auto& Function, class = std::remove_reference_t<decltype(Function)>>
struct Tap;
template <auto& Function, class Result, class... Arguments>
struct Tap<Function, Result (*)(Arguments...)>
{
    static Result Call(Arguments... a_Arguments)
    {
        s_paCalls->push_back([=] { s_pReal(a_Arguments...); });
        return s_pReal(a_Arguments...);
    }
    static void Insert()
    {
        s_pReal = Function;
        Function = &Call;
    }
    static void Remove() { Function = s_pReal; }

    static inline Result (*s_pReal)(Arguments...) = nullptr;
};

// These are given data, which are gone by the next time.
template <class T>
std::vector<T> Keep(const void* a_pData, std::size_t a_Count)
{
    const T* pData = static_cast<const T*>(a_pData);
    return pData ? std::vector<T>(pData, pData + a_Count) : std::vector<T>();
}
template <>
void Tap<glUniform4fv>::Call(GLint a_i32Location, GLsizei a_i32Count, const GLfloat* a_pfValues)
{
    s_paCalls->push_back([=, af = Keep<f32>(a_pfValues, 4 * std::size_t(a_i32Count))]
                         { s_pReal(a_i32Location, a_i32Count, af.data()); });
    s_pReal(a_i32Location, a_i32Count, a_pfValues);
}
template <>
void Tap<glVertexAttrib4fv>::Call(GLuint a_ui32Attribute, const GLfloat* a_pfValues)
{
    s_paCalls->push_back([=, af = Keep<f32>(a_pfValues, 4)] { s_pReal(a_ui32Attribute, af.data()); });
    s_pReal(a_ui32Attribute, a_pfValues);
}
template <>
void Tap<glBufferData>::Call(GLenum a_eTarget, GLsizeiptr a_Size, const void* a_pData, GLenum a_eUsage)
{
    s_paCalls->push_back([=, aBytes = Keep<u8>(a_pData, std::size_t(a_Size))]
                         { s_pReal(a_eTarget, a_Size, aBytes.empty() ? nullptr : aBytes.data(), a_eUsage); });
    s_pReal(a_eTarget, a_Size, a_pData, a_eUsage);
}
template <>
void Tap<glBufferSubData>::Call(GLenum a_eTarget, GLintptr a_Offset, GLsizeiptr a_Size, const void* a_pData)
{
    s_paCalls->push_back([=, aBytes = Keep<u8>(a_pData, std::size_t(a_Size))]
                         { s_pReal(a_eTarget, a_Offset, a_Size, aBytes.data()); });
    s_pReal(a_eTarget, a_Offset, a_Size, a_pData);
}

// A mapped buffer can't be read: what is written goes through this one.
struct Mapping
{
    void* Map() const
    {
        return Tap<glMapBufferRange>::s_pReal(m_eTarget, m_Offset, GLsizeiptr(m_aBytes.size()), m_ui32Access);
    }
    void Write() const
    {
        if (void* pTo = Map())
            std::ranges::copy(m_aBytes, static_cast<u8*>(pTo));
        Tap<glUnmapBuffer>::s_pReal(m_eTarget);
    }

    GLenum m_eTarget;
    GLintptr m_Offset;
    GLbitfield m_ui32Access;
    std::vector<u8> m_aBytes;
};
Mapping s_Mapping;

template <>
void* Tap<glMapBufferRange>::Call(GLenum a_eTarget, GLintptr a_Offset, GLsizeiptr a_Size, GLbitfield a_ui32Access)
{
    s_Mapping = {a_eTarget, a_Offset, a_ui32Access, std::vector<u8>(std::size_t(a_Size))};
    return s_Mapping.m_aBytes.data();
}
template <>
GLboolean Tap<glUnmapBuffer>::Call(GLenum)
{
    s_Mapping.Write();
    s_paCalls->push_back([mapping = std::move(s_Mapping)] { mapping.Write(); });
    return GL_TRUE;
}

template <auto&... Functions>
struct Taps
{
    static void Insert() { (Tap<Functions>::Insert(), ...); }
    static void Remove() { (Tap<Functions>::Remove(), ...); }
};
// All that a picture needs once textures, meshes and programs are there.
using AllTaps =
    Taps<glActiveTexture, glBindBuffer, glBindFramebuffer, glBindSampler, glBindTexture, glBindVertexArray, glBlendFunc,
         glBlitFramebuffer, glBufferData, glBufferSubData, glClear, glClearColor, glDepthFunc, glDepthMask, glDisable,
         glDisableVertexAttribArray, glDrawArrays, glDrawArraysInstanced, glDrawElements, glDrawElementsBaseVertex,
         glDrawElementsInstanced, glEnable, glEnableVertexAttribArray, glMapBufferRange, glTexBuffer, glUniform1f,
         glUniform1i, glUniform4fv, glUnmapBuffer, glUseProgram, glVertexAttrib2f, glVertexAttrib3f, glVertexAttrib4fv,
         glVertexAttribDivisor, glVertexAttribIPointer, glVertexAttribPointer, glViewport>;
} // namespace

void GlTape::LeaveOutTriangles()
{
    static constexpr GLsizei k_i32Corners = 3;
    static PFNGLDRAWARRAYSPROC s_pArrays;
    static PFNGLDRAWELEMENTSBASEVERTEXPROC s_pElements;
    s_pArrays = reinterpret_cast<PFNGLDRAWARRAYSPROC>(SDL_GL_GetProcAddress("glDrawArrays"));
    s_pElements = reinterpret_cast<PFNGLDRAWELEMENTSBASEVERTEXPROC>(SDL_GL_GetProcAddress("glDrawElementsBaseVertex"));
    // At a state that is new to it, such a program compiles itself, and takes its memory as the game does.
    static constexpr auto drawArrays = [](GLenum a_eShape, GLint a_i32First)
    {
        const UncountedAllocations painter;
        s_pArrays(a_eShape, a_i32First, k_i32Corners);
    };
    static constexpr auto drawElements = [](GLenum a_eShape, GLenum a_eType, const void* a_pFirst, GLint a_i32Base = 0)
    {
        const UncountedAllocations painter;
        s_pElements(a_eShape, k_i32Corners, a_eType, a_pFirst, a_i32Base);
    };
    glDrawArrays = [](GLenum a_eShape, GLint a_i32First, GLsizei) { drawArrays(a_eShape, a_i32First); };
    glDrawArraysInstanced = [](GLenum a_eShape, GLint a_i32First, GLsizei, GLsizei)
    { drawArrays(a_eShape, a_i32First); };
    glDrawElements = [](GLenum a_eShape, GLsizei, GLenum a_eType, const void* a_pFirst)
    { drawElements(a_eShape, a_eType, a_pFirst); };
    glDrawElementsInstanced = [](GLenum a_eShape, GLsizei, GLenum a_eType, const void* a_pFirst, GLsizei)
    { drawElements(a_eShape, a_eType, a_pFirst); };
    glDrawElementsBaseVertex = [](GLenum a_eShape, GLsizei, GLenum a_eType, const void* a_pFirst, GLint a_i32Base)
    { drawElements(a_eShape, a_eType, a_pFirst, a_i32Base); };
}

void GlTape::Record(const std::function<void()>& a_rWork)
{
    m_aCalls.clear();
    s_paCalls = &m_aCalls;
    gfx::gl::Open(gfx::gl::GetDevice()); // forgets what is bound, so that the tape binds it
    AllTaps::Insert();
    a_rWork();
    AllTaps::Remove();
}

void GlTape::Play() const
{
    for (const std::function<void()>& rCall : m_aCalls)
        rCall();
    SDL_GL_SwapWindow(gfx::gl::GetWindow());
    gfx::gl::Open(gfx::gl::GetDevice());
}
