#pragma once

// How game and movie talk to each other.

#include "ui/movie/CKFlashObjectBase.h"

#include <vector>

class CKFlashEventBase;

class CKFlashMessageBase : public CKClass<CKFlashMessageBase, CKFlashObjectBase, 13, 32>
{
};

// A button of the movie, which the game presses.
class CKFlashMessageOut : public CKClass<CKFlashMessageOut, CKFlashMessageBase, 13, 34>
{
public:
    void Send() const;
};

// What the movie calls. The listeners of its interface get a message with this object, then the reactions follow.
class CKFlashMessageIn : public CKClass<CKFlashMessageIn, CKFlashMessageBase, 13, 33>
{
public:
    static constexpr u16 k_ui16Message = 0x2300;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    std::vector<CKFlashEventBase*> m_apReactions;
};
