#pragma once

#include "FWT_CloudService.h"

namespace FWT {

/// The monitoring service on the web. Always over HTTPS.
class VigiluxCloud : public CloudService {
public:
    void SetLogin(const StringC& user, const StringC& password);
    void SetApiRest(StringC server, StringC path);

    bool ValidateLogin(const StringC& user, const StringC& password);
    const char* GetId() const override { return "Vigilux"; }
    bool IsFor(const JobT& job) const override;
    bool SendFile(const StringC& path, const JobT& job = {}) override;
    bool SendText(const StringC& name, const std::string& text, const JobT& job) override;

    static JobT DescribeJob();  ///< the measurement job

private:
    bool Connect(const StringC& user, const StringC& password);
    template <class SendT>
    bool Send(SendT send);

    StringC m_User;
    StringC m_Password;
    StringC m_Server;
    StringC m_ApiRest;
    Internet m_client;  ///< stays connected for the next file
};

}  // namespace FWT
