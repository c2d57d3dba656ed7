#pragma once

// What can happen when a movie calls.

#include "events/CKEventList.h"
#include "ui/movie/CKFlashObjectBase.h"

class CKFlashEventBase : public CKClass<CKFlashEventBase, CKBaseObject, 13, 35>
{
public:
    virtual void Fire() = 0;
};

class CKFlashPlaySoundEvent : public CKClass<CKFlashPlaySoundEvent, CKFlashEventBase, 12, 185>
{
public:
    static constexpr i32 k_i32NoSound = -1;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void Fire() override;

    CKFlashObjectBase* m_pElement = nullptr; // its interface has the sounds
    i32 m_i32Sound = k_i32NoSound;
};

class CKFlashStartEventEvent : public CKClass<CKFlashStartEventEvent, CKFlashEventBase, 12, 183>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void Fire() override { m_Events.Send(this); }

    CKFlashObjectBase* m_pElement = nullptr;
    CKEventList m_Events;
};
