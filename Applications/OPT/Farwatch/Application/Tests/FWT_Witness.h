#pragma once

#include <cstdio>
#include <filesystem>
#include <memory>
#include <string>

/// The notes of somebody outside the station: written by another program, they don't care whether the station's card is
/// full, or its power gone.
class WitnessC {
public:
    /// @param file gets longer; without one nothing is noted
    explicit WitnessC(const std::filesystem::path& file)
        : m_pFile(file.empty() ? nullptr : popen(("exec cat >> '" + file.string() + "'").c_str(), "we"), pclose)
    {
    }

    void Note(const std::string& line)
    {
        if (m_pFile != nullptr) {
            std::fputs(line.c_str(), m_pFile.get());
            std::fflush(m_pFile.get());
        }
    }

private:
    std::unique_ptr<FILE, int (*)(FILE*)> m_pFile;
};
