#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

namespace VLR {

/// What the GUI thread answers to one request of the page or of a script.
struct AnswerT {
    int m_iStatus = 200;
    std::string m_strBody = {};
    const char* m_szType = "application/json";
    std::filesystem::path m_file = {};  ///< sent in place of the body; may come from anybody, so nothing in it runs
};

struct RequestT {
    std::string m_strMethod;                                   ///< "GET" or "POST"
    std::string m_strPath;                                     ///< without the query
    std::string m_strBody;                                     ///< empty for a GET
    std::function<std::string(const char* name)> m_parameter;  ///< of the query; empty when it has none of that name
};

/// Gives the answer to a request. The first one counts.
using GiveAnswerT = std::function<void(AnswerT)>;

/// Serves the page's files and passes everything else on to the GUI thread.
///
/// Listens on the loopback address only. A web page that the user visits could still reach that address from inside
/// the browser, so requests whose Host or Origin is not this server are refused.
class ServerC {
public:
    using HandlerT = std::function<void(const RequestT&, const GiveAnswerT&)>;

    /// @param resources folder of the pictures; its folder "page" has the page, served as it is
    /// @param handler   runs on the GUI thread, for each request that no file answers
    ServerC(const std::filesystem::path& resources, HandlerT handler);
    ~ServerC();

    ServerC(const ServerC&) = delete;
    ServerC& operator=(const ServerC&) = delete;

    /// The port in use, which is the one asked for unless that was 0; 0 when it is taken.
    int Start(int port);

private:
    struct ImplT;
    std::unique_ptr<ImplT> m_pImpl;
};

}  // namespace VLR
