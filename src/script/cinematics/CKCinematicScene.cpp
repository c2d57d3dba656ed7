#include "script/cinematics/CKCinematicScene.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "script/cinematics/CKCinematicBlocBase.h"
#include "script/cinematics/CKCinematicGateBase.h"
#include "script/cinematics/CKCinematicSceneData.h"

#include <algorithm>

static const CKClassDescriptor<CKCinematicScene> s_Descriptor;

void CKCinematicScene::Unload()
{
    m_apActive.clear();
    m_apLinks.clear();
    m_apActors.clear();
    m_apHeldObjects.clear();
}

void CKCinematicScene::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui16State, m_ui16Options);
    a_rIo.Counted<u32>(m_apActors);
    a_rIo.Counted<u32>(m_apLinks);
    a_rIo.Fields(m_pStartDoor, m_ui8Transitions, m_Colour, m_fBarHeight, m_fStartFadeTime, m_fEndFadeTime,
                 m_fStartSlideTime, m_fEndSlideTime, m_fFullFadeTime, m_ui32Sector, m_StartEvents, m_EndEvents);
    a_rIo.Counted<u32>(m_apHeldObjects);
    a_rIo.Fields(m_pSounds, m_bDrivesCamera, m_fCameraBlendTime);
    if (!a_rIo.IsReading())
        return;
    m_ui16State &= static_cast<u16>(~(k_Playing | k_Played | k_StopIssued));
    m_ui8Transitions &= static_cast<u8>(~(k_Starting | k_Ending));
    m_apActive.clear();
}

void CKCinematicScene::AfterLoad(CKLoadContext) {}
void CKCinematicScene::Notify(u32) {}
i32 CKCinematicScene::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    return Super::HandleMessage(a_ui16Message, a_rPayload);
}
i32 CKCinematicScene::ApplyState(const CKStateRecord& a_rState)
{
    return Super::ApplyState(a_rState);
}
i32 CKCinematicScene::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    return Super::BindAction(a_rDescriptor, a_ui32Kind);
}

void CKCinematicScene::Start() {}
void CKCinematicScene::Stop(bool) {}
void CKCinematicScene::Update(const CKTimer&) {}
void CKCinematicScene::StopAndReset() {}
void CKCinematicScene::CompleteEndTransition() {}
void CKCinematicScene::PauseNodes() {}
void CKCinematicScene::ResumeNodes() {}

bool CKCinematicScene::HoldsActor(const CKBaseObject&) const
{
    return false;
}

static std::span<CKCinematicNodeBase* const> GetRun(const std::vector<CKCinematicNodeBase*>& a_rapLinks,
                                                    std::size_t a_First, std::size_t a_Count)
{
    if (a_First >= a_rapLinks.size())
        return {};
    return std::span(a_rapLinks).subspan(a_First, std::min(a_Count, a_rapLinks.size() - a_First));
}

static u32 CountStartLinks(const CKCinematicNodeBase& a_rNode)
{
    if (a_rNode.m_ui16FirstStart == CKCinematicNodeBase::k_ui16NoLink)
        return 0;
    if (a_rNode.m_ui16FirstStop == CKCinematicNodeBase::k_ui16NoLink)
        return a_rNode.m_ui16LinkCount;
    const i32 i32Starts = a_rNode.m_ui16FirstStop - a_rNode.m_ui16FirstStart;
    return static_cast<u32>(std::clamp(i32Starts, 0, i32{a_rNode.m_ui16LinkCount}));
}

std::span<CKCinematicNodeBase* const> CKCinematicScene::GetStartLinks(const CKCinematicNodeBase& a_rNode) const
{
    return GetRun(m_apLinks, a_rNode.m_ui16FirstStart, CountStartLinks(a_rNode));
}

std::span<CKCinematicNodeBase* const> CKCinematicScene::GetStopLinks(const CKCinematicNodeBase& a_rNode) const
{
    if (a_rNode.m_ui16FirstStop == CKCinematicNodeBase::k_ui16NoLink)
        return {};
    return GetRun(m_apLinks, a_rNode.m_ui16FirstStop, a_rNode.m_ui16LinkCount - CountStartLinks(a_rNode));
}

void CKCinematicScene::AddActiveNode(CKCinematicNodeBase& a_rNode)
{
    if (std::find(m_apActive.begin(), m_apActive.end(), &a_rNode) == m_apActive.end())
        m_apActive.insert(m_apActive.begin(), &a_rNode);
}

void CKCinematicScene::RemoveActiveNode(CKCinematicNodeBase& a_rNode)
{
    std::erase(m_apActive, &a_rNode);
}

void CKCinematicScene::StopOthersWithActor(const CKCinematicBlocBase&) {}
