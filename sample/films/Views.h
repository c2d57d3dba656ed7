#pragma once

// Sixteen views of the valleys, which post cards and films show. They are photographs of the level itself.

#include "authoring/FilmWriter.h"
#include "authoring/Words.h"

#include <memory>
#include <mutex>

class World;

class Views
{
public:
    static constexpr u32 k_ui32Count = 16;
    struct Texts
    {
        Words m_aTitle;
        Words m_aGreeting; // on its post card
        Words m_aTale;     // to its film
    };

    explicit Views(World& a_rWorld) : m_rWorld(a_rWorld) {} // when the valleys are there

    static const Texts& GetTexts(u32 a_ui32View);
    static CKVector3 GetPlace(u32 a_ui32View); // from where one has it
    gfx::Image MakeSmall(u32 a_ui32View);      // for a button; plain in a sketched world

    // Films that show each of them for so many frames.
    static video::FilmDraft MakePostCards(const std::shared_ptr<Views>& a_pViews);
    static constexpr u32 k_ui32CardFrames = 30;
    // It moves over them, and ends in the square on an evening.
    static video::FilmDraft MakeJourney(const std::shared_ptr<Views>& a_pViews);
    static constexpr u32 k_ui32JourneyFrames = 60;

private:
    std::vector<audio::Wave> MakeMusic(u32 a_ui32Views, f32 a_fSeconds) const; // none in a sketched world
    const gfx::Image& GetPhoto(u32 a_ui32View);
    void TakePhotos();

    World& m_rWorld;
    std::once_flag m_Taken;
    std::vector<gfx::Image> m_aPhotos; // taken when the first one is needed
};
