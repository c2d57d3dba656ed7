// Dunstan's shadow show. Whoever steps onto the plate before the stage sees it: he takes his lantern, there is thunder,
// and two films tell what has become of Pell's hammer.

#include "authoring/Beacons.h"
#include "authoring/Effects.h"
#include "authoring/Lights.h"
#include "authoring/Plates.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "sample/films/ShadowPlay.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/levels/grounds/StageScene.h"
#include "sample/props/Blasts.h"
#include "sample/props/Furniture.h"
#include "script/cinematics/CKAttachObjectsCinematicBloc.h"
#include "script/cinematics/CKDisplayPictureCinematicBloc.h"
#include "script/cinematics/CKLightningCinematicBloc.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKPlaySoundCinematicBloc.h"
#include "script/cinematics/CKPlayVideoCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"

namespace
{
constexpr CKVector3 k_vLanternTop = {-0.42f, 0.98f, 0.28f}; // as seen by him
constexpr f32 k_fLanternLength = 0.31f;

class ShadowShow : StageScene
{
public:
    ShadowShow(Workshop& a_rShop, const Place& a_rMiddle, CAnimatedNode& a_rTeller, const Place& a_rPost)
        : StageScene(a_rShop), m_Middle(a_rMiddle), m_rTeller(a_rTeller), m_Post(a_rPost)
    {
    }

    void Make();

private:
    enum Clip : i32
    {
        k_Tells,
        k_Takes,
        k_Holds,
        k_PutsBack,
        k_Stands,
    };

    CKAttachObjectsCinematicBloc& AddLantern(CKCinematicSceneData& a_rTeller);
    CKManageCameraCinematicBloc& AddShot(const CKVector3& a_vEye, const CKVector3& a_vTarget, f32 a_fBlendTime);
    CKDisplayPictureCinematicBloc& AddPoster();
    CKLightningCinematicBloc& AddStorm();
    CKPlayVideoCinematicBloc& AddFilms();
    i32 AddSubtitles(const SpokenRun& a_raLines);

    const Place m_Middle; // of the corner
    CAnimatedNode& m_rTeller;
    const Place m_Post; // his
};

// It stands on a small table, in reach of his right hand.
CKAttachObjectsCinematicBloc& ShadowShow::AddLantern(CKCinematicSceneData& a_rTeller)
{
    const f32 height = k_vLanternTop.y - k_fLanternLength;
    Model table;
    table.AddTurned(k_Timber, {}, {{0.2f, 0.0f}, {0.17f, 0.04f}, {0.04f, 0.07f}, {0.04f, height - 0.07f}}, 10);
    table.AddTurned(k_Planks, {0, height - 0.07f, 0}, {{0.0f, 0.0f}, {0.24f, 0.0f}, {0.24f, 0.07f}, {0.0f, 0.07f}}, 12);
    Model placed;
    placed.Add(table, Place{m_Post.ToWorld({k_vLanternTop.x, 0, k_vLanternTop.z}), m_Post.m_fHeading});
    m_rShop.m_Stage.Put(std::move(placed));

    auto* pLantern = m_rLevel.m_Scenery.AddNode(*m_rLevel.m_pSceneRoot, m_Post.ToWorld(k_vLanternTop));
    m_rLevel.m_Scenery.AddGeometry(*pLantern, figure::MakeLoad(figure::Load::Lantern));
    constexpr CKBox k_Around = {{0.3f, 0.1f, 0.3f}, {-0.3f, -0.4f, -0.3f}};
    LightWith(*pLantern, AddLightSet(m_rLevel, &k_Around, pLantern));
    m_rLevel.m_Scenery.AddGeometry(*pLantern, figure::MakeLanternGlass());

    auto& rCarry = m_Scene.Add<CKAttachObjectsCinematicBloc>(&a_rTeller);
    rCarry.m_pNode = pLantern;
    rCarry.m_bToHotSpot = rCarry.m_bRestoresPlace = true;
    rCarry.m_pHotSpot = m_rLevel.New<CSGHotSpot>();
    rCarry.m_pHotSpot->m_pOwner = &m_rTeller;
    rCarry.m_pHotSpot->m_ui8Bone = figure::k_RightHand;
    rCarry.m_pHotSpot->m_vPosition = {0, -0.05f, 0};
    return rCarry;
}

CKManageCameraCinematicBloc& ShadowShow::AddShot(const CKVector3& a_vEye, const CKVector3& a_vTarget, f32 a_fBlendTime)
{
    return AddView(AddCamera({m_Middle.ToWorld(a_vEye)}, 0.0f, {m_Middle.ToWorld(a_vTarget)}, 0.0f), a_fBlendTime);
}

// A frame of the first film on a sheet of paper.
gfx::Image PaintPoster()
{
    constexpr i32 k_i32Border = 16, k_i32Shrink = 2;
    constexpr u32 k_ui32Frame = 60;
    const video::FilmDraft film = MakeTheftFilm();
    gfx::Image still(film.m_i32Width, film.m_i32Height);
    film.m_Paint(k_ui32Frame, still);
    const i32 width = still.m_i32Width / k_i32Shrink, height = still.m_i32Height / k_i32Shrink;
    gfx::Image poster(width + 2 * k_i32Border, height + 2 * k_i32Border, {0, 0, 0, 0});
    const PixelRect sheet = {0, 0, f32(poster.m_i32Width), f32(poster.m_i32Height)};
    FillRound(poster, sheet, 14.0f, {0x7C, 0x56, 0x3C, 255});
    FillRound(poster, sheet.Shrink(4.0f), 10.0f, {0xF8, 0xF0, 0xE0, 255});
    for (i32 y = 0; y < height; ++y)
        for (i32 x = 0; x < width; ++x)
            poster.At(x + k_i32Border, y + k_i32Border) = still.At(x * k_i32Shrink, y * k_i32Shrink);
    return poster;
}

CKDisplayPictureCinematicBloc& ShadowShow::AddPoster()
{
    CKDisplayPictureCinematicBloc& rPoster = AddPicture("shadow show", PaintPoster(), 0.56f);
    rPoster.m_fFadeTime = 1.4f;
    rPoster.m_fDisplayTime = 1.6f;
    rPoster.m_vStart = {0.5f, 0.42f};
    rPoster.m_vEnd = {0.5f, 0.53f};
    rPoster.m_fMoveTime = 3.0f;
    rPoster.m_ui32Flags |= CKDisplayPictureCinematicBloc::k_Moves | CKDisplayPictureCinematicBloc::k_Removed;
    return rPoster;
}

// It strikes a pole behind the stage.
CKLightningCinematicBloc& ShadowShow::AddStorm()
{
    constexpr f32 k_fPole = 5.2f;
    const Place pole = m_rShop.m_Stage.Put(MakeFlagpole(k_fPole, k_Red), m_Middle.At(2.6f, -7.2f));
    AddLightning(m_rLevel); // the bolts
    auto& rStorm = m_Scene.Add<CKLightningCinematicBloc>();
    rStorm.m_From = AddBeacon(m_rLevel, pole.ToWorld({-2.0f, 17.0f, -3.0f}), 0.0f);
    rStorm.m_To = AddBeacon(m_rLevel, pole.ToWorld({0, k_fPole, 0}), 0.0f);
    rStorm.m_Looks.m_fWidth = 1.6f;
    rStorm.m_fRepeatTime = 1.1f;
    rStorm.m_ui32Flags |= CKLightningCinematicBloc::k_Repeats;
    return rStorm;
}

// Read beside a film. Answers their number.
i32 ShadowShow::AddSubtitles(const SpokenRun& a_raLines)
{
    m_rLevel.m_Speech.Add({a_raLines}, {.m_ui32Flags = 0});
    return i32(m_rLevel.GetService<CKSrvSekensor>()->GetSekensCount()) - 1;
}

CKPlayVideoCinematicBloc& ShadowShow::AddFilms()
{
    constexpr Person k_Reader = {k_Dunstan.m_szName, nullptr};
    auto& rFilms = m_Scene.Add<CKPlayVideoCinematicBloc>();
    rFilms.m_aItems = {
        {m_rShop.m_rWorld.AddFilm("FILMS\\THEFT.MKV", MakeTheftFilm()),
         AddSubtitles({{k_Reader,
                        {u"Every evening, Pell struck\\nthe bell of our tower.",
                         u"Chaque soir, Pell sonnait\\nla cloche de la tour."},
                        3.2f},
                       {k_Reader,
                        {u"Then somebody came by\\nwith a very long hook.",
                         u"Puis quelqu'un est passé\\navec un très long crochet."},
                        2.6f},
                       {k_Reader, {u"And evening came no more.", u"Et le soir n'est plus venu."}, 9.0f}}),
         false},
        {m_rShop.m_rWorld.AddFilm("FILMS\\DEPART.MKV", MakeDepartureFilm()),
         AddSubtitles({{k_Reader,
                        {u"Three friends set out to find it,\\nthrough wind and rain.",
                         u"Trois amis sont partis le chercher,\\npar vent et par pluie."},
                        3.6f},
                       {k_Reader,
                        {u"One had a light, one had a sack,\\nand one an empty hand.",
                         u"L'un une lumière, l'autre un sac,\\net le dernier la main vide."},
                        9.0f}}),
         true}};
    rFilms.m_fFadeTime = 0.6f;
    rFilms.m_pFade = m_rLevel.New<CColorizedScreenFx>();
    m_rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(*rFilms.m_pFade);
    return rFilms;
}

void ShadowShow::Make()
{
    using enum CKPlayAnimCinematicBloc::Mode;
    constexpr f32 k_fUntilGrasp = figure::k_fGrasp * figure::k_fLiftSeconds;
    CKCinematicSceneData& rTeller =
        AddFigure(m_rTeller, {figure::MakeTelling(), figure::MakeLift(k_vLanternTop, false), figure::MakeHold(),
                              figure::MakeLift(k_vLanternTop, true), figure::MakeIdle()}); // by Clip
    auto& rCarry = AddLantern(rTeller);

    auto& rHouse = AddShot({3.1f, 3.2f, 4.2f}, {0, 1.5f, -4.2f}, 1.2f);
    auto& rWelcome = AddLine({u"Ah, guests! Then there'll be a show.\\nWhere is my lantern?",
                              u"Ah, du monde ! Alors, spectacle.\\nOù est ma lanterne ?"});
    auto &rTells = AddClip(rTeller, k_Tells, k_ToEnd), &rWaits = AddClip(rTeller, k_Stands, k_Loop);
    m_Scene.Begin({rHouse, rWelcome, rTells});
    m_Scene.Then(rTells, {rWaits});

    auto& rNear = AddShot({-2.8f, 2.0f, -2.2f}, {-0.05f, 1.65f, -4.15f}, 0.0f);
    auto &rTakes = AddClip(rTeller, k_Takes, k_ToEnd), &rHolds = AddClip(rTeller, k_Holds, k_Loop);
    auto& rGrasp = AddPause(k_fUntilGrasp);
    m_Scene.Then(rWelcome, {rNear, rTakes, rGrasp});
    m_Scene.Stop(rWelcome, {rHouse});
    m_Scene.Then(rGrasp, {rCarry});
    m_Scene.Then(rTakes, {rHolds});

    auto& rSky = AddShot({4.3f, 1.4f, -0.8f}, {1.5f, 4.7f, -7.4f}, 0.0f);
    auto& rStorm = AddStorm();
    auto& rThunder = m_Scene.Add<CKPlaySoundCinematicBloc>(&rTeller); // above him
    rThunder.m_i32Sound = 0;
    m_Scene.m_rScene.m_pSounds = m_rShop.m_Sounds.AddBang();
    auto& rLooks = AddPause(1.2f);
    m_Scene.Then(rTakes, {rLooks});
    m_Scene.Then(rLooks, {rSky, rStorm, rThunder});
    m_Scene.Stop(rLooks, {rNear});

    auto& rPoster = AddPoster();
    auto& rFilms = AddFilms();
    m_Scene.Then(rStorm, {rPoster});
    m_Scene.Then(rPoster, {rFilms});

    auto& rPutsBack = AddClip(rTeller, k_PutsBack, k_ToEnd);
    auto& rLetsGo = AddPause(figure::k_fLiftSeconds - k_fUntilGrasp);
    auto& rFarewell = AddLine({u"That is all that I have seen.\\nThe rest you know better.",
                               u"C'est tout ce que j'ai vu.\\nLe reste, vous le savez mieux."});
    auto& rBeats = AddClip(rTeller, k_Tells, k_ToEnd);
    m_Scene.Then(rFilms, {rNear, rPutsBack, rLetsGo});
    m_Scene.Stop(rFilms, {rSky});
    m_Scene.Stop(rLetsGo, {rCarry});
    m_Scene.Then(rPutsBack, {rFarewell, rBeats});
    m_Scene.Then(rBeats, {rWaits});
    m_Scene.End(rFarewell);

    BeginOn(m_rShop.m_Stage.Put(MakePlate(Rgb(0xE87038)), m_Middle.At(0, -0.3f)), m_Post.m_vPoint);
}
} // namespace

void AddShadowShow(Workshop& a_rShop, const Place& a_rMiddle, CAnimatedNode& a_rTeller, const Place& a_rPost)
{
    ShadowShow(a_rShop, a_rMiddle, a_rTeller, a_rPost).Make();
}
