/*
 * Keeps the description of a scan as a record: its name as the record's name, the rest as fields,
 * with the scan data only as file path and name. SetScan and GetScan must use the same keys.
 */
#include "ODM_DbScan.h"

#include "ODM_DbRecord.h"
#include "SDI_Scan.h"

namespace ODM {

DbScanRefC DbScanC::Create(DbDatabaseC* job, const SDI::ScanC& scan)
{
    DbStepC step;
    DbScanRefC record(job, InsertRecord(job, DK_Scan, StringC()));
    // SetScan has a step of its own inside this one, so nothing is final before the outer commit.
    record.SetScan(scan);
    step.Commit();
    return record;
}

SDI::ScanC DbScanC::GetScan() const
{
    SDI::ScanC scan;
    scan.SetName(GetName());
    scan.SetPointCount(GetUnsignedValue(".PointCount"));
    scan.SetTimeStamp(GetRealValue(".TimeStamp"));
    scan.SetState(GetIntegerValue(".State"));
    scan.SetScanDataFilePath(GetTextValue(".FilePath"));
    scan.SetScanDataFileName(GetTextValue(".FileName"));
    return scan;
}

void DbScanC::SetScan(const SDI::ScanC& scan)
{
    DbStepC step;
    SetName(scan.GetName());
    SetValue(".PointCount", scan.GetPointCount());
    SetValue(".TimeStamp", scan.GetTimeStamp());
    SetValue(".State", scan.GetState());
    SetValue(".FilePath", scan.GetScanDataFilePath());
    SetValue(".FileName", scan.GetScanDataFileName());
    step.Commit();
}

bool DbScanC::IsSelected() const
{
    // The selection is kept only here: SetScan leaves it as it was.
    return GetValue(".Selected").GetBooleanVal();
}

void DbScanC::SetSelected(bool selected)
{
    SetValue(".Selected", selected);
}

}  // namespace ODM
