// People around the picture, who wave when somebody does well.

#include "authoring/Pictures.h"
#include "game/hud/CKQ4InGameInterfaceHola.h"
#include "sample/sound/Sounds.h"
#include "sample/ui/FairIcons.h"
#include "sample/ui/Screens.h"
#include "ui/CManager2d.h"
#include "ui/widgets/CBillboard2d.h"

#include <utility>

void AddCrowdDisplay(Screens& r)
{
    using Crowd = CKQ4InGameInterfaceHola;
    constexpr f32 k_fSize = 0.09f;
    constexpr u32 k_ui32Longest = 16; // top and bottom
    constexpr u32 k_ui32Upright = 12;
    CScene2d* const pFront = std::exchange(r.m_pScene, r.m_rLevel.m_pManager2d->m_pSceneC); // hearts stay in sight
    auto display = r.AddDisplay<Crowd>(Display::k_Hola);
    for (u32 i = 0; i < k_ui32SpectatorKinds; ++i)
    {
        gfx::Ref<gfx::Texture> pTexture =
            r.m_rLevel.AddTexture(("UiSpectator" + std::to_string(i)).c_str(), PaintSpectator(i));
        pTexture->m_eAddressU = pTexture->m_eAddressV = gfx::Address::Clamp;
        display->m_apTextures.push_back(std::move(pTexture));
    }
    // Elsewhere the wave passes unseen: hearts, gauges, counters and prompts leave them the middle of the lower edge,
    // and at the sides the room above a prompt.
    const auto isSeen = [](u32 a_ui32Side, u32 a_ui32Place)
    {
        if (a_ui32Side == Crowd::k_Bottom)
            return a_ui32Place >= 5 && a_ui32Place < k_ui32Longest - 5;
        const u32 height = a_ui32Side == Crowd::k_Left ? k_ui32Upright - 1 - a_ui32Place : a_ui32Place;
        return a_ui32Side != Crowd::k_Top && (height == 3 || height == 4);
    };
    for (u32 side = 0; side < Crowd::k_SideCount; ++side)
        for (u32 i = 0; i < (side < Crowd::k_Left ? k_ui32Longest : k_ui32Upright); ++i)
        {
            const f32 size = isSeen(side, i) ? k_fSize : 0.0f;
            display->m_aapSpectators[side].push_back(r.AddPicture({size, size}, display->m_apTextures[0]));
        }
    r.m_pScene = pFront;
    display->m_aui8SideLimits = {k_ui32Longest, k_ui32Upright, k_ui32Longest, k_ui32Upright};
    display->m_fTiltJitter = 9.0f;
    display->m_fDriftSpeed = 0.004f;
    display->m_aWaveModes = {{{7.0f, 3.0f, 0.06f, 36},
                              {7.0f, 3.5f, 0.055f, 2},
                              {7.0f, 3.5f, 0.05f, 3},
                              {7.0f, 3.5f, 0.055f, 3},
                              {8.0f, 3.5f, 0.03f, 3}}};
    display->m_pSounds = Sounds(r.m_rWorld, r.m_rLevel).AddCrowd();
}
