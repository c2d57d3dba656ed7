#include "render/AtomicIo.h"

#include "render/EmitterIo.h"
#include "render/MeshIo.h"
#include "render/TankIo.h"

namespace
{
constexpr u32 k_ui32AtomicChunk = 0x14;

enum class Kind : u8
{
    Mesh,
    Tank,
    Emitter,
};

Kind GetKind(const gfx::Atomic& a_rAtomic)
{
    if (a_rAtomic.m_pEmitter)
        return Kind::Emitter;
    return a_rAtomic.m_pTank ? Kind::Tank : Kind::Mesh;
}

// False when there is nothing to draw.
bool TransferContent(CKBodyIo& a_rIo, gfx::Atomic& a_rAtomic)
{
    Kind eKind = GetKind(a_rAtomic);
    a_rIo.Fields(eKind, a_rAtomic.m_Sphere);
    if (eKind == Kind::Mesh)
    {
        a_rIo.Fields(a_rAtomic.m_pMesh);
        return bool(a_rAtomic.m_pMesh);
    }
    if (eKind == Kind::Emitter)
        a_rIo.Fields(a_rAtomic.m_pEmitter);
    a_rIo.Fields(a_rAtomic.m_pTank);
    return a_rAtomic.m_pTank && (a_rAtomic.m_pEmitter || eKind != Kind::Emitter);
}
} // namespace

void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::Atomic>& a_rpAtomic)
{
    if (a_rIo.IsReading())
        a_rpAtomic.reset();
    else if (!a_rpAtomic)
        return;
    a_rIo.Chunk(k_ui32AtomicChunk,
                [&](CKBodyIo& r)
                {
                    if (r.IsReading())
                        a_rpAtomic = std::make_unique<gfx::Atomic>();
                    if (!TransferContent(r, *a_rpAtomic) && r.IsReading())
                        a_rpAtomic.reset();
                });
}
