#pragma once

// Runs some of the scene's steps as one. It ends when the last of them is reached, and ends the others with it.

#include "script/cinematics/CKCinematicBlocBase.h"

#include <vector>

class CKGroupBlocCinematicBloc : public CKClass<CKGroupBlocCinematicBloc, CKCinematicBlocBase, 8, 7>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override { m_apMembers.clear(); }

    std::vector<CKCinematicNodeBase*> m_apMembers;
    CKCinematicNodeBase* m_pFirst = nullptr;
    CKCinematicNodeBase* m_pLast = nullptr; // with links, it leads out of the group, which goes on until it is stopped

protected:
    void OnStart() override;
    void OnUpdate(const CKTimer& a_rTimer) override;
    void OnEnd(End a_eEnd) override;

private:
    bool IsAtEnd() const;
    void EndMember(CKCinematicNodeBase& a_rMember, End a_eEnd); // its links don't fire
};
