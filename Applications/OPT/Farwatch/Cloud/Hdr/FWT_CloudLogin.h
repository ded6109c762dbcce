#pragma once

#include "ODM_DbApplication.h"

namespace FWT {

struct UploadSettings {
    StringC User;
    StringC Pass;  ///< as typed; never stored or logged like that
    bool AutoSend = false;

    bool IsComplete() const { return !User.IsEmpty() && !Pass.IsEmpty(); }
};

/// What the measurement job remembers of the service, so that it goes along with the job.
class CloudLogin {
public:
    // False without a record.
    bool ReadUploadSettings(UploadSettings& settings);
    bool ReadLastCloudSend(double& dateTime);  ///< 0 when nothing was ever sent by itself

    bool WriteUploadSettings(const UploadSettings& settings);
    bool WriteLastCloudSend(const double& dateTime);

private:
    template <class VisitT>
    bool Read(VisitT visit);
    template <class VisitT>
    bool Write(VisitT visit);
    bool FindRecord();
    void CreateRecord();

    ODM::DbApplicationRefC m_record;
};

}  // namespace FWT
