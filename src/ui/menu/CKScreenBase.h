#pragma once

// What the interface shows as a whole: a page, a display, a question.

#include "core/CKBaseObject.h"

class CKFlashUI;

class CKScreenBase : public CKClass<CKScreenBase, CKBaseObject, 12, 460>
{
public:
    virtual void Open() {}
    virtual void Suspend(bool a_bStopVideo) {}
    virtual void Resume() {}
    virtual void Close() {}
    virtual CKFlashUI* GetFlashUI() const = 0;
    virtual void SetActive(bool a_bActive) = 0;
};
