/*
 * Turns the streaming settings into a way out: MakeChannel picks the class for the configured
 * interface, and DescribeChannel renders the same settings as text that a caller can compare
 * before it replaces a channel. The serial and remote channels try to open when built, the file
 * channel with its first record, and a closed one is tried again from within Send, at most once a
 * second. What arrives goes from the port's or interface's callback to the receiver. These three
 * classes keep no lost record for later.
 */
#include "FDC_Channel.h"

#include "ABL_ApplRemoteInterface.h"
#include "API_File.h"
#include "FDC_ConfigModel.h"
#include "FDC_DataWords.h"
#include "FDC_Tcp.h"
#include "FDC_Udp.h"
#include "OBS_Observer.h"
#include "OS_Clock.h"
#include "OS_SerialPort.h"

#include <unistd.h>
#include <filesystem>
#include <optional>

namespace FDC {
namespace {

/// For what would take too long with each record.
class OnceASecondC {
public:
    // A yes uses up the turn, whether or not what the caller then tries succeeds. The first call
    // is due at once. Unsigned subtraction carries over the wrap of the count: with 32 bits, from
    // 4294967000 to 200 makes 496, which is not yet due.
    bool IsDue()
    {
        constexpr unsigned pause = 1000;
        const unsigned now = OS::ClockC::Get().GetTickCount();
        if (m_last && now - *m_last < pause) {
            return false;
        }
        m_last = now;
        return true;
    }

private:
    std::optional<unsigned> m_last;
};

class SerialChannelC : public ChannelI {
public:
    SerialChannelC(const StringC& port, const SerialLineT& line, ReceiverT receiver)
        : m_strPort(port), m_line(line), m_receiver(std::move(receiver))
    {
        OpenSerial();
    }

    bool Send(const std::string& data) override
    {
        return (m_port.IsOpen() || OpenSerial()) && m_port.Write(data.data(), data.size(), 0);
    }
    bool IsOpen() const override { return m_port.IsOpen(); }
    bool IsBusy() const override { return m_port.IsSending(); }

private:
    bool OpenSerial()
    {
        if (!m_retry.IsDue() || !m_port.Open(m_strPort)) {
            return false;
        }
        if (!m_port.Setup(m_line.m_iBaud, m_line.m_iDataBits, m_line.m_iParity, m_line.m_iStopBits,
                          m_line.m_bHardwareHandshake)) {
            // Left open, the port would pass IsOpen, and Send would write with the wrong line
            // settings.
            m_port.Close();
            return false;
        }
        m_port.SetReceiver([this] {
            char bytes[LARGEST_READ];
            const int size = m_port.Read(bytes, LARGEST_READ);
            // The call may destroy the channel and m_receiver with it, so the function that runs
            // is a copy on the stack, and no member is touched afterwards.
            const ReceiverT receiver = m_receiver;
            // An empty view would tell the receiver that another peer has taken over, so a read of
            // 0 bytes or a negative result is kept from it.
            if (size > 0) {
                receiver({bytes, static_cast<std::size_t>(size)});
            }
        });
        return true;
    }

    StringC m_strPort;
    SerialLineT m_line;
    ReceiverT m_receiver;
    OnceASecondC m_retry;
    // Declared last and so destroyed first, while the receiver that its callback copies still
    // exists.
    OS::SerialPortC m_port;
};

class RemoteChannelC : public ChannelI {
public:
    using AttachT = std::function<bool(ABL::ApplRemoteInterfaceC&)>;

    RemoteChannelC(AttachT attach, ReceiverT receiver)
        : m_attach(std::move(attach)), m_receiver(std::move(receiver)), m_observer([this](int, int) { Read(); })
    {
        m_observer.Attach(m_interface.GetSubject());
        Open();
    }

    bool Send(const std::string& data) override
    {
        return (m_interface.IsAttached() || Open()) &&
               m_interface.Send(data.data(), static_cast<unsigned>(data.size()));
    }
    bool IsOpen() const override { return m_interface.IsAttached(); }

private:
    bool Open() { return m_retry.IsDue() && m_attach(m_interface); }

    void Read()
    {
        char bytes[LARGEST_READ];
        const int size = m_interface.Receive(bytes, LARGEST_READ);
        const ReceiverT receiver = m_receiver;
        if (size > 0) {
            receiver({bytes, static_cast<std::size_t>(size)});
        }
    }

    static constexpr int BUFFER_SIZE = 1024;

    AttachT m_attach;
    ReceiverT m_receiver;
    OnceASecondC m_retry;
    ABL::ApplRemoteInterfaceC m_interface{BUFFER_SIZE};
    OBS::ObserverC m_observer;
};

/// A power cut takes no more than the last second. Records end with CR alone in a file.
class FileChannelC : public ChannelI {
public:
    explicit FileChannelC(const StringC& path) : m_strPath(path) {}

    bool Send(const std::string& data) override
    {
        if (std::error_code error; !std::filesystem::exists(API::ToSystemPath(m_strPath), error)) {
            m_pFile.reset();  // the card was taken out, and what is written now goes nowhere
        }
        // The order matters: an empty path fails before it uses up a turn, and Open runs only when
        // one is due.
        if (m_pFile == nullptr && (m_strPath.IsEmpty() || !m_retry.IsDue() || !Open())) {
            return false;
        }
        // Drops the LF of a CR LF: a record of 5 bytes that ends so is written with 4.
        const std::size_t length = data.ends_with('\n') ? data.size() - 1 : data.size();
        // fflush hands each record to the system; fdatasync brings it to the medium and runs only
        // when due. m_uSize grows after all of this went well, so it marks the end of the last
        // whole record.
        if (std::fwrite(data.data(), 1, length, m_pFile.get()) == length && std::fflush(m_pFile.get()) == 0 &&
            (!m_bringToMedium.IsDue() || fdatasync(fileno(m_pFile.get())) == 0)) {
            m_uSize += length;
            return true;
        }
        // Closed first, because closing can still write buffered bytes, which CutBroken has to see
        // in the file's length.
        m_pFile.reset();
        CutBroken();
        return false;
    }

private:
    bool Open()
    {
        m_pFile.reset(API::OpenFile(m_strPath, "ab"));
        std::error_code error;
        m_uSize = m_pFile != nullptr ? std::filesystem::file_size(API::ToSystemPath(m_strPath), error) : 0;
        return m_pFile != nullptr && !error;
    }

    /// A full card takes half a record, and the next one would go on behind it in the same line.
    void CutBroken() const
    {
        const std::filesystem::path path = API::ToSystemPath(m_strPath);
        std::error_code error;
        // On an error file_size returns the largest number, which would pass the comparison, so
        // error is looked at after the call. With 300 bytes of whole records and 320 in the file,
        // the last 20 go.
        if (std::filesystem::file_size(path, error) > m_uSize && !error) {
            std::filesystem::resize_file(path, m_uSize, error);
        }
    }

    struct CloserT {
        void operator()(FILE* file) const { API::CloseWritten(file); }
    };

    StringC m_strPath;
    OnceASecondC m_retry;
    OnceASecondC m_bringToMedium;
    std::unique_ptr<FILE, CloserT> m_pFile;
    std::uintmax_t m_uSize = 0;  ///< with whole records only
};

}  // namespace

// Names only what the chosen interface uses, so a new baud rate leaves a TCP channel open. The
// number in front keeps TCP and UDP apart when address and port are equal.
std::string DescribeChannel(const FDCConfigC& config)
{
    const SerialLineT line = GetSerialLine(config);
    const std::string kind = std::to_string(config.GetStreamingInterface()) + " ";
    switch (config.GetStreamingInterface()) {
        case SI_RemoteByName:
            return kind + config.GetDeviceName().ToUtf8();
        case SI_RemoteByKind:
            return kind + std::to_string(config.GetApplRemoteInterface());
        case SI_Tcp:
        case SI_Udp:
            return kind + config.GetIpAddress().ToUtf8() + " " + config.GetIpPort().ToUtf8() +
                   (config.IsIpServer() ? " server" : "");
        case SI_Serial:
            return kind + config.GetPcPort().ToUtf8() +
                   Print(" %d %d %d %d %d", line.m_iBaud, line.m_iDataBits, line.m_iParity, line.m_iStopBits,
                         line.m_bHardwareHandshake ? 1 : 0);
        case SI_File:
            return kind + config.FindStreamFile().ToUtf8();
        default:
            return kind;
    }
}

std::unique_ptr<ChannelI> MakeChannel(const FDCConfigC& config, ReceiverT receiver)
{
    switch (config.GetStreamingInterface()) {
        case SI_RemoteByName:
            // The name is copied into the function, because later attempts call it again, when the
            // settings may have changed.
            return std::make_unique<RemoteChannelC>(
                [name = config.GetDeviceName()](ABL::ApplRemoteInterfaceC& remote) { return remote.Attach(name); },
                std::move(receiver));
        case SI_RemoteByKind:
            return std::make_unique<RemoteChannelC>(
                [kind = config.GetApplRemoteInterface()](ABL::ApplRemoteInterfaceC& remote) {
                    return remote.AttachToInterface(static_cast<ABL::ApplRemoteInterfaceC::ApplInterfaceT>(kind));
                },
                std::move(receiver));
        case SI_Tcp:
            return std::make_unique<TcpChannelC>(ParseAddress(config.GetIpAddress(), config.GetIpPort()),
                                                 config.IsIpServer(), std::move(receiver));
        case SI_Udp:
            return std::make_unique<UdpChannelC>(ParseAddress(config.GetIpAddress(), config.GetIpPort()),
                                                 std::move(receiver));
        case SI_Serial:
            return std::make_unique<SerialChannelC>(config.GetPcPort(), GetSerialLine(config), std::move(receiver));
        case SI_File:
            return std::make_unique<FileChannelC>(config.FindStreamFile());
        default:
            return nullptr;
    }
}

}  // namespace FDC
