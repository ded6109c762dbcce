/*
 * Holds one value of a type known at run time, with a unit, and converts it on request. Reals,
 * integers and the two sorts of text have members of their own; a record is kept as its id and its
 * database. Conversions build on each other: reals and text become integers or truth values by way
 * of a double, and other types become wide text by way of narrow text. The text getters keep their
 * result in the variant, which owns the memory they return.
 */
#include "ODM_DbVariant.h"

#include "API_File.h"
#include "ODM_DbApplication.h"
#include "ODM_DbFeature.h"
#include "ODM_DbTechnicalPoint.h"

#include <charconv>
#include <cmath>
#include <cstring>

namespace ODM {
namespace {

template <class ValueT>
std::string ToText(ValueT value)
{
    // Room enough for the shortest text of a double and for any long long, so the error code of
    // to_chars isn't looked at.
    char text[64];
    return std::string(text, std::to_chars(text, text + sizeof text, value).ptr);
}

}  // namespace

DbVariantC::DbVariantC(float value, int unit) : m_iType(VT_Float), m_iUnit(unit), m_dReal(value) {}

DbVariantC::DbVariantC(double value, int unit) : m_iType(VT_Real), m_iUnit(unit), m_dReal(value) {}

// A negative length stands for text that ends with 0. Otherwise it ends at the length or at a 0
// before that: "abc" with length 2 gives "ab".
DbVariantC::DbVariantC(const wchar_t* text, int length, int unit)
    : m_iType(VT_WString),
      m_iUnit(unit),
      m_strWide(length < 0 || text == nullptr ? StringC(text) : StringC(std::wstring(text, wcsnlen(text, length))))
{
}

DbVariantC::DbVariantC(const char* text, int length, int unit) : m_iType(VT_String), m_iUnit(unit)
{
    if (text != nullptr) {
        m_strNarrow = length < 0 ? std::string(text) : std::string(text, strnlen(text, length));
    }
}

DbVariantC::DbVariantC(const StringC& text, int unit) : m_iType(VT_WString), m_iUnit(unit), m_strWide(text) {}

DbVariantC::DbVariantC(int type, int unit, const DbObjectC& record)
    : m_iType(type), m_iUnit(unit), m_iInteger(record.GetUniqueId()), m_pJob(record.GetDatabase())
{
}

DbVariantC::DbVariantC(const DbTechnicalPointRefC& point, int unit) : DbVariantC(VT_Point, unit, point) {}

DbVariantC::DbVariantC(const DbFeatureRefC& feature, int unit) : DbVariantC(VT_Feature, unit, feature) {}

DbVariantC::DbVariantC(const DbApplicationRefC& application, int unit) : DbVariantC(VT_Application, unit, application)
{
}

bool DbVariantC::operator==(const DbVariantC& other) const
{
    // Nothing is converted to compare: a float 1 and a real 1 differ, and so do equal numbers with
    // different units.
    if (m_iType != other.m_iType || m_iUnit != other.m_iUnit) {
        return false;
    }
    if (IsReal()) {
        // NaN isn't equal to itself, so without the second part an undefined value would differ
        // from its own copy.
        return m_dReal == other.m_dReal || (std::isnan(m_dReal) && std::isnan(other.m_dReal));
    }
    return m_iType == VT_WString  ? m_strWide == other.m_strWide
           : m_iType == VT_String ? m_strNarrow == other.m_strNarrow
                                  : m_iInteger == other.m_iInteger;
}

long long DbVariantC::GetInteger() const
{
    if (!IsReal() && !IsText()) {
        return m_iInteger;
    }
    constexpr double limit = 9223372036854775808.0;  // 2 to the power of 63

    // Text also goes through a double, so a whole number above 2 to the power of 53 may lose its
    // last digits. The fraction is cut off towards 0: -2.9 gives -2.
    const double value = std::trunc(GetDoubleVal());
    // Casting a number out of range would be undefined behaviour. NaN fails this comparison too,
    // and ends as 0 below.
    if (std::abs(value) < limit) {
        return static_cast<long long>(value);
    }
    // Only the low bits fit; of these, such a number has none but zeros up to its own precision.
    return std::isfinite(value) ? static_cast<long long>(std::fmod(value, limit)) : 0;
}

double DbVariantC::GetDoubleVal() const
{
    if (IsReal()) {
        return m_dReal;
    }
    return IsText() ? API::ParseNumber(GetStringVal()) : static_cast<double>(m_iInteger);
}

bool DbVariantC::GetBooleanVal() const
{
    // 0.5 is not 0; undefined says nothing.
    return IsReal() || IsText() ? std::abs(GetDoubleVal()) > 0.0 : m_iInteger != 0;
}

const wchar_t* DbVariantC::GetWStringVal() const
{
    if (m_iType != VT_WString) {
        // Made anew on each call, so a pointer from an earlier call may no longer be valid.
        // GetStringVal changes the narrow text on the way.
        m_strWide = StringC(GetStringVal());
    }
    return m_strWide.c_str();
}

const char* DbVariantC::GetStringVal() const
{
    if (m_iType == VT_WString) {
        m_strNarrow = m_strWide.ToUtf8();
    } else if (IsReal()) {
        // The cast back to float matters: printed as a double, the float 0.1 would read
        // 0.10000000149011612.
        m_strNarrow = std::isnan(m_dReal)   ? ""
                      : m_iType == VT_Float ? ToText(static_cast<float>(m_dReal))
                                            : ToText(m_dReal);
    } else if (m_iType != VT_String) {
        m_strNarrow = IsNull() ? "" : ToText(m_iInteger);
    }
    return m_strNarrow.c_str();
}

DbTechnicalPointRefC DbVariantC::GetPointVal() const
{
    // The point may have been deleted since.
    return DbTechnicalPointExtentC(m_pJob).Find(GetReferenceVal());
}

unsigned DbVariantC::GetReferenceVal() const
{
    return GetUIntVal();
}

}  // namespace ODM
