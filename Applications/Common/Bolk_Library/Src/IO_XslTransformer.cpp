/*
 * Runs a report through a stylesheet into a file, and reads what a stylesheet says about itself.
 * The result is first written to a part file beside the output and put in place only when it is
 * complete, so a failure or a cancel leaves an earlier output as it was. Both public methods leave
 * their outcome in m_strError, where an empty text means success.
 */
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

#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <string>
#include <utility>

namespace IO {
namespace {

/// Takes what a stylesheet makes.
class FileStream : public ISequentialStream {
public:
    explicit FileStream(const StringC& path) : m_pFile(File::Open(path, "wb")) {}
    ~FileStream() override { Close(); }

    bool IsOpen() const { return m_pFile != nullptr; }
    // The pointer is cleared as the file is closed, so the destructor finds nothing left to do
    // after an explicit Close. A second call returns false.
    bool Close() { return m_pFile != nullptr && API::CloseWritten(std::exchange(m_pFile, nullptr)); }

    HRESULT Write(const void* data, std::uint32_t size, std::uint32_t* written) override
    {
        // With an item size of 1, fwrite counts bytes, and the caller learns how many were written
        // even when the disk is full.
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
    // 10 MiB. A larger file is turned down before the parser sees it.
    constexpr unsigned long long largest = 10 << 20;
    return File::GetSize(Path::ToFilesystemPath(path)) <= largest && stylesheet.Load(path);
}

/// A host text about a file.
StringC Tell(int text, const StringC& path)
{
    return GUI::FormatText(0, text, Path::GetFileName(path));
}

// Gives an empty text on success, else the text for the user. Messages name the final output,
// since the part file means nothing to the user. The stylesheet is loaded first, so a damaged one
// fails before a part file exists.
StringC MakeFile(const StringC& xmlPath, const StringC& stylesheetPath, const StringC& partPath,
                 const StringC& outputPath, const std::function<bool()>& isCancelled)
{
    OS::XmlDocumentC stylesheet;
    if (!LoadStylesheet(stylesheet, stylesheetPath)) {
        return Tell(HT_FileDamaged, stylesheetPath);
    }
    FileStream output(partPath);
    if (!output.IsOpen()) {
        return Tell(HT_NotWritten, outputPath);
    }
    // A million points take their time on a slow controller.
    const auto megabytes = static_cast<long>(File::GetSize(Path::ToFilesystemPath(xmlPath)) >> 20);
    // In seconds, with the size cut to whole MiB: a report of 30.5 MiB gets 120 + 2 * 30 = 180.
    const std::chrono::seconds patience(120 + 2 * megabytes);
    OS::XmlDocumentC report;
    report.SetFile(xmlPath);
    if (!report.Transform(stylesheet, output, patience, isCancelled)) {
        return report.GetError();
    }
    // Closing comes first, because buffered bytes may fail to reach the disk only then. If it
    // fails, the old output is not touched.
    const bool isWritten =
        output.Close() && API::PutInPlace(Path::ToFilesystemPath(partPath), Path::ToFilesystemPath(outputPath));
    return isWritten ? StringC() : Tell(HT_NotWritten, outputPath);
}

/// Written as an XPath text or as plain content: both 'pdf' and pdf are pdf.
StringC UnquoteXslValue(const StringC& value)
{
    std::wstring text(value.c_str());
    // For " 'pdf' " the blanks go first, then the closing quote, and the opening one last. Text
    // made of blanks alone becomes empty here, and the later steps accept that.
    text.erase(0, text.find_first_not_of(L" \t\r\n"));
    text.erase(text.find_last_not_of(L" \t") + 1);
    text.erase(text.find_last_not_of(L'\'') + 1);
    return StringC(!text.empty() && text.front() == L'\'' ? text.substr(1) : text);
}

}  // namespace

void XslTransformer::Transform(const StringC& xmlPath, const StringC& stylesheetPath, const StringC& outputPath,
                               const std::function<bool()>& isCancelled)
{
    // What a killed program was writing goes at the next start, by this name.
    const std::filesystem::path folder = Path::ToFilesystemPath(outputPath).parent_path();
    // In the output's own folder, so that putting it in place does not cross to another device.
    // The process id keeps two running programs apart.
    const StringC partPath((folder / (".new-" + std::to_string(getpid()) + "-report")).string());
    m_strError = MakeFile(xmlPath, stylesheetPath, partPath, outputPath, isCancelled);
    // MakeFile has returned, so its stream is closed by now on every path.
    if (!m_strError.IsEmpty()) {
        File::Delete(partPath);
        API::Log("Bolk_Lib", 4, "%s", m_strError);
    }
}

XslTransformer::StylesheetInfo XslTransformer::ReadStylesheetInfo(const StringC& path)
{
    OS::XmlDocumentC stylesheet;
    LoadStylesheet(stylesheet, path);
    // The value may stand in the select attribute or, without one, as the content of the variable.
    // A variable that is not there gives an empty text.
    const auto read = [&stylesheet](const std::string& name) {
        const OS::XmlNodeC node =
            stylesheet.SelectFirst(("//xsl:stylesheet/xsl:variable[@name='" + name + "']").c_str());
        StringC value;
        if (!node.IsNull() && !node.GetAttribute("select", value)) {
            value = node.GetText();
        }
        return UnquoteXslValue(value);
    };
    const StylesheetInfo info{read("fileDesc"), read("fileExt"),  read("xmlVersion"),
                              read("points"),   read("readings"), read("measurements")};
    // The version alone decides whether the stylesheet counts as damaged; the other values may be
    // empty. Success also clears the error of an earlier call.
    m_strError = info.xmlVersion.IsEmpty() ? Tell(HT_FileDamaged, path) : StringC();
    return info;
}

}  // namespace IO
