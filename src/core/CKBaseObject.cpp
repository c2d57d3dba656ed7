#include "core/CKBaseObject.h"

#include "core/CKClassRegistry.h"

// Only classes that can be found across files have room for an id.
void CKBaseObject::SetUid(const CKUniqueId&) {}

const char* CKBaseObject::GetDebugName() const
{
    return GetObjectDebugName(this);
}
