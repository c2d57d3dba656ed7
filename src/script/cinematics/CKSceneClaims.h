#pragma once

// What scenes take from the game while they play: their actors, the players' control, the heroes' safety, the view and
// the ear. Several scenes may want the same thing. The first one takes it, and it comes back with the last one's end.

#include "core/CKTypes.h"

#include <vector>

class CKBaseObject;
class CKCinematicScene;
class CKHkBase;
class CKSectorObjectBase;

class CKSceneClaims
{
public:
    void Take(CKCinematicScene& a_rScene);
    void GiveBack(CKCinematicScene& a_rScene); // once for each time that it has taken
    bool IsHeldBy(const CKCinematicScene& a_rScene, const CKBaseObject& a_rObject) const;
    void SetHeldBy(const CKCinematicScene& a_rScene, CKHkBase& a_rActor, bool a_bHeld); // in the middle of it

private:
    struct Hold
    {
        CKSectorObjectBase* m_pObject = nullptr;
        const CKCinematicScene* m_pScene = nullptr;
    };

    void HoldActors(CKCinematicScene& a_rScene);
    void HoldObject(CKSectorObjectBase& a_rObject, const CKCinematicScene& a_rScene);
    void ReleaseActors(CKCinematicScene& a_rScene);
    void ReleaseHolds(const CKCinematicScene& a_rScene, const CKSectorObjectBase* a_pObject); // null: all of them
    void LockHeroes(const CKCinematicScene& a_rScene);
    void UnlockHeroes(const CKCinematicScene& a_rScene);
    static void ReturnView(const CKCinematicScene& a_rScene);
    bool IsHeld(const CKSectorObjectBase& a_rObject) const;
    bool AreHeroesSafe() const;

    std::vector<const CKCinematicScene*> m_apScenes;
    std::vector<Hold> m_aHolds;
    u32 m_ui32InvulnerableBefore = 0; // heroes
    bool m_bEarMoved = false;
};
