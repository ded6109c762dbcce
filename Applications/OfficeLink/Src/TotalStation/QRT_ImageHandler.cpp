/*
 * Marks the record of each captured picture with this application's name, and looks up the file
 * name of the job's newest picture for the office program.
 */
#include "QRT_ImageHandler.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_ReportDbError.h"
#include "ODM_DbError.h"
#include "ODM_DbImgImage.h"
#include "SDI_ImgImage.h"

namespace QRT {

int AutoCaptureLinkImageHandler::PrepareImageRecord(ABL::ImageRecordT& record)
{
    record.point = {};
    record.flag = 1;
    record.application = L"Quarrant";
    m_nLinkState = 1;
    return 0;
}

StringC GetLastImageFileName()
{
    try {
        const auto images = ODM::DbImgImageExtentC(ABL::GetMeasurementJob()).Query(nullptr, ODM::NEWEST_FIRST);
        // An empty job falls through to the empty name below, as does a database error after its
        // report.
        if (!images.IsAtEnd()) {
            const SDI::ImgImageC image = images.Get()->GetImage();
            return image.GetName() + L"." + image.GetExtension();
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    }
    return {};
}

}  // namespace QRT
