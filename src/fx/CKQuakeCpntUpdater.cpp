#include "fx/CKQuakeCpntUpdater.h"

#include "core/CKClass.h"
#include "render/CSGMovable.h"

#include <algorithm>

static const CKClassDescriptor<CKQuakeCpntUpdater> s_Descriptor;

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
    static const CKMatrix k_World;
    const CKMatrix& rBasis = a_pBasis ? *a_pBasis : k_World;
    const CKVector3* apAxes[] = {&rBasis.right, &rBasis.up, &rBasis.at};

    CKMatrix result;
    CKVector3 vWay;
    for (u32 i = 0; i < 3; ++i)
    {
        vWay += *apAxes[i] * a_afChannels[i];
        if (a_afChannels[3 + i] != 0.0f)
            RotateMatrixInPlace(result, *apAxes[i], a_afChannels[3 + i]);
    }
    if (a_afChannels[6] != 0.0f || a_afChannels[7] != 0.0f || a_afChannels[8] != 0.0f)
    {
        constexpr f32 k_fLeastScale = 0.01f;
        const auto getScale = [&](u32 a_ui32Channel, f32 CKVector3::*a_pPart)
        {
            const CKVector3 vColumn = {rBasis.right.*a_pPart, rBasis.up.*a_pPart, rBasis.at.*a_pPart};
            return std::max(1.0f + a_afChannels[a_ui32Channel], k_fLeastScale) * LengthVector3(vColumn);
        };
        ScaleMatrixAxesXYZ(result, getScale(6, &CKVector3::x), getScale(7, &CKVector3::y), getScale(8, &CKVector3::z));
    }
    CKVector3* apSheared[] = {&result.right, &result.up, &result.at};
    for (u32 i = 0; i < 3; ++i)
        if (a_afChannels[9 + i] != 0.0f)
        {
            *apSheared[i] += rBasis.at * a_afChannels[9 + i];
            ClearMatrixFlags(result, CKMatrix::k_ui32AllFlags);
        }
    SetMatrixPosition(result, vWay);
    a_rMatrix = result;
}

void CKQuakeCpntUpdater::ApplyToNode(const CKQuakeChannels& a_afChannels, CSGMovable& a_rNode, const CKMatrix* a_pBasis)
{
    CKMatrix matrix;
    ApplyToMatrix(a_afChannels, matrix, a_pBasis);
    a_rNode.SetModellingMatrix(matrix);
}
