#pragma once

#include <string>

namespace IO {

/// Converts length + 1 characters, the terminating zero included, into at most targetLength + 1 bytes. Gives the number
/// of characters converted without the zero, or -1 when one needs more bytes than are left.
int EncodeUtf8(const wchar_t* source, int length, char* target, int targetLength);

/// Converts length + 1 bytes into at most targetLength + 1 characters, and stops silently when the target is full or
/// the source ends inside a character. Throws IOException for a bad sequence; those of four bytes count as bad.
void DecodeUtf8(const char* source, int length, wchar_t* target, int targetLength);

/// Appends one character as UTF-8.
void AppendUtf8(std::string& bytes, wchar_t character);

}  // namespace IO
