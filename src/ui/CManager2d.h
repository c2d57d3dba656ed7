#pragma once

// Everything flat in front of the scene: texts, pictures, menus and the message box.

#include "render/CManager2dBase.h"
#include "ui/CEvent2d.h"
#include "ui/menu/CFlashMessageBox2d.h"

#include <array>
#include <memory>
#include <string>

class CMenuManager;
class CScene2d;
namespace gfx
{
class Font;
class TextureDictionary;
} // namespace gfx

class CManager2d : public CKClass<CManager2d, CManager2dBase, 13, 16>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;
    static constexpr u32 k_ui32FontCount = 10;
    static constexpr f32 k_fStageAspect = 4.0f / 3.0f; // of the picture that flat things are made for

    CManager2d();
    ~CManager2d() override;
    void Init() override;
    void Shutdown() override;
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override; // fonts from the level's texts, scenes from the level
    void AfterLoad(CKLoadContext a_eContext) override;
    bool FindObject(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index, CKRegisteredBase*& a_rpObject) override;

    void OnLevelStop() override;
    void OnLanguageLoaded(u32 a_ui32Value, u32 a_ui32Unused) override;
    void OnLanguageUnloading() override;
    void OnTextsChanged() override { NotifyEvent(CEvent2d::k_TextsChanged, false); }
    void RequestRender(gfx::Camera& a_rCamera) override;
    void RenderPending() override;
    void UpdateMenus(const CKTimer& a_rTimer) override;
    CKMessageBoxBase* GetMessageBox() const override { return m_pMessageBox; }

    bool IsActive() override;
    void Update(const CKTimer& a_rTimer) override;
    void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) override;
    void Draw(const CKTimer& a_rTimer) override;

    void NotifyEvent(CEvent2d::Kind a_eKind, bool a_bImmediately); // otherwise once with the next picture
    void NotifyNow(CEvent2d& a_rEvent);

    // Null while the language changes, so nobody keeps it.
    const gfx::Font* GetFont(i32 a_i32Index) const;
    const std::string& GetFontName(i32 a_i32Index) const; // empty without one
    void SetFont(u32 a_ui32Index, std::string a_sName, std::unique_ptr<gfx::Font> a_pFont);

    f32 m_fAspect = 4.0f / 3.0f;     // width / height of the picture, as it is laid out
    CScene2d* m_pSceneA = nullptr;   // behind films: fades, bars, effects
    CScene2d* m_pSceneB = nullptr;   // widgets of the screens and displays, in front of the movies
    CScene2d* m_pSceneC = nullptr;   // behind the movies
    CScene2d* m_pSceneD = nullptr;   // in front of everything: subtitles
    CFlashMessageBox2d m_StandInBox; // until the menus bring theirs
    CFlashMessageBox2d* m_pMessageBox = &m_StandInBox;
    CMenuManager* m_pMenuManager = nullptr;
    std::unique_ptr<gfx::TextureDictionary> m_pLetters; // the fonts' textures

private:
    struct Font
    {
        std::string m_sName;
        std::unique_ptr<gfx::Font> m_pFont;
    };

    void ReleaseFonts();
    void TransferFonts(CKBodyIo& a_rIo);
    void ReadFonts(CKBodyIo& a_rIo);
    void WriteFonts(CKBodyIo& a_rIo);

    std::array<Font, k_ui32FontCount> m_aFonts;
    u32 m_ui32PendingEvents = 0; // by kind
};
