#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "API_ValueType.h"

#include <string>

namespace ODM {

class DbApplicationRefC;
class DbDatabaseC;
class DbFeatureRefC;
class DbObjectC;
class DbTechnicalPointRefC;

/// A typed value. Every type converts to every other: too large numbers keep their low bits, texts are read as numbers,
/// what makes no sense is 0 or empty.
class VELLOR_EXPORT DbVariantC {
public:
    using enum API::ValueTypeT;
    /// Units of numbers; others are kept.
    enum UnitT { VU_None = 0, VU_Length = 1, VU_Date = 3, VU_Time = 4, VU_Angle = 9 };

    DbVariantC() = default;
    DbVariantC(signed char value, int unit = 0) : DbVariantC(VT_Char, unit, value) {}
    DbVariantC(char value, int unit = 0) : DbVariantC(VT_Char, unit, value) {}
    DbVariantC(unsigned char value, int unit = 0) : DbVariantC(VT_UChar, unit, value) {}
    DbVariantC(short value, int unit = 0) : DbVariantC(VT_Short, unit, value) {}
    DbVariantC(unsigned short value, int unit = 0) : DbVariantC(VT_UShort, unit, value) {}
    DbVariantC(int value, int unit = 0) : DbVariantC(VT_Long, unit, value) {}
    DbVariantC(unsigned value, int unit = 0) : DbVariantC(VT_ULong, unit, value) {}
    DbVariantC(bool value, int unit = 0) : DbVariantC(VT_Boolean, unit, value) {}
    DbVariantC(float value, int unit = 0);
    DbVariantC(double value, int unit = 0);
    /// Length -1: up to the end of the text.
    DbVariantC(const wchar_t* text, int length = -1, int unit = 0);
    DbVariantC(const char* text, int length = -1, int unit = 0);
    DbVariantC(const StringC& text, int unit = 0);
    DbVariantC(const DbTechnicalPointRefC& point, int unit = 0);
    DbVariantC(const DbFeatureRefC& feature, int unit = 0);
    DbVariantC(const DbApplicationRefC& application, int unit = 0);

    void Clear() { *this = DbVariantC(); }
    /// Type, unit and value; undefined equals undefined.
    bool operator==(const DbVariantC& other) const;

    int GetValueType() const { return m_iType; }
    int GetUnit() const { return m_iUnit; }
    bool IsNull() const { return m_iType == VT_None; }

    signed char GetCharVal() const { return static_cast<signed char>(GetInteger()); }
    unsigned char GetUCharVal() const { return static_cast<unsigned char>(GetInteger()); }
    short GetShortVal() const { return static_cast<short>(GetInteger()); }
    unsigned short GetUShortVal() const { return static_cast<unsigned short>(GetInteger()); }
    int GetIntVal() const { return static_cast<int>(GetInteger()); }
    unsigned GetUIntVal() const { return static_cast<unsigned>(GetInteger()); }
    float GetFloatVal() const { return static_cast<float>(GetDoubleVal()); }
    double GetDoubleVal() const;
    bool GetBooleanVal() const;
    /// Never null, valid while the value is unchanged.
    const wchar_t* GetWStringVal() const;
    const char* GetStringVal() const;
    DbTechnicalPointRefC GetPointVal() const;
    /// Id of any reference.
    unsigned GetReferenceVal() const;

private:
    friend class DbFieldSetC;
    friend class DbObjectC;

    DbVariantC(int type, int unit, long long integer) : m_iType(type), m_iUnit(unit), m_iInteger(integer) {}
    DbVariantC(int type, int unit, const DbObjectC& record);

    long long GetInteger() const;
    bool IsReal() const { return m_iType == VT_Float || m_iType == VT_Real; }
    bool IsText() const { return m_iType == VT_WString || m_iType == VT_String; }

    int m_iType = VT_None;
    int m_iUnit = 0;
    long long m_iInteger = 0;  ///< also the id of a reference
    double m_dReal = 0.0;
    DbDatabaseC* m_pJob = nullptr;  ///< of a reference
    /// The value of a text; of other types the text that was asked for last.
    mutable StringC m_strWide;
    mutable std::string m_strNarrow;
};

}  // namespace ODM
