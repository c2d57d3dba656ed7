#pragma once

// What an event is about, before it begins or during its pause.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKVideoPlayerBase;

class CKQ4MenuExplanation : public CKClass<CKQ4MenuExplanation, CKMenuInterfaceBase, 12, 426>
{
public:
    enum Button : u8
    {
        k_GoOn,
    };
    enum Bound : u8
    {
        k_Title,
        k_Description,
        k_Attempt,
        k_BoundCount
    };

    CKQ4MenuExplanation();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

    std::array<CKVideoPlayerBase*, 9> m_apFilms = {}; // one an event

private:
    void WriteTexts() const;
    CKVideoPlayerBase* GetFilm() const;

    bool m_bTextsMissing = false; // until the first frame
};
