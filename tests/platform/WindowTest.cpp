#include "platform/Window.h"

#include <gtest/gtest.h>

#include <SDL.h>

#include <vector>

using platform::Key;
using platform::Size;

namespace
{

class Recorder : public platform::WindowEvents
{
public:
    void OnSize(Size a_Client) override
    {
        Note("size " + std::to_string(a_Client.width) + " " + std::to_string(a_Client.height));
    }
    void OnAppActivation(bool a_bActive) override { Note(a_bActive ? "active" : "inactive"); }
    void OnCloseRequest() override { Note("close"); }
    void OnKey(Key a_eKey, bool a_bDown) override { Note((a_bDown ? "down " : "up ") + std::to_string(u32(a_eKey))); }

    std::vector<std::string> m_aNotes;

private:
    void Note(std::string a_sNote) { m_aNotes.push_back(std::move(a_sNote)); }
};

} // namespace

TEST(Window, TellsWhatHappens)
{
    const auto pWindow = platform::OpenWindow({"test", {320, 240}, false});
    ASSERT_TRUE(pWindow);
    EXPECT_EQ(pWindow->GetClientSize(), (Size{320, 240}));

    Recorder recorder;
    pWindow->WaitForEvent(); // a new window is active without being told
    ASSERT_TRUE(pWindow->TakeEvent(recorder));
    EXPECT_EQ(recorder.m_aNotes, std::vector<std::string>{"active"});
    while (pWindow->TakeEvent(recorder))
        continue;
    recorder.m_aNotes.clear();

    const auto pushWindowEvent = [&](u8 a_ui8Event, i32 a_i32Data1 = 0, i32 a_i32Data2 = 0)
    {
        SDL_Event event = {.type = SDL_WINDOWEVENT};
        event.window.windowID = SDL_GetWindowID(pWindow->GetHandle());
        event.window.event = a_ui8Event;
        event.window.data1 = a_i32Data1;
        event.window.data2 = a_i32Data2;
        SDL_PushEvent(&event);
    };
    const auto pushKey = [](u32 a_ui32Type, Key a_eKey, u8 a_ui8Repeat)
    {
        SDL_Event event = {.type = a_ui32Type};
        event.key.keysym.scancode = SDL_Scancode(a_eKey);
        event.key.repeat = a_ui8Repeat;
        SDL_PushEvent(&event);
    };
    pushWindowEvent(SDL_WINDOWEVENT_SIZE_CHANGED, 640, 480);
    pushWindowEvent(SDL_WINDOWEVENT_MINIMIZED);
    pushWindowEvent(SDL_WINDOWEVENT_RESTORED);
    pushWindowEvent(SDL_WINDOWEVENT_FOCUS_LOST);
    pushWindowEvent(SDL_WINDOWEVENT_FOCUS_GAINED);
    pushKey(SDL_KEYDOWN, Key::Space, 0);
    pushKey(SDL_KEYDOWN, Key::Space, 1);
    pushKey(SDL_KEYUP, Key::Space, 0);
    pushWindowEvent(SDL_WINDOWEVENT_CLOSE);
    raise(SIGTERM); // asks like the close button
    while (pWindow->TakeEvent(recorder))
        continue;
    EXPECT_EQ(recorder.m_aNotes, (std::vector<std::string>{"size 640 480", "size 0 0", "size 320 240", "inactive",
                                                           "active", "down 44", "up 44", "close", "close"}));
}
