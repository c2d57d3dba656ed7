#pragma once

// Presses keys in every picture, also while the program waits within a frame: the renderer updates him.

#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"

#include <optional>
#include <utility>

class TirelessPlayer : public CGraphicSubManagerBase
{
public:
    explicit TirelessPlayer(f32 a_fReaction) : m_fReaction(a_fReaction) {}

    // Before every frame, since a level brings its own list. Only what is flat is drawn.
    void Join()
    {
        Leave();
        Pages().m_pGraphic->m_pRenderer->AddUpdateManager(*this);
        Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
    }
    void Leave() { Pages().m_pGraphic->m_pRenderer->RemoveUpdateManager(*this); }

    void Update(const CKTimer& a_rTimer) override
    {
        m_fTime += a_rTimer.m_afFrameTime[CKTimer::k_RealTime];
        if (m_fTime < m_fReaction)
            return;
        m_fTime = 0.0f;
        if (m_DownKey)
            Feed(*std::exchange(m_DownKey, std::nullopt), false);
        else
            Act();
    }

protected:
    virtual void Act() = 0; // while no key is down
    virtual void Feed(platform::Key a_eKey, bool a_bDown) { Pages().m_pInput->FeedKeyMessage(a_eKey, a_bDown); }
    void Tap(platform::Key a_eKey) { Feed(*(m_DownKey = a_eKey), true); }

private:
    const f32 m_fReaction;
    f32 m_fTime = 0.0f;
    std::optional<platform::Key> m_DownKey;
};
