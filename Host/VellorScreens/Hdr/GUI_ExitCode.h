#pragma once

/// How a screen was left. Every other code is the applications' own and passes through unchanged.
enum ExitCodeT {
    EC_KEY_CONT = 1,
    EC_KEY_ESC = 2,
    EC_KEY_QUIT = 3,
};
