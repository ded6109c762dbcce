/*
 * Sends files and texts to the cloud together with a description of their job. SetApiRest and
 * SetLogin must come first; both drop the connection, so that the next Send connects with the new
 * values. Send serves both kinds: it connects if need be, checks the login, runs the transfer and
 * records the error. The user in a description serves IsFor and is removed before sending.
 */
#include "FWT_VigiluxCloud.h"

#include "ABL_AppSystemInfo.h"
#include "API_Log.h"
#include "FWT_CloudSettings.h"
#include "FWT_Texts.h"
#include "GUIEx_Text.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbJob.h"

#include <algorithm>

namespace FWT {
namespace {

constexpr const char* USER = "user";
constexpr const char* JOB_NAME = "jobName";

/// Empty when it is missing.
StringC Find(const VigiluxCloud::JobT& job, const std::string& key)
{
    const auto found = std::ranges::find(job, key, &VigiluxCloud::JobT::value_type::first);
    return found != job.end() ? found->second : StringC();
}

/// What goes into the address, which others may read.
VigiluxCloud::JobT WithoutUser(VigiluxCloud::JobT job)
{
    std::erase_if(job, [](const auto& parameter) { return parameter.first == USER; });
    return job;
}

/// "api" as people type it would become a part of the server's name, and the login would go there.
StringC WithSlashes(const StringC& path)
{
    std::string text = path.ToUtf8();
    // "api" becomes "/api/", and an empty path a single "/", because the second test already sees
    // the slash added by the first.
    if (!text.starts_with('/')) {
        text.insert(text.begin(), '/');
    }
    if (!text.ends_with('/')) {
        text += '/';
    }
    return StringC(text);
}

}  // namespace

VigiluxCloud::JobT VigiluxCloud::DescribeJob()
{
    JobT parameters;
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (job == nullptr) {
        return parameters;
    }
    parameters.emplace_back(USER, CloudSettings::Read().Login.User);
    parameters.emplace_back(JOB_NAME, job->GetJobName());
    try {
        // If the database fails, what was added so far is still returned, at least the user and
        // the job name.
        const ODM::DbJobRefC record = job->GetJob();
        if (const StringC creator = record->GetCreator(); !creator.IsEmpty()) {
            parameters.emplace_back("jobCreator", creator);
        }
        parameters.emplace_back("fileCreationTime", GUIEx::DateTimeToString_ISO8601(record->GetCreationTime()));
    } catch (const ODM::DbErrorC& error) {
        API::Log(LOG, 6, "DbError: %d - %.240s", error.GetCode(), error.what());
    }
    return parameters;
}

void VigiluxCloud::SetLogin(const StringC& user, const StringC& password)
{
    m_User = user;
    m_Password = password;
    // Send reuses an open connection, and the client takes a login only in Connect, so the old one
    // would stay in use.
    m_client.Disconnect();
}

void VigiluxCloud::SetApiRest(StringC server, StringC path)
{
    server.Trim();
    path.Trim();
    m_Server = server;
    m_client.SetServer(server);
    m_client.SetApiRest(WithSlashes(path));
    m_client.Disconnect();
}

bool VigiluxCloud::ValidateLogin(const StringC& user, const StringC& password)
{
    const bool isValid =
        !m_Server.IsEmpty() && m_client.Connect(user, password, true) && m_client.AreCredentialsValid();
    // A status such as 500 leaves the client without an error; E_Unknown makes sure that the
    // failure still shows.
    if (!isValid) {
        SetError(m_client.GetError() == Internet::E_NoError ? Internet::E_Unknown : m_client.GetError());
    }
    // The login tried here may differ from the stored members, and Send would go on using it over
    // an open connection.
    m_client.Disconnect();
    return isValid;
}

/// In its own job a login that differs was a wrong one.
bool VigiluxCloud::IsFor(const JobT& job) const
{
    const StringC user = Find(job, USER);
    const ODM::DbDatabaseC* const present = ABL::GetMeasurementJob();
    // A file without a user goes with any login. One of user A passes under user B only while the
    // job of that name is open.
    return user.IsEmpty() || user == m_User || (present != nullptr && Find(job, JOB_NAME) == present->GetJobName());
}

bool VigiluxCloud::SendFile(const StringC& path, const JobT& job)
{
    // Without a description the open job is taken; SendText does not do this and sends none.
    const JobT parameters = WithoutUser(job.empty() ? DescribeJob() : job);
    return Send([&] { return m_client.SendFile(path, parameters); });
}

bool VigiluxCloud::SendText(const StringC& name, const std::string& text, const JobT& job)
{
    return Send([&] { return m_client.SendText(name, text, WithoutUser(job)); });
}

template <class SendT>
bool VigiluxCloud::Send(SendT send)
{
    const auto connect = [this] {
        // Only unattended sending asks first whether the server answers, and only when no
        // connection is open.
        return (!m_bUnattended || m_client.IsAnswering()) && m_client.Connect(m_User, m_Password, true);
    };
    // The order matters: each step runs only if the one before succeeded, and the login is checked
    // for each transfer, even on an open connection.
    const bool isSent =
        !m_Server.IsEmpty() && (m_client.IsConnected() || connect()) && m_client.AreCredentialsValid() && send();
    SetError(isSent                                       ? Internet::E_NoError
             : m_client.GetError() == Internet::E_NoError ? Internet::E_Unknown
                                                          : m_client.GetError());
    if (!isSent) {
        // After a failure the next call starts with a new connection instead of reusing a doubtful
        // one.
        m_client.Disconnect();
    }
    return isSent;
}

}  // namespace FWT
