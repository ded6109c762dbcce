/*
 * Turns the XML that a reference writes into a string that a test can compare, by way of a file in
 * a temporary folder.
 */
#pragma once

#include "IO_XmlStreamWriter.h"
#include "PCC_Reference.h"
#include "TST_TempFolder.h"

#include <fstream>
#include <functional>
#include <string>

/// What the function writes, as one line without the mark at the beginning of the file.
inline std::string Write(const std::function<void(IO::XmlStreamWriterC&)>& write)
{
    const TST::TempFolderC folder;
    const auto path = folder.GetPath() / "reference.xml";
    IO::XmlStreamWriterC writer{StringC(path.string())};
    write(writer);
    // Comes before the reading, so that nothing is still waiting to be written.
    writer.Close();
    std::string text, line;
    for (std::ifstream file(path); std::getline(file, line);) {
        text += line;
    }
    // The mark takes three bytes; substr() throws if the text is shorter.
    return text.substr(3);
}

inline std::string Write(PCC::ReferenceI& reference)
{
    return Write([&reference](IO::XmlStreamWriterC& writer) { reference.WriteXml(writer); });
}

inline int Count(const std::string& text, const std::string& part)
{
    int count = 0;
    // Goes on one character further, so overlapping matches count too.
    for (auto at = text.find(part); at != std::string::npos; at = text.find(part, at + 1)) {
        ++count;
    }
    return count;
}
