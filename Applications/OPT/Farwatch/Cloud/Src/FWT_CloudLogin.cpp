/*
 * Keeps the upload login and the time of the last cloud send in one application record of the
 * measurement job's database. The public calls pass a lambda to Read or Write, which find the
 * record, attach an accessor to it and let the lambda work on that. Read creates no record, so a
 * job without one gives false, while Write creates it on demand within the same StoreWhole call as
 * the change. The password goes through OS::Protect before it is stored and through OS::Unprotect
 * after it is read, so the accessor handles the protected text alone.
 */
#include "FWT_CloudLogin.h"

#include "ABL_AppConfigModel.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_ReportDbError.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GMP_Undefined.h"
#include "ODM_DbApplication.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbGenericResultAccessor.h"
#include "ODM_StoreWhole.h"
#include "OS_ProtectedText.h"

namespace FWT {
namespace {

constexpr const char* SETTINGS = "TM_AppSettings";

class DbAppSettingsAccessor : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "ApplSettings"; }
    void InitDefaults() override
    {
        SetValue("StationName", "");
        SetValue("StationNum", 0);
    }

    StringC GetUser() const { return GetTextValue("User"); }
    void SetUser(const StringC& user) { SetValue("User", user); }
    StringC GetPass() const { return GetTextValue("Pass"); }
    void SetPass(const StringC& protectedText) { SetValue("Pass", protectedText); }
    bool GetAutoSend() const { return GetIntegerValue("AutoSend") != 0; }
    void SetAutoSend(bool on) { SetValue("AutoSend", on); }
    double GetCloudAutoSend() const
    {
        const double dateTime = GetRealValue("CloudAutoSend");
        // NaN compares false with everything, which would upset date checks in a caller; 0.0 lies
        // before any present date-time.
        return GMP::IsNAN(dateTime) ? 0.0 : dateTime;
    }
    void SetCloudAutoSend(double dateTime) { SetValue("CloudAutoSend", {dateTime, ODM::DbVariantC::VU_Date}); }
};

}  // namespace

bool CloudLogin::FindRecord()
{
    if (ODM::DbDatabaseC* const job = ABL::GetMeasurementJob()) {
        m_record = ODM::DbApplicationC::Find(job, SETTINGS, ODM::DbApplicationC::AT_Farwatch);
    }
    return !m_record.IsNull();
}

// Needs a measurement job, which Write checks beforehand. InitDefaults sets just station name and
// number, so a record made to note a send time has no login yet.
void CloudLogin::CreateRecord()
{
    constexpr int ownResults = 1;
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    m_record =
        ODM::DbApplicationC::Create(ABL::GetMeasurementJob(), SETTINGS, ownResults, ODM::DbApplicationC::AT_Farwatch);
    m_record->SetVersion(version.GetNumber());
    m_record->SetCreationTime(GMAT::Now());
    m_record->SetTimeStamp(GMAT::Now());
    DbAppSettingsAccessor accessor;
    accessor.Attach(*m_record);
    accessor.InitDefaults();
}

template <class VisitT>
bool CloudLogin::Read(VisitT visit)
{
    try {
        // No record and a database error both come back as false, but only the error is reported
        // to the user's side by ReportDbError.
        if (!FindRecord()) {
            return false;
        }
        DbAppSettingsAccessor accessor;
        accessor.Attach(*m_record);
        visit(accessor);
        return true;
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return false;
    }
}

template <class VisitT>
bool CloudLogin::Write(VisitT visit)
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    // Without a job this stops before StoreWhole and nothing is touched. The time stamp is renewed
    // after the visit, for an existing record as well as a new one.
    return job != nullptr && ODM::StoreWhole(job, [&] {
               if (!FindRecord()) {
                   CreateRecord();
               }
               DbAppSettingsAccessor accessor;
               accessor.Attach(*m_record);
               visit(accessor);
               m_record->SetTimeStamp(GMAT::Now());
           });
}

bool CloudLogin::ReadUploadSettings(UploadSettings& settings)
{
    return Read([&settings](const DbAppSettingsAccessor& record) {
        // Assigned in one piece after all three values were read, so a database error on the way
        // leaves the caller's settings as they were.
        settings = {record.GetUser(), OS::Unprotect(record.GetPass()), record.GetAutoSend()};
    });
}

bool CloudLogin::WriteUploadSettings(const UploadSettings& settings)
{
    return Write([&settings](DbAppSettingsAccessor& record) {
        record.SetUser(settings.User);
        record.SetPass(OS::Protect(settings.Pass));
        record.SetAutoSend(settings.AutoSend);
    });
}

bool CloudLogin::ReadLastCloudSend(double& dateTime)
{
    return Read([&dateTime](const DbAppSettingsAccessor& record) { dateTime = record.GetCloudAutoSend(); });
}

bool CloudLogin::WriteLastCloudSend(const double& dateTime)
{
    return Write([&dateTime](DbAppSettingsAccessor& record) { record.SetCloudAutoSend(dateTime); });
}

}  // namespace FWT
