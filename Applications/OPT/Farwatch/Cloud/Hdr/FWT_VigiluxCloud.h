#pragma once

#include "FWT_CloudService.h"

namespace FWT {

/// The monitoring service on the web. Always over HTTPS.
class VigiluxCloud : public CloudService {
public:
    void SetLogin(const StringC& user, const StringC& password);
    void SetApiRest(StringC server, StringC path);
    /// Nobody waits for what is sent, but the next round does: a server that was silent isn't waited for.
    void SetUnattended() { m_bUnattended = true; }

    bool ValidateLogin(const StringC& user, const StringC& password);
    const char* GetId() const override { return "Vigilux"; }
    bool IsFor(const JobT& job) const override;
    bool SendFile(const StringC& path, const JobT& job = {}) override;
    bool SendText(const StringC& name, const std::string& text, const JobT& job) override;

    static JobT DescribeJob();  ///< the measurement job

private:
    template <class SendT>
    bool Send(SendT send);

    StringC m_User;
    StringC m_Password;
    StringC m_Server;
    bool m_bUnattended = false;
    Internet m_client;  ///< stays connected for the next file
};

}  // namespace FWT
