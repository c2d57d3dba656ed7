#include "render/curves/CKQuakeCpntUpdater.h"

#include "core/CKClass.h"
#include "render/CSGMovable.h"

#include <algorithm>
#include <span>

static const CKClassDescriptor<CKQuakeCpntUpdater> s_Descriptor;

namespace
{

// The channels come in threes: along right, up and at.
using Triple = std::span<const f32, 3>;

void Turn(CKMatrix& a_rMatrix, Triple a_afDegrees, const CKMatrix& a_rBasis)
{
    const CKVector3 avAxes[] = {a_rBasis.right, a_rBasis.up, a_rBasis.at};
    for (u32 i = 0; i < 3; ++i)
        if (a_afDegrees[i] != 0.0f)
            RotateMatrixInPlace(a_rMatrix, avAxes[i], a_afDegrees[i]);
}

void Stretch(CKMatrix& a_rMatrix, Triple a_afStretches, const CKMatrix& a_rBasis)
{
    constexpr f32 k_fLeastScale = 0.01f;
    if (a_afStretches[0] == 0.0f && a_afStretches[1] == 0.0f && a_afStretches[2] == 0.0f)
        return;
    const auto getScale = [&](u32 a_ui32Axis, f32 CKVector3::*a_pPart)
    {
        const CKVector3 vColumn = {a_rBasis.right.*a_pPart, a_rBasis.up.*a_pPart, a_rBasis.at.*a_pPart};
        return std::max(1.0f + a_afStretches[a_ui32Axis], k_fLeastScale) * LengthVector3(vColumn);
    };
    ScaleMatrixAxesXYZ(a_rMatrix, getScale(0, &CKVector3::x), getScale(1, &CKVector3::y), getScale(2, &CKVector3::z));
}

void Shear(CKMatrix& a_rMatrix, Triple a_afShears, const CKMatrix& a_rBasis)
{
    CKVector3* apAxes[] = {&a_rMatrix.right, &a_rMatrix.up, &a_rMatrix.at};
    for (u32 i = 0; i < 3; ++i)
        if (a_afShears[i] != 0.0f)
        {
            *apAxes[i] += a_rBasis.at * a_afShears[i];
            ClearMatrixFlags(a_rMatrix, CKMatrix::k_ui32AllFlags);
        }
}

} // namespace

void CKQuakeCpntUpdater::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pQuake);
}

void CKQuakeCpntUpdater::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext == CKLoadContext::Level)
        Stop();
}

void CKQuakeCpntUpdater::Start()
{
    if (m_pQuake)
        m_pQuake->Start(*this);
}

void CKQuakeCpntUpdater::Stop()
{
    if (m_pQuake)
        m_pQuake->Stop(*this);
}

void CKQuakeCpntUpdater::Evaluate(CKQuakeChannels& a_rafChannels, f32 a_fTimeStep, f32 a_fFactor)
{
    a_rafChannels = {};
    if (!m_pQuake)
        return;
    m_pQuake->Evaluate(a_rafChannels, a_fTimeStep, *this);
    for (f32& rfChannel : a_rafChannels)
        rfChannel *= a_fFactor;
}

void CKQuakeCpntUpdater::ApplyToMatrix(const CKQuakeChannels& a_afChannels, CKMatrix& a_rMatrix,
                                       const CKMatrix* a_pBasis)
{
    const CKMatrix basis = a_pBasis ? *a_pBasis : CKMatrix();
    const std::span afChannels(a_afChannels);
    a_rMatrix = CKMatrix();
    Turn(a_rMatrix, afChannels.subspan<3, 3>(), basis);
    Stretch(a_rMatrix, afChannels.subspan<6, 3>(), basis);
    Shear(a_rMatrix, afChannels.subspan<9, 3>(), basis);
    SetMatrixPosition(a_rMatrix, TransformVector(basis, {afChannels[0], afChannels[1], afChannels[2]}));
}

void CKQuakeCpntUpdater::ApplyToNode(const CKQuakeChannels& a_afChannels, CSGMovable& a_rNode, const CKMatrix* a_pBasis)
{
    CKMatrix matrix;
    ApplyToMatrix(a_afChannels, matrix, a_pBasis);
    a_rNode.SetModellingMatrix(matrix);
}
