#include "FWT_CloudSettings.h"

#include "CPI_ConfigSetArchive.h"
#include "FWT_Texts.h"
#include "OS_ProtectedText.h"

namespace FWT {
namespace {

constexpr int AT_AppJvqId = 15030;
constexpr int ARCHIVE = 51;
constexpr unsigned VERSION = 3;

}  // namespace

CloudSettings CloudSettings::Read()
{
    CloudSettings settings;
    CPI::ConfigSetArchiveC archive(AT_AppJvqId, ARCHIVE);
    unsigned version = 0;
    if (archive.Load() && archive.GetVersionNumber(&version) && version == VERSION) {
        StringC password;
        archive.Read(settings.Server) && archive.Read(settings.Path) && archive.Read(settings.Login.User) &&
            archive.Read(password) && archive.Read(settings.Login.AutoSend);
        settings.Login.Pass = OS::Unprotect(password);
    }
    if (settings.Server.IsEmpty()) {
        settings.Server = StringC(AT_AppId, L_FWT_VIGILO_URL);
    }
    if (settings.Path.IsEmpty()) {
        settings.Path = "/api_0.3/rest.svc/";
    }
    if (UploadSettings login; CloudLogin().ReadUploadSettings(login) && login.IsComplete()) {
        settings.Login = login;
    }
    return settings;
}

bool CloudSettings::Write() const
{
    CPI::ConfigSetArchiveC archive(AT_AppJvqId, ARCHIVE);
    archive.SetVersionNumber(VERSION);
    archive.Write(Server);
    archive.Write(Path);
    archive.Write(Login.User);
    archive.Write(OS::Protect(Login.Pass));
    archive.Write(Login.AutoSend);
    archive.Store();
    return CloudLogin().WriteUploadSettings(Login);
}

}  // namespace FWT
