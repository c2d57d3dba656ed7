#pragma once

namespace gfx
{

void CloseShow(); // before the context goes

} // namespace gfx
