#include "sample/figures/ContestClips.h"

#include "authoring/Copies.h"
#include "authoring/World.h"
#include "render/CAnimationDictionary.h"
#include "sample/figures/HeroLooks.h"

#include <map>

CAnimationDictionary* AddDictionary(SampleLevel& a_rLevel, std::vector<gfx::Clip> a_aClips, u32 a_ui32Columns)
{
    auto* pClips = a_rLevel.New<CAnimationDictionary>();
    pClips->m_ui32Rows = u32(a_aClips.size()) / a_ui32Columns;
    pClips->m_ui32Columns = a_ui32Columns;
    pClips->m_aui32References = AddClips(a_rLevel, a_aClips);
    return pClips;
}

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
