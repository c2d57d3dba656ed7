#pragma once

// Decides who speaks. One sequence is current, another may wait for it to end, and a third speaks in the background
// when nobody else does.

#include "audio/CKSrvSekensorBase.h"
#include "audio/CKStreamWave.h"

#include <vector>

class CKSekens;

class CKSrvSekensor : public CKClass<CKSrvSekensor, CKSrvSekensorBase, 1, 10>
{
public:
    enum Message : u16
    {
        k_MessageStop = 0x0F08, // everybody
        k_MessageStopAfterLine = 0x0F09,
    };

    i32 Init() override;
    void Shutdown() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Unload() override;
    void Notify(u32 a_ui32Kind) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnLevelStop() override { StopAll(); }
    void Freeze() override;
    void Unfreeze() override { UpdateSubtitles(); }
    void Update(const CKTimer& a_rTimer) override;
    void OnLanguageLoaded(u32 a_ui32Value, u32 a_ui32Unused) override;

    // It speaks at once, after somebody who may not be interrupted, or not at all (false).
    bool RequestPlay(CKSekens* a_pSekens);
    // False: it neither speaks nor waits to.
    bool Stop(CKSekens* a_pSekens);
    bool StopAtEndOfLine(CKSekens* a_pSekens); // at once if it may be interrupted
    void StopAll();                            // and nobody follows

    void AddSekens(CKSekens* a_pSekens) { m_apSekens.push_back(a_pSekens); }
    CKSekens* GetSekens(u32 a_ui32Index) const; // null past the end
    u32 GetSekensCount() const { return static_cast<u32>(m_apSekens.size()); }
    CKSekens* GetCurrent() const { return m_pCurrent; }
    CKSekens* GetQueued() const { return m_pQueued; }
    CKSekens* GetSpeaking() const; // the current one, or the one in the background
    const CKLocText* GetCurrentLineText() const override;
    bool IsCurrentMarked() const;
    f32 GetTableValue(u32 a_ui32Index) const; // seconds; 0 past the end

    bool HasSubtitles() const { return m_bSubtitles; }
    void SetSubtitlesEnabled(bool a_bEnabled) override;

    CKStreamWave m_Wave; // what is said in the level, in the current language

    // Of the game file:
    std::vector<f32> m_afTimes; // that sequences choose from
    f32 m_fPatience = 0.0f;     // how long one that may be interrupted waits for its turn
    f32 m_fLongPatience = 0.0f; // and the others

private:
    static constexpr f32 k_fLongSilence = 9999.99f;

    bool MayPlay(const CKSekens& a_rSekens) const;
    void PlayNow(CKSekens& a_rSekens);
    bool Queue(CKSekens& a_rSekens);
    void ForgetQueued();
    void StopBackground(); // it stays the one in the background
    void DropLateQueued();
    void UpdateSubtitles();

    std::vector<CKSekens*> m_apSekens;
    CKSekens* m_pCurrent = nullptr;
    CKSekens* m_pQueued = nullptr;
    CKSekens* m_pBackground = nullptr;
    bool m_bBackgroundStarted = false;
    bool m_bStopAfterLine = false;
    bool m_bSubtitles = true;
    f32 m_fQueueTime = 0.0f;         // when the queued one came
    f32 m_fSilence = k_fLongSilence; // seconds since somebody spoke
};
