#pragma once

// Fires events, so that scripts do what scenes can't.

#include "events/CKEventList.h"
#include "script/cinematics/CKCinematicBlocBase.h"

class CKStartEventCinematicBloc : public CKClass<CKStartEventCinematicBloc, CKCinematicBlocBase, 8, 25>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    CKEventList m_Events;

protected:
    void OnUpdate(const CKTimer& a_rTimer) override;
};
