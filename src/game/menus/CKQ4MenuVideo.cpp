#include "game/menus/CKQ4MenuVideo.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "engine/CKGameStructureBase.h"
#include "game/CKQ4GameManager.h"
#include "render/CKVideoPlayerBase.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceScrollingMenu.h"

static const CKClassDescriptor<CKQ4MenuVideo> s_Descriptor;

CKQ4MenuVideo::CKQ4MenuVideo() : CKClass({.m_ui8Screen = Screen::k_Video, .m_ui32BoundObjects = 2}) {}

void CKQ4MenuVideo::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_Film.m_pWords);
}

void CKQ4MenuVideo::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Update)
        return m_Film.Update();
    m_Film.Forget();
    if (a_ePhase == CKStatePhase::Enter)
        OfferFilms();
}

void CKQ4MenuVideo::OfferFilms() const
{
    const auto* pList = CastTo<CKInterfaceScrollingMenu>(GetWidget(k_List));
    if (!pList)
        return;
    for (CKInterfaceWidgetBase* pItem : pList->m_aItems)
    {
        const auto* pButton = CastTo<CKInterfaceButton>(pItem);
        if (const CKVideoPlayerBase* pFilm = pButton ? CKPageFilm::FindFilm(*pButton) : nullptr)
            pItem->SetDisabled(!CKQ4GameManager::Get()->m_pGameStructure->IsVideoSeen(pFilm));
    }
}

void CKQ4MenuVideo::OnWidgetState(u8 a_ui8Widget, u8, WidgetPhase a_ePhase)
{
    const auto* pList = a_ui8Widget == k_List ? CastTo<CKInterfaceScrollingMenu>(GetWidget(k_List)) : nullptr;
    if (!pList || a_ePhase != k_AfterRequest)
        return;
    const i32 i32Item = pList->GetFocusedItem();
    const auto* pButton = CastTo<CKInterfaceButton>(pList->GetItem(i32Item));
    if (pButton && pButton->m_ui8State == CKInterfaceButton::k_Pressed)
        m_Film.Follow(*pButton, u32(i32Item));
}
