#pragma once

// What the short films of the sports events have in common: one of the twelve who moves as he does in the event, and
// what there is around a scene.

#include "authoring/FilmWriter.h"
#include "sample/figures/ContestClips.h"
#include "sample/films/FigurePainter.h"

class FilmActor
{
public:
    FilmActor(u32 a_ui32Entrant, ContestClips a_aClips);

    void Take(u32 a_ui32Clip, f32 a_fTime, bool a_bLoops = false);                   // from now on he stands like that
    void Paint(FigurePainter& a_rPainter, f32 a_fAhead, f32 a_fHeight = 0.0f) const; // with his shadow
    void Paint(FigurePainter& a_rPainter, const FigurePainter::Place& a_rPlace) const
    {
        a_rPainter.AddFigure(*m_pBody, m_Skeleton, a_rPlace);
    }
    const CKMatrix& GetBone(figure::Bone a_eBone) const { return m_Skeleton.m_aMatrices[a_eBone]; }

private:
    ContestClips m_aClips;
    gfx::Ref<gfx::Mesh> m_pBody;
    std::vector<gfx::Hierarchy::Node> m_aNodes = figure::MakeSkeleton();
    gfx::Hierarchy m_Skeleton{m_aNodes};
};

ContestClips TakeHeroClips(); // all that heroes do, for contests without clips of their own

// Buttons with a sign on them, up or down; a press takes a fifth of a second.
class FilmButtons
{
public:
    enum Sign : u8
    {
        k_Disc,
        k_Star,
        k_Arrow, // to the left
        k_SignCount
    };
    FilmButtons();
    const gfx::Image& Get(Sign a_eSign, bool a_bDown) const { return m_aPictures[2 * a_eSign + a_bDown]; }
    const gfx::Image& Tap(Sign a_eSign, f32 a_fTime) const { return Get(a_eSign, i32(a_fTime * 10.0f) % 2 == 1); }

private:
    std::array<gfx::Image, 2 * k_SignCount> m_aPictures;
};

// A quarter of a ring, green in its middle, with a needle: 0 along the ground, 1 upright.
gfx::Image PaintDial(f32 a_fNeedle);

// The scene is told the time, and paints the picture.
template <class Scene>
video::FilmDraft FilmScene(f32 a_fSeconds)
{
    constexpr u32 k_ui32Rate = 20;
    return {.m_i32Width = FigurePainter::k_i32Width,
            .m_i32Height = FigurePainter::k_i32Height,
            .m_ui32Rate = k_ui32Rate,
            .m_ui32FrameCount = u32(a_fSeconds * k_ui32Rate),
            .m_Paint = [pScene = std::make_shared<Scene>()](u32 a_ui32Frame, gfx::Image& a_rPicture)
            { (*pScene)(f32(a_ui32Frame - 1) / k_ui32Rate, a_rPicture); }};
}
