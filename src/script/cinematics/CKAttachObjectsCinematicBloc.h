#pragma once

// Hangs a thing onto the actor, or onto another thing, and brings it home when it is stopped: a lantern into a hand.

#include "core/CKMath.h"
#include "script/cinematics/CKCinematicBlocBase.h"

class CSGBranch;
class CSGHotSpot;
class CSGLeaf;

class CKAttachObjectsCinematicBloc : public CKClass<CKAttachObjectsCinematicBloc, CKCinematicBlocBase, 8, 9>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;

    CSGLeaf* m_pNode = nullptr;
    CSGBranch* m_pTarget = nullptr; // without an actor
    // Where it goes there: to the hot spot, to a bone, or to a place on the node itself.
    bool m_bToHotSpot = false;
    CSGHotSpot* m_pHotSpot = nullptr;
    bool m_bToBone = false;
    u32 m_ui32Bone = 0;
    CKMatrix m_BonePlace;
    CKVector3 m_vPosition;
    // For a node that hangs nowhere when it is taken. All others go back to where they were.
    CSGBranch* m_pHomeParent = nullptr;
    CKVector3 m_vHomePosition;
    bool m_bRestoresPlace = false; // exactly; else it stays where it is, and only follows its parent again

protected:
    void OnStart() override;
    void OnUpdate(const CKTimer& a_rTimer) override;
    void OnEnd(End a_eEnd) override;

private:
    struct Home
    {
        CSGBranch* m_pParent = nullptr;
        u8 m_ui8Bone = 0;
        CKMatrix m_Place;
    };

    CSGBranch* FindHolder() const; // null: it can't go there
    void Attach(CSGBranch& a_rHolder);
    void BringHome();
    template <class Condition>
    CKAttachObjectsCinematicBloc* FindOther(Condition a_Condition) const;

    CSGBranch* m_pHolder = nullptr; // while the step has the node
    Home m_Home;
    CKAttachObjectsCinematicBloc* m_pTakenFrom = nullptr; // a step that had it, and would bring it home
};
