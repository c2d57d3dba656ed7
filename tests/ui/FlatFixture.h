#pragma once

// A running game with flat things: fonts whose letters are half as wide as high, a scene, and a stage for movies.

#include "core/CKClass.h"
#include "engine/CKGameLoop.h"
#include "engine/CKSector.h"
#include "platform/gfx/Font.h"
#include "tests/support/EngineBox.h"
#include "ui/CManager2d.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CText2d.h"

#include <gtest/gtest.h>

class FlatFixture : public testing::Test
{
protected:
    explicit FlatFixture(platform::Size a_Window = {320, 240}) : m_Engine(EmptyGame::k_FullClassId, a_Window)
    {
        m_rManager.SetFont(0, "Half", MakeFont());
        m_rManager.RenderPending();
    }
    ~FlatFixture() override { m_rManager.Unload(); }

    static std::unique_ptr<gfx::Font> MakeFont()
    {
        const auto pLetter = gfx::Texture::Create(gfx::Raster::Create(gfx::Image(4, 4, {255, 255, 255, 255}), false));
        std::vector<gfx::Font::Glyph> aGlyphs;
        for (char16_t c = u' '; c <= u'~'; ++c)
            aGlyphs.push_back({c, c == u' ' ? nullptr : pLetter, {}, 0.5f});
        auto pFont = std::make_unique<gfx::Font>();
        pFont->SetGlyphs(std::move(aGlyphs));
        return pFont;
    }

    EngineBox m_Engine;
    CManager2d& m_rManager = *Pages().m_pManager2d;
};
