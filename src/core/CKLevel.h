#pragma once

// The level that is played: its sectors, and which of them are in memory.

#include "core/CKBaseObject.h"

#include <mutex>

class CKLevel : public CKClass<CKLevel, CKUpdatableBase, 12, 5>
{
public:
    u8 IsFileOwned() const override { return 0; }

    // Held by the streaming thread while it reports a sector, and by the main thread while it uses what was reported.
    std::recursive_mutex m_AsyncFlags;
};
