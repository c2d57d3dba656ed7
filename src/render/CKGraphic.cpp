#include "render/CKGraphic.h"

#include "core/CKClass.h"
#include "render/CRenderer.h"

static const CKClassDescriptor<CKGraphic> s_Descriptor;

void CKGraphic::Shutdown()
{
    if (m_pRenderer)
        m_pRenderer->Shutdown();
    DestroyObject(m_pRenderer);
    m_pRenderer = nullptr;
}

CRenderer* CKGraphic::CreateRenderer(CKAppConfig& a_rConfig)
{
    m_pRenderer = CreateObject<CRenderer>();
    if (m_pRenderer->Init(a_rConfig) != 1)
        Shutdown();
    return m_pRenderer;
}

void CKGraphic::RestartRenderer()
{
    m_pRenderer->Restart();
}
