/*
 * Carries the settings between an archive, the FDCConfigC in memory and the items of the settings
 * screen. Two lists do the work: VisitArchive has the values in stored order and VisitItems pairs
 * item ids with getters and setters. Loading and storing both walk the first, ReadFromConfig and
 * WriteToConfig the second, so the two directions cannot drift apart. The output file stands
 * outside the second list because two items share it. GetSerialLine turns the serial codes into
 * figures, and FindStreamFile works out the present path of the output file.
 */
#include "FDC_ConfigModel.h"

#include "API_Assert.h"
#include "CPI_Archive.h"
#include "IO_Path.h"
#include "IO_Utils.h"

#include <type_traits>

namespace FDC {
namespace {

// In characters. Only LoadFromArchive applies it, to each text but the path of the output file;
// the setters take longer texts as they are.
constexpr int LONGEST_TEXT = 17;

/// Each item with its getter and setter, the output file apart.
template <class VisitorT>
void VisitItems(VisitorT visit)
{
    using ConfigT = FDCConfigC;
    using ModelT = FDCConfigModelC;

    // The type that a getter returns has to fit the value type with which the constructor of
    // FDCConfigModelC adds the item: bool, unsigned, double or text. A new setting needs an entry
    // in both places.
    visit(ModelT::MI_Autostart, &ConfigT::IsAutoStart, &ConfigT::SetAutoStart);
    visit(ModelT::MI_StreamCond, &ConfigT::GetStreamingCondition, &ConfigT::SetStreamingCondition);
    visit(ModelT::MI_DriftDetect, &ConfigT::IsDetectClockDrift, &ConfigT::SetDetectClockDrift);
    visit(ModelT::MI_StreamTimeDiff, &ConfigT::GetStreamingTimeDiff, &ConfigT::SetStreamingTimeDiff);
    visit(ModelT::MI_StreamDistDiff, &ConfigT::GetStreamingDistDiff, &ConfigT::SetStreamingDistDiff);
    visit(ModelT::MI_StreamHgtDiff, &ConfigT::GetStreamingHeightDiff, &ConfigT::SetStreamingHeightDiff);
    visit(ModelT::MI_StreamStatDiff, &ConfigT::GetStreamingStationaryLimit, &ConfigT::SetStreamingStationaryLimit);
    visit(ModelT::MI_StreamStatTime, &ConfigT::GetStreamingStationaryTime, &ConfigT::SetStreamingStationaryTime);
    visit(ModelT::MI_InterfacePort, &ConfigT::GetStreamingInterface, &ConfigT::SetStreamingInterface);
    visit(ModelT::MI_StreamFormat, &ConfigT::GetStreamingFormat, &ConfigT::SetStreamingFormat);
    visit(ModelT::MI_StreamDevice, &ConfigT::GetDeviceName, &ConfigT::SetDeviceName);
    visit(ModelT::MI_OutFileChoice, &ConfigT::GetIsExistingFileUsed, &ConfigT::SetIsExistingFileUsed);
    visit(ModelT::MI_PcPort, &ConfigT::GetPcPort, &ConfigT::SetPcPort);
    visit(ModelT::MI_Baudrate, &ConfigT::GetRS232Baudrate, &ConfigT::SetRS232Baudrate);
    visit(ModelT::MI_Parity, &ConfigT::GetRS232Parity, &ConfigT::SetRS232Parity);
    visit(ModelT::MI_DataBits, &ConfigT::GetRS232DataBits, &ConfigT::SetRS232DataBits);
    visit(ModelT::MI_StopBits, &ConfigT::GetRS232StopBits, &ConfigT::SetRS232StopBits);
    visit(ModelT::MI_FlowCtrl, &ConfigT::GetRS232FlowControl, &ConfigT::SetRS232FlowControl);
    visit(ModelT::MI_IpAddress, &ConfigT::GetIpAddress, &ConfigT::SetIpAddress);
    visit(ModelT::MI_NumSync, &ConfigT::GetNumInitSync, &ConfigT::SetNumInitSync);
    visit(ModelT::MI_IpServer, &ConfigT::IsIpServer, &ConfigT::SetIpServer);
    visit(ModelT::MI_IpPort, &ConfigT::GetIpPort, &ConfigT::SetIpPort);
    visit(ModelT::MI_MemDevice, &ConfigT::GetMemoryDevice, &ConfigT::SetMemoryDevice);
    visit(ModelT::MI_MemDevDir, &ConfigT::GetStreamDirectory, &ConfigT::SetStreamDirectory);
    visit(ModelT::MI_ApplRemInterf, &ConfigT::GetApplRemoteInterface, &ConfigT::SetApplRemoteInterface);
}

}  // namespace

FDCConfigC::FDCConfigC(int applicationId)
{
    SetApplicationId(static_cast<unsigned>(applicationId));
    SetVersion(VERSION);
}

/// The values in the order in which they are stored; `half` for numbers that take 16 bits there.
template <class VisitorT>
void FDCConfigC::VisitArchive(ValuesT& values, unsigned version, VisitorT visit)
{
    constexpr bool half = true;

    // This order is the stored format. A new value goes to the end, behind a version check of its
    // own, because archives of earlier versions stop before it.
    visit(values.m_bAutoStart);
    visit(values.m_uCondition);
    visit(values.m_uTimeDiff);
    visit(values.m_dDistDiff);
    visit(values.m_dHeightDiff);
    visit(values.m_dStationaryLimit);
    visit(values.m_uStationaryTime);
    // Version 1 ends after these seven values. A number above VERSION is treated the same way, as
    // nothing is known about what follows there.
    if (version < 2 || version > VERSION) {
        return;
    }
    visit(values.m_uInterface, half);
    visit(values.m_uFormat, half);
    visit(values.m_strDeviceName);
    visit(values.m_strPcPort);
    visit(values.m_uBaudrate, half);
    visit(values.m_uParity, half);
    visit(values.m_uDataBits, half);
    visit(values.m_uStopBits, half);
    visit(values.m_uFlowControl, half);
    // Version 2 ends with the flow control, version 3 with the IP port, version 4 with the clock
    // drift.
    if (version < 3) {
        return;
    }
    visit(values.m_strIpAddress);
    visit(values.m_uNumInitSync);
    visit(values.m_bIpServer);
    visit(values.m_strIpPort);
    if (version < 4) {
        return;
    }
    visit(values.m_uApplRemoteInterface, half);
    visit(values.m_bDetectClockDrift);
    if (version < 5) {
        return;
    }
    visit(values.m_bExistingFileUsed);
    visit(values.m_uMemoryDevice, half);
    visit(values.m_uDirectory, half);
    visit(values.m_strFile);
}

// Without an archive the defaults come back. With one, values that its version does not have keep
// what they held before, which in a new object is the default.
void FDCConfigC::LoadFromArchive(unsigned selector, CPI::ArchiveC* archive)
{
    if (selector != 0) {
        return;
    }
    if (archive == nullptr) {
        // The path outlives the reset, so it is copied before the assignment wipes it.
        const StringC file = m_values.m_strFile;
        m_values = ValuesT();
        m_values.m_strFile = file;
        return;
    }
    unsigned version = 0;
    archive->GetVersionNumber(&version);
    // After the first failed read the && skips all further ones, though the visitor still runs
    // through the remaining values.
    bool isRead = true;
    VisitArchive(m_values, version, [&]<class T>(T& value, bool half = false) {
        if constexpr (std::is_same_v<T, unsigned>) {
            // The archive holds two bytes here, so the read needs a variable of that size; reading
            // into the unsigned itself would take the wrong number of bytes and shift all that
            // follows.
            if (half) {
                auto stored = static_cast<unsigned short>(value);
                isRead = isRead && archive->ReadIfThere(stored);
                value = stored;
                return;
            }
        }
        isRead = isRead && archive->ReadIfThere(value);
        if constexpr (std::is_same_v<T, StringC>) {
            // The path is told from the other texts by its address, since a cut path would lead to
            // another file or none.
            value = &value == &m_values.m_strFile ? value : value.Left(LONGEST_TEXT);
        }
    });
    // The remote interface by kind came with version 4 and pushed the later ones up.
    if ((version == 2 || version == 3) && m_values.m_uInterface >= SI_RemoteByKind) {
        // A 3 from version 3 becomes 4, SI_Tcp, while 1 and 2 stay. Version 1 is left out because
        // it stores no interface: the value in memory already has today's numbering.
        ++m_values.m_uInterface;
    }
    if (!isRead) {
        // One missing value discards all that were read, so that no mixture of stored and default
        // settings remains.
        LoadFromArchive(selector, nullptr);
    }
}

// The version number of the archive decides how much is written, not VERSION: an archive of
// version 1 gets the first seven values only.
void FDCConfigC::StoreToArchive(unsigned selector, CPI::ArchiveC* archive)
{
    if (selector != 0 || archive == nullptr) {
        return;
    }
    unsigned version = 0;
    archive->GetVersionNumber(&version);
    VisitArchive(m_values, version, [&]<class T>(const T& value, bool half = false) {
        if constexpr (std::is_same_v<T, unsigned>) {
            if (half) {
                // Only the low 16 bits are kept, so values marked as half have to stay below
                // 65536; 65537 would be stored as 1.
                archive->Write(static_cast<unsigned short>(value));
                return;
            }
        }
        archive->Write(value);
    });
}

StringC FDCConfigC::FindStreamFile() const
{
    // Only the name is taken from the stored path when the file lies with the jobs: a path ending
    // in Stream.log gives Stream.log in the folder of the job now in use.
    const StringC name = IO::Path::GetFileName(m_values.m_strFile);
    if (m_values.m_uDirectory != 0 || name.IsEmpty()) {
        return m_values.m_strFile;
    }
    const StringC folder = IO::Utils::ComposePath(static_cast<int>(m_values.m_uMemoryDevice), IO::F_MeasJob);
    // An empty result means that there is no folder at present, so callers have to check for it.
    return folder.IsEmpty() ? StringC() : IO::Path::Combine(folder, name);
}

SerialLineT GetSerialLine(const FDCConfigC& config)
{
    // The code is the index: 7 gives 57600, and the default 8 gives 115200, as does every code
    // from 12 on. Codes are stored in archives, so entries must keep their places.
    constexpr int bauds[] = {115200, 2400, 4800, 9600, 19200, 38400, 56000, 57600, 115200, 230400, 921600, 1200};
    static_assert(std::size(bauds) == 12);

    const unsigned code = config.GetRS232Baudrate();
    const unsigned bits = config.GetRS232DataBits();
    const unsigned parity = config.GetRS232Parity();
    // Odd codes fall back instead of failing: data bits other than 6 or 7 become 8, a parity above
    // 2 becomes 0, and stop bits other than code 1 become one. The defaults give 115200, 8, 0, 1
    // and no handshake.
    return {code < std::size(bauds) ? bauds[code] : bauds[0], bits == 6 || bits == 7 ? static_cast<int>(bits) : 8,
            parity <= 2 ? static_cast<int>(parity) : 0, config.GetRS232StopBits() == 1 ? 2 : 1,
            config.GetRS232FlowControl() == 0};
}

FDCConfigModelC::FDCConfigModelC(FDCConfigC* config) : AppConfigModelC(config)
{
    SetTitle("Feedcast");
    SetApplicationId(AT_Feedcast);
    SetVersion(FDCConfigC::VERSION);
    // Every id in VisitItems has to be added here, and the two file items besides, before
    // ReadFromConfig can set them.
    for (const int id : {MI_Autostart, MI_DriftDetect, MI_OutFileChoice, MI_IpServer}) {
        VERIFY(AddItem(id, VT_Boolean));
    }
    for (const int id : {MI_StreamCond, MI_StreamTimeDiff, MI_StreamStatTime, MI_NumSync, MI_InterfacePort,
                         MI_StreamFormat, MI_Baudrate, MI_Parity, MI_DataBits, MI_StopBits, MI_FlowCtrl, MI_MemDevice,
                         MI_MemDevDir, MI_ApplRemInterf}) {
        VERIFY(AddItem(id, VT_ULong));
    }
    for (const int id : {MI_StreamDistDiff, MI_StreamHgtDiff, MI_StreamStatDiff}) {
        VERIFY(AddItem(id, VT_Real));
    }
    for (const int id : {MI_StreamDevice, MI_PcPort, MI_IpAddress, MI_IpPort, MI_FileStreamNew, MI_FileStream}) {
        VERIFY(AddItem(id, VT_WString));
    }
}

// Null when the settings are not a FDCConfigC; both callers check for that.
FDCConfigC* FDCConfigModelC::GetConfig() const
{
    return dynamic_cast<FDCConfigC*>(GetSettings());
}

void FDCConfigModelC::ReadFromConfig()
{
    const FDCConfigC* config = GetConfig();
    if (!VERIFY(config != nullptr)) {
        return;
    }
    VisitItems([&](int id, auto get, auto) { VERIFY(SetItemVal(id, (config->*get)())); });
    // Only the item that matches the choice gets the path; the other one is left as it is.
    VERIFY(SetItemVal(config->GetIsExistingFileUsed() ? MI_FileStream : MI_FileStreamNew, config->GetStreamFile()));
}

void FDCConfigModelC::WriteToConfig()
{
    FDCConfigC* config = GetConfig();
    if (!VERIFY(config != nullptr)) {
        return;
    }
    // The text getters return references to const, so decay_t makes the value a copy that
    // GetItemVal can fill.
    VisitItems([&](int id, auto get, auto set) {
        // What the user emptied keeps its value.
        std::decay_t<decltype((config->*get)())> value = (config->*get)();
        GetItemVal(id, value);
        (config->*set)(value);
    });
    // This has to come after VisitItems, which has just written the choice between new and
    // existing file that is asked for here. Before it, the old choice would pick the wrong item.
    config->SetStreamFile(GetItemWStr(config->GetIsExistingFileUsed() ? MI_FileStream : MI_FileStreamNew));
}

}  // namespace FDC
