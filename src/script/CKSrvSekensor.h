#pragma once

// Plays the speech sequences, one at a time.

#include "core/CKBaseObject.h"

class CKLocText;

class CKSrvSekensor : public CKClass<CKSrvSekensor, CKSrvBase, 1, 10>
{
public:
    // The line that is being spoken; null while nobody speaks.
    const CKLocText* GetCurrentLineText() const { return nullptr; }
    void SetSubtitlesEnabled(bool a_bEnabled) { m_bSubtitles = a_bEnabled; }

    bool m_bSubtitles = true;
};
