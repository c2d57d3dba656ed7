#pragma once

// What scenes take from the game while they play: their actors, the players' control, the heroes' safety, the view and
// the ear. Others may want the same thing: it comes back when nobody wants it any more.

#include "core/CKTypes.h"

#include <vector>

class CKBaseObject;
class CKCinematicScene;
class CKHkBase;

class CKSceneClaims
{
public:
    void Take(CKCinematicScene& a_rScene);
    void GiveBack(CKCinematicScene& a_rScene); // once for each time that it has taken
    bool IsHeldBy(const CKCinematicScene& a_rScene, const CKBaseObject& a_rObject) const;
    static bool HasView(); // a scene leads it: whom it looks at, too
    void SetHeldBy(CKCinematicScene& a_rScene, CKHkBase& a_rActor, bool a_bHeld); // in the middle of it

private:
    static void HoldActors(CKCinematicScene& a_rScene);
    static void ReleaseActors(CKCinematicScene& a_rScene);
    static void LockHeroes(CKCinematicScene& a_rScene);
    static void UnlockHeroes(CKCinematicScene& a_rScene);
    static void ReturnView(CKCinematicScene& a_rScene);

    std::vector<const CKCinematicScene*> m_apScenes;
    bool m_bEarMoved = false;
};
