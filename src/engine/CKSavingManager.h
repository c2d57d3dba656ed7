#pragma once

// Writes saved data: the bodies of those objects that have something to store, each behind a reference to its object.

#include "core/CKBaseObject.h"
#include "core/CKBodyIo.h"
#include "engine/CKSavedOrder.h"

class CKStream;

class CKSavingManager : public CKClass<CKSavingManager, CKRegisteredBase, 12, 6>, public CKRefWriter
{
public:
    // Asks the objects for what they store and writes it at the stream's position. 1 on success; data of more than the
    // limit are not written, nor are profiles or options that couldn't be read again.
    i32 Save(CKStream& a_rStream, CKLoadContext a_eSave, i32 a_i32SizeLimit);
    // With a CKSaveSeal. What takes no more than half of the limit is written twice, the second time from the middle
    // on: one damaged place doesn't cost a game.
    i32 SaveSealed(CKStream& a_rStream, CKLoadContext a_eSave, i32 a_i32SizeLimit);
    // What such a save would write of one object.
    std::vector<u8> WriteBody(CKBaseObject& a_rObject, CKLoadContext a_eSave);

    // Who would be written by such a save. Nothing may change for it.
    std::vector<CKBaseObject*> ListObjects(CKLoadContext a_eSave);
    bool IsListing() const { return m_bListing; }

    // From RegisterForSave: the object is written, once, by the save that runs.
    void AddObject(CKBaseObject* a_pObject);

    u32 GetObjectRef(const CKBaseObject* a_pObject, CKLoadContext a_eContext) override;

    CKSavedOrder m_SavedOrder; // of the data being written

private:
    bool WriteObjects(std::vector<u8>& a_raBytes, CKLoadContext a_eSave, u32 a_ui32Origin);

    std::vector<CKBaseObject*> m_aObjects;
    CKLoadContext m_eSave = CKLoadContext::None; // None: no save runs
    bool m_bListing = false;
};
