#include "platform/gfx/Gl.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <mutex>
#include <optional>

namespace gfx::gl
{

namespace
{

constexpr u32 k_ui32Unknown = 0xFFFFFFFF;
constexpr u32 k_ui32Units = 5;
constexpr u32 k_ui32EditUnit = 4;
constexpr u32 k_ui32FilterCount = 7;
constexpr u32 k_ui32AddressCount = 5;

std::atomic<u32> s_ui32Device = 0;

struct RetiredName
{
    u32 m_ui32Name;
    Kind m_eKind;
};
// Never destroyed: static objects elsewhere may hold names until the very end.
struct RetiredNames
{
    std::mutex m_Mutex;
    std::vector<RetiredName> m_aNames;
    std::vector<RetiredName> m_aFreed; // keeps its room from picture to picture
};
RetiredNames& s_rRetired = *new RetiredNames;

// What the context is set to.
struct Bindings
{
    u32 m_ui32Program = k_ui32Unknown;
    u32 m_ui32VertexArray = k_ui32Unknown;
    u32 m_ui32Framebuffer = k_ui32Unknown;
    i32 m_i32Width = -1;
    i32 m_i32Height = -1;
    u32 m_ui32Unit = k_ui32Unknown;
    std::array<u32, k_ui32Units> m_aui32Textures;
    std::array<u32, k_ui32Units> m_aui32Samplers;

    Bindings()
    {
        m_aui32Textures.fill(k_ui32Unknown);
        m_aui32Samplers.fill(k_ui32Unknown);
    }
};
Bindings s_Bound;
State s_Applied;
bool s_bStateKnown = false;
std::optional<Marks> s_Marks;
std::array<u32, k_ui32FilterCount* k_ui32AddressCount* k_ui32AddressCount> s_aui32Samplers = {};

GLenum GetFactor(Blend a_eBlend)
{
    switch (a_eBlend)
    {
    case Blend::Zero:
        return GL_ZERO;
    case Blend::SourceColour:
        return GL_SRC_COLOR;
    case Blend::InverseSourceColour:
        return GL_ONE_MINUS_SRC_COLOR;
    case Blend::SourceAlpha:
        return GL_SRC_ALPHA;
    case Blend::InverseSourceAlpha:
        return GL_ONE_MINUS_SRC_ALPHA;
    case Blend::DestinationColour:
        return GL_DST_COLOR;
    case Blend::One:
        break;
    }
    return GL_ONE;
}

GLenum GetCompare(Compare a_eCompare)
{
    switch (a_eCompare)
    {
    case Compare::Less:
        return GL_LESS;
    case Compare::Greater:
        return GL_GREATER;
    case Compare::Always:
        return GL_ALWAYS;
    case Compare::LessEqual:
        break;
    }
    return GL_LEQUAL;
}

void Enable(GLenum a_eWhat, bool a_bOn)
{
    if (a_bOn)
        glEnable(a_eWhat);
    else
        glDisable(a_eWhat);
}

GLint GetWrap(Address a_eAddress)
{
    switch (a_eAddress)
    {
    case Address::Mirror:
        return GL_MIRRORED_REPEAT;
    case Address::Clamp:
    case Address::Border:
        return GL_CLAMP_TO_EDGE;
    case Address::None:
    case Address::Wrap:
        break;
    }
    return GL_REPEAT;
}

u32 MakeSampler(u32 a_ui32Filter, Address a_eU, Address a_eV)
{
    static constexpr std::array<GLint, k_ui32FilterCount> k_aMin = {
        GL_LINEAR,
        GL_NEAREST,
        GL_LINEAR,
        GL_NEAREST_MIPMAP_NEAREST,
        GL_NEAREST_MIPMAP_LINEAR,
        GL_LINEAR_MIPMAP_NEAREST,
        GL_LINEAR_MIPMAP_LINEAR,
    };
    bool nearest = a_ui32Filter == u32(Filter::Nearest) || a_ui32Filter == u32(Filter::MipNearest) ||
                   a_ui32Filter == u32(Filter::MipLinear);
    u32 sampler = 0;
    glGenSamplers(1, &sampler);
    glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, k_aMin[a_ui32Filter]);
    glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, nearest ? GL_NEAREST : GL_LINEAR);
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, GetWrap(a_eU));
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, GetWrap(a_eV));
    return sampler;
}

} // namespace

Name::Name(Name&& a_rOther) noexcept
    : m_ui32Name(std::exchange(a_rOther.m_ui32Name, 0)), m_ui32Device(a_rOther.m_ui32Device), m_eKind(a_rOther.m_eKind)
{
}

Name& Name::operator=(Name&& a_rOther) noexcept
{
    std::swap(m_ui32Name, a_rOther.m_ui32Name);
    std::swap(m_ui32Device, a_rOther.m_ui32Device);
    std::swap(m_eKind, a_rOther.m_eKind);
    return *this;
}

u32 Name::Make(Kind a_eKind)
{
    Retire();
    m_eKind = a_eKind;
    m_ui32Device = GetDevice();
    switch (a_eKind)
    {
    case Kind::Texture:
        glGenTextures(1, &m_ui32Name);
        break;
    case Kind::Buffer:
        glGenBuffers(1, &m_ui32Name);
        break;
    case Kind::Renderbuffer:
        glGenRenderbuffers(1, &m_ui32Name);
        break;
    case Kind::Framebuffer:
        glGenFramebuffers(1, &m_ui32Name);
        break;
    case Kind::VertexArray:
        glGenVertexArrays(1, &m_ui32Name);
        break;
    case Kind::None:
        break;
    }
    return m_ui32Name;
}

void Name::Retire()
{
    if (!m_ui32Name)
        return;
    std::lock_guard lock(s_rRetired.m_Mutex);
    if (m_ui32Device == GetDevice())
        s_rRetired.m_aNames.push_back({m_ui32Name, m_eKind});
    m_ui32Name = 0;
}

u32 Name::Get() const
{
    return m_ui32Device == GetDevice() ? m_ui32Name : 0;
}

void FreeRetiredNames()
{
    {
        std::lock_guard lock(s_rRetired.m_Mutex);
        s_rRetired.m_aFreed.swap(s_rRetired.m_aNames);
    }
    if (s_rRetired.m_aFreed.empty())
        return;
    for (const RetiredName& name : s_rRetired.m_aFreed)
    {
        switch (name.m_eKind)
        {
        case Kind::Texture:
            glDeleteTextures(1, &name.m_ui32Name);
            break;
        case Kind::Buffer:
            glDeleteBuffers(1, &name.m_ui32Name);
            break;
        case Kind::Renderbuffer:
            glDeleteRenderbuffers(1, &name.m_ui32Name);
            break;
        case Kind::Framebuffer:
            glDeleteFramebuffers(1, &name.m_ui32Name);
            break;
        case Kind::VertexArray:
            glDeleteVertexArrays(1, &name.m_ui32Name);
            break;
        case Kind::None:
            break;
        }
    }
    s_rRetired.m_aFreed.clear();
    s_Bound = Bindings(); // a deleted object is bound no more, and its name may come back
}

u32 GetDevice()
{
    return s_ui32Device.load(std::memory_order_acquire);
}

void Open(u32 a_ui32Device)
{
    s_ui32Device.store(a_ui32Device, std::memory_order_release);
    s_Bound = Bindings();
    s_bStateKnown = false;
    s_Marks.reset();
    glFrontFace(GL_CW); // pictures are stored from the top, which turns counter-clockwise around
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
}

void Close()
{
    // The context takes everything with it.
    std::lock_guard lock(s_rRetired.m_Mutex);
    s_ui32Device.store(0, std::memory_order_release);
    s_rRetired.m_aNames.clear();
    s_aui32Samplers = {};
}

void UseProgram(u32 a_ui32Program)
{
    if (s_Bound.m_ui32Program != a_ui32Program)
        glUseProgram(s_Bound.m_ui32Program = a_ui32Program);
}

void BindVertexArray(u32 a_ui32VertexArray)
{
    if (s_Bound.m_ui32VertexArray != a_ui32VertexArray)
        glBindVertexArray(s_Bound.m_ui32VertexArray = a_ui32VertexArray);
}

void BindTexture(u32 a_ui32Unit, GLenum a_eTarget, u32 a_ui32Texture)
{
    if (s_Bound.m_aui32Textures[a_ui32Unit] == a_ui32Texture)
        return;
    if (s_Bound.m_ui32Unit != a_ui32Unit)
        glActiveTexture(GL_TEXTURE0 + (s_Bound.m_ui32Unit = a_ui32Unit));
    glBindTexture(a_eTarget, s_Bound.m_aui32Textures[a_ui32Unit] = a_ui32Texture);
}

void EditTexture(GLenum a_eTarget, u32 a_ui32Texture)
{
    if (s_Bound.m_ui32Unit != k_ui32EditUnit)
        glActiveTexture(GL_TEXTURE0 + (s_Bound.m_ui32Unit = k_ui32EditUnit));
    BindTexture(k_ui32EditUnit, a_eTarget, a_ui32Texture);
}

void BindSampler(u32 a_ui32Unit, Filter a_eFilter, Address a_eU, Address a_eV)
{
    // The values may come from files.
    u32 filter = std::min(u32(a_eFilter), k_ui32FilterCount - 1);
    u32 u = std::min(u32(a_eU), k_ui32AddressCount - 1);
    u32 v = std::min(u32(a_eV), k_ui32AddressCount - 1);
    u32& rSampler = s_aui32Samplers[(filter * k_ui32AddressCount + u) * k_ui32AddressCount + v];
    if (!rSampler)
        rSampler = MakeSampler(filter, Address(u), Address(v));
    if (s_Bound.m_aui32Samplers[a_ui32Unit] != rSampler)
        glBindSampler(a_ui32Unit, s_Bound.m_aui32Samplers[a_ui32Unit] = rSampler);
}

void BindFramebuffer(u32 a_ui32Framebuffer, i32 a_i32Width, i32 a_i32Height)
{
    if (s_Bound.m_ui32Framebuffer != a_ui32Framebuffer)
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, s_Bound.m_ui32Framebuffer = a_ui32Framebuffer);
    if (s_Bound.m_i32Width != a_i32Width || s_Bound.m_i32Height != a_i32Height)
        glViewport(0, 0, s_Bound.m_i32Width = a_i32Width, s_Bound.m_i32Height = a_i32Height);
}

void ApplyState(const State& a_rState)
{
    bool all = !s_bStateKnown;
    bool blended = a_rState.m_eSource != Blend::One || a_rState.m_eDestination != Blend::Zero;
    bool wasBlended = s_Applied.m_eSource != Blend::One || s_Applied.m_eDestination != Blend::Zero;
    if (all || blended != wasBlended)
        Enable(GL_BLEND, blended);
    if (all || a_rState.m_eSource != s_Applied.m_eSource || a_rState.m_eDestination != s_Applied.m_eDestination)
        glBlendFunc(GetFactor(a_rState.m_eSource), GetFactor(a_rState.m_eDestination));
    // Without the test OpenGL writes no depth either, so it stays on and always passes.
    Compare compare = a_rState.m_bDepthTest ? a_rState.m_eDepthCompare : Compare::Always;
    Compare wasCompare = s_Applied.m_bDepthTest ? s_Applied.m_eDepthCompare : Compare::Always;
    if (all)
        glEnable(GL_DEPTH_TEST);
    if (all || compare != wasCompare)
        glDepthFunc(GetCompare(compare));
    if (all || a_rState.m_bDepthWrite != s_Applied.m_bDepthWrite)
        glDepthMask(a_rState.m_bDepthWrite);
    if (all || a_rState.m_eCull != s_Applied.m_eCull)
        Enable(GL_CULL_FACE, a_rState.m_eCull != Cull::None);
    s_Applied = a_rState;
    s_bStateKnown = true;
}

void ApplyPlainState()
{
    static constexpr State k_Plain = []
    {
        State state;
        state.m_bDepthTest = false;
        state.m_eCull = Cull::None;
        return state;
    }();
    ApplyState(k_Plain);
}

void ApplyMarks(Marks a_eMarks)
{
    constexpr u32 k_ui32Lit = 0x80, k_ui32Count = 0x7F;
    if (s_Marks == a_eMarks)
        return;
    s_Marks = a_eMarks;
    Enable(GL_STENCIL_TEST, a_eMarks != Marks::Keep);
    if (a_eMarks == Marks::Lit)
        glStencilFunc(GL_ALWAYS, k_ui32Lit, k_ui32Lit);
    else
        glStencilFunc(GL_EQUAL, a_eMarks == Marks::OnlyLit ? k_ui32Lit : 0,
                      a_eMarks == Marks::Once ? k_ui32Count : k_ui32Lit);
    glStencilOp(GL_KEEP, GL_KEEP, a_eMarks == Marks::Lit ? GL_REPLACE : a_eMarks == Marks::Once ? GL_INCR : GL_KEEP);
}

void SetAttribute(u32 a_ui32Attribute, i32 a_i32Size, GLenum a_eType, std::size_t a_Stride, std::size_t a_Offset)
{
    glEnableVertexAttribArray(a_ui32Attribute);
    glVertexAttribPointer(a_ui32Attribute, a_i32Size, a_eType, a_eType == GL_UNSIGNED_BYTE, GLsizei(a_Stride),
                          Offset(u32(a_Offset)));
}

u32 Stream::GetBuffer()
{
    if (!m_Buffer)
    {
        glBindBuffer(GL_COPY_WRITE_BUFFER, m_Buffer.Make(Kind::Buffer));
        glBufferData(GL_COPY_WRITE_BUFFER, m_ui32Capacity, nullptr, GL_STREAM_DRAW);
        m_ui32Used = 0;
    }
    return m_Buffer.Get();
}

void Stream::Reserve(u32 a_ui32Size)
{
    glBindBuffer(GL_COPY_WRITE_BUFFER, GetBuffer());
    if (m_ui32Used + a_ui32Size <= m_ui32Capacity)
        return;
    // A fresh store; the card finishes with the old one.
    m_ui32Capacity = std::max(m_ui32Capacity, a_ui32Size);
    glBufferData(GL_COPY_WRITE_BUFFER, m_ui32Capacity, nullptr, GL_STREAM_DRAW);
    m_ui32Used = 0;
}

u32 Stream::Append(const void* a_pData, u32 a_ui32Size, u32 a_ui32Alignment)
{
    Reserve(a_ui32Size + a_ui32Alignment);
    u32 offset = (m_ui32Used + a_ui32Alignment - 1) / a_ui32Alignment * a_ui32Alignment;
    if (a_ui32Size > 0)
    {
        void* pTo = glMapBufferRange(GL_COPY_WRITE_BUFFER, offset, a_ui32Size,
                                     GL_MAP_WRITE_BIT | GL_MAP_INVALIDATE_RANGE_BIT | GL_MAP_UNSYNCHRONIZED_BIT);
        if (pTo)
        {
            std::copy_n(static_cast<const u8*>(a_pData), a_ui32Size, static_cast<u8*>(pTo));
            glUnmapBuffer(GL_COPY_WRITE_BUFFER);
        }
    }
    m_ui32Used = offset + a_ui32Size;
    return offset;
}

Stream& GetStream()
{
    static Stream s_Stream(4 << 20);
    return s_Stream;
}

u32 CompileProgram(const char* a_szVertex, const char* a_szFragment, const char* a_szDefines)
{
    u32 program = glCreateProgram();
    char log[1024] = "";
    for (auto [type, text] : {std::pair(GL_VERTEX_SHADER, a_szVertex), std::pair(GL_FRAGMENT_SHADER, a_szFragment)})
    {
        u32 shader = glCreateShader(type);
        const char* aTexts[] = {"#version 330 core\n", a_szDefines, text};
        glShaderSource(shader, 3, aTexts, nullptr);
        glCompileShader(shader);
        glGetShaderInfoLog(shader, sizeof(log), nullptr, log);
        if (*log)
            std::fprintf(stderr, "shader: %s\n", log);
        glAttachShader(program, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    std::array<GLuint, 2> aShaders = {};
    glGetAttachedShaders(program, GLsizei(aShaders.size()), nullptr, aShaders.data());
    for (GLuint shader : aShaders)
        glDetachShader(program, shader); // or the driver keeps what it has parsed
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (!linked)
    {
        glGetProgramInfoLog(program, sizeof(log), nullptr, log);
        std::fprintf(stderr, "shader program: %s\n", log);
    }
    return program;
}

} // namespace gfx::gl
