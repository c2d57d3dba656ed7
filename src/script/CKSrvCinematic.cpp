#include "script/CKSrvCinematic.h"

#include "core/CKClass.h"
#include "input/CKInput.h"
#include "script/cinematics/CKCinematicGateBase.h"

static const CKClassDescriptor<CKSrvCinematic> s_Descriptor;

CKSrvCinematic::CKSrvCinematic()
{
    Pages().m_pSrvCinematic = this;
}

CKSrvCinematic::~CKSrvCinematic()
{
    Pages().m_pSrvCinematic = nullptr;
}

bool CKSrvCinematic::ConfirmVideoSkip(CKVideoPlayerBase&) const
{
    CKInput& rInput = *Pages().m_pInput;
    if (!m_pPlayingVideoBloc || !rInput.GetControl(MenuAction::k_Start, 0).IsDown())
        return false;
    rInput.ClearInputStates(); // the same key pauses the game
    return true;
}

void CKSrvCinematic::StartNode(CKCinematicNodeBase& a_rNode)
{
    if (!a_rNode.IsActive() || IsA<CKCinematicGateBase>(&a_rNode))
        a_rNode.Start();
}
