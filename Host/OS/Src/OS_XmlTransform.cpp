#include "OS_XmlTransform.h"

#include "OS_XmlParser.h"

#include <fcntl.h>
#include <libxml/uri.h>
#include <libxslt/documents.h>
#include <libxslt/security.h>
#include <libxslt/transform.h>
#include <libxslt/xsltutils.h>
#include <poll.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#include <cerrno>
#include <csignal>
#include <cstdarg>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iterator>

namespace OS {
namespace {

namespace fs = std::filesystem;

/// The path of a "file:" address or plain path; empty for every other address.
fs::path ToPath(const xmlChar* address)
{
    const std::unique_ptr<xmlURI, void (*)(xmlURI*)> uri(
        xmlParseURI(reinterpret_cast<const char*>(address != nullptr ? address : BAD_CAST "")), xmlFreeURI);
    const bool file =
        uri != nullptr && uri->path != nullptr && (uri->scheme == nullptr || std::string_view(uri->scheme) == "file");
    std::error_code ignored;
    return file ? fs::weakly_canonical(uri->path, ignored) : fs::path();
}

/// What the XSLT library knows only as process-wide settings: set while a transformation runs. The stylesheet comes
/// from outside, so it reads nothing but the folder that it lies in and writes nothing.
class TransformScopeC {
public:
    TransformScopeC(const xmlDoc* stylesheet, std::string& error)
        : m_folder(ToPath(stylesheet->URL).parent_path()), m_strError(error), m_pPreferences(xsltNewSecurityPrefs())
    {
        for (const auto option : {XSLT_SECPREF_WRITE_FILE, XSLT_SECPREF_CREATE_DIRECTORY, XSLT_SECPREF_READ_NETWORK,
                                  XSLT_SECPREF_WRITE_NETWORK}) {
            xsltSetSecurityPrefs(m_pPreferences, option, xsltSecurityForbid);
        }
        xsltSetDefaultSecurityPrefs(m_pPreferences);
        xsltSetLoaderFunc(LoadBeside);
        xsltSetGenericErrorFunc(&error, AddError);
        s_pCurrent = this;
    }
    ~TransformScopeC()
    {
        s_pCurrent = nullptr;
        xsltSetGenericErrorFunc(nullptr, nullptr);
        xsltSetLoaderFunc(nullptr);
        xsltSetDefaultSecurityPrefs(nullptr);
        xsltFreeSecurityPrefs(m_pPreferences);
    }
    TransformScopeC(const TransformScopeC&) = delete;
    TransformScopeC& operator=(const TransformScopeC&) = delete;

    xsltSecurityPrefs* GetPreferences() const { return m_pPreferences; }

    static void AddError(void* error, const char* format, ...)
    {
        char text[1000];
        va_list arguments;
        va_start(arguments, format);
        std::vsnprintf(text, sizeof text, format, arguments);
        va_end(arguments);
        static_cast<std::string*>(error)->append(text);
    }

private:
    static xmlDoc* LoadBeside(const xmlChar* address, xmlDict* dictionary, int options, void*, xsltLoadType)
    {
        const fs::path path = ToPath(address);
        const fs::path& folder = s_pCurrent->m_folder;
        std::string error = "not beside the stylesheet";
        if (!folder.empty() &&
            std::mismatch(folder.begin(), folder.end(), path.begin(), path.end()).first == folder.end()) {
            std::ifstream stream(path, std::ios::binary);
            const std::string bytes{std::istreambuf_iterator<char>(stream), {}};
            constexpr int outside = XML_PARSE_DTDLOAD | XML_PARSE_DTDATTR;
            const auto* url = reinterpret_cast<const char*>(address);
            if (XmlDocT document = ParseXml(bytes, url, options & ~outside, dictionary, error)) {
                return document.release();
            }
        }
        AddError(&s_pCurrent->m_strError, "\"%s\": %s\n", reinterpret_cast<const char*>(address), error.c_str());
        return nullptr;
    }

    static inline TransformScopeC* s_pCurrent = nullptr;

    fs::path m_folder;
    std::string& m_strError;
    xsltSecurityPrefs* m_pPreferences;
};

/// Compiling changes the tree, so it works on a copy of its own.
std::unique_ptr<xsltStylesheet, void (*)(xsltStylesheet*)> Compile(xmlDoc* stylesheet, std::string& error)
{
    std::unique_ptr<xsltStylesheet, void (*)(xsltStylesheet*)> compiled(nullptr, xsltFreeStylesheet);
    xmlChar* text = nullptr;
    int size = 0;
    xmlDocDumpMemoryEnc(stylesheet, &text, &size, "UTF-8");
    if (text == nullptr) {
        return compiled;
    }
    const std::string bytes(reinterpret_cast<const char*>(text), size);
    xmlFree(text);
    XmlDocT copy = ParseXml(bytes, reinterpret_cast<const char*>(stylesheet->URL), XML_PARSE_NOCDATA, nullptr, error);
    if (copy != nullptr) {
        compiled.reset(xsltParseStylesheetDoc(copy.get()));
        if (compiled != nullptr) {
            copy.release();  // the compiled stylesheet owns it
            if (compiled->errors != 0) {
                compiled.reset();
            }
        }
    }
    return compiled;
}

bool Run(xsltStylesheet* stylesheet, xmlDoc* document, xsltSecurityPrefs* preferences, std::string& result)
{
    const std::unique_ptr<xsltTransformContext, void (*)(xsltTransformContext*)> context(
        xsltNewTransformContext(stylesheet, document), xsltFreeTransformContext);
    if (context == nullptr || xsltSetCtxtSecurityPrefs(preferences, context.get()) != 0) {
        return false;
    }
    const XmlDocT tree(xsltApplyStylesheetUser(stylesheet, document, nullptr, nullptr, nullptr, context.get()),
                       xmlFreeDoc);
    if (tree == nullptr || context->state != XSLT_STATE_OK) {
        return false;
    }
    xmlChar* text = nullptr;
    int size = 0;
    if (xsltSaveResultToString(&text, &size, tree.get(), stylesheet) != 0) {
        return false;
    }
    result.assign(reinterpret_cast<const char*>(text), text != nullptr ? size : 0);
    xmlFree(text);
    return true;
}

bool TransformHere(xmlDoc* document, xmlDoc* stylesheet, std::string& result, std::string& error)
{
    const TransformScopeC scope(stylesheet, error);
    const auto compiled = Compile(stylesheet, error);
    if (compiled != nullptr && Run(compiled.get(), document, scope.GetPreferences(), result)) {
        error.clear();  // messages of the stylesheet and warnings
        return true;
    }
    if (error.empty()) {
        error = "Unknown error";
    }
    return false;
}

/// Room for the table of a million points, besides what the process has already.
void LimitMemory()
{
    constexpr rlim_t room = rlim_t(2) << 30;
    rlim_t pages = 0;
    std::ifstream("/proc/self/statm") >> pages;
    const rlim_t most = pages * static_cast<rlim_t>(sysconf(_SC_PAGESIZE)) + room;
    const rlimit limit{most, most};
    setrlimit(RLIMIT_AS, &limit);
}

bool WriteAll(int file, std::string_view text)
{
    while (!text.empty()) {
        const ssize_t written = write(file, text.data(), text.size());
        if (written < 0 && errno != EINTR) {
            return false;
        }
        text.remove_prefix(static_cast<std::size_t>(std::max<ssize_t>(written, 0)));
    }
    return true;
}

/// Until the other end is closed; false when that takes longer or is cancelled.
bool ReadAll(int file, std::chrono::milliseconds patience, const std::function<bool()>& isCancelled, std::string& text)
{
    constexpr std::chrono::milliseconds pause(50);
    const auto end = std::chrono::steady_clock::now() + patience;
    std::vector<char> buffer(1 << 16);
    for (;;) {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - std::chrono::steady_clock::now());
        pollfd source{file, POLLIN, 0};
        if (left.count() <= 0 || (isCancelled && isCancelled())) {
            return false;
        }
        if (poll(&source, 1, static_cast<int>((isCancelled ? std::min(left, pause) : left).count())) == 0) {
            continue;
        }
        const ssize_t count = read(file, buffer.data(), buffer.size());
        if (count == 0) {
            return true;
        }
        if (count > 0) {
            text.append(buffer.data(), static_cast<std::size_t>(count));
        }
    }
}

}  // namespace

/// In a process of its own, since a stylesheet can count for ever, and take all memory.
bool TransformXml(xmlDoc* document, xmlDoc* stylesheet, std::chrono::milliseconds patience,
                  const std::function<bool()>& isCancelled, std::string& result, std::string& error)
{
    constexpr char done = '1';
    constexpr char failed = '0';

    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) {
        error = std::strerror(errno);
        return false;
    }
    const pid_t child = fork();
    if (child == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        LimitMemory();
        const bool isDone = TransformHere(document, stylesheet, result, error);
        WriteAll(ends[1], {isDone ? &done : &failed, 1}) && WriteAll(ends[1], isDone ? result : error);
        _exit(0);
    }
    close(ends[1]);
    std::string answer;
    const bool isInTime = child > 0 && ReadAll(ends[0], patience, isCancelled, answer);
    close(ends[0]);
    int status = -1;
    if (child > 0) {
        if (!isInTime) {
            kill(child, SIGKILL);
        }
        waitpid(child, &status, 0);
    }
    if (status != 0 || answer.empty()) {
        error = child > 0 && !isInTime ? "It takes too long." : "There is not enough memory for it.";
        return false;
    }
    (answer.front() == done ? result : error) = answer.substr(1);
    return answer.front() == done;
}

}  // namespace OS
