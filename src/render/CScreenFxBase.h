#pragma once

// An effect on the whole picture of the world. A level has one of each kind: whoever wants it finds it, hands it a
// record and switches it on.

#include "core/CKYellowPages.h"
#include "engine/CKCoreManager.h"
#include "render/CGraphicSubManagerBase.h"

class CScreenFxBase : public CKClass<CScreenFxBase, CGraphicSubManagerBase, 13, 43>
{
public:
    static constexpr u32 k_ui32On = 1 << 8; // in m_ui32RenderFlags

    bool IsActive() override;
};

// Null in a level without it.
template <class T>
T* FindScreenFx()
{
    return CastTo<T>(Pages().m_pCoreManager->FindFileObject(T::k_FullClassId));
}
