#pragma once

namespace FWT {

class Message;

/// Serves the requests of one message id.
class ComCommandI {
public:
    ComCommandI() = default;
    virtual ~ComCommandI() = default;
    ComCommandI(const ComCommandI&) = delete;
    ComCommandI& operator=(const ComCommandI&) = delete;

    virtual unsigned short GetMessageId() const = 0;
    virtual bool CanProcess(const Message& message) const = 0;  ///< now
    /// Turns the request into its answer. Empty afterwards: the answer was sent, or there is none.
    virtual void Process(Message& message) = 0;
};

/// Takes requests that a command only passes on.
class ComMessageProcessorI {
public:
    virtual void ProcessMsg(Message& message) = 0;

protected:
    ~ComMessageProcessorI() = default;
};

/// Leads the application where the office wants it.
class ApplicationStateChangerI {
public:
    /// The answer takes the place of the request.
    virtual void ChangeAppState(Message& message, const int& state) = 0;

protected:
    ~ApplicationStateChangerI() = default;
};

}  // namespace FWT
