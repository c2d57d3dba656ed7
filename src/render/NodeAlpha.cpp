#include "render/NodeAlpha.h"

#include "render/CGeometry.h"
#include "render/CNode.h"

void SetChildrenAlpha(CNode* a_pNode, u8 a_ui8Alpha, bool a_bHideAtZero)
{
    if (!a_pNode)
        return;
    if (a_bHideAtZero)
        a_pNode->SetHidden(a_ui8Alpha == 0);
    for (CGeometry* pGeometry = a_pNode->m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
        pGeometry->SetAlpha(a_ui8Alpha);
}
