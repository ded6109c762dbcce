#include "PCC_ScanSelection.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "CPI_Result.h"
#include "GUI_BusyIndicator.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbJob.h"
#include "ODM_DbTransaction.h"
#include "SIO_SdbReader.h"

#include <algorithm>
#include <charconv>

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

/// Runs work for each scan of the measurement job, in one transaction.
template <class WorkT>
bool ForAllScans(int write, WorkT work)
{
    ODM::DbDatabaseC* job = ABL::GetMeasurementJob();
    if (job == nullptr) {
        return false;
    }
    ODM::DbTransactionC transaction(job);
    transaction.Begin(write);
    try {
        for (auto place = ODM::DbScanExtentC(job).Query(); !place.IsAtEnd(); place.Next()) {
            work(place.Get());
        }
        transaction.Commit();
        return true;
    } catch (const ODM::DbErrorC& error) {
        transaction.HandleError(error, write);
        return false;
    }
}

void AppendNumber(std::string& text, double value)
{
    char digits[400];
    text.append(digits, std::to_chars(digits, std::end(digits), value, std::chars_format::fixed, 3).ptr);
    text += ' ';
}

void AppendLine(std::string& text, const SIO::SdbPointC& point)
{
    AppendNumber(text, point.x);
    AppendNumber(text, point.y);
    AppendNumber(text, point.z);
    const auto intensity = static_cast<short>(static_cast<short>(point.intensity) / 16 - 2048);
    text += std::to_string(intensity);
    for (const unsigned char colour : point.colour) {
        text += ' ' + std::to_string(colour);
    }
    text += "\r\n";
}

}  // namespace

StringC GetScanFilePath(const SDI::ScanC& scan, int jobKind)
{
    const bool isDataJob = jobKind == ABL::AppSystemInfoC::JM_DataJob;
    constexpr int scans = 2;

    StringC folder = scan.GetScanDataFilePath();
    const auto* job =
        ABL::AppSystemInfoC::Instance()->GetJobDatabase(static_cast<ABL::AppSystemInfoC::JobModeT>(jobKind));
    if (folder.IsEmpty() && job != nullptr) {
        folder = IO::Path::Combine(IO::Utils::GetFolderPath(isDataJob ? IO::F_DataJob : IO::F_MeasJob),
                                   job->GetJob()->GetFolderName(scans));
    }
    const StringC path = IO::Path::Combine(folder, scan.GetScanDataFileName());
    return IO::Path::GetExtension(path).CompareNoCase(L".sdb") == 0 ? path : path + L".sdb";
}

void ScanSelection::Add(const ODM::DbScanRefC& scan, int jobKind)
{
    auto spScan = std::make_shared<SDI::ScanC>(scan->GetScan());
    const StringC path = GetScanFilePath(*spScan, jobKind);
    spScan->SetScanDataFilePath(IO::Path::GetDirectoryName(path));
    spScan->SetScanDataFileName(IO::Path::GetFileName(path));

    Name = Name.IsEmpty() ? spScan->GetName() : Name + L"," + spScan->GetName();
    TotalPointCount += spScan->GetPointCount();
    UniqueIds.push_back(scan.GetUniqueId());
    Scans.push_back(std::move(spScan));
}

bool ReadScanSelection(std::vector<unsigned>& scanIds)
{
    scanIds.clear();
    return ForAllScans(0, [&scanIds](const ODM::DbScanRefC& scan) {
        if (scan->IsSelected()) {
            scanIds.push_back(scan.GetUniqueId());
        }
    });
}

void ApplyScanSelection(const std::vector<unsigned>& scanIds)
{
    ScanSelectionCommand command;
    command.m_scanIds = scanIds;
    command.Execute();
}

bool ScanSelectionCommand::Execute()
{
    const GUI::BusyIndicatorC busy;
    return ForAllScans(1, [this](const ODM::DbScanRefC& scan) {
        const bool isListed = std::find(m_scanIds.begin(), m_scanIds.end(), scan.GetUniqueId()) != m_scanIds.end();
        const bool isSelected = scan->IsSelected();
        const bool isWanted = m_bSelect ? isListed : isSelected && !isListed;
        if (isSelected != isWanted) {
            scan->SetSelected(isWanted);
        }
    });
}

void ExportToText(const StringC& scanPath, const StringC& textPath)
{
    constexpr unsigned blockSize = 10000;

    API::Log(CHANNEL, 3, "ExportToText: %s\n", textPath);
    SIO::SdbReaderC reader;
    if (reader.Open(scanPath, 1) != CPI::RC_OK) {
        return;
    }
    FILE* const file = IO::File::Open(textPath, "wb");
    if (file == nullptr) {
        return;
    }
    unsigned totalPoints = 0;
    VERIFY(CPI::RC_OK == reader.GetNumberOfPoints(totalPoints));
    std::string text = std::to_string(totalPoints) + "\r\n";

    SIO::SdbChunkIteratorC place(blockSize);
    std::vector<SIO::SdbPointC> points;
    SIO::VectorBasedPointIteratorC<> target(points);
    bool isWritten = true;
    while (place.HasMore() && isWritten) {
        unsigned read = 0;
        VERIFY(CPI::RC_OK == reader.ReadPoints(place, target, read));
        for (const SIO::SdbPointC& point : points) {
            AppendLine(text, point);
        }
        isWritten = std::fwrite(text.data(), 1, text.size(), file) == text.size();
        text.clear();
        place.Next();
        target.Reset();
    }
    const bool isClosed = std::fclose(file) == 0;
    if (!isWritten || !isClosed) {
        API::Log(CHANNEL, 6, "ExportToText: %s can't be written", textPath);
        IO::File::Delete(textPath);
    }
}

}  // namespace PCC
