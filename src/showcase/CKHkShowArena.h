#pragma once

// Of the twelve in an event's level, only those who take part are there. The event's own contest sees to that itself.

#include "engine/CKHkBase.h"

class CKHkShowArena : public CKClass<CKHkShowArena, CKHkBase, 2, 405>
{
public:
    void OnLevelStart() override { m_bCallsHeroes = true; }
    void OnLevelRestart() override { m_bCallsHeroes = true; }
    void Update(const CKTimer& a_rTimer) override;

private:
    bool m_bCallsHeroes = false; // with the next frame
};
