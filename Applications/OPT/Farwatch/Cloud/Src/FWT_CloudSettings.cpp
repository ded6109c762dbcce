/*
 * Gathers server, path and login of the cloud service from two stores, an archive record of the
 * Farwatch application and the measurement job's record behind CloudLogin. Read starts with the
 * archive, fills an empty server or path with a default and lets a complete login of the job
 * replace the archived one.
 */
#include "FWT_CloudSettings.h"

#include "CPI_Record.h"
#include "FWT_Texts.h"
#include "ODM_DbApplication.h"
#include "OS_ProtectedText.h"

namespace FWT {
namespace {

constexpr int ARCHIVE = 51;
constexpr unsigned VERSION = 3;

struct StoredT {
    StringC m_strServer;
    StringC m_strPath;
    StringC m_strUser;
    StringC m_strProtectedPassword;
    bool m_bAutoSend = false;

    template <class VisitT>
    bool Visit(VisitT visit)
    {
        // The order is fixed, and the chain stops at the first field that fails, so those behind
        // it aren't visited.
        return visit(m_strServer) && visit(m_strPath) && visit(m_strUser) && visit(m_strProtectedPassword) &&
               visit(m_bAutoSend);
    }
};

}  // namespace

CloudSettings CloudSettings::Read()
{
    StoredT stored;
    CPI::LoadRecord(ODM::DbApplicationC::AT_Farwatch, ARCHIVE, VERSION, stored);
    CloudSettings settings{stored.m_strServer,
                           stored.m_strPath,
                           {stored.m_strUser, OS::Unprotect(stored.m_strProtectedPassword), stored.m_bAutoSend}};
    if (settings.Server.IsEmpty()) {
        settings.Server = StringC(AT_AppId, L_FWT_VIGILO_URL);
    }
    if (settings.Path.IsEmpty()) {
        settings.Path = "/api_0.3/rest.svc/";
    }
    // A record alone isn't enough: CloudLogin also creates one to note a send time, and that has
    // no login in it.
    if (UploadSettings login; CloudLogin().ReadUploadSettings(login) && login.IsComplete()) {
        settings.Login = login;
    }
    return settings;
}

bool CloudSettings::Write() const
{
    const StoredT stored{Server, Path, Login.User, OS::Protect(Login.Pass), Login.AutoSend};
    CPI::StoreRecord(ODM::DbApplicationC::AT_Farwatch, ARCHIVE, VERSION, stored);
    return CloudLogin().WriteUploadSettings(Login);
}

}  // namespace FWT
