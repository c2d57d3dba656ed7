#include "game/manager/CKContestData.h"

#include "contests/CKHkVarnithGameBase.h"
#include "core/CKBodyIo.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKLocTextAccessor.h"
#include "script/cinematics/CKCinematicScene.h"

void CKContestData::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Reversed(m_aEventTriggerLists);
    a_rIo.Fields(m_aGameEventLists);
    a_rIo.Reversed(m_apEventAttemptTexts);
    a_rIo.Reversed(m_apEventNameTexts);
    a_rIo.Fields(m_aui32RecordCategoryTexts);
    a_rIo.Unused<std::array<u32, 3 * (5 + 4 + 6)>>(); // nobody reads them
    a_rIo.Fields(m_DefaultRecords, m_apEventRefsA);
    a_rIo.Reversed(m_apEventCinematics);
    a_rIo.Reversed(m_apEvents);
    a_rIo.Fields(m_afPointGoals, m_afDistanceGoals);
}
