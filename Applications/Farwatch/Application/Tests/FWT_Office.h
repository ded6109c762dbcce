#pragma once

#include "FWT_Witness.h"

#include <atomic>
#include <filesystem>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

/// The office program, at the other end of the instrument's serial line.
class OfficeC {
public:
    /// @param log gets every line that arrives, with its end; survives the program
    explicit OfficeC(const std::filesystem::path& log = {});
    ~OfficeC();

    void SetCut(bool cut) { m_bCut = cut; }  ///< whatever is sent then is lost
    /// A modem that has lost the office gives back what it gets.
    void SetEchoing(bool echoing) { m_bEchoing = echoing; }
    void Send(const std::string& bytes);
    /// "S,12,7:data" with head and checksum.
    void SendMessage(const std::string& message);
    /// What came since the last call, without head and checksum. Acknowledgements and requests are no part of it.
    std::vector<std::string> TakeEvents();
    std::string TakeAnswer(const std::string& transaction);  ///< the data; empty without

private:
    void Run();
    void Take(const std::string& line);

    int m_iDescriptor;
    WitnessC m_witness;
    std::atomic<bool> m_bCut = false;
    std::atomic<bool> m_bEchoing = false;
    std::atomic<bool> m_bEnding = false;
    std::mutex m_mutex;
    std::vector<std::string> m_lines;  ///< under the lock
    std::thread m_thread;
};
