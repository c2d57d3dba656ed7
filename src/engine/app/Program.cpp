#include "engine/app/Program.h"

#include "core/CKCore.h"
#include "engine/CKEngine.h"
#include "engine/CKGameLoop.h"
#include "engine/app/CKAppConfig.h"
#include "engine/app/CKMainWindow.h"
#include "platform/Desktop.h"
#include "platform/Process.h"

#include <algorithm>

namespace
{

enum Status : i32
{
    k_Success = 0,
    k_Failure = 1,
};

struct RendererFailureText
{
    const char* m_szLanguage;
    const char* m_szCaption;
    const char* m_szText;
};

constexpr RendererFailureText k_aRendererFailureTexts[] = {
    {"en", "Initialization failed",
     "OpenGL initialization failed.\nPossible causes:\nOld or corrupted graphics driver\nOpenGL improperly "
     "installed\nHardware acceleration disabled\nStarting the application with the workstation locked."},
    {"de", "Initialisierung fehlgeschlagen.",
     "Initialisierung von OpenGL fehlgeschlagen.\nMögliche Ursachen:\nVeralteter oder beschädigter "
     "Grafiktreiber.\nOpenGL nicht ordnungsgemäß installiert.\nHardware-Beschleunigung deaktiviert.\nDer "
     "Arbeitsplatz wird beim Start der Anwendung gesperrt."},
    {"es", "Error de inicialización",
     "Error de inicialización de OpenGL.\nPosibles causas:\nControlador gráfico antiguo o dañado\nNo se ha "
     "instalado adecuadamente OpenGL\nSe ha desactivado la aceleración por hardware\nSe ha bloqueado el inicio de "
     "la aplicación con la estación de trabajo."},
    {"fr", "Echec de l'initialisation",
     "Echec de l'initialisation de OpenGL.\nCauses possibles :\npilote de carte graphique dépassé ou "
     "corrompu\nmauvaise installation de OpenGL\naccélération matérielle désactivée\nlancement de l'application "
     "alors que la station de travail est verrouillée."},
    {"it", "Inizializzazione fallita",
     "Inizializzazione OpenGL fallita.\nLe cause possibili:\nDriver grafici non aggiornati o danneggiati\nOpenGL "
     "installato impropriamente\nAccelerazione hardware disattivata\nApplicazione avviata con la postazione di lavoro "
     "bloccata."},
    {"nl", "Initialisatie mislukt",
     "Initialisatie van OpenGL mislukt.\nMogelijke oorzaken:\nVerouderde of beschadigde pilot van de "
     "videokaart\nOpenGL onjuist geïnstalleerd\nHardware-versnelling uitgeschakeld\nHet starten van de toepassing "
     "met de computer die is vergrendeld."},
};

void ShowRendererFailure(platform::Desktop& a_rDesktop)
{
    const std::string language = platform::GetSystemLanguage();
    const auto* pText = std::ranges::find(k_aRendererFailureTexts, language, &RendererFailureText::m_szLanguage);
    if (pText == std::end(k_aRendererFailureTexts))
        pText = k_aRendererFailureTexts;
    a_rDesktop.ShowMessageBox(pText->m_szCaption, pText->m_szText, platform::BoxIcon::Error);
}

// Always full screen, as large as the desktop.
void ChooseWindowSize(CKAppConfig& a_rConfig, platform::Desktop& a_rDesktop)
{
    const platform::Size size = a_rDesktop.GetPrimaryDisplay().value_or(platform::Size{800, 600});
    a_rConfig.m_i32Width = size.width;
    a_rConfig.m_i32Height = size.height;
    a_rConfig.m_bFullScreen = true;
}

void RunMainLoop()
{
    do
        ServeWindowEvents();
    while (TickEngine());
}

} // namespace

i32 RunProgram(const std::string& a_sCommandLine, platform::Desktop& a_rDesktop)
{
    InitCore();
    CKAppConfig& rConfig = GetAppConfig();
    ParseCommandLine(a_sCommandLine);
    ChooseWindowSize(rConfig, a_rDesktop);

    if (!a_rDesktop.HasSoundOutput())
    {
        a_rDesktop.ShowMessageBox("Sound card required :",
                                  "No sound card decteted.\n\nPlease check if sound card is installed on your PC or if "
                                  "drivers are installed.",
                                  platform::BoxIcon::None);
        return k_Failure;
    }
    if (!a_rDesktop.ClaimSingleInstance(rConfig.m_szWindowTitle))
    {
        a_rDesktop.ShowMessageBox(rConfig.m_szWindowTitle, rConfig.m_szWindowTitle + " is already running.\n",
                                  platform::BoxIcon::None);
        return k_Success;
    }
    if (!CreateMainWindow(rConfig, a_rDesktop))
        return k_Failure;

    const i32 result = InitEngine(rConfig);
    if (result == 1)
        RunMainLoop();
    DestroyMainWindow(rConfig);
    ShutdownEngine();

    if (result == CKGameLoop::k_i32RendererFailed)
        ShowRendererFailure(a_rDesktop);
    else if (result == k_i32GameFileFailed)
        a_rDesktop.ShowMessageBox(rConfig.m_szWindowTitle, "The game's data are missing or damaged.\n" + GetBadFile(),
                                  platform::BoxIcon::Error);
    else if (result != 1)
        a_rDesktop.ShowMessageBox(rConfig.m_szWindowTitle, "A part of the game can't start.", platform::BoxIcon::Error);
    return result == 1 ? k_Success : k_Failure;
}
