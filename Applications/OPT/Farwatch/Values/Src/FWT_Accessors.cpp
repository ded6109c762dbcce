/*
 * Turns the fields of monitoring records into typed values and back, by text keys. Getters go
 * through a few shared helpers that supply a fallback when the record lacks the key; setters write
 * under the same key, with a unit where the number has one. No state is kept between calls, so a
 * key or fallback has to agree between getter, setter and InitDefaults. Places are spread over
 * three keys with a common prefix, and an alignment is one signed number.
 */
#include "FWT_Accessors.h"

#include "API_Assert.h"
#include "FWT_AlignmentAzimuth.h"
#include "FWT_PositionSet.h"
#include "ODM_DbVariant.h"

namespace FWT {
namespace {

using ODM::DbVariantC;
using AccessorT = ODM::DbGenericResultAccessorC;

// The converter is called only when the record has the key. ValueT is deduced from both the
// converter and the fallback, so the two types must match exactly: GetFloatVal needs 0.5F, since
// 0.5 would not compile. A stored value that equals the fallback cannot be told from a missing
// one.
template <class ValueT>
ValueT Read(const AccessorT& record, const char* key, ValueT (DbVariantC::*convert)() const, ValueT missing)
{
    DbVariantC value;
    return record.GetValue(key, value) ? (value.*convert)() : missing;
}

// Missing and stored empty text both come back empty.
StringC ReadText(const AccessorT& record, const char* key)
{
    DbVariantC value;
    return record.GetValue(key, value) ? StringC(value.GetWStringVal()) : StringC();
}

void WriteText(AccessorT& record, const char* key, const StringC& text)
{
    record.SetValue(key, DbVariantC(text));
}

// The point comes in by value and supplies the fallback for each axis separately. With N 5, E 6, H
// 7 passed in and only E 100 stored, the result is N 5, E 100, H 7.
SDI::CoordinatePointC ReadPoint(const AccessorT& record, const std::string& prefix, SDI::CoordinatePointC point)
{
    const auto read = [&](const char* axis, double present) {
        // The joined key is a temporary that lives until Read returns. Its c_str() must not be
        // kept in a variable beyond this statement.
        const double stored = Read(record, (prefix + axis).c_str(), &DbVariantC::GetDoubleVal, present);
        // An axis stored as undefined counts like a missing one, so it does not wipe out the
        // caller's value.
        return GMP::IsNAN(stored) ? present : stored;
    };
    // Northing comes first in this constructor, then easting.
    return {read("N", point.GetNorthing()), read("E", point.GetEasting()), read("H", point.GetHeight())};
}

// Undefined components are passed on unchanged; ReadPoint skips them on the way back. Prefix and
// axis letter form the key: "Last" and "E" give "LastE", an empty prefix gives "E".
void WritePoint(AccessorT& record, const std::string& prefix, const SDI::CoordinatePointC& point)
{
    const auto write = [&](const char* axis, double value) {
        record.SetValue((prefix + axis).c_str(), DbVariantC(value, DbVariantC::VU_Length));
    };
    write("E", point.GetEasting());
    write("N", point.GetNorthing());
    write("H", point.GetHeight());
}

double ReadAzimuth(const AccessorT& record)
{
    // The fallback has to be negative, which means not in use. A fallback of 0.0 would read as an
    // active alignment to north.
    return Read(record, "AlignmentAz", &DbVariantC::GetDoubleVal, AlignmentAzimuth::NONE);
}

void WriteAzimuth(AccessorT& record, double stored)
{
    // The sign carries whether the alignment is in use, so it must be written as it comes: 1.5 is
    // in use, -1.5 is the same direction switched off.
    record.SetValue("AlignmentAz", DbVariantC(stored, DbVariantC::VU_Angle));
}

}  // namespace

// Every set.

void DbPositionSetAccessor::InitDefaults()
{
    // These are the same constants that the getters fall back to, so a fresh record and one
    // without the fields read alike.
    SetName({});
    SetPointsCount(0);
    SetShowMeasErrors(PositionSet::DEFAULT_SHOW_MEAS_ERRORS);
    SetMeasErrorTimeout(PositionSet::DEFAULT_MEAS_ERROR_TIMEOUT);
    SetStoreMeasPoint(PositionSet::DEFAULT_STORE_MEAS_POINT);
    SetPositToLast(PositionSet::DEFAULT_POSIT_TO_LAST);
    SetUseTwoFaces(PositionSet::DEFAULT_USE_TWO_FACES);
    SetDefaultReflector({});
}

StringC DbPositionSetAccessor::GetName() const
{
    // The key comes from DbApplicationC, unlike the literal keys of the other fields.
    return ReadText(*this, ODM::DbApplicationC::SET_NAME);
}

void DbPositionSetAccessor::SetName(const StringC& name)
{
    WriteText(*this, ODM::DbApplicationC::SET_NAME, name);
}

unsigned short DbPositionSetAccessor::GetPointsCount() const
{
    // The type is spelled out because the literal 0 is an int and would conflict with the unsigned
    // short of the converter.
    return Read<unsigned short>(*this, "PtsCount", &DbVariantC::GetUShortVal, 0);
}

void DbPositionSetAccessor::SetPointsCount(unsigned short count)
{
    SetValue("PtsCount", DbVariantC(count));
}

bool DbPositionSetAccessor::GetUseTwoFaces() const
{
    return Read(*this, "UseTwoFaces", &DbVariantC::GetBooleanVal, PositionSet::DEFAULT_USE_TWO_FACES);
}

void DbPositionSetAccessor::SetUseTwoFaces(bool on)
{
    SetValue("UseTwoFaces", DbVariantC(on));
}

bool DbPositionSetAccessor::GetStoreMeasPoint() const
{
    return Read(*this, "StoreMeasPoint", &DbVariantC::GetBooleanVal, PositionSet::DEFAULT_STORE_MEAS_POINT);
}

void DbPositionSetAccessor::SetStoreMeasPoint(bool on)
{
    SetValue("StoreMeasPoint", DbVariantC(on));
}

bool DbPositionSetAccessor::GetPositToLast() const
{
    return Read(*this, "PositToLast", &DbVariantC::GetBooleanVal, PositionSet::DEFAULT_POSIT_TO_LAST);
}

void DbPositionSetAccessor::SetPositToLast(bool on)
{
    SetValue("PositToLast", DbVariantC(on));
}

bool DbPositionSetAccessor::GetShowMeasErrors() const
{
    return Read(*this, "ShowMeasErrors", &DbVariantC::GetBooleanVal, PositionSet::DEFAULT_SHOW_MEAS_ERRORS);
}

void DbPositionSetAccessor::SetShowMeasErrors(bool on)
{
    SetValue("ShowMeasErrors", DbVariantC(on));
}

short DbPositionSetAccessor::GetMeasErrorTimeout() const
{
    // Signed, because -1 stands for an error that stays open; a missing field gives 60 seconds.
    return Read(*this, "MeasErrTimeout", &DbVariantC::GetShortVal, PositionSet::DEFAULT_MEAS_ERROR_TIMEOUT);
}

void DbPositionSetAccessor::SetMeasErrorTimeout(short seconds)
{
    SetValue("MeasErrTimeout", DbVariantC(seconds));
}

StringC DbPositionSetAccessor::GetDefaultReflector() const
{
    return ReadText(*this, "DfltReflector");
}

void DbPositionSetAccessor::SetDefaultReflector(const StringC& name)
{
    WriteText(*this, "DfltReflector", name);
}

// Monitoring sets.

void DbMonitoringSetAccessor::InitDefaults()
{
    // Writes the fields common to all sets first; without this call they would not be initialised
    // here.
    DbPositionSetAccessor::InitDefaults();
    SetAsSolid(false);
    SetUseBlander(false);
    // The literals here are repeated as fallbacks in the getters, 0.5F in GetBlander and 60 in
    // GetSleepSeconds, so change them together. The two modes, the masters and the alignment are
    // not written here; when missing they read as 0, empty and not in use.
    SetBlander(0.5F);
    SetBackupOn(true);
    SetSleepOn(false);
    SetSleepSeconds(60);
}

bool DbMonitoringSetAccessor::GetAsSolid() const
{
    return Read(*this, "AsSolid", &DbVariantC::GetBooleanVal, false);
}

void DbMonitoringSetAccessor::SetAsSolid(bool on)
{
    SetValue("AsSolid", DbVariantC(on));
}

bool DbMonitoringSetAccessor::GetUseBlander() const
{
    return Read(*this, "UseBlander", &DbVariantC::GetBooleanVal, false);
}

void DbMonitoringSetAccessor::SetUseBlander(bool on)
{
    SetValue("UseBlander", DbVariantC(on));
}

float DbMonitoringSetAccessor::GetBlander() const
{
    return Read(*this, "Blander", &DbVariantC::GetFloatVal, 0.5F);
}

void DbMonitoringSetAccessor::SetBlander(float metres)
{
    SetValue("Blander", DbVariantC(metres, DbVariantC::VU_Length));
}

int DbMonitoringSetAccessor::GetMeasureMode() const
{
    return Read(*this, "MeasMode", &DbVariantC::GetIntVal, 0);
}

void DbMonitoringSetAccessor::SetMeasureMode(int mode)
{
    // Narrowed to 16 bits, so a mode has to lie within 0 to 65535; -1 would be written as 65535.
    SetValue("MeasMode", DbVariantC(static_cast<unsigned short>(mode)));
}

int DbMonitoringSetAccessor::GetLowVisMode() const
{
    return Read(*this, "LowVisMode", &DbVariantC::GetIntVal, 0);
}

void DbMonitoringSetAccessor::SetLowVisMode(int mode)
{
    SetValue("LowVisMode", DbVariantC(static_cast<unsigned short>(mode)));
}

StringC DbMonitoringSetAccessor::GetMasterReflects() const
{
    return ReadText(*this, "MasterReflects");
}

void DbMonitoringSetAccessor::SetMasterReflects(const StringC& names)
{
    // A text of 254 characters is written, one of 255 is not. Nothing is cut off, and the list
    // stored before stays; the caller gets no result that tells of it.
    if (VERIFY(names.GetLength() <= LONGEST_MASTERS)) {
        WriteText(*this, "MasterReflects", names);
    }
}

bool DbMonitoringSetAccessor::GetBackupOn() const
{
    // Missing means on, unlike the other switches of this class, which fall back to off.
    return Read(*this, "BackupOn", &DbVariantC::GetBooleanVal, true);
}

void DbMonitoringSetAccessor::SetBackupOn(bool on)
{
    SetValue("BackupOn", DbVariantC(on));
}

bool DbMonitoringSetAccessor::GetSleepOn() const
{
    return Read(*this, "SleepOn", &DbVariantC::GetBooleanVal, false);
}

void DbMonitoringSetAccessor::SetSleepOn(bool on)
{
    SetValue("SleepOn", DbVariantC(on));
}

int DbMonitoringSetAccessor::GetSleepSeconds() const
{
    return Read(*this, "SleepSeconds", &DbVariantC::GetIntVal, 60);
}

void DbMonitoringSetAccessor::SetSleepSeconds(int seconds)
{
    SetValue("SleepSeconds", DbVariantC(seconds));
}

double DbMonitoringSetAccessor::GetAlignmentAz() const
{
    return ReadAzimuth(*this);
}

void DbMonitoringSetAccessor::SetAlignmentAz(double stored)
{
    WriteAzimuth(*this, stored);
}

// Positions.

void DbPositionAccessor::InitDefaults()
{
    SetName({});
    SetReflectorName({});
    // Once these zeros are stored, GetCoordinates and GetExpected return them instead of leaving
    // the caller's point alone. The measured place is not written here, so while it is missing
    // GetLastMeasured keeps what the caller passed in.
    SetCoordinates({0.0, 0.0, 0.0});
    SetExpected({0.0, 0.0, 0.0});
}

StringC DbPositionAccessor::GetName() const
{
    return ReadText(*this, "Name");
}

void DbPositionAccessor::SetName(const StringC& name)
{
    WriteText(*this, "Name", name);
}

StringC DbPositionAccessor::GetReflectorName() const
{
    return ReadText(*this, "ReflectorName");
}

void DbPositionAccessor::SetReflectorName(const StringC& name)
{
    WriteText(*this, "ReflectorName", name);
}

void DbPositionAccessor::GetCoordinates(SDI::CoordinatePointC& point) const
{
    // The caller's point is input as well as output, so it must hold sensible values before the
    // call.
    point = ReadPoint(*this, "", point);
}

void DbPositionAccessor::SetCoordinates(const SDI::CoordinatePointC& point)
{
    WritePoint(*this, "", point);
}

void DbPositionAccessor::GetExpected(SDI::CoordinatePointC& point) const
{
    // The expected place is stored under "Last", the last measured one under "Measured". Swapping
    // the prefixes would exchange the two places in existing jobs.
    point = ReadPoint(*this, "Last", point);
}

void DbPositionAccessor::SetExpected(const SDI::CoordinatePointC& point)
{
    WritePoint(*this, "Last", point);
}

void DbPositionAccessor::GetLastMeasured(SDI::CoordinatePointC& point) const
{
    point = ReadPoint(*this, "Measured", point);
}

void DbPositionAccessor::SetLastMeasured(const SDI::CoordinatePointC& point)
{
    WritePoint(*this, "Measured", point);
}

double DbPositionAccessor::GetLastMeasTime() const
{
    return Read(*this, "MeasuredTime", &DbVariantC::GetDoubleVal, 0.0);
}

void DbPositionAccessor::SetLastMeasTime(double dateTime)
{
    SetValue("MeasuredTime", DbVariantC(dateTime, DbVariantC::VU_Time));
}

bool DbPositionAccessor::GetLastTryFailed() const
{
    // A record without the field counts as not failed, even if the position was never measured;
    // GetLastMeasTime tells that by 0.
    return Read(*this, "LastTryFailed", &DbVariantC::GetBooleanVal, false);
}

void DbPositionAccessor::SetLastTryFailed(bool failed)
{
    SetValue("LastTryFailed", DbVariantC(failed));
}

double DbPositionAccessor::GetAlignmentAz() const
{
    return ReadAzimuth(*this);
}

void DbPositionAccessor::SetAlignmentAz(double stored)
{
    WriteAzimuth(*this, stored);
}

// Measuring.

int DbMonitoringMeasSettingAccessor::GetSetUniqueId() const
{
    // This accessor and the one for results give the same accessor name, so their keys are kept
    // distinct: SetUniqueId here, SetCount and LastMeas there.
    return Read(*this, "SetUniqueId", &DbVariantC::GetIntVal, -1);
}

void DbMonitoringMeasSettingAccessor::SetSetUniqueId(int id)
{
    // Written as unsigned, while -1 is the getter's answer for a missing field. With a 32-bit int,
    // -1 would go in as 4294967295.
    SetValue("SetUniqueId", DbVariantC(static_cast<unsigned>(id)));
}

int DbMonitoringMeasResultAccessor::GetSetCount() const
{
    return Read(*this, "SetCount", &DbVariantC::GetIntVal, -1);
}

bool DbMonitoringMeasResultAccessor::IsSetCountMissing() const
{
    DbVariantC value;
    // Asks for the key itself, not its value: a stored count of 0 is present, and no number has to
    // be reserved for the test.
    return !GetValue("SetCount", value);
}

void DbMonitoringMeasResultAccessor::SetSetCount(int count)
{
    SetValue("SetCount", DbVariantC(static_cast<unsigned>(count)));
}

double DbMonitoringMeasResultAccessor::GetLastMeas() const
{
    return Read(*this, "LastMeas", &DbVariantC::GetDoubleVal, 0.0);
}

void DbMonitoringMeasResultAccessor::SetLastMeas(double dateTime)
{
    SetValue("LastMeas", DbVariantC(dateTime, DbVariantC::VU_Time));
}

}  // namespace FWT
