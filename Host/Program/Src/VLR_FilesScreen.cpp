/*
 * Shows the files found by FindUserFiles in a table with name, folder, time and size, and displays
 * the selected one on F1. The list is taken once, when the screen is constructed, so files written
 * later appear when it is opened again. Row numbers are the link between the table and m_files,
 * which therefore must keep its order.
 */
#include "VLR_FilesScreen.h"

#include "ABL_MemoryDeviceCtrl.h"
#include "CPI_Sensor.h"
#include "GMAT_DateTime.h"
#include "GUI_Format.h"
#include "GUI_ListMultiColCtrl.h"
#include "GUI_Message.h"
#include "GUI_TableDialog.h"
#include "VLR_Files.h"

namespace VLR {
namespace {

enum ColumnT { CO_Name, CO_Folder, CO_Time, CO_Size };

StringC FormatSize(std::uintmax_t bytes)
{
    constexpr std::uintmax_t kilo = 1024;
    // Below one megabyte the size is rounded up, so a single byte shows as 1 KB and 1500 bytes as
    // 2 KB. From there on it is cut off: 1900000 bytes show as 1 MB.
    return StringC(bytes < kilo * kilo ? std::to_string((bytes + kilo - 1) / kilo) + " KB"
                                       : std::to_string(bytes / kilo / kilo) + " MB");
}

StringC FormatTime(const std::filesystem::path& file)
{
    std::error_code gone;
    // The file clock may count from another epoch than the system clock, so the time is converted
    // before it becomes a time_t.
    const auto written = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(file, gone));
    const double time = GMAT::DateTimeFromTimeT(std::chrono::system_clock::to_time_t(
        std::chrono::time_point_cast<std::chrono::system_clock::duration>(written)));
    return GUI::Date2String(time) + L" " + GUI::Time2String(time);
}

/// A copy on the card has the same name.
StringC FormatFolder(const std::filesystem::path& file)
{
    using ABL::AppSystemInfoC;
    const StringC folder(file.parent_path().filename().string());
    const auto device = static_cast<AppSystemInfoC::eDevicesT>(GetDevice(file));
    return device == AppSystemInfoC::eInternalMemory ? folder
                                                     : ABL::MemoryDeviceCtrlC::GetDeviceName(device) + L", " + folder;
}

}  // namespace

FilesControllerC::FilesControllerC() : m_files(FindUserFiles()), m_pList(new GUI::ListMultiColCtrlC)
{
    constexpr std::size_t mostRows = 1000;
    // The newest files come first, so the oldest are dropped. The limit also keeps the row numbers
    // within a short.
    m_files.resize(std::min(m_files.size(), mostRows));
    SetTitle(L"Files");
    SetKey(F1, L"Show", !m_files.empty());
    m_pList->AddCol(L"File", CO_Name);
    m_pList->AddCol(L"Folder", CO_Folder);
    m_pList->AddCol(L"Written", CO_Time);
    m_pList->AddCol(L"Size", CO_Size);
    for (short row = 0; row < static_cast<short>(m_files.size()); ++row) {
        const std::filesystem::path& file = m_files[static_cast<std::size_t>(row)];
        std::error_code gone;
        m_pList->AddRow(row);
        m_pList->SetCellText(CO_Name, row, StringC(file.filename().string()));
        m_pList->SetCellText(CO_Folder, row, FormatFolder(file));
        m_pList->SetCellText(CO_Time, row, FormatTime(file));
        m_pList->SetCellText(CO_Size, row, FormatSize(std::filesystem::file_size(file, gone)));
    }
    m_pList->SetSelectedId(0);
    AddDialog(1, new GUI::TableDialogC(m_pList), true);
}

void FilesControllerC::OnF1Pressed()
{
    const short row = m_pList->GetSelectedId();
    // The sign is tested first, because a negative row would turn into a huge index.
    if (row >= 0 && !CPI::Sensor()->DisplayFile(StringC(m_files[static_cast<std::size_t>(row)].string()))) {
        GUI::ShowInfoText(L"The file is not there any more.");
    }
}

}  // namespace VLR
