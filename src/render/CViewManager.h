#pragma once

// What the renderer draws into, how its cameras see, gamma, and the loading screen.

#include "core/CKMath.h"
#include "core/CKThread.h"
#include "platform/gfx/Raster.h"

#include <atomic>
#include <memory>

class CSGMovable;
struct CBlendFactors;
struct CKAppConfig;
namespace gfx
{
class Camera;
class Frame;
} // namespace gfx

struct CKRay
{
    CKVector3 m_vOrigin;
    CKVector3 m_vDirection;
};

class CViewManager
{
public:
    static constexpr f32 k_fNearPerFar = 0.001f; // of clip planes, unless the near one is given

    explicit CViewManager(CKAppConfig& a_rConfig);
    ~CViewManager();
    CViewManager(const CViewManager&) = delete;
    CViewManager& operator=(const CViewManager&) = delete;

    // After the window or the video mode has changed. 1, or a failure code: nothing is drawn until it succeeds.
    i32 RecreateRasters();

    // In degrees, across a 4:3 picture. Aspect-corrected, a wider picture shows more at its sides, otherwise less
    // above and below.
    void SetFieldOfView(f32 a_fDegrees, bool a_bForced, bool a_bAspectCorrected);
    void SetClipPlanes(f32 a_fFar, bool a_bDeriveNear, f32 a_fNear = 0.0f);
    void SetAspectRatio(f32 a_fAspect); // as chosen in the options; the picture itself has the screen's
    void SetClearColor(CKColour a_Color);
    void ResetClearColor(); // as the program is set up
    void ClearCamera(bool a_bDepthOnly);
    void ClearAndShow(CKColour a_Color); // while nothing else is drawn

    CKVector2 GetPictureSize() const; // in pixels; 0 while there is no picture
    const CKVector2& GetViewWindow() const;
    // From the top left of the picture, 0 to 1 or in pixels. False: there is no picture.
    bool ProjectToScreen(const CKVector3& a_vPoint, CKVector2& a_rvScreen, bool a_bPixels) const;
    CKRay ScreenPointToRay(const CKVector2& a_vPixels) const; // from the near to the far plane

    bool SetGamma(f32 a_fGamma); // 0 to 2; 1 leaves the picture as it is

    // Keeps the window alive while the main thread is busy with a level; the main thread can't draw until the stop.
    enum LoadingMode : u8
    {
        k_BlackPicture,
        k_LastPicture,
    };
    void StartLoadingThread(LoadingMode a_eMode);
    void StopLoadingThread();

    gfx::Ref<gfx::Raster> m_pCameraRaster; // the cameras share them; null while there is nothing to draw into
    gfx::Ref<gfx::Raster> m_pDepthRaster;
    const std::unique_ptr<gfx::Camera> m_pMainCamera;
    const std::unique_ptr<gfx::Camera> m_p2dCamera;
    const std::unique_ptr<gfx::Camera> m_pBackgroundCamera; // stands where the main camera stands
    CSGMovable* m_pCameraNode = nullptr;                    // moves the main camera

    f32 m_fFieldOfView = 70.0f;
    f32 m_fFarClip = 100.0f;
    CKColour m_ClearColor;
    f32 m_fGamma = 1.0f;
    bool m_bDisplayGamma = false; // of the whole display; never here
    bool m_bDeviceGamma = false;  // of the game's own picture

    f32 m_fAspect = 0.75f;                // the picture's height / width
    f32 m_fScreenAspect = 4.0f / 3.0f;    // width / height
    f32 m_fReferenceAspect = 4.0f / 3.0f; // of the screen that flat things are laid out for
    f32 m_fAspectFactor = 1.0f;           // stretches flat things sideways
    f32 m_fAspectScale = 1.0f;            // and upwards

private:
    i32 CreateRasters();
    void RunLoadingScreen();

    CKAppConfig& m_rConfig;
    std::unique_ptr<gfx::Frame> m_p2dFrame;
    CKThreadJob m_LoadingJob;
    std::atomic<bool> m_bLoadingRun = false;
    LoadingMode m_eLoadingMode = k_BlackPicture;
};

// Colours fade from the corners of the picture towards this point.
struct CScreenQuadCentre
{
    CKVector2 m_vPosition; // in pixels
    CKColour m_Color;
};

// Covers the whole picture of the camera that is drawing.
void DrawScreenQuad(const CBlendFactors& a_rBlend, CKColour a_Color, gfx::Raster* a_pTexture = nullptr,
                    const CScreenQuadCentre* a_pCentre = nullptr);
