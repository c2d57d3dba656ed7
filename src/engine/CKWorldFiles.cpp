#include "engine/CKWorldFiles.h"

#include "core/CKBodyIo.h"

#include <cstdio>

namespace
{
template <class... T>
std::string Format(const char* a_szFormat, T... a_Arguments)
{
    char szName[64];
    std::snprintf(szName, sizeof(szName), a_szFormat, a_Arguments...);
    return szName;
}
} // namespace

std::string GetGameFileName()
{
    return "GAME.KWN";
}

std::string GetLevelFileName(i32 a_i32Level)
{
    return Format("LVL%03d\\LVL%02d.KWN", a_i32Level, a_i32Level);
}

std::string GetSectorFileName(i32 a_i32Level, i32 a_i32SectorFile)
{
    return Format("LVL%03d\\STR%02d_%02d.KWN", a_i32Level, a_i32Level, a_i32SectorFile);
}

std::string GetTextFileName(u32 a_ui32Language)
{
    return Format("%02uGLOC.KWN", a_ui32Language);
}

std::string GetTextFileName(u32 a_ui32Language, i32 a_i32Level)
{
    return Format("LVL%03d\\%02uLLOC%02d.KWN", a_i32Level, a_ui32Language, a_i32Level);
}

std::string GetSpeechFileName(u32 a_ui32Language, i32 a_i32Level)
{
    return Format("LVL%03d\\SPEECH\\%u_WIN0.rws", a_i32Level, a_ui32Language);
}

void PassBody(CKBodyIo& a_rIo)
{
    u32 ui32End = 0;
    a_rIo.Fields(ui32End);
    if (ui32End < a_rIo.Tell() || ui32End - a_rIo.Tell() > a_rIo.GetBytesLeft())
        a_rIo.MarkDamaged("a body ends outside its file");
    a_rIo.Seek(ui32End);
}

bool HoldsAllTexts(std::span<const u8> a_aBytes)
{
    CKBodyIo io = CKBodyIo::Read(a_aBytes, nullptr, CKLoadContext::GlobalTexts);
    u32 ui32Count = 0;
    io.Fields(ui32Count);
    for (u32 i = 0; i < ui32Count && !io.IsDamaged(); ++i)
    {
        io.Unused<std::array<u32, 2>>(); // class
        PassBody(io);
    }
    return !io.IsDamaged();
}

void CKGameFileHeader::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui32ObjectCount, m_Id, m_ui32GameManager);
    if (a_rIo.IsReading() && m_ui32ObjectCount > a_rIo.GetBytesLeft() / CKBodyIo::k_LeastBodySize)
    {
        a_rIo.MarkDamaged("the file lists more objects than it can hold");
        m_ui32ObjectCount = 0;
    }
    u32 ui32Listed = 0;
    for (std::size_t i = 0; ui32Listed < m_ui32ObjectCount && !a_rIo.IsDamaged(); ++i)
    {
        if (a_rIo.IsReading())
            m_aClasses.emplace_back();
        Class& rClass = m_aClasses[i];
        a_rIo.Fields(rClass.m_FullId, rClass.m_ui32Count, rClass.m_bCreated);
        if (rClass.m_ui32Count > m_ui32ObjectCount - ui32Listed)
        {
            a_rIo.MarkDamaged("the file lists more objects than it announces");
            rClass.m_ui32Count = 0;
        }
        if (rClass.m_bCreated)
            a_rIo.Elements(rClass.m_aUids, rClass.m_ui32Count);
        ui32Listed += rClass.m_ui32Count;
    }
}
