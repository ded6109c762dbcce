/*
 * Finds the serial ports of a Linux system and gives each a COM number. USB adapters come from the
 * by-id links, mainboard and Bluetooth ports from sys/class/tty, and the line set with
 * AddSerialDevice joins them only when the real root is searched. NumbersC hands out the numbers
 * above 4 and keeps them in a file, so a device gets its old number when it is plugged in again.
 */
#include "OS_SerialDevices.h"

#include "API_File.h"
#include "OS_SettingsFolder.h"

#include <fstream>

namespace OS {
namespace {

namespace fs = std::filesystem;

constexpr int builtIn = 4;  // COM1 to COM4 are the ports of the mainboard

/// The numbers that were given to pluggable devices, by their lasting name.
class NumbersC {
public:
    explicit NumbersC(const fs::path& file) : m_file(file)
    {
        std::ifstream stream(file);
        int number = 0;
        // The name runs to the end of the line, so it may contain blanks, as "own line" does.
        // Reading stops at the first line that doesn't fit.
        for (std::string name; stream >> number && std::getline(stream >> std::ws, name);) {
            m_numbers[name] = number;
        }
    }

    int Get(const std::string& name)
    {
        if (const auto entry = m_numbers.find(name); entry != m_numbers.end()) {
            return entry->second;
        }
        // A new name gets one more than the highest number so far: with none known 5, with 5 and 7
        // known 8. Gaps stay unused.
        int last = builtIn;
        std::string text;
        for (const auto& [known, number] : m_numbers) {
            last = std::max(last, number);
            text += std::to_string(number) + " " + known + "\n";
        }
        m_numbers[name] = last + 1;
        API::WriteWholeFile(StringC(m_file.string()), text + std::to_string(last + 1) + " " + name + "\n");
        return last + 1;
    }

private:
    fs::path m_file;
    std::map<std::string, int> m_numbers;
};

std::vector<fs::path> List(const fs::path& folder)
{
    std::vector<fs::path> entries;
    std::error_code ignored;
    // With an error code, a missing folder gives an empty list instead of an exception.
    for (fs::directory_iterator entry(folder, ignored), end; entry != end; entry.increment(ignored)) {
        entries.push_back(entry->path());
    }
    // Directories come in no particular order. Sorting makes new devices that are found together
    // get their numbers in a repeatable order.
    std::ranges::sort(entries);
    return entries;
}

/// The system has a few built-in ports whether they are there or not; those that aren't have type 0.
bool IsThere(const fs::path& port)
{
    int type = 0;
    // A missing file leaves the 0, so such a port counts as absent too.
    std::ifstream(port / "type") >> type;
    return type != 0;
}

fs::path& OwnLine()
{
    // It is never freed, so it can still be used while static objects are destroyed.
    static auto& path = *new fs::path;
    return path;
}

}  // namespace

void AddSerialDevice(const fs::path& path)
{
    OwnLine() = path;
}

std::vector<SerialDeviceT> FindSerialDevices(const fs::path& root)
{
    std::vector<SerialDeviceT> devices;
    NumbersC numbers(GetSettingsFolder() / "serial-ports");
    for (const fs::path& link : List(root / "dev/serial/by-id")) {
        devices.push_back({numbers.Get(link.filename()), "USB Serial Port", link});
    }
    for (const fs::path& port : List(root / "sys/class/tty")) {
        const std::string name = port.filename();
        const fs::path device = root / "dev" / name;
        if (name.starts_with("ttyS") && IsThere(port)) {
            // ttyS0 to ttyS3 become COM1 to COM4; from ttyS4 on the number comes from the file.
            const int index = std::atoi(name.c_str() + 4);
            devices.push_back({index < builtIn ? index + 1 : numbers.Get(name), "Communications Port", device});
        } else if (name.starts_with("rfcomm")) {
            devices.push_back({numbers.Get(name), "Standard Serial over Bluetooth link", device});
        }
    }
    if (root == "/" && !OwnLine().empty()) {
        devices.push_back({numbers.Get("own line"), "Serial line of this program", OwnLine()});
    }
    std::ranges::sort(devices, {}, &SerialDeviceT::m_iNumber);
    return devices;
}

}  // namespace OS
