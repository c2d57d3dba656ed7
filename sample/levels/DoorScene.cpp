#include "sample/levels/DoorScene.h"

#include "authoring/Scripts.h"
#include "camera/CKCameraTrackBase.h"
#include "mechanisms/CKHkDoor.h"
#include "sample/levels/ActedScene.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKStartEventCinematicBloc.h"
#include "script/cinematics/CKTeleportCinematicBloc.h"

namespace
{
class OpeningScene : ActedScene
{
public:
    explicit OpeningScene(Workshop& a_rShop) : ActedScene(a_rShop) {}

    CKCinematicScene& Make(const Glance& a_rGlance)
    {
        auto& rWatches = AddPause(k_fTurns + a_rGlance.m_fSeconds);
        CKCameraTrackBase& rCamera = AddCameraOf(a_rGlance);
        rCamera.m_ui32Flags = CKCameraTrackBase::k_LeadsOn; // who comes there stays in sight
        m_Scene.Begin({AddView(rCamera, k_fTurns), rWatches});
        m_Scene.End(rWatches);
        return m_Scene.m_rScene;
    }
    CKCinematicScene& Make(CKBaseObject& a_rWhat, u16 a_ui16MessageToOpen, const Glance& a_rGlance)
    {
        constexpr f32 k_fAfterCut = 0.5f; // one sees first what it is
        auto& rView = AddView(AddCameraOf(a_rGlance), a_rGlance.m_bCuts ? 0.0f : k_fTurns);
        if (a_rGlance.m_bCuts)
            m_Scene.m_rScene.m_fCameraBlendTime = 0.0f;
        auto& rOpens = m_Scene.Add<CKStartEventCinematicBloc>();
        auto &rTurns = AddPause(a_rGlance.m_bCuts ? k_fAfterCut : k_fTurns), &rWatches = AddPause(a_rGlance.m_fSeconds);
        m_Scene.Begin({rView, rTurns});
        m_Scene.Then(rTurns, {rOpens, rWatches});
        Node* pLast = &rWatches;
        if (a_rGlance.m_Team)
        {
            constexpr CKVector2 k_avSpots[] = {{0, 0}, {1.1f, -0.5f}, {-0.9f, -0.7f}};
            pLast = &AddPause(0.1f);
            m_Scene.Then(rWatches, {*pLast});
            for (u32 i = 0; i < std::size(k_avSpots); ++i)
                m_Scene.Then(rWatches,
                             {AddLeap(AddHero(i), Drop(a_rGlance.m_Team->At(k_avSpots[i].x, k_avSpots[i].y)))});
        }
        m_Scene.End(*pLast);

        Scripts scripts(m_rLevel);
        scripts.AddTrigger(scripts.AddDomain())
            .When(rOpens.m_Events)
            .When(m_Scene.m_rScene.m_EndEvents)
            .Send(a_rWhat, a_ui16MessageToOpen);
        return m_Scene.m_rScene;
    }

private:
    static constexpr f32 k_fTurns = 0.9f;

    CKCameraTrackBase& AddCameraOf(const Glance& a_rGlance)
    {
        return AddCamera(a_rGlance.m_Eye, a_rGlance.m_fEyeHeight, a_rGlance.m_Target, a_rGlance.m_fTargetHeight);
    }
};
} // namespace

CKCinematicScene& AddGlance(Workshop& a_rShop, const Glance& a_rGlance)
{
    return OpeningScene(a_rShop).Make(a_rGlance);
}

CKCinematicScene& AddOpeningScene(Workshop& a_rShop, CKBaseObject& a_rWhat, u16 a_ui16MessageToOpen,
                                  const Glance& a_rGlance)
{
    return OpeningScene(a_rShop).Make(a_rWhat, a_ui16MessageToOpen, a_rGlance);
}

CKCinematicScene& AddDoorScene(Workshop& a_rShop, CKHkDoor& a_rDoor, const Place& a_rDoorway, const CKVector2& a_vEye,
                               bool a_bCuts)
{
    const Place door = a_rShop.m_Stage.m_Land.Drop(a_rDoorway);
    return AddOpeningScene(a_rShop, a_rDoor, CKHkDoor::k_MsgOpen,
                           {.m_Eye = door.At(a_vEye.x, a_vEye.y), .m_Target = door, .m_bCuts = a_bCuts});
}
