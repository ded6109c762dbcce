#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace FDC {

class FDCConfigC;

/// Bytes from the other end; none when another one has taken its place. The channel may be gone when the call returns.
using ReceiverT = std::function<void(std::string_view bytes)>;

/// A way out of the instrument, and for most of them back in. No call ever waits for the other end.
class ChannelI {
public:
    virtual ~ChannelI() = default;
    /// False: lost, because nobody is there or nothing is taken. The channel goes on trying to get its peer back.
    virtual bool Send(const std::string& data) = 0;
    /// False: there is no way out at all, however long one waits for the other end.
    virtual bool IsOpen() const { return true; }
    /// The record before has not left yet. Another one would wait behind it, and tell of a place long left.
    virtual bool IsBusy() const { return false; }
};

/// The most that is read at once, so that a peer that never stops leaves the screen its turns.
constexpr int LARGEST_READ = 256;

/// Tells one setting of the channel from another: unchanged, the channel stays open.
std::string DescribeChannel(const FDCConfigC& config);
/// Null for the host's own output.
std::unique_ptr<ChannelI> MakeChannel(const FDCConfigC& config, ReceiverT receiver);

}  // namespace FDC
