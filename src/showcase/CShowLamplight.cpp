#include "showcase/CShowLamplight.h"

#include "core/CKClass.h"
#include "platform/gfx/OncePerPixel.h"
#include "platform/gfx/State.h"
#include "render/CRenderList.h"

#include <optional>

static const CKClassDescriptor<CShowLamplight> s_Descriptor;

void CShowLamplight::Prepare(CGeometry& a_rLight, bool a_bCarried)
{
    static_cast<CShowLamplight&>(a_rLight).m_bCarried = a_bCarried;
    a_rLight.GetRenderGeometry()->m_ui32Flags |= gfx::Mesh::k_Prelit | gfx::Mesh::k_ModulateColour;
    a_rLight.SetFlags(k_Fog, false);
    a_rLight.SetFlags(k_Transparent, true);
    a_rLight.SetDrawMode(CDrawMode::Additive);
    a_rLight.SetFixedList(k_ui32LateList); // behind the shade of the evening
}

void CShowLamplight::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_bCarried);
}

void CShowLamplight::QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq)
{
    if (s_fEvening > 0.0f)
        Super::QueueForRender(a_rView, a_fMaxDistanceSq);
}

void CShowLamplight::DrawAtomic()
{
    const u8 ui8Light = u8(255.0f * s_fEvening);
    m_Color = {ui8Light, ui8Light, ui8Light, 255};
    gfx::State& rState = gfx::GetState();
    rState.m_eSource = gfx::Blend::DestinationColour;
    rState.m_eDestination = gfx::Blend::One;
    std::optional<gfx::OncePerPixel> once; // surfaces that lie in each other aren't lit twice
    if (!m_bCarried)
        once.emplace();
    Super::DrawAtomic();
}
