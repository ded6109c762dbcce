#pragma once

namespace DXF {

// As far as the text is a number, after blanks; 0 when nothing is. "nan" and "inf" are numbers.
double ToReal(const char* text);
int ToInteger(const char* text);

}  // namespace DXF
