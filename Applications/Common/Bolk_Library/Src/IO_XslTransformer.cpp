#include "IO_XslTransformer.h"

#include "API_File.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUI_Format.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "OS_Stream.h"
#include "OS_XmlDocument.h"
#include "OS_XmlNode.h"

#include <chrono>
#include <future>
#include <utility>

namespace IO {
namespace {

/// Takes what a stylesheet makes.
class FileStream : public ISequentialStream {
public:
    explicit FileStream(const StringC& path) : m_pFile(File::Open(path, "wb")) {}
    ~FileStream() override { Close(); }

    bool IsOpen() const { return m_pFile != nullptr; }
    bool Close() { return m_pFile != nullptr && API::CloseWritten(std::exchange(m_pFile, nullptr)); }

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
    return File::GetSize(Path::ToFilesystemPath(path)) <= largest && stylesheet.Load(path);
}

constexpr char UNFINISHED[] = ".part";

StringC MakeFile(const StringC& xmlPath, const StringC& stylesheetPath, const StringC& outputPath,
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
    const StringC notWritten = GUI::FormatText(0, HT_LogNotWritten, Path::GetFileName(outputPath));
    const StringC partPath = outputPath + UNFINISHED;
    FileStream output(partPath);
    if (!output.IsOpen()) {
        return notWritten;
    }
    // A million points take their time on a slow controller.
    const auto megabytes = static_cast<long>(File::GetSize(Path::ToFilesystemPath(xmlPath)) >> 20);
    const std::chrono::seconds patience(120 + 2 * megabytes);
    if (!report.Transform(stylesheet, output, patience, isCancelled)) {
        return report.GetError().IsEmpty() ? StringC("Unknown error") : report.GetError();
    }
    const bool isWritten =
        output.Close() && API::PutInPlace(Path::ToFilesystemPath(partPath), Path::ToFilesystemPath(outputPath));
    return isWritten ? StringC() : notWritten;
}

/// Written as an XPath text or as plain content: both 'pdf' and pdf are pdf.
StringC UnquoteXslValue(const StringC& value)
{
    std::wstring text(value.c_str());
    text.erase(0, text.find_first_not_of(L" \t\r\n"));
    text.erase(text.find_last_not_of(L" \t") + 1);
    text.erase(text.find_last_not_of(L'\'') + 1);
    return StringC(!text.empty() && text.front() == L'\'' ? text.substr(1) : text);
}

}  // namespace

void XslTransformer::Transform(const StringC& xmlPath, const StringC& stylesheetPath, const StringC& outputPath,
                               const std::function<bool()>& isCancelled)
{
    m_strError = MakeFile(xmlPath, stylesheetPath, outputPath, isCancelled);
    if (!m_strError.IsEmpty()) {
        File::Delete(outputPath + UNFINISHED);
        API::Log("Bolk_Lib", 4, "%s", m_strError);
    }
}

XslTransformer::StylesheetInfo XslTransformer::ReadStylesheetInfo(const StringC& path)
{
    OS::XmlDocumentC stylesheet;
    m_strError = LoadStylesheet(stylesheet, path) ? "" : "Load XSL document fail";
    if (!m_strError.IsEmpty()) {
        API::Log("Bolk_Lib", 4, "Error: %s", m_strError);
        return {};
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
    return {read("fileDesc"), read("fileExt"), read("xmlVersion"), read("points"), read("readings")};
}

}  // namespace IO
