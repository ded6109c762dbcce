#pragma once

#include "API_Export.h"

#include <chrono>
#include <functional>
#include <string>
#include <string_view>

namespace OS {

/// Work on what comes from outside, in a process of its own: it may crash, count for ever or take all memory, and the
/// program goes on. Nothing that it changes is seen here but its answer.
class VELLOR_EXPORT ApartC {
public:
    enum StateT {
        AS_Running,
        AS_Done,
        AS_NoMemory,  ///< it needed more than it was given, or than there is
        AS_Broken,    ///< it crashed
    };
    using SendT = std::function<void(std::string_view)>;
    using WorkT = std::function<void(const SendT& send)>;  ///< what it has sent arrives, whatever happens then

    /// Room in bytes, besides what the program has already.
    ApartC(const WorkT& work, unsigned long long room);
    ~ApartC();  ///< ends it
    ApartC(const ApartC&) = delete;
    ApartC& operator=(const ApartC&) = delete;

    /// Takes what has come of the answer, and waits at most so long for some.
    StateT Update(std::chrono::milliseconds wait);
    /// What the processor has spent on it: where others are busy, that is less than has passed. Nothing after its end.
    std::chrono::nanoseconds GetWorkTime() const;
    /// Has data as long as Update has something to do; for the event loop.
    int GetDescriptor() const { return m_iSource; }
    std::string& GetAnswer() { return m_strAnswer; }

private:
    StateT Finish();

    int m_iProcess = -1;
    int m_iSource = -1;
    StateT m_state = AS_Running;
    std::string m_strAnswer;
};

/// What a process apart may take without the program itself running short: most of what is free now.
VELLOR_EXPORT unsigned long long GetRoomApart();

}  // namespace OS
