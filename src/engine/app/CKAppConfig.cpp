#include "engine/app/CKAppConfig.h"

#include "core/CKFileManager.h"
#include "core/CKYellowPages.h"
#include "platform/Process.h"

#include <cstdio>

namespace
{

constexpr const char* k_szProductTitle = "Corvund Varnith Trials";
constexpr const char* k_szPublisher = "Nuvak";
constexpr const char* k_szShortName = "CorvundTZ";
constexpr const char* k_szProgramId = "CORVUND_TZ-PC";

// What follows the first blank after the switch, the switch itself when there is none, and null without the switch. The
// name is found anywhere, also inside another word.
const char* FindSwitchValue(const std::string& a_sLine, const char* a_szSwitch)
{
    const std::size_t place = a_sLine.find(a_szSwitch);
    if (place == std::string::npos)
        return nullptr;
    const std::size_t blank = a_sLine.find(' ', place);
    return a_sLine.c_str() + (blank == std::string::npos ? place : blank + 1);
}

std::string ChooseDataRoot(const std::string& a_sLine)
{
    const char* const szPath = FindSwitchValue(a_sLine, "-Path");
    if (!szPath || *szPath != '"')
        return platform::GetExecutableFolder();
    const std::string path = szPath + 1;
    return path.substr(0, path.find('"'));
}

} // namespace

CKAppConfig& GetAppConfig()
{
    static CKAppConfig s_Config;
    return s_Config;
}

void ParseCommandLine(const std::string& a_sLine)
{
    CKAppConfig& rConfig = GetAppConfig();
    rConfig.m_szClassName = k_szProductTitle;
    rConfig.m_szWindowTitle = k_szProductTitle;
    rConfig.m_szPublisher = k_szPublisher;
    rConfig.m_szShortName = k_szShortName;
    rConfig.m_szProgramId = k_szProgramId;
    rConfig.m_bLayoutFlag = 1;

    Pages().m_pFileManager->SetDataRoot(ChooseDataRoot(a_sLine));

    rConfig.m_BackColor = {0, 0, 0, 255};
    u32 colour = 0;
    const char* const szColour = FindSwitchValue(a_sLine, "-BackColor");
    if (szColour && std::sscanf(szColour, "\"0x%x", &colour) == 1)
        rConfig.m_BackColor = {u8(colour), u8(colour >> 8), u8(colour >> 16), 0};

    const char* const szState = FindSwitchValue(a_sLine, "-GameState");
    if (!szState)
        rConfig.m_GameStateId.Clear();
    else if (*szState == '"')
        rConfig.m_GameStateId.Parse(szState + 1);
}
