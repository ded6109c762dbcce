/*
 * Holds the settings of the streaming application and the model through which a screen edits them.
 * FDCConfigC keeps all values in one ValuesT, which can be reset or loaded as a whole.
 * FDCConfigModelC copies them into numbered items with ReadFromConfig and back with WriteToConfig,
 * so edits do not reach the config before the second call. GetSerialLine translates the stored
 * serial codes for whoever opens the port.
 */
#pragma once

#include "ABL_AppConfigBase.h"
#include "ABL_AppConfigModel.h"
#include "API_String.h"

namespace FDC {

// Also the number under which Text in FDC_Texts.h looks up the wording.
constexpr int AT_Feedcast = 15040;

/// When a record is sent.
enum StreamConditionT : unsigned {
    // These numbers are stored in archives, so a new condition takes a new number and the present
    // ones stay.
    SC_Time = 0,
    SC_Distance = 1,
    SC_Height = 2,
    SC_DistanceOrHeight = 3,
    SC_Stationary = 4,
    SC_EachMeasurement = 5,  ///< single ones, without tracking
};

/// Where it goes.
enum StreamInterfaceT : unsigned {
    SI_HostOutput = 1,
    SI_RemoteByName = 2,
    // Putting this one in the middle moved the later numbers, which LoadFromArchive has to make up
    // for in versions 2 and 3. A further interface is better added at the end.
    SI_RemoteByKind = 3,
    SI_Tcp = 4,
    SI_Serial = 5,
    SI_Udp = 6,
    SI_File = 7,
};

/// All settings. What leaves the instrument reads them at every use; the settings screen edits a FDCConfigModelC.
class FDCConfigC : public ABL::AppConfigBaseC {
public:
    // Goes up when VisitArchive gets further values, together with a new version check there;
    // archives with a higher number are read only as far as version 1 goes.
    static constexpr unsigned VERSION = 5;

    explicit FDCConfigC(int applicationId);

    void LoadFromArchive(unsigned selector, CPI::ArchiveC* archive) override;
    void StoreToArchive(unsigned selector, CPI::ArchiveC* archive) override;

    // The setters store whatever they are given, without a check of the range. Code that uses a
    // number has to cope with unknown ones, as GetSerialLine does.
    bool IsAutoStart() const { return m_values.m_bAutoStart; }
    void SetAutoStart(bool on) { m_values.m_bAutoStart = on; }
    bool IsDetectClockDrift() const { return m_values.m_bDetectClockDrift; }
    void SetDetectClockDrift(bool on) { m_values.m_bDetectClockDrift = on; }
    unsigned GetNumInitSync() const { return m_values.m_uNumInitSync; }
    void SetNumInitSync(unsigned count) { m_values.m_uNumInitSync = count; }

    unsigned GetStreamingCondition() const { return m_values.m_uCondition; }
    void SetStreamingCondition(unsigned condition) { m_values.m_uCondition = condition; }
    unsigned GetStreamingTimeDiff() const { return m_values.m_uTimeDiff; }  ///< milliseconds
    void SetStreamingTimeDiff(unsigned milliseconds) { m_values.m_uTimeDiff = milliseconds; }
    double GetStreamingDistDiff() const { return m_values.m_dDistDiff; }
    void SetStreamingDistDiff(double metres) { m_values.m_dDistDiff = metres; }
    double GetStreamingHeightDiff() const { return m_values.m_dHeightDiff; }
    void SetStreamingHeightDiff(double metres) { m_values.m_dHeightDiff = metres; }
    double GetStreamingStationaryLimit() const { return m_values.m_dStationaryLimit; }
    void SetStreamingStationaryLimit(double metres) { m_values.m_dStationaryLimit = metres; }
    unsigned GetStreamingStationaryTime() const { return m_values.m_uStationaryTime; }  ///< seconds
    void SetStreamingStationaryTime(unsigned seconds) { m_values.m_uStationaryTime = seconds; }

    unsigned GetStreamingInterface() const { return m_values.m_uInterface; }
    void SetStreamingInterface(unsigned channel) { m_values.m_uInterface = channel; }
    unsigned GetStreamingFormat() const { return m_values.m_uFormat; }
    void SetStreamingFormat(unsigned format) { m_values.m_uFormat = format; }

    // The text getters return references into m_values, so what they refer to changes with the
    // next setter or load. Copy the text if it has to last.
    const StringC& GetDeviceName() const { return m_values.m_strDeviceName; }
    void SetDeviceName(const StringC& name) { m_values.m_strDeviceName = name; }
    /// ABL::ApplRemoteInterfaceC::ApplInterfaceT.
    unsigned GetApplRemoteInterface() const { return m_values.m_uApplRemoteInterface; }
    void SetApplRemoteInterface(unsigned kind) { m_values.m_uApplRemoteInterface = kind; }

    bool IsIpServer() const { return m_values.m_bIpServer; }
    void SetIpServer(bool on) { m_values.m_bIpServer = on; }
    const StringC& GetIpAddress() const { return m_values.m_strIpAddress; }
    void SetIpAddress(const StringC& address) { m_values.m_strIpAddress = address; }
    // Kept as text, like the address, and not checked here for being a number.
    const StringC& GetIpPort() const { return m_values.m_strIpPort; }
    void SetIpPort(const StringC& port) { m_values.m_strIpPort = port; }

    const StringC& GetPcPort() const { return m_values.m_strPcPort; }
    void SetPcPort(const StringC& port) { m_values.m_strPcPort = port; }
    // Codes, not what they stand for; GetSerialLine has that.
    unsigned GetRS232Baudrate() const { return m_values.m_uBaudrate; }
    void SetRS232Baudrate(unsigned code) { m_values.m_uBaudrate = code; }
    unsigned GetRS232Parity() const { return m_values.m_uParity; }
    void SetRS232Parity(unsigned code) { m_values.m_uParity = code; }
    // Unlike its neighbours this is the number of bits itself.
    unsigned GetRS232DataBits() const { return m_values.m_uDataBits; }
    void SetRS232DataBits(unsigned bits) { m_values.m_uDataBits = bits; }
    // Code 1 means two stop bits; any other code means one.
    unsigned GetRS232StopBits() const { return m_values.m_uStopBits; }
    void SetRS232StopBits(unsigned code) { m_values.m_uStopBits = code; }
    // Code 0 switches the hardware handshake on; any other code leaves it off.
    unsigned GetRS232FlowControl() const { return m_values.m_uFlowControl; }
    void SetRS232FlowControl(unsigned code) { m_values.m_uFlowControl = code; }

    // Also decides which of the two file items, MI_FileStream or MI_FileStreamNew, the path is
    // shown in and read from.
    bool GetIsExistingFileUsed() const { return m_values.m_bExistingFileUsed; }
    void SetIsExistingFileUsed(bool on) { m_values.m_bExistingFileUsed = on; }
    unsigned GetMemoryDevice() const { return m_values.m_uMemoryDevice; }  ///< CPI::SensorC::DeviceT
    void SetMemoryDevice(unsigned device) { m_values.m_uMemoryDevice = device; }
    unsigned GetStreamDirectory() const { return m_values.m_uDirectory; }  ///< 0 where the jobs lie, 1 data
    void SetStreamDirectory(unsigned directory) { m_values.m_uDirectory = directory; }
    const StringC& GetStreamFile() const { return m_values.m_strFile; }  ///< whole path, as it was chosen
    /// Where it is now: the folder of the job is that of the job in use, whichever it was then.
    StringC FindStreamFile() const;
    void SetStreamFile(const StringC& path) { m_values.m_strFile = path; }

private:
    // The initial values are the defaults, both for a new config and for LoadFromArchive without
    // an archive. The order of the members is free, because VisitArchive sets the stored one.
    struct ValuesT {
        bool m_bAutoStart = false;
        bool m_bDetectClockDrift = false;
        bool m_bExistingFileUsed = false;
        unsigned m_uCondition = SC_Time;
        // Milliseconds, whereas m_uStationaryTime counts seconds.
        unsigned m_uTimeDiff = 200;
        double m_dDistDiff = 1.0;
        double m_dHeightDiff = 0.5;
        double m_dStationaryLimit = 1.0;
        unsigned m_uStationaryTime = 3;
        unsigned m_uInterface = SI_HostOutput;
        unsigned m_uFormat = 5;
        StringC m_strDeviceName = L"RS232";
        StringC m_strPcPort = L"COM0:";
        StringC m_strIpAddress = L"127.0.0.1";
        StringC m_strIpPort = L"5001";
        // While this is empty, FindStreamFile returns an empty text too.
        StringC m_strFile;
        // A code, not a rate: GetSerialLine makes 115200 of it.
        unsigned m_uBaudrate = 8;
        unsigned m_uParity = 0;
        unsigned m_uDataBits = 8;
        unsigned m_uStopBits = 0;
        // Not 0, so there is no handshake by default.
        unsigned m_uFlowControl = 1;
        unsigned m_uMemoryDevice = 1;
        unsigned m_uDirectory = 0;
        unsigned m_uNumInitSync = 25;
        bool m_bIpServer = true;
        unsigned m_uApplRemoteInterface = 2;
    };

    // The body is in the .cpp file, so only code there can use it. It is static and takes the
    // values as an argument, with the visitor deciding whether they are read or written.
    template <class VisitorT>
    static void VisitArchive(ValuesT& values, unsigned version, VisitorT visit);

    ValuesT m_values;
};

/// What the codes of the serial settings stand for.
struct SerialLineT {
    // One of the rates in the table of GetSerialLine; an unknown code gives 115200.
    int m_iBaud;
    // 6, 7 or 8.
    int m_iDataBits;
    int m_iParity;  ///< as OS::SerialPortC::Setup
    // 1 or 2.
    int m_iStopBits;
    bool m_bHardwareHandshake;
};
// There is no failure to check for: each code that is not known gives a default instead.
SerialLineT GetSerialLine(const FDCConfigC& config);

/// The settings as items of the settings screen.
class FDCConfigModelC : public ABL::AppConfigModelC {
public:
    // The controls on the settings pages have the same ids, so a number changed here has to change
    // there as well.
    enum ItemT {
        MI_Autostart = 1,
        MI_StreamCond = 2,
        MI_StreamTimeDiff = 5,
        MI_StreamDistDiff = 6,
        MI_StreamHgtDiff = 7,
        MI_StreamStatDiff = 8,
        MI_StreamStatTime = 9,
        MI_InterfacePort = 10,
        MI_StreamFormat = 11,
        MI_StreamDevice = 12,
        MI_PcPort = 13,
        MI_Baudrate = 14,
        MI_Parity = 15,
        MI_DataBits = 16,
        MI_StopBits = 17,
        MI_FlowCtrl = 18,
        MI_IpAddress = 19,
        MI_NumSync = 20,
        MI_IpServer = 21,
        MI_IpPort = 22,
        MI_ApplRemInterf = 23,
        MI_DriftDetect = 24,
        MI_OutFileChoice = 25,
        // This and MI_FileStream stand for the same stored path. MI_OutFileChoice picks which of
        // them counts.
        MI_FileStreamNew = 26,
        MI_FileStream = 27,
        MI_MemDevice = 28,
        MI_MemDevDir = 29,
    };

    explicit FDCConfigModelC(FDCConfigC* config);

    // Call it before the items are shown; WriteToConfig writes all items back, not only those that
    // changed.
    void ReadFromConfig() override;
    void WriteToConfig() override;

private:
    FDCConfigC* GetConfig() const;
};

}  // namespace FDC
