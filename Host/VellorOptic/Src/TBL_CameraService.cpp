/*
 * Takes pictures with the instrument's camera and records them in the measurement job. Capture
 * chooses an unused file name in the job's Images folder, attaches an observer to the sensor's
 * result subject and orders the picture. The answer comes later to that observer, which writes the
 * image record and reports through the callback. The service keeps one waiting observer, so a new
 * capture replaces the one before it, whose callback is then not called.
 */
#include "TBL_CameraService.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_LinkImageHandler.h"
#include "GMAT_DateTime.h"
#include "OBS_Observer.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbImgImage.h"
#include "ODM_DbImgImageInstance.h"
#include "ODM_DbTransaction.h"
#include "SDI_ImgImage.h"
#include "TPI_Sensor.h"

#include <filesystem>

namespace TBL {
namespace {

/// A name that the job has not used: date, time and a number for pictures of one second.
StringC MakeName(const std::filesystem::path& folder)
{
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0.0;
    GMAT::SplitDateTime(GMAT::Now(), year, month, day, hour, minute, second);
    StringC name;
    // A file that exists pushes the number up: the first picture of a second ends in _1, the next
    // in _2.
    for (int number = 1;; ++number) {
        name.Format(L"IMG_%04ld%02ld%02ld_%02ld%02ld%02d_%d", year, month, day, hour, minute, static_cast<int>(second),
                    number);
        if (!std::filesystem::exists(folder / (name.ToUtf8() + ".jpg"))) {
            return name;
        }
    }
}

}  // namespace

// Null while the instrument reports no such camera, which is asked anew on each call. The service
// itself is created once and never destroyed.
CameraServiceC* CameraServiceC::Get()
{
    static auto& service = *new CameraServiceC;
    return TPI::Sensor()->IsDeviceAvailable(CFA::CT_OVC) ? &service : nullptr;
}

// Takes over the handler and lets go of the one before. With null, pictures are recorded without
// asking for a point.
void CameraServiceC::SetLinkHandler(ABL::LinkImageHandlerI* handler)
{
    m_pHandler.reset(handler);
}

void CameraServiceC::Capture(int device, std::function<void(bool ok)> done)
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (job == nullptr) {
        done(false);
        return;
    }
    const std::filesystem::path folder = job->GetJobFolder() / "Images";
    std::error_code ignored;
    // Without the card nothing may stand in its place, or it would not come back.
    std::filesystem::create_directory(folder, ignored);
    const StringC name = MakeName(folder);

    // One that still waits was replaced on the instrument, and would take the coming picture for its own.
    m_pPicture = std::make_unique<OBS::ObserverC>([this, name, done, job](int order, int error) {
        // The results of other orders come through the same subject and must not end the wait.
        if (order != TPI::SensorC::OR_Picture) {
            return;
        }
        // Keeps this lambda and its captures alive until done has returned, and leaves the member
        // empty, so that done may start the next capture.
        const auto ending = std::move(m_pPicture);
        ODM::DbDatabaseC* const present = ABL::GetMeasurementJob();
        // The file lies in the folder of the job that was open at the start, so the record may not
        // go into another one.
        bool isStored = error == 0 && present != nullptr && present == job;
        if (isStored) {
            ABL::ImageRecordT record;
            record.time = GMAT::Now();
            if (m_pHandler != nullptr) {
                m_pHandler->PrepareImageRecord(record);
            }
            SDI::ImgImageC image;
            image.SetName(name);
            image.SetExtension(L"jpg");
            image.SetTimeStamp(record.time);
            ODM::DbTransactionC transaction(present);
            try {
                transaction.Begin();
                const ODM::DbImgImageRefC stored = ODM::DbImgImageC::Create(present, image);
                if (!record.point.IsNull()) {
                    ODM::DbImgImageInstanceC::Create(stored, record.point);
                }
                transaction.Commit();
            } catch (const ODM::DbErrorC& failure) {
                transaction.HandleError(failure);
                isStored = false;
            }
        }
        done(isStored);
    });
    // Attached before the order goes out, so that a quick answer is not missed.
    m_pPicture->Attach(TPI::Sensor()->GetResultSubject());
    if (!TPI::Sensor()->TakePicture(device, StringC((folder / (name.ToUtf8() + ".jpg")).string()))) {
        m_pPicture.reset();
        done(false);
    }
}

}  // namespace TBL
