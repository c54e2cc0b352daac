// Touch priorities of the layers that block the screen; all else has 0. The lower number is asked first.
#pragma once

inline constexpr int kUITouchPriority_AlertPanel1 = -200;
inline constexpr int kUITouchPriority_AlertPanel1_Btn = kUITouchPriority_AlertPanel1 - 1;
inline constexpr int kUITouchPriority_LoadingMask = -250;
