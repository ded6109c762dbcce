#pragma once

#include <functional>

namespace ABL {

/// Number of the application started last; they count up.
unsigned GetLastRun();

/// Calls the function once that application has closed and everybody was told.
void CallWhenClosed(unsigned run, std::function<void()> function);

}  // namespace ABL
