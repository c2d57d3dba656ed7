#include "authoring/MenuFonts.h"
#include "game/hud/CKQ4InGameVarnithCenter.h"
#include "sample/ui/Screens.h"
#include "ui/widgets/CText2d.h"

static void AddContestCentre(Screens& r)
{
    using Centre = CKQ4InGameVarnithCenter;
    auto display = r.AddDisplay<Centre>(Display::k_EventCentre);
    Clip message = display.AddClip({0.667f, 0.62f}, Clip::Hidden);
    Plate(message, r.m_Look.m_pHeader, 0.25f, 0.045f).SetPlace({}, {0.86f, 0.16f});
    display.Out(Centre::k_ShowMessage, message.Show("ShowMessage", display.In(Centre::k_MessageIsThere)));
    display.Out(Centre::k_HideMessage, message.Hide("HideMessage", {0.0f, 0.1f}));
    display.Out(Centre::k_MessageText, message.AddText("Message", {}, 0.1f, 0.75f, r.m_Look.m_Title));
    Clip timer = display.AddClip({0.667f, 0.9f}, Clip::Hidden);
    display.Out(Centre::k_ShowTimer, timer.Show("ShowTimer"));
    display.Out(Centre::k_HideTimer, timer.Hide("HideTimer"));
    display.Carry(Centre::k_TimerText, timer,
                  r.AddText(0.9f, {0.6f, 0.12f}, {255, 255, 255, 255}, MenuFonts::k_Outlined));
    display->m_fMessageTime = 1.0f;
}

void AddContestDisplays(Screens& r)
{
    AddContestCentre(r);
}
