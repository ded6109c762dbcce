/*
 * Keeps the setup of an instrument on a station. The setup data are packed into the record, while
 * the points and the instrument are reference fields that can be changed without touching the
 * data. Measurements refer to a setup and get their station through it.
 */
#include "ODM_DbOPTInstrumentSetup.h"

#include "GMAT_DateTime.h"
#include "ODM_DbData.h"
#include "ODM_DbRecord.h"
#include "SDI_OPTSetupData.h"

namespace ODM {

DbOPTInstrumentSetupRefC DbOPTInstrumentSetupC::Create(const DbTechnicalPointC& station, const SDI::OPTSetupDataC& data,
                                                       const DbInstrumentC& instrument)
{
    // The station decides on the job. The instrument has to be of the same one, since references
    // are looked up by id in the setup's own job.
    DbDatabaseC* job = station.GetDatabase();
    DbStepC step;
    DbOPTInstrumentSetupRefC setup(job, InsertRecord(job, DK_Setup, StringC(), DbObjectC(), PackData(data)));
    // Backsight and further station are not set here; their getters find id 0 until somebody sets
    // them.
    setup.SetStationPoint(station);
    setup.SetInstrument(instrument);
    setup.SetTime(GMAT::Now());
    step.Commit();
    return setup;
}

SDI::OPTSetupDataC DbOPTInstrumentSetupC::GetSetupData() const
{
    return UnpackData<SDI::OPTSetupDataC>(ReadData(*this));
}

void DbOPTInstrumentSetupC::SetSetupData(const SDI::OPTSetupDataC& data)
{
    // Replaces the packed data as a whole. To change one value, get the data, change it and set it
    // again.
    WriteData(*this, PackData(data));
}

DbTechnicalPointRefC DbOPTInstrumentSetupC::GetStationPoint() const
{
    return {GetDatabase(), GetReference(".StationPoint")};
}

void DbOPTInstrumentSetupC::SetStationPoint(const DbTechnicalPointC& point)
{
    // The references to points are stored as VT_Point, the one to the instrument with the default
    // type of SetReference.
    SetReference(".StationPoint", point, API::VT_Point);
}

DbTechnicalPointRefC DbOPTInstrumentSetupC::GetBacksightPoint() const
{
    // A backsight point that was deleted since reads like one that was never set, because
    // GetReference asks for records that still exist.
    return {GetDatabase(), GetReference(".BacksightPoint")};
}

void DbOPTInstrumentSetupC::SetBacksightPoint(const DbTechnicalPointC& point)
{
    SetReference(".BacksightPoint", point, API::VT_Point);
}

DbTechnicalPointRefC DbOPTInstrumentSetupC::GetFurtherStation() const
{
    return {GetDatabase(), GetReference(".FurtherStation")};
}

void DbOPTInstrumentSetupC::SetFurtherStation(const DbTechnicalPointC& point)
{
    SetReference(".FurtherStation", point, API::VT_Point);
}

DbInstrumentRefC DbOPTInstrumentSetupC::GetInstrument() const
{
    return {GetDatabase(), GetReference(".Instrument")};
}

void DbOPTInstrumentSetupC::SetInstrument(const DbInstrumentC& instrument)
{
    SetReference(".Instrument", instrument);
}

}  // namespace ODM
