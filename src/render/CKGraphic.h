#pragma once

// The manager of everything that is seen: starts the graphics device, owns the renderer and the resources that levels
// share, and offers the display's settings.

#include "core/CKBaseObject.h"

#include <memory>
#include <span>

class CAnimationManager;
class CRasterManager;
class CRenderer;
class CShaderManager;
namespace gfx
{
struct VideoMode;
}

class CKGraphic : public CKClass<CKGraphic, CKManagerBase, 0, 2>
{
public:
    static constexpr i32 k_i32DeviceFailed = 0x10002;
    static constexpr i32 k_i32WidestTooSmall = 600; // of video modes

    CKGraphic();
    ~CKGraphic() override;

    i32 Init(CKAppConfig& a_rConfig) override; // 1 or k_i32DeviceFailed
    void Shutdown() override;
    void CreateRenderer(CKAppConfig& a_rConfig);
    void RestartRenderer();       // a level has started
    i32 RecreateRasters();        // the window has another size
    void PurgeRendererCaches() {} // a level has gone; nothing is cached beyond its resources

    void Update(const CKTimer& a_rTimer) override; // draws and shows a picture

    // The number of the picture that is being made: never 0 nor 0xFFFF. A scene node that was drawn remembers it.
    static u16 GetFrameStamp() { return s_ui16FrameStamp; }
    static void AdvanceFrameStamp();

    void OnLevelStop() override;
    void Freeze() override;
    void Unfreeze() override;
    void OnSectorLoadedEarly(u32 a_ui32Sector) override;
    void OnLanguageLoaded(u32 a_ui32Value, u32 a_ui32Unused) override;
    void OnLanguageUnloading() override;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    // The well-known objects of the graphics room: the camera's node (11, 5) and the renderer's managers.
    bool FindObject(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index, CKRegisteredBase*& a_rpObject) override;

    // Full-screen modes by index. In a window there is no current one, and none can be set.
    bool IsFullScreen() const;
    i32 GetLastVideoModeIndex() const;    // behind the last mode
    i32 GetCurrentVideoModeIndex() const; // -1 in a window
    void GetVideoModeInfo(i32 a_i32Index, i32& a_ri32Width, i32& a_ri32Height, i32& a_ri32Depth) const;
    bool SetVideoMode(i32 a_i32Index);

    // How far the picture is shifted on a television. A desktop's screen can't do that.
    bool SetScreenSize(i32 a_i32X, i32 a_i32Y) { return false; }
    void GetScreenSize(i32& a_ri32X, i32& a_ri32Y) const { a_ri32X = a_ri32Y = 0; }

    bool SetAntiAliasing(bool a_bEnabled, u32 a_ui32Level);
    u32 GetAntiAliasingLevelCount() const; // level 0, none, is one of them

    // The mode that suits the wish best: the same, else the widest smaller one of the same shape, else the widest
    // smaller one. Answers the first mode, the desktop's, when there is none.
    static u32 FindVideoMode(std::span<const gfx::VideoMode> a_aModes, const gfx::VideoMode& a_rWish);

    enum Cap : u32
    {
        k_LinearFilter = 1 << 0,
        k_MipMaps = 1 << 1,
        k_LinearMipMaps = 1 << 2,
        k_AnySizeTextures = 1 << 4,
        k_ScaledCopy = 1 << 9, // from the picture into a texture
    };
    u32 m_ui32Caps = 0; // Cap

    CRenderer* const m_pRenderer;
    const std::unique_ptr<CRasterManager> m_pRasterManager;
    CAnimationManager* const m_pAnimationManager;
    CShaderManager* m_pShaderManager = nullptr; // from Init to Shutdown

private:
    void ProbeCapabilities();
    void ChooseVideoMode(CKAppConfig& a_rConfig);
    void StoreScreenSize(CKAppConfig& a_rConfig) const;

    static inline u16 s_ui16FrameStamp = 1;
};
