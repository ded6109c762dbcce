#pragma once

#include "FWT_Witness.h"

#include <filesystem>
#include <string>
#include <vector>

/// The office program, at the other end of the instrument's serial line. It has no thread of its own: what it hears and
/// when does not depend on how busy the computer is.
class OfficeC {
public:
    /// @param log gets every line that arrives, with its end; survives the program
    explicit OfficeC(const std::filesystem::path& log = {});
    ~OfficeC();

    /// Acknowledges what has arrived. To be called in each turn of the event loop, as Pass does.
    void Serve();
    void Pass(int milliseconds);  ///< of the test's clock

    void SetCut(bool cut);  ///< whatever is sent then is lost
    /// A modem that has lost the office gives back what it gets.
    void SetEchoing(bool echoing);
    void Send(const std::string& bytes);
    /// "S,12,7:data" with head and checksum.
    void SendMessage(const std::string& message);
    /// What came since the last call, without head and checksum. Acknowledgements and requests are no part of it.
    std::vector<std::string> TakeEvents();
    std::string TakeAnswer(const std::string& transaction);  ///< the data; empty without

private:
    void Take(const std::string& line);
    void Write(const std::string& bytes);

    int m_iDescriptor;
    int m_iStation;  ///< the end of the station, which closes its own from time to time
    WitnessC m_witness;
    bool m_bCut = false;
    bool m_bEchoing = false;
    std::string m_strBegun;
    std::vector<std::string> m_lines;
};
