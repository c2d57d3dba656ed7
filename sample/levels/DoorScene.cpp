#include "sample/levels/DoorScene.h"

#include "authoring/Scripts.h"
#include "mechanisms/CKHkDoor.h"
#include "sample/levels/ActedScene.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKStartEventCinematicBloc.h"

namespace
{
class DoorScene : ActedScene
{
public:
    explicit DoorScene(Workshop& a_rShop) : ActedScene(a_rShop) {}

    CKCinematicScene& Make(CKHkDoor& a_rDoor, const Place& a_rDoorway, const CKVector2& a_vEye)
    {
        constexpr f32 k_fTurns = 0.9f, k_fWatches = 2.2f, k_fEye = 2.6f, k_fMiddle = 1.2f;
        const Place door = Drop(a_rDoorway);
        auto& rView = AddView(AddCamera(door.At(a_vEye.x, a_vEye.y), k_fEye, door, k_fMiddle), k_fTurns);
        auto& rOpens = m_Scene.Add<CKStartEventCinematicBloc>();
        auto &rTurns = AddPause(k_fTurns), &rWatches = AddPause(k_fWatches);
        m_Scene.Begin({rView, rTurns});
        m_Scene.Then(rTurns, {rOpens, rWatches});
        m_Scene.End(rWatches);

        Scripts scripts(m_rLevel);
        scripts.AddTrigger(scripts.AddDomain())
            .When(rOpens.m_Events)
            .When(m_Scene.m_rScene.m_EndEvents)
            .Send(a_rDoor, CKHkDoor::k_MsgOpen);
        return m_Scene.m_rScene;
    }
};
} // namespace

CKCinematicScene& AddDoorScene(Workshop& a_rShop, CKHkDoor& a_rDoor, const Place& a_rDoorway, const CKVector2& a_vEye)
{
    return DoorScene(a_rShop).Make(a_rDoor, a_rDoorway, a_vEye);
}
