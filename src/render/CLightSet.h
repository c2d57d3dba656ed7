#pragma once

// The light in a box of the world: one ambient and four directional lights, mixed in every frame from the scene's
// lights that reach into the box. Whatever names the set is lit by it.

#include "core/CKBaseObject.h"
#include "platform/gfx/Lighting.h"
#include "render/CSGLight.h"

#include <array>
#include <vector>

class CLightSet : public CKClass<CLightSet, CKBaseObject, 13, 37>
{
public:
    enum BoxMode : u32 // in the flags
    {
        k_Global, // no box: every light that lists the set counts fully
        k_FixedBox,
        k_FollowsNode,
        k_FollowsCamera,
        k_BoxModeMask = 3,
    };
    // The lights of the set that the components of a scene light feed, by its slot.
    struct Slot
    {
        u32 m_ui32First;
        u32 m_ui32Count;
    };
    static constexpr std::array<Slot, 2> k_aSlots = {{{0, 3}, {3, 2}}};
    static constexpr u32 k_ui32LightCount = 5;

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    bool IsActive() const; // in the current sector

    // The steps of a frame. Lights are only taken between the first and the last one.
    void UpdateBox();
    void AddLight(const CSGLight& a_rLight);
    void Evaluate();

    gfx::Lighting GetLighting(bool a_bFlat) const;
    CKColour GetFlatColor() const; // the average of the lights that aren't black

    u32 m_ui32Flags = k_Global;
    std::array<CLightComponent*, k_ui32LightCount> m_apLights{}; // the result; the ambient one first
    CKBox m_LocalBox;                                            // around what it follows
    CKBox m_WorldBox;
    CSGMovable* m_pNode = nullptr;
    u32 m_ui32Sector = 0; // 0: all

private:
    struct Entry
    {
        const CSGLight* m_pLight;
        f32 m_fWeight; // the share of the box that it covers
    };
    struct Light
    {
        CKColour m_Color = {0, 0, 0, 255};
        CKVector3 m_vDirection;
    };
    using Lights = std::array<Light, k_ui32LightCount>;
    using Level = std::vector<Entry>;
    using Levels = std::array<Level, CSGLight::k_ui32PriorityCount>;

    static void BlendLevel(const Level& a_rLevel, std::span<Light> a_aLights);
    static Light GetAverage(const Level& a_rLevel, std::size_t a_Component);
    void Store(const Lights& a_raLights);

    std::array<Levels, k_aSlots.size()> m_aaEntries; // of this frame, by slot and priority
    bool m_bGathering = false;
};
