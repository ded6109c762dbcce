/*
 * Stores the chainages, the length and the area flag of a feature as values under fixed keys in
 * its database record. Reading differs when a key is absent: the start chainage and the station
 * shift become 0 and the flag false, while the end chainage and the length come back empty.
 */
#include "GTK_FeatureAccessor.h"

namespace GTK {
namespace {

// Stored records are found only under these exact names, so a changed name would hide the values
// already written.
constexpr const char* START_CHAINAGE = "_GTK_StartChain";
constexpr const char* END_CHAINAGE = "_GTK_EndChain";
constexpr const char* LENGTH = "_GTK_Length";
constexpr const char* AREA_3D = "_GTK_Area3D";

std::optional<double> GetNumber(const ODM::DbGenericResultAccessorC& record, const char* key)
{
    ODM::DbVariantC value;
    return record.GetValue(key, value) ? std::optional(value.GetDoubleVal()) : std::nullopt;
}

}  // namespace

// Afterwards the end chainage and the length read as 0, no longer as absent.
void GtkFeatureAccessorC::InitDefaults()
{
    SetStartChainage(0.0);
    SetEndChainage(0.0);
    SetLength(0.0);
    SetArea3D(false);
}

double GtkFeatureAccessorC::GetStartChainage() const
{
    // The caller cannot tell a missing start from a stored 0.
    return GetNumber(*this, START_CHAINAGE).value_or(0.0);
}

void GtkFeatureAccessorC::SetStartChainage(double chainage)
{
    Trace("GtkFeatureAccessorC::SetStartChainage()");
    SetValue(START_CHAINAGE, chainage);
}

std::optional<double> GtkFeatureAccessorC::GetEndChainage() const
{
    return GetNumber(*this, END_CHAINAGE);
}

void GtkFeatureAccessorC::SetEndChainage(double chainage)
{
    Trace("GtkFeatureAccessorC::SetEndChainage()");
    SetValue(END_CHAINAGE, chainage);
}

std::optional<double> GtkFeatureAccessorC::GetLength() const
{
    return GetNumber(*this, LENGTH);
}

void GtkFeatureAccessorC::SetLength(double length)
{
    Trace("GtkFeatureAccessorC::SetLength()");
    SetValue(LENGTH, length);
}

bool GtkFeatureAccessorC::GetArea3D() const
{
    ODM::DbVariantC value;
    return GetValue(AREA_3D, value) && value.GetBooleanVal();
}

void GtkFeatureAccessorC::SetArea3D(bool area)
{
    Trace("GtkFeatureAccessorC::SetArea3D()");
    SetValue(AREA_3D, area);
}

double StationShiftAccessorC::GetStationShift() const
{
    return GetNumber(*this, "_StaShift").value_or(0.0);
}

}  // namespace GTK
