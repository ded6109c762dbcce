/*
 * Keeps measurements, each in two rows with the same id. The object row has the packed data and,
 * as its owner, the technical point that was measured. The measurement row links to application,
 * setup, calibration and correction. Setters write one column at a time, and the getters of the
 * links look for the record behind the id.
 */
#include "ODM_DbOPTMeasurement.h"

#include "ODM_DbData.h"
#include "ODM_DbRecord.h"
#include "SDI_OPTMeasData.h"

namespace ODM {

DbOPTMeasurementRefC DbOPTMeasurementC::Create(const DbTechnicalPointC& point, const SDI::OPTMeasDataC& data)
{
    DbDatabaseC* job = point.GetDatabase();
    DbStepC step;
    // Measurements are given no name at all, where other kinds get an empty one. The object row
    // comes first because its id is needed for the second row.
    const unsigned id = InsertRecord(job, DK_Measurement, std::nullopt, point, PackData(data));
    // The links are left out here and have to be set one by one afterwards.
    job->GetStore().Write("INSERT INTO measurement(id) VALUES(?)", id);
    step.Commit();
    return {job, id};
}

SDI::OPTMeasDataC DbOPTMeasurementC::GetMeasData() const
{
    return UnpackData<SDI::OPTMeasDataC>(ReadData(*this));
}

void DbOPTMeasurementC::SetMeasData(const SDI::OPTMeasDataC& data)
{
    WriteData(*this, PackData(data));
}

DbApplicationRefC DbOPTMeasurementC::GetApplication() const
{
    // The join finds the application only as long as its record exists, so a link to a deleted one
    // reads like no link. The getters for setup, calibration and correction do the same.
    return {GetDatabase(),
            ReadId(*this, "SELECT o.id FROM measurement m JOIN object o ON o.id = m.application WHERE m.id = ?")};
}

void DbOPTMeasurementC::SetApplication(const DbApplicationC& application)
{
    // The new value belongs to the first question mark; the id of this record is bound to the
    // last.
    WriteRecord(*this, "UPDATE measurement SET application = ? WHERE id = ?", ToId(application, GetDatabase()));
}

DbOPTInstrumentSetupRefC DbOPTMeasurementC::GetSetup() const
{
    return {GetDatabase(),
            ReadId(*this, "SELECT o.id FROM measurement m JOIN object o ON o.id = m.setup WHERE m.id = ?")};
}

void DbOPTMeasurementC::SetSetup(const DbOPTInstrumentSetupC& setup)
{
    WriteRecord(*this, "UPDATE measurement SET setup = ? WHERE id = ?", ToId(setup, GetDatabase()));
}

DbOPTCalibrationRefC DbOPTMeasurementC::GetCalibration() const
{
    return {GetDatabase(),
            ReadId(*this, "SELECT o.id FROM measurement m JOIN object o ON o.id = m.calibration WHERE m.id = ?")};
}

void DbOPTMeasurementC::SetCalibration(const DbOPTCalibrationC& calibration)
{
    WriteRecord(*this, "UPDATE measurement SET calibration = ? WHERE id = ?", ToId(calibration, GetDatabase()));
}

DbOPTCorrectionRefC DbOPTMeasurementC::GetCorrection() const
{
    return {GetDatabase(),
            ReadId(*this, "SELECT o.id FROM measurement m JOIN object o ON o.id = m.correction WHERE m.id = ?")};
}

void DbOPTMeasurementC::SetCorrection(const DbOPTCorrectionC& correction)
{
    WriteRecord(*this, "UPDATE measurement SET correction = ? WHERE id = ?", ToId(correction, GetDatabase()));
}

DbTechnicalPointRefC DbOPTMeasurementC::GetTechnicalPoint() const
{
    // The point is the owner in the object row, not a column of the measurement. That is how a
    // query by owner finds the measurements of a point.
    return {GetDatabase(), ReadId(*this, "SELECT owner FROM object WHERE id = ?")};
}

void DbOPTMeasurementC::SetTechnicalPoint(const DbTechnicalPointC& point)
{
    WriteRecord(*this, "UPDATE object SET owner = ? WHERE id = ?", ToId(point, GetDatabase()));
}

DbTechnicalPointRefC DbOPTMeasurementC::GetStationPoint() const
{
    // The station isn't stored with the measurement: another station in the setup changes it for
    // each measurement that refers to that setup.
    return GetSetup()->GetStationPoint();
}

}  // namespace ODM
