#pragma once

// The manager of everything that is seen.

#include "core/CKBaseObject.h"

class CRenderer;

class CKGraphic : public CKClass<CKGraphic, CKManagerBase, 0, 2>
{
public:
    void Shutdown() override;

    CRenderer* CreateRenderer(CKAppConfig& a_rConfig); // null when it can't start
    void RestartRenderer();
    void PurgeRendererCaches() {} // a level has gone

    CRenderer* m_pRenderer = nullptr;
};
