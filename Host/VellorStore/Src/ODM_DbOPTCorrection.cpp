/*
 * Keeps corrections of measurements, packed into the data of a record, along with the time at
 * which the record was made.
 */
#include "ODM_DbOPTCorrection.h"

#include "GMAT_DateTime.h"
#include "ODM_DbData.h"
#include "ODM_DbRecord.h"
#include "SDI_OPTCorrection.h"

namespace ODM {

DbOPTCorrectionRefC DbOPTCorrectionC::Create(DbDatabaseC* job, const SDI::OPTCorrectionC& data)
{
    DbStepC step;
    DbOPTCorrectionRefC correction(job, InsertRecord(job, DK_Correction, StringC(), DbObjectC(), PackData(data)));
    // The time is that of creation. SetCorrection replaces the data and leaves it alone.
    correction.SetTime(GMAT::Now());
    step.Commit();
    return correction;
}

SDI::OPTCorrectionC DbOPTCorrectionC::GetCorrection() const
{
    return UnpackData<SDI::OPTCorrectionC>(ReadData(*this));
}

void DbOPTCorrectionC::SetCorrection(const SDI::OPTCorrectionC& data)
{
    WriteData(*this, PackData(data));
}

}  // namespace ODM
