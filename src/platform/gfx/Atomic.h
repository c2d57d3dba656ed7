#pragma once

#include "platform/gfx/Emitter.h"
#include "platform/gfx/Mesh.h"
#include "platform/gfx/ParticleTank.h"

#include <span>

namespace gfx
{

class Frame;
class Hierarchy;
struct WorldVertex;

// One drawable thing on a frame: a mesh, a tank of particles, or an emitter with its tank.
class Atomic
{
public:
    using DrawFunction = void (*)(Atomic& a_rAtomic);

    Atomic() = default;
    ~Atomic();
    Atomic(const Atomic&) = delete;
    Atomic& operator=(const Atomic&) = delete;
    // Shares the mesh; on no frame. Null when its particles are beyond the budget.
    std::unique_ptr<Atomic> Clone() const;

    void Attach(Frame* a_pFrame); // first in the frame's list; null: on none
    Frame* GetFrame() const { return m_pFrame; }
    Material* GetMaterial() const; // the first one; null without

    // These tell the frame, where the scene graph hears of it.
    void SetSphere(const CKSphere& a_rSphere);
    void ComputeSphere(); // from the mesh or the particles

    void UpdateWorldSphere(); // m_WorldSphere from m_Sphere and the frame
    void Draw() { m_pDraw(*this); }
    static void DrawDefault(Atomic& a_rAtomic); // between a camera's Begin and End

    // World positions and normals of a mesh, skinned or not, written into the first vertices of the buffer.
    void PlaceVertices(std::span<WorldVertex> a_aVertices) const;

    Ref<Mesh> m_pMesh;
    std::unique_ptr<ParticleTank> m_pTank;
    std::unique_ptr<Emitter> m_pEmitter;
    Hierarchy* m_pHierarchy = nullptr; // moves a skinned mesh
    DrawFunction m_pDraw = &DrawDefault;

    CKSphere m_Sphere; // around the frame
    CKSphere m_WorldSphere;
    bool m_bSphereDirty = false;

private:
    Frame* m_pFrame = nullptr;
    Atomic* m_pNext = nullptr;   // on the same frame
    Atomic** m_ppLink = nullptr; // what points to it in that list
};

} // namespace gfx
