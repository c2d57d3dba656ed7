#pragma once

// Plays films on the whole screen, one after the other, with subtitles. Meanwhile the world is frozen, and the film's
// player drives this step through the service.

#include "script/cinematics/CKCinematicBlocBase.h"

#include <optional>
#include <vector>

class CColorizedScreenFx;
class CKSekens;
class CKVideoPlayerBase;

class CKPlayVideoCinematicBloc : public CKClass<CKPlayVideoCinematicBloc, CKCinematicBlocBase, 8, 34>
{
public:
    struct Item
    {
        CKVideoPlayerBase* m_pPlayer = nullptr;
        i32 m_i32Sekens = -1; // with the subtitles, as the speech service counts
        bool m_bSkippable = false;
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;

    void NextItem(); // finishes after the last one
    bool IsItemSkippable() const;

    std::vector<Item> m_aItems;
    f32 m_fFadeTime = 0.0f; // from black, at each start and at the end
    CColorizedScreenFx* m_pFade = nullptr;

protected:
    void OnStart() override { m_Current.reset(); }
    void OnUpdate(const CKTimer& a_rTimer) override;
    void OnEnd(End a_eEnd) override;

private:
    const Item* GetCurrent() const;
    bool IsFilmOn() const;
    void Play(const Item& a_rItem);
    void StopFilm();
    void CoverPictures(bool a_bCovered) const; // those of the scene
    void FadeFromBlack() const;

    std::optional<std::size_t> m_Current;
};
