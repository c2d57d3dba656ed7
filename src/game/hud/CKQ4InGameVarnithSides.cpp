#include "game/hud/CKQ4InGameVarnithSides.h"

#include "core/CKClass.h"
#include "core/CKText.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameInterfaceCenter.h"
#include "game/hud/HudParts.h"
#include "render/TextureIo.h"
#include "ui/movie/CKFlashText.h"
#include "ui/widgets/CBillboardPart2d.h"
#include "ui/widgets/CWidget2dBase.h"

static const CKClassDescriptor<CKQ4InGameVarnithLeft> s_Left;
static const CKClassDescriptor<CKQ4InGameVarnithRight> s_Right;

// --- Both

CKQ4ContestPanel::CKQ4ContestPanel(CKMenuCounts a_Counts, u8 a_ui8Player, u8 a_ui8FirstScoreOut)
    : CKMenuInterfaceBase(std::move(a_Counts))
    , m_Gauges(*this, {k_Gauges, k_Portrait, k_ShowGauges, k_HideGauges, a_ui8Player == 1})
    , m_ui8Player(a_ui8Player)
    , m_ui8FirstScoreOut(a_ui8FirstScoreOut)
{
}

void CKQ4ContestPanel::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Leave)
        return;
    if (a_ePhase == CKStatePhase::Enter)
        m_Gauges.Reset();
    ShowCharacter(k_Portrait, m_ui8Player);
    ShowCharacter(k_SecondPortrait, m_ui8Player);
}

// In the adventure the heroes play as themselves, whoever else has entered.
static gfx::Ref<gfx::Texture> GetFace(const CKQ4GameManager& a_rGame, u32 a_ui32Player)
{
    const auto& rapEntrants = a_rGame.m_HudRules.m_apCharacterPortraits;
    const auto* pAdventure = a_rGame.GetHud<CKQ4InGameInterfaceCenter>(Display::k_Centre);
    if (!a_rGame.IsInEventMode() && pAdventure && a_ui32Player < pAdventure->m_apPortraits.size())
        return pAdventure->m_apPortraits[a_ui32Player];
    const u32 ui32Entrant = a_rGame.GetHeroNumber(a_ui32Player);
    return ui32Entrant < rapEntrants.size() ? rapEntrants[ui32Entrant] : nullptr;
}

void CKQ4ContestPanel::ShowCharacter(u32 a_ui32Bound, u32 a_ui32Player) const
{
    auto* pWidget = GetBoundObject<CWidget2dBase>(a_ui32Bound);
    CBillboardPart2d* pPicture = pWidget ? pWidget->GetPicture() : nullptr;
    if (gfx::Ref<gfx::Texture> pFace = GetFace(*CKQ4GameManager::Get(), a_ui32Player); pPicture && pFace)
        pPicture->SetTexture(std::move(pFace));
}

void CKQ4ContestPanel::SetScore(u32 a_ui32Score)
{
    WriteNumber(*this, GetOut(k_ScoreText), a_ui32Score);
}

void CKQ4ContestPanel::SetScoreText(std::u16string_view a_sText)
{
    if (CKFlashText* pText = GetText(GetOut(k_ScoreText)))
        pText->SetText(a_sText);
}

void CKQ4ContestPanel::SetMultiplier(u32 a_ui32Multiplier)
{
    std::array<char, 16> acText;
    FormatBounded(acText, "x %u", a_ui32Multiplier);
    if (CKFlashText* pText = GetText(GetOut(k_MultiplierText)))
        pText->SetTextA(acText.data());
}

// --- Left

CKQ4InGameVarnithLeft::CKQ4InGameVarnithLeft()
    : CKClass(CKMenuCounts{.m_ui32BoundObjects = k_BoundCount,
                           .m_ui32OutMessages = k_ui8FirstScoreOut + k_ScoreOutCount,
                           .m_ui32InMessages = 10},
              u8(0), k_ui8FirstScoreOut)
    , m_PortraitGauges(*this, {k_PortraitGauges, k_GaugePortrait, k_ShowPortraitGauges, k_HidePortraitGauges})
{
}

void CKQ4InGameVarnithLeft::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_Gauges, m_PortraitGauges);
    a_rIo.Reversed(m_apTextures);
}

void CKQ4InGameVarnithLeft::Update(CKStatePhase a_ePhase, u8 a_ui8Other)
{
    Super::Update(a_ePhase, a_ui8Other);
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_ui32GaugePlayer = 0;
        m_PortraitGauges.Reset();
    }
    if (a_ePhase != CKStatePhase::Leave)
        ShowCharacter(k_GaugePortrait, m_ui32GaugePlayer);
}

// --- Right

CKQ4InGameVarnithRight::CKQ4InGameVarnithRight()
    : CKClass(CKMenuCounts{.m_ui32BoundObjects = k_SideBoundCount,
                           .m_ui32OutMessages = k_ui8FirstScoreOut + k_ScoreOutCount,
                           .m_ui32InMessages = 8},
              u8(1), k_ui8FirstScoreOut)
{
}

void CKQ4InGameVarnithRight::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_Gauges);
    a_rIo.Reversed(m_apTextures);
}
