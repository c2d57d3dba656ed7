#pragma once

// A level where people speak, in the real game loop. Voices are tones: whoever speaks is known by his pitch, and a line
// lasts a tenth of a second for each of its letters.

#include "audio/CKSoundManager.h"
#include "authoring/Tones.h"
#include "authoring/World.h"
#include "core/CKClass.h"
#include "engine/CKGameLoop.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "script/speech/CKSekensElement.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Hands.h"
#include "tests/support/WrittenWorld.h"
#include "ui/CManager2d.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CText2d.h"

#include <gtest/gtest.h>

#include <cmath>

template <u32 Pitch>
audio::Wave Hum(std::u16string_view a_sText)
{
    return {Speech::k_ui32Rate, 1, MakeTone(Pitch, 0.1 * f64(a_sText.size()), Speech::k_ui32Rate)};
}
constexpr Person k_Low = {"Low", Hum<480>};
constexpr Person k_High = {"High", Hum<960>};
constexpr Person k_Mute = {"Mute", nullptr};

class SpeechBox : public testing::Test
{
protected:
    SpeechBox()
    {
        CManager2d& rManager = *m_rLevel.m_pManager2d;
        m_rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(rManager);
        rManager.m_pSceneD = m_rLevel.New<CScene2d>();
        rManager.m_pSceneD->AddWidget(*m_rLevel.New<CText2d>());
        m_World->AddStart(m_rLevel, 0, "start");
    }

    // Lines of one letter and one person, one run.
    CKSekens* Add(std::initializer_list<SpokenLine> a_aLines, const SpeechRules& a_rRules = {})
    {
        return m_rLevel.m_Speech.Add({a_aLines}, a_rRules);
    }

    // From here on, what was added is found by its number.
    void Play()
    {
        ASSERT_TRUE(m_World->Write());
        m_World.reset();
        m_Engine.emplace(CKFullClassId(0));
        StartWrittenWorld(m_Data.m_Path);
        Pages().m_pManager2d->m_pMessageBox = &Pages().m_pManager2d->m_StandInBox;
        Wait(0.1); // which applies the options
        Pages().m_pSoundManager->SetVolumes(1.0f, 1.0f, 1.0f, 1.0f);
    }

    void Wait(f64 a_fSeconds)
    {
        m_fLoudest = 0.0f;
        u32 ui32Waves = 0;
        u32 ui32Samples = 0;
        for (f64 time = 0.0; time < a_fSeconds; time += EngineBox::k_fFrameTime)
        {
            m_Engine->StepFrame();
            const std::vector<f32>& samples = Pages().m_pSoundManager->m_AudioDevice.GetRendered();
            for (std::size_t i = 0; i < samples.size(); i += 2)
            {
                m_fLoudest = std::max(m_fLoudest, std::abs(samples[i]));
                ui32Waves += m_fLast < 0.0f && samples[i] >= 0.0f;
                m_fLast = samples[i];
            }
            ui32Samples += u32(samples.size() / 2);
        }
        m_fPitch = f32(ui32Waves) * f32(audio::Output::k_ui32LoopbackRate) / f32(std::max(ui32Samples, 1u));
    }

    // What is heard for an eighth of a second, and read after it: "low: abc", "-: " for silence without text.
    std::string Look()
    {
        Wait(0.125);
        const char* szWho = m_fLoudest < 0.01f ? "-" : m_fPitch < 700.0f ? "low" : "high";
        return std::string(szWho) + ": " + Read();
    }
    static std::string Read()
    {
        CWidget2dBase& rBox = *Pages().m_pManager2d->m_pSceneD->GetWidget(0);
        const CKLocText* pText = rBox.GetText()->GetLocText();
        const std::u16string_view sText = rBox.IsVisible() && pText ? pText->GetText() : u"";
        return {sText.begin(), sText.end()};
    }

    static CKSrvSekensor& Service() { return *Pages().m_pSrvSekensor; }
    static CKSekens& Get(u32 a_ui32Number) { return *Service().GetSekens(a_ui32Number); }
    static bool Ask(u32 a_ui32Number) { return Service().RequestPlay(&Get(a_ui32Number)); }

    const TempFolder m_Data{"SpeechBox"};
    std::optional<World> m_World{std::in_place, m_Data.m_Path};
    SampleLevel& m_rLevel = m_World->AddLevel(1, "talk");
    std::optional<EngineBox> m_Engine;
    f32 m_fLoudest = 0.0f;
    f32 m_fPitch = 0.0f;

private:
    f32 m_fLast = 0.0f;
};
