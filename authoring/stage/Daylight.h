#pragma once

// The light of the day, as it is painted on everything that doesn't move: a warm sun, a cool sky, and the soft shadows
// of both.

#include "authoring/stage/Model.h"

#include <optional>

struct Hour
{
    CKVector3 m_vToSun;
    Tint m_Sun;
    Tint m_Sky;
    Tint m_Haze; // of the air at the horizon
};
constexpr Hour k_LateAfternoon = {{-0.92f, 0.39f, 0.04f}, {0.78f, 0.56f, 0.18f}, {0.65f, 0.69f, 0.85f}, Rgb(0xF0DCC0)};

constexpr Hour k_Morning = {{0.62f, 0.56f, -0.55f}, {0.72f, 0.58f, 0.3f}, {0.68f, 0.71f, 0.82f}, Rgb(0xE8E8DC)};

class Daylight
{
public:
    explicit Daylight(const Hour& a_rHour = k_LateAfternoon) : m_Hour(a_rHour) {}

    const Hour m_Hour;

    // Without this there are no shadows. They reach so far from the world's origin.
    void PrepareShadows(f32 a_fReach);
    void AddShadowOf(const Model::Part& a_rPart);
    void AddShadowOfLand(const Model::Part& a_rLand); // shorter than it should be, or the passes would be gloomy

    Tint Illuminate(const Tint& a_rTint, const CKVector3& a_vPoint, const CKVector3& a_vNormal) const;
    void Illuminate(Model::Part& a_rPart, const CKMatrix& a_rToWorld = {}) const;

private:
    // How near to a far light the nearest thing is, everywhere.
    class ShadowMap
    {
    public:
        ShadowMap(const CKVector3& a_vToLight, f32 a_fReach, f32 a_fPixelSize);
        void Add(const Model::Part& a_rPart);
        f32 GetLitShare(const CKVector3& a_vPoint, f32 a_fShiftX = 0.0f, f32 a_fShiftY = 0.0f) const;

        const CKVector3 m_vToLight;

    private:
        CKVector3 Project(const CKVector3& a_vPoint) const; // column, row and nearness
        void AddTriangle(const CKVector3& a, const CKVector3& b, const CKVector3& c);

        const f32 m_fPixelSize;
        const i32 m_i32Size;
        const CKVector3 m_vRight, m_vUp;
        std::vector<f32> m_afNearness;
    };

    Tint GetLight(const CKVector3& a_vPoint, const CKVector3& a_vNormal) const;
    f32 GetSunShare(const CKVector3& a_vPoint, const CKVector3& a_vNormal) const;
    f32 GetSkyShare(const CKVector3& a_vPoint, const CKVector3& a_vNormal) const;

    std::optional<ShadowMap> m_SunOnThings, m_SunOnLand;
    std::vector<ShadowMap> m_aSkyParts;
};
