#pragma once

// The film player of desktop computers: it finds the file and its sound tracks, and puts the frames on the screen.

#include "render/CKVideoPlayerBase.h"

class WIN32_CKVideo : public CKClass<WIN32_CKVideo, CKVideoPlayerBase, 13, 41>
{
public:
    // In pixels, from the top left.
    struct Placement
    {
        CKVector2 m_vOffset;
        CKVector2 m_vSize;
    };

    i32 PlayFromStart() { return StartAt(1); }
    Placement GetPlacement(CKVector2 a_vScreen) const;

protected:
    std::unique_ptr<video::Film> Open() const override;
    void SetVolumes(video::Film& a_rFilm) const override;
    void DrawFrame(gfx::Raster& a_rFrame) const override;
};
