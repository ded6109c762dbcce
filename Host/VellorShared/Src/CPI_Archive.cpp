/*
 * Turns a record into one block of bytes and back: a head with magic number, version and checksum,
 * then the values one after the other, each behind a byte for its type. Writing appends to
 * m_strValues, and Store hands head and values to StoreBytes. Load gets such a block from
 * LoadBytes, checks it and sets m_uPlace to the first value; the reads move it on, so values are
 * read in the order in which they were written.
 */
#include "CPI_Archive.h"

#include <cstdint>
#include <cstring>

namespace CPI {
namespace {

constexpr std::uint32_t MAGIC = 0x31435256;  // "VRC1"

// Copied to and from the bytes as raw memory, so the order and size of the fields are the stored
// format.
struct HeadT {
    std::uint32_t m_uMagic;
    std::uint32_t m_uVersion;
    std::uint64_t m_uChecksum;  ///< of version and values
};

// The version goes in first, lowest byte first (3 gives 3, 0, 0, 0), so a damaged version is
// noticed like a damaged value.
std::uint64_t GetChecksum(std::uint32_t version, const std::string& values)
{
    // FNV-1a.
    std::uint64_t sum = 14695981039346656037ULL;
    const auto add = [&sum](unsigned char byte) { sum = (sum ^ byte) * 1099511628211ULL; };
    for (int shift = 0; shift < 32; shift += 8) {
        add(static_cast<unsigned char>(version >> shift));
    }
    for (const char byte : values) {
        add(static_cast<unsigned char>(byte));
    }
    return sum;
}

}  // namespace

bool ArchiveC::Load()
{
    std::string bytes;
    HeadT head;
    if (!LoadBytes(bytes) || bytes.size() < sizeof head) {
        return false;
    }
    std::memcpy(&head, bytes.data(), sizeof head);
    std::string values = bytes.substr(sizeof head);
    // Nothing is taken over before both checks have passed: after a failed Load the former values
    // and the place in them are still there.
    if (head.m_uMagic != MAGIC || head.m_uChecksum != GetChecksum(head.m_uVersion, values)) {
        return false;
    }
    m_strValues = std::move(values);
    m_uPlace = 0;
    return SetVersionNumber(head.m_uVersion);
}

bool ArchiveC::Store()
{
    const HeadT head{MAGIC, m_uVersion, GetChecksum(m_uVersion, m_strValues)};
    std::string bytes(sizeof head, '\0');
    std::memcpy(bytes.data(), &head, sizeof head);
    return StoreBytes(bytes + m_strValues);
}

bool ArchiveC::GetVersionNumber(unsigned* version) const
{
    if (m_bVersion) {
        *version = m_uVersion;
    }
    return m_bVersion;
}

bool ArchiveC::SetVersionNumber(unsigned version)
{
    m_uVersion = version;
    m_bVersion = true;
    return true;
}

bool ArchiveC::ReadBytes(TypeT type, void* value, std::size_t size)
{
    // The type byte counts, too: a double needs 9 bytes. On another type neither the value nor the
    // place changes, and the caller can try again.
    if (m_strValues.size() - m_uPlace < size + 1 || m_strValues[m_uPlace] != type) {
        return false;
    }
    std::memcpy(value, m_strValues.data() + m_uPlace + 1, size);
    m_uPlace += size + 1;
    return true;
}

void ArchiveC::WriteBytes(TypeT type, const void* value, std::size_t size)
{
    m_strValues += type;
    m_strValues.append(static_cast<const char*>(value), size);
}

// A text is its length and its UTF-8.
bool ArchiveC::ReadText(StringC& value)
{
    const std::size_t start = m_uPlace;
    std::uint32_t length = 0;
    if (!ReadBytes(AT_Text, &length, sizeof length) || m_strValues.size() - m_uPlace < length) {
        // ReadBytes may have passed the length already when the text itself is cut short.
        m_uPlace = start;
        return false;
    }
    value = StringC(m_strValues.substr(m_uPlace, length));
    m_uPlace += length;
    return true;
}

void ArchiveC::WriteText(const StringC& value)
{
    const std::string bytes = value.ToUtf8();
    const auto length = static_cast<std::uint32_t>(bytes.size());
    WriteBytes(AT_Text, &length, sizeof length);
    m_strValues += bytes;
}

}  // namespace CPI
