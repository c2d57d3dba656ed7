#pragma once

// What the parts of a button look like in each of its states, and how they change from one to the next.

#include "core/CKApproach.h"
#include "core/CKMath.h"
#include "platform/gfx/Texture.h"
#include "render/CDrawMode.h"

#include <array>
#include <span>
#include <vector>

class CKBodyIo;
class CKLocTextAccessor;
class CKSoundList;
class CKVideoPlayerBase;
class CKVideoSegment;
class CParticlesNodeFx;
class CWidget2dBase;

// A picture or a text's box on its way to a size.
class CKGrowingSize
{
public:
    void Reset(f32 a_fSpeed);  // to nothing
    void Shrink();             // towards nothing
    bool Step(f32 a_fSeconds); // true: it has arrived
    bool HasArrived() const { return GetSize() == GetTarget(); }
    CKVector2 GetSize() const { return {m_Width.current, m_Height.current}; }
    CKVector2 GetTarget() const { return {m_Width.target, m_Height.target}; }

    // All arrive together: the first one's width changes at the speed.
    struct Goal
    {
        CKGrowingSize& m_rSize;
        CKVector2 m_vTarget;
    };
    static void GrowTogether(std::span<const Goal> a_aGoals, f32 a_fSpeed);

private:
    CKApproach m_Width;
    CKApproach m_Height;
};

struct CKPictureLook
{
    // Null shows nothing. A look without a texture leaves the picture's own.
    void ApplyTo(CWidget2dBase* a_pPicture, f32 a_fFade) const;
    void Tint(CWidget2dBase* a_pPicture, f32 a_fFade) const;

    CKVector2 m_vSize;
    CKColour m_Color = {255, 255, 255, 255};
    CDrawMode m_eDrawMode = CDrawMode::Blended;
    gfx::Ref<gfx::Texture> m_pTexture;
};

// The two pictures of an arrow, or two arrows.
struct CKArrowLook
{
    void TransferBody(CKBodyIo& a_rIo); // of selectors
    void TransferListBody(CKBodyIo& a_rIo);

    std::array<CKPictureLook, 2> m_aPictures;
    CParticlesNodeFx* m_pParticles = nullptr; // one of them when the look begins
};

// What happens when a button comes into a state, or a selector shows a value.
struct CKWidgetActions
{
    struct Film
    {
        void TransferBody(CKBodyIo& a_rIo);

        CKVideoPlayerBase* m_pPlayer = nullptr;
        CKVideoSegment* m_pSegment = nullptr; // of it; else the film begins at its start
    };
    struct Text
    {
        void TransferBody(CKBodyIo& a_rIo);

        CWidget2dBase* m_pWidget = nullptr;
        CKLocTextAccessor* m_pText = nullptr;
    };
    struct Picture
    {
        void TransferBody(CKBodyIo& a_rIo);

        CWidget2dBase* m_pWidget = nullptr;
        gfx::Ref<gfx::Texture> m_pTexture;
    };

    void TransferBody(CKBodyIo& a_rIo);
    void Run() const;
    void StopFilms() const;

    std::vector<Film> m_aFilms;
    std::vector<Text> m_aTexts;
    std::vector<Picture> m_aPictures;
};

void EmitOnce(CParticlesNodeFx* a_pParticles);
void PlayWidgetSound(const CKSoundList* a_pSounds, u32 a_ui32Sound); // in the middle
void SetFadedColor(CWidget2dBase* a_pText, CKColour a_Color, f32 a_fFade);
