#include "PCC_Stylesheet.h"

#include "API_Log.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_StreamReader.h"
#include "OS_Stream.h"
#include "OS_XmlDocument.h"
#include "OS_XmlNode.h"

#include <chrono>
#include <filesystem>
#include <future>
#include <utility>

namespace PCC {
namespace {

/// Takes what a stylesheet makes.
class FileStream : public ISequentialStream {
public:
    explicit FileStream(const StringC& path) : m_pFile(IO::File::Open(path, "wb")) {}
    ~FileStream() override { Close(); }

    bool IsOpen() const { return m_pFile != nullptr; }
    bool Close() { return m_pFile != nullptr && std::fclose(std::exchange(m_pFile, nullptr)) == 0; }

    HRESULT Write(const void* data, std::uint32_t size, std::uint32_t* written) override
    {
        const std::size_t done = std::fwrite(data, 1, size, m_pFile);
        if (written != nullptr) {
            *written = static_cast<std::uint32_t>(done);
        }
        return done == size ? S_OK : S_FALSE;
    }

    // It lives on the stack and is only written to.
    HRESULT Read(void*, std::uint32_t, std::uint32_t*) override { return S_FALSE; }
    HRESULT QueryInterface(const IID&, void**) override { return E_NOINTERFACE; }
    std::uint32_t AddRef() override { return 1; }
    std::uint32_t Release() override { return 1; }

private:
    FILE* m_pFile;
};

/// Not those that would fill the memory: they come from outside.
bool LoadStylesheet(OS::XmlDocumentC& stylesheet, const StringC& path)
{
    constexpr unsigned long long largest = 10 << 20;
    return IO::File::GetSize(IO::Path::ToFilesystemPath(path)) <= largest && stylesheet.Load(path);
}

StringC Transform(const StringC& xmlPath, const StringC& stylesheetPath, const StringC& outputPath,
                  const std::function<bool()>& isCancelled)
{
    constexpr std::chrono::milliseconds pause(50);
    OS::XmlDocumentC report;
    OS::XmlDocumentC stylesheet;
    auto loading = std::async(std::launch::async, [&] { return report.Load(xmlPath, false); });
    while (isCancelled && loading.wait_for(pause) != std::future_status::ready) {
        isCancelled();  // keeps the screens alive
    }
    if (!loading.get()) {
        return "Load XML document fail";
    }
    if (!LoadStylesheet(stylesheet, stylesheetPath)) {
        return "Load XSL document fail";
    }
    FileStream output(outputPath);
    if (!output.IsOpen()) {
        return "Create stream fail";
    }
    // A million points take their time on a slow controller.
    const auto megabytes = static_cast<long>(IO::File::GetSize(IO::Path::ToFilesystemPath(xmlPath)) >> 20);
    const std::chrono::seconds patience(120 + 2 * megabytes);
    if (report.Transform(stylesheet, output, patience, isCancelled) && output.Close()) {
        return StringC();
    }
    return report.GetError().IsEmpty() ? StringC("Unknown error") : report.GetError();
}

}  // namespace

void TransformReportWithXsl(StringC& error, const StringC& xmlPath, const StringC& stylesheetPath,
                            const StringC& outputPath, const std::function<bool()>& isCancelled)
{
    const StringC partPath = outputPath + ".part";  // the report before stays until the new one is whole
    error = Transform(xmlPath, stylesheetPath, partPath, isCancelled);
    if (error.IsEmpty()) {
        std::error_code failure;
        std::filesystem::rename(IO::Path::ToFilesystemPath(partPath), IO::Path::ToFilesystemPath(outputPath), failure);
        if (failure) {
            error = "Create stream fail";
        }
    }
    if (!error.IsEmpty()) {
        IO::File::Delete(partPath);
        API::Log("PCC_Tessellon", 4, "%s", error.ToUtf8().c_str());
    }
}

XslVariables ReadStylesheetVariables(StringC& error, const StringC& path)
{
    XslVariables variables;
    OS::XmlDocumentC stylesheet;
    error = LoadStylesheet(stylesheet, path) ? "" : "Load XSL document fail";
    if (!error.IsEmpty()) {
        API::Log("PCC_Tessellon", 4, "%s", error.ToUtf8().c_str());
        return variables;
    }
    const auto read = [&stylesheet](const std::string& name) {
        const OS::XmlNodeC node =
            stylesheet.SelectFirst(("//xsl:stylesheet/xsl:variable[@name='" + name + "']").c_str());
        StringC value;
        if (!node.IsNull() && !node.GetAttribute("select", value)) {
            value = node.GetText();
        }
        return UnquoteXslValue(value);
    };
    variables.m_strFileExt = read("fileExt");
    variables.m_strFileDesc = read("fileDesc");
    variables.m_strXmlVersion = read("xmlVersion");
    variables.m_strPoints = read("points");
    return variables;
}

bool IsReportStylesheet(const StringC& path)
{
    IO::StreamReaderC reader(path);
    constexpr unsigned longestLine = 1 << 16;
    reader.SetBufferSize(longestLine);
    reader.Open(IO::StreamReaderC::SR_Text);
    bool isInside = false;
    while (const char* line = reader.ReadLine()) {
        const std::string_view text(line);
        isInside = isInside || text.find(":stylesheet") != std::string_view::npos;
        if (isInside && text.find(REPORT_NAMESPACE) != std::string_view::npos) {
            return true;
        }
        if (isInside && text.find('>') != std::string_view::npos) {
            return false;
        }
    }
    return false;
}

StringC UnquoteXslValue(const StringC& value)
{
    std::wstring text(value.c_str());
    text.erase(text.find_last_not_of(L" \t") + 1);
    text.erase(text.find_last_not_of(L'\'') + 1);
    return StringC(!text.empty() && text.front() == L'\'' ? text.substr(1) : text);
}

}  // namespace PCC
