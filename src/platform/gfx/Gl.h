#pragma once

// OpenGL for this folder's own files: names, bindings and streams. All of it needs the context unless said otherwise.

#include "platform/gfx/State.h"

#include <epoxy/gl.h>

#include <array>
#include <span>

struct SDL_Window;

namespace gfx::gl
{

SDL_Window* GetWindow(); // null when it is gone

enum class Kind : u8
{
    None,
    Texture,
    Buffer,
    Renderbuffer,
    Framebuffer,
    VertexArray,
};

// The name of an OpenGL object. Any thread may destroy or move it: the object itself goes when a picture is shown.
class Name
{
public:
    Name() = default;
    Name(Name&& a_rOther) noexcept;
    Name& operator=(Name&& a_rOther) noexcept;
    ~Name() { Retire(); }

    u32 Make(Kind a_eKind); // a fresh object in place of the old one
    u32 GetOrMake(Kind a_eKind) { return *this ? Get() : Make(a_eKind); }
    void Retire();
    u32 Get() const; // 0 when there is none, or it died with its device
    explicit operator bool() const { return Get() != 0; }

private:
    u32 m_ui32Name = 0;
    u32 m_ui32Device = 0;
    Kind m_eKind = Kind::None;
};
void FreeRetiredNames();

// The running device's number; 0 without one. On any thread.
u32 GetDevice();

void Open(u32 a_ui32Device); // with a fresh context
void Close();

// Bindings, set only when they change.
void UseProgram(u32 a_ui32Program);
void BindVertexArray(u32 a_ui32VertexArray);
void BindTexture(u32 a_ui32Unit, GLenum a_eTarget, u32 a_ui32Texture);
void EditTexture(GLenum a_eTarget, u32 a_ui32Texture); // for calls that change it; disturbs no unit that draws use
void BindSampler(u32 a_ui32Unit, Filter a_eFilter, Address a_eU, Address a_eV);
void BindFramebuffer(u32 a_ui32Framebuffer, i32 a_i32Width, i32 a_i32Height); // for drawing, not for reading
void ApplyState(const State& a_rState);
void ApplyPlainState(); // for copies and clears: everything is written, nothing tested

// Until the depths are cleared, each pixel remembers whether a lit mesh was drawn there, and what was drawn once.
// Nothing else wipes that out, as it would cost too much: lit meshes come behind the scenery that could hide them.
enum class Marks : u8
{
    Keep,
    Lit,
    Once, // each pixel takes the first draw of this kind
    OnlyPainted,
    OnlyLit,
};
void ApplyMarks(Marks a_eMarks);

// A vertex input of the bound vertex array, from the bound buffer. Bytes count from 0 to 1.
void SetAttribute(u32 a_ui32Attribute, i32 a_i32Size, GLenum a_eType, std::size_t a_Stride, std::size_t a_Offset);

// A buffer that takes the data of one draw after the other, without waiting for the card.
class Stream
{
public:
    explicit Stream(u32 a_ui32Capacity) : m_ui32Capacity(a_ui32Capacity) {}
    // Before several pieces that one draw needs: they then end up in the same store.
    void Reserve(u32 a_ui32Size);
    // Answers the offset, a multiple of the alignment.
    u32 Append(const void* a_pData, u32 a_ui32Size, u32 a_ui32Alignment);
    u32 GetBuffer();

private:
    Name m_Buffer;
    u32 m_ui32Capacity;
    u32 m_ui32Used = 0;
};
Stream& GetStream(); // vertices and indices

template <class T>
u32 Append(std::span<const T> a_aData)
{
    return GetStream().Append(a_aData.data(), u32(a_aData.size_bytes()), sizeof(T));
}

u32 CompileProgram(const char* a_szVertex, const char* a_szFragment, const char* a_szDefines = "");

inline const void* Offset(u32 a_ui32Bytes)
{
    return reinterpret_cast<const void*>(std::uintptr_t(a_ui32Bytes));
}

} // namespace gfx::gl
