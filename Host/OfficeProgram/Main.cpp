/*
 * Runs the office program as one process with an event loop, in which the field link and the small
 * web page for the person at the desk take turns. Requests from the page become lines on a channel
 * or a description of the state. The loop ends by a request from the page or by the field
 * program's own wish.
 */
#include "API_File.h"
#include "OFP_Office.h"
#include "OS_EventLoop.h"
#include "VLR_Server.h"

#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <nlohmann/json.hpp>
#include <string_view>

namespace {

VLR::AnswerT Answer(OFP::OfficeC& office, const VLR::RequestT& request)
{
    if (request.m_strMethod == "GET" && request.m_strPath == "/state") {
        return {200, office.Describe()};
    }
    if (request.m_strMethod == "POST" && request.m_strPath == "/quit") {
        // The loop runs on for a moment, so that the answer can still reach the browser.
        constexpr int afterAnswer = 200;  // milliseconds
        OS::EventLoopC::Get().StartTimer(afterAnswer, 0, [] { OS::EventLoopC::Get().Quit(); });
        return {200, "{}"};
    }
    // Without exceptions, a body that is no JSON gives a discarded value. That is no array, so it
    // ends in the 404 below.
    const nlohmann::json sent = nlohmann::json::parse(request.m_strBody, nullptr, false);
    if (request.m_strMethod != "POST" || request.m_strPath != "/send" || !sent.is_array() || sent.size() != 2 ||
        !sent[0].is_string() || !sent[1].is_string()) {
        return {404, R"({"error": "There is no such request."})"};
    }
    return office.Send(sent[0], sent[1]) ? VLR::AnswerT{200, "{}"}
                                         : VLR::AnswerT{409, R"({"error": "The field program is not connected."})"};
}

/// Other ports than the field program's own, for a second pair on one machine.
bool ReadPorts(int count, char** arguments, OFP::PortsT& ports)
{
    // In the order of the arguments on the command line.
    int* const wanted[] = {&ports.m_iCommand, &ports.m_iStation, &ports.m_iGnss, &ports.m_iPage};
    // The field program starts it with a wish for its project management, which is all that there is.
    if (count == 1 || (count == 2 && std::string_view(arguments[1]) == "-tasprojektverwaltung")) {
        return true;
    }
    for (int i = 0; i < 4 && count == 5; ++i) {
        *wanted[i] = std::atoi(arguments[i + 1]);
    }
    return count == 5;
}

}  // namespace

int main(int argc, char** argv)
{
    OFP::PortsT ports;
    if (!ReadPorts(argc, argv, ports)) {
        std::cerr << "office [COMMAND STATION GNSS PAGE]\n\nThe office program at the other end of the field link; "
                     "four ports in place of 40050, 40100, 40200 and 40051.\n";
        return 1;
    }
    OFP::OfficeC office(ports, [] { OS::EventLoopC::Get().Quit(); });
    VLR::ServerC server(
        API::GetResourceFolder() / "resources/office",
        [&office](const VLR::RequestT& request, const VLR::GiveAnswerT& give) { give(Answer(office, request)); });
    // The page starts only once the command port is ours; 0 stands for a failure of either.
    const int page = office.Start() ? server.Start(ports.m_iPage) : 0;
    if (page == 0) {
        std::cerr << "The office program runs already: http://127.0.0.1:" << ports.m_iPage << "/\n";
        return 1;
    }
    std::cout << "Open http://127.0.0.1:" << page << "/ in a browser. Ctrl+C ends the program." << std::endl;
    OS::EventLoopC::Get().Run();
    // Leaves without running destructors; the line above was already flushed by std::endl.
    std::_Exit(0);
}
