/*
 * Gives typed access to the fields of this application's database records. Attach is the common
 * entry: for a new record it has InitDefaults write the starting values, while an existing record
 * keeps what it holds. The other methods work on the record attached before.
 */
#include "HRN_Records.h"

#include "API_Assert.h"

namespace HRN::ACS {
namespace {

std::string GetMeasurementKey(int index)
{
    return "_F1MeasId" + std::to_string(index);
}

}  // namespace

bool GenDbAccessorC::Attach(const ODM::DbObjectC& record)
{
    const bool isNew = DbGenericResultAccessorC::Attach(record);
    if (isNew) {
        InitDefaults();
    }
    return isNew;
}

std::optional<double> GenDbAccessorC::GetDouble(const char* key) const
{
    ODM::DbVariantC value;
    // A missing field and one stored as null both come back as nullopt, which keeps them apart
    // from a real 0.0.
    return GetValue(key, value) && !value.IsNull() ? std::optional(value.GetDoubleVal()) : std::nullopt;
}

void DbApplSettingsAccessorC::InitDefaults()
{
    SetLineId({});
    SetDescription({});
    SetOperator({});
    SetStatus(L"Open");
    SetMeasCompleted(true);
}

void DbApplSettingsAccessorC::SetOpenSights(const StringC& sights)
{
    if (sights.IsEmpty()) {
        // The field is removed instead of stored empty, so that its presence alone tells that
        // there are open sights.
        GetResult()->RemoveField(OPEN_SIGHTS);
    } else {
        SetValue(OPEN_SIGHTS, sights);
    }
}

void DbMeasurementResultsAccessorC::InitDefaults()
{
    SetHeightDiffAvg(0.0);
    SetHzDistanceAvg(0.0);
    SetStatisticsUsed(false);
    SetF2MeasId(0);
    SetSetNumber(0);
}

void DbPointResultAccessorC::InitDefaults()
{
    SetNumberOfSets(0);
    SetHeightDiffAvg(0.0);
    SetHzDistanceAvg(0.0);
    for (int i = 0; i < MEASUREMENT_COUNT; ++i) {
        SetF1MeasId(i, 0);
    }
}

std::optional<int> DbPointResultAccessorC::GetNumberOfSets() const
{
    ODM::DbVariantC value;
    // Nullopt means that the record lacks the field; a new record has 0 from InitDefaults.
    return GetValue("_NumberOfSets", value) ? std::optional(value.GetIntVal()) : std::nullopt;
}

unsigned DbPointResultAccessorC::GetF1MeasId(int index) const
{
    if (!VERIFY(index >= 0 && index < MEASUREMENT_COUNT)) {
        // The same 0 that InitDefaults writes into unused slots, so an index out of range reads
        // like a slot without a measurement.
        return 0;
    }
    return static_cast<unsigned>(GetIntegerValue(GetMeasurementKey(index).c_str()));
}

void DbPointResultAccessorC::SetF1MeasId(int index, unsigned id)
{
    if (VERIFY(index >= 0 && index < MEASUREMENT_COUNT)) {
        // Stored as a signed integer; GetF1MeasId casts it back, which restores large ids too.
        SetValue(GetMeasurementKey(index).c_str(), static_cast<int>(id));
    }
}

}  // namespace HRN::ACS
