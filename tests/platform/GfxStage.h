#pragma once

#include "platform/Window.h"
#include "platform/gfx/Atomic.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Device.h"
#include "platform/gfx/Frame.h"
#include "platform/gfx/Image.h"
#include "platform/gfx/Immediate.h"
#include "platform/gfx/Lighting.h"
#include "platform/gfx/State.h"

#include <gtest/gtest.h>

#include <functional>

// A window, a device and a camera at the origin that looks along +z, on a raster whose pixels can be read.
class GfxStage : public testing::Test
{
protected:
    static constexpr i32 k_i32Size = 64;
    static constexpr CKColour k_Black = {0, 0, 0, 255};
    static constexpr CKColour k_Red = {255, 0, 0, 255};
    static constexpr CKColour k_Green = {0, 255, 0, 255};
    static constexpr CKColour k_White = {255, 255, 255, 255};

    GfxStage() : m_pWindow(platform::OpenWindow({"test", {k_i32Size, k_i32Size}, false}))
    {
        EXPECT_TRUE(m_pWindow && gfx::Start(m_pWindow->GetHandle()));
        gfx::GetState() = gfx::State();
        gfx::SetLighting({});
        m_Camera.m_pFrame = &m_Eye;
        m_Camera.m_vWindow = {0.5f, 0.5f};
        SetSize(k_i32Size, k_i32Size);
    }
    ~GfxStage() override;

    void SetSize(i32 a_i32Width, i32 a_i32Height)
    {
        m_Camera.SetRasters(gfx::Raster::Create(gfx::RasterKind::Camera, a_i32Width, a_i32Height),
                            gfx::Raster::Create(gfx::RasterKind::Depth, a_i32Width, a_i32Height));
    }

    // What the camera sees when a_Draw runs between its Begin and End.
    gfx::Image Render(const std::function<void()>& a_rDraw, CKColour a_Background = k_Black)
    {
        EXPECT_TRUE(m_Camera.Clear(a_Background, true, true));
        EXPECT_TRUE(m_Camera.Begin());
        a_rDraw();
        m_Camera.End();
        return gfx::ReadPixels(*m_Camera.GetColour()).value_or(gfx::Image(k_i32Size, k_i32Size));
    }

    // A square that faces the camera, of a plain colour.
    static gfx::Ref<gfx::Mesh> MakeSquare(const CKVector3& a_vCentre, f32 a_fHalf, CKColour a_Colour = k_White)
    {
        gfx::Ref<gfx::Mesh> pMesh = gfx::Mesh::Create();
        for (auto [x, y] : {std::pair(1, 1), std::pair(1, -1), std::pair(-1, -1), std::pair(-1, 1)})
        {
            pMesh->m_aPositions.push_back(a_vCentre + CKVector3{f32(x) * a_fHalf, f32(y) * a_fHalf, 0.0f});
            pMesh->m_aNormals.push_back({0.0f, 0.0f, -1.0f});
            pMesh->m_aUvs.push_back({x > 0 ? 0.0f : 1.0f, y > 0 ? 0.0f : 1.0f});
        }
        pMesh->m_aParts.push_back({gfx::Material::Create(), {0, 1, 2, 0, 2, 3}});
        pMesh->m_aParts[0].m_pMaterial->m_Colour = a_Colour;
        return pMesh;
    }

    static void Draw(const gfx::Ref<gfx::Mesh>& a_rpMesh)
    {
        gfx::Atomic atomic;
        atomic.m_pMesh = a_rpMesh;
        atomic.Draw();
    }

    std::unique_ptr<platform::Window> m_pWindow;
    gfx::Frame m_Eye;
    gfx::Camera m_Camera;
};

// Equal within one step of a channel: rounding is the driver's.
inline void ExpectColour(CKColour a_Got, CKColour a_Want, const char* a_szWhat = "")
{
    for (auto channel : {&CKColour::r, &CKColour::g, &CKColour::b})
        EXPECT_NEAR(a_Got.*channel, a_Want.*channel, 1)
            << a_szWhat << ": " << int(a_Got.r) << " " << int(a_Got.g) << " " << int(a_Got.b);
}
