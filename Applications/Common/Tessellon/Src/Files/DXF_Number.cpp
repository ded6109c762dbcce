#include "DXF_Number.h"

#include <locale.h>
#include <clocale>
#include <cstdlib>

namespace DXF {

double ToReal(const char* text)
{
    // The decimal separator is a point in every country.
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
    return strtod_l(text, nullptr, plain);
}

int ToInteger(const char* text)
{
    return static_cast<int>(std::strtol(text, nullptr, 10));
}

}  // namespace DXF
