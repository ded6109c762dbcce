/*
 * Keeps the calibration of an instrument: the values packed into the data of the record, the
 * instrument as a reference field. The two are written together on creation and can be replaced
 * one by one later.
 */
#include "ODM_DbOPTCalibration.h"

#include "ODM_DbData.h"
#include "ODM_DbRecord.h"
#include "SDI_OPTCalibration.h"

namespace ODM {

DbOPTCalibrationRefC DbOPTCalibrationC::Create(const DbInstrumentC& instrument, const SDI::OPTCalibrationC& data)
{
    // The record goes to the job of the instrument, as GetInstrument looks the id up in the
    // calibration's own job.
    DbDatabaseC* job = instrument.GetDatabase();
    DbStepC step;
    DbOPTCalibrationRefC calibration(job, InsertRecord(job, DK_Calibration, StringC(), DbObjectC(), PackData(data)));
    calibration.SetInstrument(instrument);
    step.Commit();
    return calibration;
}

SDI::OPTCalibrationC DbOPTCalibrationC::GetCalibration() const
{
    return UnpackData<SDI::OPTCalibrationC>(ReadData(*this));
}

void DbOPTCalibrationC::SetCalibration(const SDI::OPTCalibrationC& data)
{
    WriteData(*this, PackData(data));
}

DbInstrumentRefC DbOPTCalibrationC::GetInstrument() const
{
    return {GetDatabase(), GetReference(".Instrument")};
}

void DbOPTCalibrationC::SetInstrument(const DbInstrumentC& instrument)
{
    // A null instrument empties the field; GetInstrument then finds id 0.
    SetReference(".Instrument", instrument);
}

}  // namespace ODM
