#pragma once

// Plays an interface while somebody speaks. The movie may say when it is ready for the voice, and when it has closed.

#include "script/cinematics/CKCinematicBlocBase.h"

class CKFlashMessageIn;
class CKFlashMessageOut;
class CKFlashUI;
class CKSekens;

class CKFlashUICinematicBloc : public CKClass<CKFlashUICinematicBloc, CKCinematicBlocBase, 8, 35>
{
public:
    enum InterfaceFlag : u32 // in m_ui32Flags
    {
        k_TakesMenuControls = 1 << 8,    // the menus' actions work meanwhile, or else they don't
        k_HiddenLikeSubtitles = 1 << 11, // when the player doesn't want any
    };
    enum class Stage : u8
    {
        Opens,
        Speaks,
        Closes,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    void Stop() override; // the movie closes first
    void Pause() override;
    void Resume() override;
    void OnSceneEnd() override;

    CKSekens* m_pSekens = nullptr;
    CKFlashUI* m_pInterface = nullptr; // with this step among its listeners
    // What they tell each other, if anything.
    CKFlashMessageOut* m_pOpen = nullptr;
    CKFlashMessageIn* m_pReady = nullptr;
    CKFlashMessageOut* m_pClose = nullptr;
    CKFlashMessageIn* m_pClosed = nullptr;

protected:
    void OnStart() override;
    void OnUpdate(const CKTimer& a_rTimer) override;
    void OnEnd(End a_eEnd) override;

private:
    void Speak();
    void Close();
    void StopSpeaking();
    bool IsAwaited(const CKFlashMessageIn* a_pMessage) const; // it may still come
    void ShowInterface();
    const CKFlashUICinematicBloc* FindOther(const CKFlashUI* a_pInterface) const; // null: with whatever interface

    Stage m_eStage = Stage::Opens;
    bool m_bPlaysOn = false; // the interface, after this step
    bool m_bMenuControlsBefore = false;
};
