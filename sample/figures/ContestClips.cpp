#include "sample/figures/ContestClips.h"

#include "authoring/Copies.h"
#include "authoring/World.h"
#include "render/CAnimationDictionary.h"
#include "sample/figures/HeroLooks.h"

#include <map>

std::array<CAnimationDictionary*, 12> AddContestClips(SampleLevel& a_rLevel, const ContestClips& a_rClips,
                                                      u32 a_ui32Columns)
{
    std::array<CAnimationDictionary*, 12> apEntrants;
    std::map<f32, CAnimationDictionary*> apBuilds; // by height
    for (u32 i = 0; i < apEntrants.size(); ++i)
    {
        const figure::Build& rBuild = figure::GetEntrantLook(i).m_Build;
        CAnimationDictionary*& rpClips = apBuilds[rBuild.m_vSize.y];
        if (!rpClips)
        {
            ContestClips clips = a_rClips;
            for (gfx::Clip& rClip : clips)
                figure::Fit(rClip, rBuild);
            rpClips = AddDictionary(a_rLevel, std::move(clips), a_ui32Columns);
        }
        apEntrants[i] = rpClips;
    }
    return apEntrants;
}
