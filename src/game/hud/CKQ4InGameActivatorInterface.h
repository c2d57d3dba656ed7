#pragma once

// Puts particles on elements of its movie.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4InGameActivatorInterface : public CKClass<CKQ4InGameActivatorInterface, CKMenuInterfaceBase, 12, 256>
{
public:
    CKQ4InGameActivatorInterface()
        : CKClass({.m_ui32OutMessages = 16, .m_ui32InMessages = 7, .m_aui32Markers = {12, 12, 12, 12}})
    {
    }
    bool IsSelfOpened() const override { return true; }
};
