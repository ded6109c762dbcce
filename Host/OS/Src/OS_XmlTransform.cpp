/*
 * Runs an XSLT stylesheet over a document within an ApartC and brings back either the output or
 * the reason for a failure. TransformXml waits for it with a time limit and a check for
 * cancelling. The work goes through TransformHere, which sets up a TransformScopeC, compiles a
 * copy of the stylesheet and runs it. The scope changes settings of the whole process, so there
 * may be only one at a time, and it has to last through compiling and running. Messages of the
 * library gather in the error string meanwhile.
 */
#include "OS_XmlTransform.h"

#include "OS_Apart.h"
#include "OS_XmlParser.h"

#include <libxml/uri.h>
#include <libxslt/documents.h>
#include <libxslt/security.h>
#include <libxslt/transform.h>
#include <libxslt/xsltutils.h>
#include <cstdarg>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <new>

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
    // Resolves ".." and symbolic links, so that LoadBeside compares real places:
    // "/a/style/../b.xsl" becomes "/a/b.xsl", which is outside "/a/style".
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
            // Reading files is not in this list, because LoadBeside decides about that for each
            // address.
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
        // The library keeps only a pointer to the preferences, so they are taken out of use before
        // they are freed.
        xsltSetDefaultSecurityPrefs(nullptr);
        xsltFreeSecurityPrefs(m_pPreferences);
    }
    // A copy would free the preferences a second time and reset the library while the other scope
    // is still in use.
    TransformScopeC(const TransformScopeC&) = delete;
    TransformScopeC& operator=(const TransformScopeC&) = delete;

    xsltSecurityPrefs* GetPreferences() const { return m_pPreferences; }

    static void AddError(void* error, const char* format, ...)
    {
        // The library may deliver one message in several pieces, so they are appended; a piece
        // longer than 999 characters is cut.
        char text[1000];
        va_list arguments;
        va_start(arguments, format);
        std::vsnprintf(text, sizeof text, format, arguments);
        va_end(arguments);
        static_cast<std::string*>(error)->append(text);
    }

private:
    // The library calls this for xsl:import, xsl:include and document(). Null tells it that the
    // file could not be had.
    static xmlDoc* LoadBeside(const xmlChar* address, xmlDict* dictionary, int options, void*, xsltLoadType)
    {
        const fs::path path = ToPath(address);
        const fs::path& folder = s_pCurrent->m_folder;
        // This text remains only if the check below fails; otherwise ParseXml replaces it with its
        // own reason.
        std::string error = "not beside the stylesheet";
        // Compared by parts of the path, not by characters: with the folder "/a/style",
        // "/a/style/x/b.xsl" passes and "/a/style2/b.xsl" doesn't. An empty folder would match
        // every path, so it is ruled out first.
        if (!folder.empty() &&
            std::mismatch(folder.begin(), folder.end(), path.begin(), path.end()).first == folder.end()) {
            std::ifstream stream(path, std::ios::binary);
            const std::string bytes{std::istreambuf_iterator<char>(stream), {}};
            // With these options the parser would fetch an external DTD, a file that the check
            // above never sees.
            constexpr int outside = XML_PARSE_DTDLOAD | XML_PARSE_DTDATTR;
            const auto* url = reinterpret_cast<const char*>(address);
            if (XmlDocT document = ParseXml(bytes, url, options & ~outside, dictionary, error)) {
                // From here on the library owns the document.
                return document.release();
            }
        }
        // A file that cannot be read arrives here too, because its empty content doesn't parse.
        AddError(&s_pCurrent->m_strError, "\"%s\": %s\n", reinterpret_cast<const char*>(address), error.c_str());
        return nullptr;
    }

    // The loader is a plain function without an argument for our own data, so it finds the scope
    // through this.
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
    // The copy keeps the address, from which relative imports are resolved. XML_PARSE_NOCDATA
    // turns CDATA sections into ordinary text.
    XmlDocT copy = ParseXml(bytes, reinterpret_cast<const char*>(stylesheet->URL), XML_PARSE_NOCDATA, nullptr, error);
    if (copy != nullptr) {
        compiled.reset(xsltParseStylesheetDoc(copy.get()));
        // If compiling returns null, the copy still belongs to this function and is freed at its
        // end. Releasing it earlier would leak it, and not releasing it after success would free
        // it twice.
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
    // A run without the preferences must not happen, so failing to set them ends it before the
    // stylesheet is applied.
    if (context == nullptr || xsltSetCtxtSecurityPrefs(preferences, context.get()) != 0) {
        return false;
    }
    const XmlDocT tree(xsltApplyStylesheetUser(stylesheet, document, nullptr, nullptr, nullptr, context.get()),
                       xmlFreeDoc);
    // There can be a tree even though the run failed or was stopped by the stylesheet, for
    // instance by a terminating xsl:message. The state tells, and incomplete output is not handed
    // out.
    if (tree == nullptr || context->state != XSLT_STATE_OK) {
        return false;
    }
    xmlChar* text = nullptr;
    int size = 0;
    // This follows the method and encoding of xsl:output. A result without any content succeeds
    // with a null text, which becomes an empty string below.
    if (xsltSaveResultToString(&text, &size, tree.get(), stylesheet) != 0) {
        return false;
    }
    result.assign(reinterpret_cast<const char*>(text), text != nullptr ? size : 0);
    xmlFree(text);
    return true;
}

bool TransformHere(xmlDoc* document, xmlDoc* stylesheet, std::string& result, std::string& error)
{
    // Declared before the compiled stylesheet, so the settings are in force for compiling and are
    // undone only after the stylesheet has been freed.
    const TransformScopeC scope(stylesheet, error);
    const auto compiled = Compile(stylesheet, error);
    if (compiled != nullptr && Run(compiled.get(), document, scope.GetPreferences(), result)) {
        error.clear();  // messages of the stylesheet and warnings
        return true;
    }
    // The caller takes an empty error for success, so a failure always needs some text.
    if (error.empty()) {
        error = "Unknown error";
    }
    return false;
}

// Relies on a new handler being installed, which is called when memory runs out. Null for a size
// of 0 is no failure.
void* OrEnd(void* memory, std::size_t size)
{
    if (memory == nullptr && size > 0) {
        std::get_new_handler()();
    }
    return memory;
}

/// The library goes on without what it didn't get, and blames the stylesheet.
void EndWithoutMemory()
{
    // The 1 that is passed for strdup isn't a length; it only makes a null count as a failure.
    xmlMemSetup(
        std::free, [](std::size_t size) { return OrEnd(std::malloc(size), size); },
        [](void* old, std::size_t size) { return OrEnd(std::realloc(old, size), size); },
        [](const char* text) { return static_cast<char*>(OrEnd(strdup(text), 1)); });
}

}  // namespace

bool TransformXml(const std::function<xmlDoc*(std::string& error)>& getDocument, xmlDoc* stylesheet,
                  std::chrono::milliseconds patience, const std::function<bool()>& isCancelled, std::string& result,
                  std::string& error)
{
    constexpr char done = '1';
    constexpr char failed = '0';
    constexpr std::chrono::milliseconds pause(50);

    // A stylesheet can count for ever, and take all memory.
    ApartC process(
        [&](const ApartC::SendT& send) {
            // Comes first, so that it covers loading the document as well as the transformation.
            EndWithoutMemory();
            xmlDoc* const document = getDocument(error);
            const bool isDone = document != nullptr && TransformHere(document, stylesheet, result, error);
            // The answer is one character for the outcome, followed by the output or the reason.
            send({isDone ? &done : &failed, 1});
            send(isDone ? result : error);
        },
        GetRoomApart());
    const auto end = std::chrono::steady_clock::now() + patience;
    // Waits for 50 milliseconds at most in each round, so that cancelling is noticed soon; a
    // shorter patience shortens the round.
    while (process.Update(std::min(patience, pause)) == ApartC::AS_Running) {
        if (std::chrono::steady_clock::now() > end || (isCancelled && isCancelled())) {
            error = "It takes too long.";
            return false;
        }
    }
    // From the answer "1abc" the result becomes "abc". After a "0" the rest goes to the error, and
    // the result stays as it was.
    const std::string& answer = process.GetAnswer();
    // An empty answer lacks even the character for the outcome, so front must not be called on it.
    if (process.Update({}) != ApartC::AS_Done || answer.empty()) {
        error = process.Update({}) == ApartC::AS_NoMemory ? "There is not enough memory for it." : "It is damaged.";
        return false;
    }
    (answer.front() == done ? result : error) = answer.substr(1);
    return answer.front() == done;
}

}  // namespace OS
