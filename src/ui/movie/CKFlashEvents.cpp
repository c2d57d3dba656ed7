#include "ui/movie/CKFlashEvents.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKFlashPlaySoundEvent> s_PlaySound;
static const CKClassDescriptor<CKFlashStartEventEvent> s_StartEvent;

void CKFlashPlaySoundEvent::Unload() {}
void CKFlashPlaySoundEvent::TransferBody(CKBodyIo& a_rIo) {}
void CKFlashPlaySoundEvent::Fire() {}
void CKFlashStartEventEvent::Unload() {}
void CKFlashStartEventEvent::TransferBody(CKBodyIo& a_rIo) {}
