/*
 * Runs the shapefile export as an application that ends with its controller. Before the controller
 * opens, the user data folder and the job folders of three storage devices are handed to
 * SettleExports, which deals with exports that were cut off.
 */
#include "SHP_Application.h"

#include "ABL_ApplicationCommandFactory.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_RunApplication.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_File.h"
#include "CPI_Sensor.h"
#include "SHP_ConfigModel.h"
#include "SHP_Controller.h"
#include "SHP_FolderSwap.h"

extern "C" VELLOR_EXPORT int Start14060(int a, int b)
{
    return ABL::RunApplication(new SHP::ApplicationC, new ABL::DefaultExecuteTesterC, SHP::AT_ExportShp, a, b);
}

namespace SHP {
namespace {

ABL::ApplicationCommandFactoryC<ApplicationC, AT_ExportShp, 0, 0, 0, AT_ExportShp, ABL::DefaultExecuteTesterC> command;

/// Wherever one can have been running when the battery fell out.
void SettleAllExports()
{
    // A device that can't give both paths is skipped, so a missing card doesn't keep the others
    // from being settled.
    for (const unsigned device : {CPI::SensorC::DE_Internal, CPI::SensorC::DE_SDCard, CPI::SensorC::DE_Usb}) {
        StringC data, jobs;
        if (CPI::Sensor()->GetPath(device, CPI::SensorC::ftUserAscii, data) != CPI::RC_OK ||
            CPI::Sensor()->GetPath(device, CPI::SensorC::ftAddJobs, jobs) != CPI::RC_OK) {
            continue;
        }
        SettleExports(API::ToSystemPath(data));
        std::error_code error;
        // These forms report through the error code and don't throw, so a device without a jobs
        // folder just ends the loop.
        for (std::filesystem::directory_iterator job(API::ToSystemPath(jobs), error), end; !error && job != end;
             job.increment(error)) {
            SettleExports(job->path());
        }
    }
}

}  // namespace

ApplicationC::ApplicationC() : GUI::ApplicationC(AT_ExportShp) {}

void ApplicationC::OnInitApplication()
{
    // Comes before the controller, so no export of this run is under way yet.
    SettleAllExports();
    VERIFY(AddController(1, std::make_unique<ShpControllerC>(), true));
}

void ApplicationC::OnActiveControllerClosed(int, int exitCode)
{
    Close(exitCode);
}

}  // namespace SHP
