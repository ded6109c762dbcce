#pragma once

/// Everything is built with hidden visibility; this makes a class or function known outside its library.
#define VELLOR_EXPORT __attribute__((visibility("default")))
