#pragma once

#include <filesystem>
#include <fstream>
#include <string>

/// The notes of somebody outside the station, who has them also when the station's card is full.
class WitnessC {
public:
    explicit WitnessC(const std::filesystem::path& file) : m_file(file) {}

    void Note(const std::string& line)
    {
        if (m_file.empty()) {
            return;
        }
        m_strUnwritten += line;
        std::ofstream file(m_file, std::ios::app);
        if (file << m_strUnwritten << std::flush) {
            m_strUnwritten.clear();
        }
    }

private:
    std::filesystem::path m_file;
    std::string m_strUnwritten;
};
