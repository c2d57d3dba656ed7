#pragma once

// Lists that files hold with the last element first.

#include "core/CKBodyIo.h"

#include <algorithm>

template <class Count, class List>
void TransferLastFirst(CKBodyIo& a_rIo, List& a_rList)
{
    std::ranges::reverse(a_rList);
    a_rIo.Counted<Count>(a_rList);
    std::ranges::reverse(a_rList);
}
