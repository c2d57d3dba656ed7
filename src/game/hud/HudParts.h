#pragma once

// What several displays do with their widgets and their movie's texts.

#include "core/CKMath.h"

class CKHeroAccess;
class CKMenuInterfaceBase;
struct CKMenuBoundObject;
struct CKMenuWidgetAnim;

// Where the bound widget or node stands beside the place that it follows. Widgets count in heights of the picture,
// nodes in its size.
void SetBoundOffset(const CKMenuBoundObject& a_rBound, CKVector2 a_vOffset);
CKVector2 GetBoundOffset(const CKMenuBoundObject& a_rBound);

// Of a bound widget at rest. Those that sway or pulse do it around this.
void SetBoundScale(CKMenuInterfaceBase& a_rScreen, u32 a_ui32Bound, f32 a_fScale);
void ShowBound(const CKMenuInterfaceBase& a_rScreen, u32 a_ui32Bound, bool a_bShow);

CKMenuWidgetAnim* FindBoundAnim(CKMenuInterfaceBase& a_rScreen, u32 a_ui32Bound); // null when it has none

// Particles beside a place of the movie, in heights of the picture.
void AddMarker(CKMenuInterfaceBase& a_rScreen, u32 a_ui32Group, u32 a_ui32Place, CKVector2 a_vOffset);

void WriteNumber(CKMenuInterfaceBase& a_rScreen, u32 a_ui32Text, i64 a_i64Number);

// Above the hero's head, 0 to 1 from the picture's lower left corner; far outside while he is behind the camera.
CKVector2 GetScreenPointAbove(const CKHeroAccess& a_rHero, f32 a_fHeight);
