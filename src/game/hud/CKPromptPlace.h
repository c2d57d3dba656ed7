#pragma once

#include "core/CKMath.h"

#include <optional>

// Where somebody reads what he can do, if not on his own side of the picture.
struct CKPromptPlace
{
    CKVector2 m_vMiddle;                // 0 to 1, from the top left
    std::optional<CKColour> m_Tag = {}; // then it is as broad as its words, which are large
};
