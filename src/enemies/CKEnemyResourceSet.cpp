#include "enemies/CKEnemyResourceSet.h"

#include "audio/CKSoundList.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CSGHotSpot.h"

static const CKClassDescriptor<CKEnemyResourceSet> s_Descriptor;

void CKEnemyResourceSet::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u8 ui8Models = static_cast<u8>(m_apModels.size());
    a_rIo.Fields(ui8Models);
    a_rIo.Elements(m_apModels, ui8Models);
    a_rIo.Elements(m_apClips, ui8Models);
    a_rIo.Counted<u8>(m_apNodes);
    a_rIo.Counted<u8>(m_apHotSpots);
    a_rIo.Fields(m_pSounds);
}

void CKEnemyResourceSet::Unload()
{
    m_apModels.clear();
    m_apClips.clear();
    m_apNodes.clear();
    m_apHotSpots.clear();
    m_pSounds = nullptr;
}
