#pragma once

// Bytes in memory that grow in steps; what is new reads as zeros. Memory streams read and write it.

#include "core/CKTypes.h"

class CKGrowBuffer
{
public:
    CKGrowBuffer() = default;
    CKGrowBuffer(const CKGrowBuffer&) = delete;
    CKGrowBuffer& operator=(const CKGrowBuffer&) = delete;
    ~CKGrowBuffer() { Free(); }

    // Room for so many bytes, none of them in use. It grows by whole multiples of the granularity, a power of two.
    bool Init(i32 a_i32Capacity, i32 a_i32Granularity);
    // Memory of the caller, all of it in use. It never grows and isn't freed here.
    void Attach(void* a_pMemory, i32 a_i32Size);
    void Free();

    // False when there is no more memory.
    bool Reserve(i32 a_i32Capacity);
    bool SetSize(i32 a_i32Size);

    u8* GetData() { return m_pData; }
    i32 GetSize() const { return m_i32Size; }
    i32 GetCapacity() const { return m_i32Capacity; }

private:
    static constexpr i32 k_i32LeastCapacity = 10;

    u8* m_pData = nullptr;
    i32 m_i32Granularity = 1;
    i32 m_i32Capacity = 0;
    i32 m_i32Size = 0; // in use
    bool m_bExternal = false;
};
