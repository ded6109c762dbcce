/*
 * Collects scans into a ScanSelection, reads and sets their marks in the measurement job, and
 * writes scan files as text. Both ways of handling marks go through ForAllScans, which commits
 * only after the last scan. Scan files are read in blocks of 10000 points, by the check for damage
 * as well as by the export.
 */
#include "PCC_ScanSelection.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_File.h"
#include "API_Log.h"
#include "CPI_Result.h"
#include "GUIEx_ScanComboLineCtrl.h"
#include "GUI_BusyIndicator.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbTransaction.h"
#include "SIO_SdbReader.h"

#include <algorithm>
#include <charconv>
#include <filesystem>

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
        // Reached only when work has run for each scan; a DbErrorC on the way goes to HandleError
        // instead.
        transaction.Commit();
        return true;
    } catch (const ODM::DbErrorC& error) {
        transaction.HandleError(error, write);
        return false;
    }
}

void AppendNumber(std::string& text, double value)
{
    // The largest double has 309 digits before the point; with sign, point and three decimals that
    // makes 314, so the buffer can't be too small. to_chars ignores the locale, so the decimal
    // sign is a point.
    char digits[400];
    text.append(digits, std::to_chars(digits, std::end(digits), value, std::chars_format::fixed, 3).ptr);
    text += ' ';
}

void AppendLine(std::string& text, const SIO::SdbPointC& point)
{
    AppendNumber(text, point.x);
    AppendNumber(text, point.y);
    AppendNumber(text, point.z);
    // Integer division by 16, then a shift: 32768 becomes 0, and 0 becomes -2048.
    text += std::to_string(static_cast<int>(point.intensity) / 16 - 2048);
    for (const unsigned char colour : point.colour) {
        text += ' ' + std::to_string(colour);
    }
    text += "\r\n";
}

void AppendName(StringC& names, const StringC& name)
{
    names = names.IsEmpty() ? name : names + L"," + name;
}

/// Reads all of it: a power cut can leave holes in the middle.
bool IsReadable(const StringC& path)
{
    constexpr unsigned blockSize = 10000;

    SIO::SdbReaderC reader;
    if (reader.Open(path, 1) != CPI::RC_OK) {
        return false;
    }
    SIO::SdbChunkIteratorC place(blockSize);
    std::vector<SIO::SdbPointC> points;
    SIO::VectorBasedPointIteratorC<> target(points);
    for (; place.HasMore(); place.Next()) {
        unsigned read = 0;
        // The points themselves are dropped; only the result of each read counts.
        if (reader.ReadPoints(place, target, read) != CPI::RC_OK) {
            return false;
        }
        target.Reset();
    }
    return true;
}

}  // namespace

StringC ScanSelection::RemoveUnreadable()
{
    StringC unreadable;
    ScanSelection kept;
    for (std::size_t i = 0; i < Scans.size(); ++i) {
        const SDI::ScanC& scan = *Scans[i];
        if (IsReadable(IO::Path::Combine(scan.GetScanDataFilePath(), scan.GetScanDataFileName()))) {
            AppendName(kept.Name, scan.GetName());
            kept.TotalPointCount += scan.GetPointCount();
            // Ids and scans are added in pairs, since the same index must lead to both.
            kept.UniqueIds.push_back(UniqueIds[i]);
            kept.Scans.push_back(Scans[i]);
        } else {
            AppendName(unreadable, scan.GetName());
        }
    }
    // The kept selection has its Name joined anew from the scans. When nothing is left out the old
    // one stays untouched, with a Name that was set in another way.
    if (!unreadable.IsEmpty()) {
        *this = std::move(kept);
    }
    return unreadable;
}

void ScanSelection::Add(const ODM::DbScanRefC& scan)
{
    // Folder and file name are set on a new ScanC, not on the database record.
    auto spScan = std::make_shared<SDI::ScanC>(scan->GetScan());
    const StringC path = GUIEx::ScanComboBoxCtrl::GetScanFilePath(scan);
    spScan->SetScanDataFilePath(IO::Path::GetDirectoryName(path));
    spScan->SetScanDataFileName(IO::Path::GetFileName(path));

    AppendName(Name, spScan->GetName());
    TotalPointCount += spScan->GetPointCount();
    UniqueIds.push_back(scan.GetUniqueId());
    Scans.push_back(std::move(spScan));
}

bool ReadScanSelection(std::vector<unsigned>& scanIds)
{
    // Ids from an earlier call must not mix with the new ones. After a failure the list may hold
    // those read before the error.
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
    // m_bSelect stays true, so scans that aren't listed lose their mark.
    command.m_scanIds = scanIds;
    command.Execute();
}

bool ScanSelectionCommand::Execute()
{
    const GUI::BusyIndicatorC busy;
    return ForAllScans(1, [this](const ODM::DbScanRefC& scan) {
        const bool isListed = std::find(m_scanIds.begin(), m_scanIds.end(), scan.GetUniqueId()) != m_scanIds.end();
        const bool isSelected = scan->IsSelected();
        // With scans 1 and 2 marked and 2 and 3 listed, true leaves 2 and 3 marked, false leaves
        // only 1.
        const bool isWanted = m_bSelect ? isListed : isSelected && !isListed;
        // Records whose mark is already right are not written.
        if (isSelected != isWanted) {
            scan->SetSelected(isWanted);
        }
    });
}

namespace {

bool WriteText(SIO::SdbReaderC& reader, FILE* file)
{
    constexpr unsigned blockSize = 10000;

    unsigned totalPoints = 0;
    if (reader.GetNumberOfPoints(totalPoints) != CPI::RC_OK) {
        return false;
    }
    // The number of points makes the first line, which goes out together with the first block.
    std::string text = std::to_string(totalPoints) + "\r\n";
    SIO::SdbChunkIteratorC place(blockSize);
    std::vector<SIO::SdbPointC> points;
    SIO::VectorBasedPointIteratorC<> target(points);
    while (place.HasMore()) {
        unsigned read = 0;
        if (reader.ReadPoints(place, target, read) != CPI::RC_OK) {
            return false;
        }
        for (const SIO::SdbPointC& point : points) {
            AppendLine(text, point);
        }
        if (std::fwrite(text.data(), 1, text.size(), file) != text.size()) {
            return false;
        }
        text.clear();
        place.Next();
        target.Reset();
    }
    return true;
}

}  // namespace

bool ExportToText(const StringC& scanPath, const StringC& textPath)
{
    API::Log(CHANNEL, 3, "ExportToText: %s\n", textPath);
    const StringC partPath = textPath + L".part";  // the file before stays until the new one is whole
    SIO::SdbReaderC reader;
    // The scan is opened first, so one that can't be opened leaves no part file behind.
    FILE* const file = reader.Open(scanPath, 1) == CPI::RC_OK ? IO::File::Open(partPath, "wb") : nullptr;
    if (file == nullptr) {
        return false;
    }
    const bool isWritten = WriteText(reader, file);
    // CloseWritten comes first in the condition so that the file is closed even when WriteText
    // failed. Only a file that was both written and closed without error replaces the old one.
    if (API::CloseWritten(file) && isWritten &&
        API::PutInPlace(IO::Path::ToFilesystemPath(partPath), IO::Path::ToFilesystemPath(textPath))) {
        return true;
    }
    API::Log(CHANNEL, 6, "ExportToText: %s can't be written", textPath);
    IO::File::Delete(partPath);
    return false;
}

}  // namespace PCC
