#pragma once

// Turns the files of the game into objects.

#include "core/CKBaseObject.h"
#include "core/CKBodyIo.h"

class CKLoadingManager : public CKClass<CKLoadingManager, CKRegisteredBase, 12, 7>, public CKRefReader
{
public:
    static constexpr i32 k_i32FileNotOpened = 0x20000;

    // 1, or k_i32FileNotOpened. The context tells whether the texts are the level's or those of the whole game.
    i32 LoadLocalisation(u32 a_ui32Language, CKLoadContext a_eContext, i32 a_i32Level);

    CKBaseObject* ResolveRef(u32 a_ui32Ref, CKLoadContext a_eContext) override;
    CKBaseObject* FindUidObject(const CKUniqueId& a_rUid) override;
    // What a save writes for an object: ResolveRef or FindUidObject finds it again in the same level.
    u32 GetObjectRef(const CKBaseObject* a_pObject) const;
    // Of the loaded level.
    CKBaseObject* GetObjectByIndex(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index) const;
};
