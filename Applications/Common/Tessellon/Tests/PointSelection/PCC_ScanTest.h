/*
 * Gives a test job a scan in two halves that have to agree: a point file in the Scans folder
 * beside the job's database, and a database entry with the same name and point count.
 */
#pragma once

#include "CPI_Result.h"
#include "ODM_DbScan.h"
#include "SDI_Scan.h"
#include "SIO_SdbReader.h"
#include "TST_Job.h"

#include <filesystem>

/// A scan of the measurement job with its file: points along a line, 1 mm apart.
inline ODM::DbScanRefC MakeScan(ODM::DbDatabaseC* job, const std::string& name, unsigned count)
{
    const auto folder = std::filesystem::path(job->GetPath().ToUtf8()).parent_path() / "Scans";
    std::filesystem::create_directories(folder);
    std::vector<SIO::SdbPointC> points;
    for (unsigned i = 0; i < count; ++i) {
        points.push_back({600000 + 0.001 * i, 5200000, 400, static_cast<unsigned short>(i), {1, 2, 3}});
    }
    SIO::SdbWriterC writer;
    EXPECT_EQ(writer.Create(StringC((folder / (name + ".sdb")).string())), CPI::RC_OK);
    EXPECT_EQ(writer.WritePoints(points.data(), count), CPI::RC_OK);
    EXPECT_EQ(writer.Close(), CPI::RC_OK);

    SDI::ScanC scan;
    scan.SetName(StringC(name));
    // The name goes in bare, while the file on disk has the folder and the extension .sdb around
    // it.
    scan.SetScanDataFileName(StringC(name));
    scan.SetPointCount(count);
    scan.SetState(SDI::ScanC::SS_Measured);
    return ODM::DbScanC::Create(job, scan);
}
