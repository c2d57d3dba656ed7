#include "hero/CKHkQ4Hero.h"

void CKHkQ4Hero::UpdateHeroEffects() {}
void CKHkQ4Hero::UpdateHeroTrails() {}
void CKHkQ4Hero::UpdateHeroSounds() {}
void CKHkQ4Hero::UpdateHeroPresentation() {}
void CKHkQ4Hero::ResetHeroPresentation() {}
bool CKHkQ4Hero::IsOwnerClipPlaying() const
{
    return (m_i16CurrentClip >= 87 && m_i16CurrentClip <= 90) || m_Flags.Has(HeroMode::OwnerAnimates);
}
void CKHkQ4Hero::SelectCameraSet() {}
void CKHkQ4Hero::SpawnExplosion(const CKVector3& a_vPoint, u8 a_ui8Kind, bool a_bPlayerColoured) {}
void CKHkQ4Hero::ShowCursorMarker(bool a_bVisible, const CKVector2* a_pPoint) {}
void CKHkQ4Hero::SetShadowCasters(bool a_bOn) {}
void CKHkQ4Hero::UpdateShadowRecords() {}
void CKHkQ4Hero::SetModelVisible(bool a_bVisible) {}
void CKHkQ4Hero::SetModelPosition(const CKVector3& a_vPosition) {}
void CKHkQ4Hero::SetCarriesCompanion(bool a_bCarries) {}
void CKHkQ4Hero::UpdatePower() {}
