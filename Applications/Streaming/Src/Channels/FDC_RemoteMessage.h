#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace FDC {

enum CommandT {
    MSG_None = 0,
    CMD_StartDistance = 1,
    CMD_StopDistance = 2,
    CMD_DistanceRunning = 3,
    CMD_StartStreaming = 4,
    CMD_StopStreaming = 5,
    CMD_ReflectorSearch = 6,
    CMD_Posit = 7,
    CMD_Ntp = 8,
    CMD_LastCommand = 9,  ///< a number that is none of the above
};

enum ReplyCodeT {
    RC_Ok = 0,
    RC_DistNotStarted = 26,
    RC_DistMandatory = 27,
    RC_DistFailed = 28,
    RC_SearchOpen = 30,
    RC_SearchFailed = 31,
    RC_PositOpen = 40,
    RC_PositFailed = 41,
    RC_StreamingNotStarted = 50,
    RC_StreamingRuns = 51,
    RC_StreamingNotStopped = 52,
    RC_StreamingStopped = 53,
    RC_NtpClientTimestampNotValid = 54,
    RC_NtpClocksDiffer = 1292,
    RC_COM_CANT_DECODE_REQ = 3080,
    RC_COM_PROC_UNAVAIL = 3081,
    RC_COM_CONS_REQ = 3107,
};

/// A request such as "%R8Q,6,2:3".
struct RemoteMessageC {
    int m_iId = MSG_None;
    unsigned m_uNumber = 0;  ///< the other end's, for the reply
    std::string m_strParameters;
    bool m_bTooLong = false;
    unsigned m_uPeer = 0;  ///< whose it is: the next one must not get the answer
};

/// Id MSG_None for a line that is no request.
RemoteMessageC ParseRequest(const std::string& line);
/// With CR LF.
std::string FormatReply(unsigned requestNumber, int code, const std::string& more = {});

/// Puts the bytes of the other end together to requests, however they arrive.
class RequestReaderC {
public:
    static constexpr std::size_t LONGEST_LINE = 256;

    /// The requests that have become complete.
    std::vector<RemoteMessageC> Take(std::string_view bytes);
    void Clear() { m_strLine.clear(); }

private:
    std::string m_strLine;
};

}  // namespace FDC
