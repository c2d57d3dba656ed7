#pragma once

// Somebody speaks before a film that stands behind the page. The film waits for him at the right picture.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKSekensLauncherCpnt;

class CKQ4MenuOptionInGame : public CKClass<CKQ4MenuOptionInGame, CKMenuInterfaceBase, 12, 433>
{
public:
    enum Bound : u8
    {
        k_Line, // what he says
        k_BoundCount
    };

    CKQ4MenuOptionInGame();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;

    CKSekensLauncherCpnt* m_pSpeech = nullptr; // the first sequence

private:
    enum class Step : u8
    {
        WaitsForPicture,
        Holds,
        Speaks,
    };

    void FollowFilm();
    void Speak() const;

    Step m_eStep = Step::WaitsForPicture;
    f32 m_fHoldTime = 0.0f; // seconds until he speaks
};
