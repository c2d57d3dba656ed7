#pragma once

// Says something to whoever comes near. Its node is the mouth, which moves with what is heard of its speaker.

#include "engine/CKHkBase.h"

#include <vector>

class CKGameModule;
class CKLocSpeaker;
class CKSekens;

class CKHkShowTalker : public CKClass<CKHkShowTalker, CKHkBase, 2, 372>
{
public:
    // What he says as long as something isn't done.
    struct Advice
    {
        void TransferBody(CKBodyIo& a_rIo);

        CKGameModule* m_pTask = nullptr;
        CKSekens* m_pSekens = nullptr;
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void Deactivate() override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOn: m_pNews count
    void OnLevelStart() override;
    void OnLevelRestart() override { OnLevelStart(); }
    void Update(const CKTimer& a_rTimer) override;

    CKLocSpeaker* m_pSpeaker = nullptr;
    CKSekens* m_pSekens = nullptr; // null: he only answers others
    CKSekens* m_pNews = nullptr;   // instead of them, until the level ends
    std::vector<Advice> m_aAdvice; // the first one that still holds comes before all that
    f32 m_fRadius = 7.0f;

private:
    void CallWhoeverIsNear();
    CKSekens* ChooseWords() const;
    f32 GetOpening() const; // of the mouth: 0 to 1
    void ShowWhoSpeaks() const;

    f32 m_fOpening = 0.0f;
    bool m_bHasNews = false;
    f32 m_fQuiet = 0.0f;         // seconds left, until whoever has come sees him
    CKSekens* m_pSaid = nullptr; // last
};
