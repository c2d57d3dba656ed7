#include "ui/widgets/CBillboardPart2d.h"

#include "core/CKClass.h"
#include "core/CKFileManager.h"
#include "core/CKThread.h"
#include "engine/CKGameLoop.h"
#include "platform/gfx/Image.h"
#include "render/TextureIo.h"
#include "ui/CManager2d.h"

#include <cstdio>
#include <strings.h>

namespace
{
constexpr u32 k_ui32BrushChunk = 0x1A2;

// The one picture that is being read.
struct CPictureLoadJob
{
    void Run()
    {
        const gfx::Ref<gfx::Texture> pTexture = std::move(m_pTexture);
        const std::filesystem::path path = Pages().m_pFileManager->ResolvePath(m_sName + ".PNG");
        const std::optional<gfx::Image> image = path.empty() ? std::nullopt : gfx::ReadPngFile(path);
        if (!image)
        {
            std::fprintf(stderr, "the picture %s.PNG is missing or can't be read\n", m_sName.c_str());
            return;
        }
        pTexture->SetRaster(gfx::Raster::Create(*image, true));
        pTexture->SetName(m_sName);
    }

    std::string m_sName;
    gfx::Ref<gfx::Texture> m_pTexture;
    CKThreadJob m_Thread;
};

CPictureLoadJob& GetPictureLoadJob()
{
    static CPictureLoadJob s_Job;
    return s_Job;
}
} // namespace

void CBillboardPart2d::Release()
{
    m_Brush = {};
    m_Color = m_OutlineColor = {255, 255, 255, 255};
    m_vSize = {};
    m_bWidthOfScreen = m_bOutline = false;
    m_eDrawMode = CDrawMode::Blended;
}

void CBillboardPart2d::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Chunk(k_ui32BrushChunk, [](CKBodyIo&) {});
    a_rIo.Fields(m_Brush.m_pTexture, m_Color, m_OutlineColor, m_vSize, m_bWidthOfScreen, m_bOutline);
    a_rIo.Reversed(m_Brush.m_aUvs); // files begin at the lower left corner
    a_rIo.Fields(m_eDrawMode);
    if (a_rIo.IsReading())
        m_Brush.SetColour(m_Color);
}

void CBillboardPart2d::SetColor(CKColour a_Color)
{
    m_Color = a_Color;
    m_Brush.SetColour(a_Color);
}

void CBillboardPart2d::ScaleSize(const CKVector2& a_vFactor)
{
    m_vSize = {m_vSize.x * a_vFactor.x, m_vSize.y * a_vFactor.y};
}

bool CBillboardPart2d::LoadPicture(const std::string& a_sName, bool a_bWait)
{
    CPictureLoadJob& rJob = GetPictureLoadJob();
    gfx::Texture* pTexture = GetTexture();
    if (!IsPictureLoaderIdle() || !pTexture)
        return false;
    if (strncasecmp(pTexture->GetName(), a_sName.c_str(), gfx::Texture::k_ui32NameSize - 1) == 0)
        return true;
    rJob.m_sName = a_sName;
    rJob.m_pTexture = pTexture;
    rJob.m_Thread.run = [&rJob] { rJob.Run(); };
    if (!StartThread(rJob.m_Thread))
        return false;
    while (a_bWait && rJob.m_Thread.IsRunning() && Pages().m_pGameLoop->RunBlockedFrame())
        ;
    return true;
}

bool CBillboardPart2d::IsPictureLoaderIdle()
{
    return !GetPictureLoadJob().m_Thread.IsRunning();
}

CRect2d CBillboardPart2d::GetRect(const CWidget2dBase& a_rPlace) const
{
    const f32 width = m_bWidthOfScreen ? m_vSize.x : m_vSize.x / Pages().m_pManager2d->m_fAspect;
    return AlignRect(a_rPlace.m_vPosition, {width, m_vSize.y}, a_rPlace.m_eHAlign, a_rPlace.m_eVAlign);
}

void CBillboardPart2d::Draw(const CWidget2dBase& a_rPlace) const
{
    const f32 aspect = Pages().m_pManager2d->m_fAspect;
    const CKVector2 vSize = {(m_bWidthOfScreen ? aspect * m_vSize.x : m_vSize.x) * a_rPlace.m_vScale.x,
                             m_vSize.y * a_rPlace.m_vScale.y};
    const CKVector2 vAnchor = {a_rPlace.m_vPosition.x * aspect, a_rPlace.m_vPosition.y};
    const CRect2d rect = AlignRect(vAnchor, vSize, a_rPlace.m_eHAlign, a_rPlace.m_eVAlign);

    const gfx::ScopedState states;
    const CBlendFactors factors = GetBlendFactors(m_eDrawMode);
    gfx::GetState().m_eSource = factors.m_eSource;
    gfx::GetState().m_eDestination = factors.m_eDestination;
    gfx::Canvas& rCanvas = gfx::GetCanvas();
    rCanvas.Push();
    rCanvas.Translate((rect.m_fLeft + rect.m_fRight) * 0.5f, (rect.m_fBottom + rect.m_fTop) * 0.5f);
    rCanvas.Rotate(a_rPlace.m_fAngle);
    rCanvas.Scale(vSize.x, vSize.y);
    rCanvas.FillSquare(m_Brush);
    if (m_bOutline)
    {
        constexpr CKVector2 k_avOutline[] = {
            {-0.5f, -0.5f}, {-0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, -0.5f}, {-0.5f, -0.5f}};
        rCanvas.DrawLine(k_avOutline, m_OutlineColor);
    }
    rCanvas.Pop();
}
