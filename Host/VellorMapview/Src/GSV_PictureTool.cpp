/*
 * Saves the map in front as a PNG in the job's Images folder and records it in the job's database,
 * as a command the rest of the program reaches by its ID. A factory object enters itself in the
 * command registry and makes a new command for each request. Execution looks for map and job,
 * picks a free name, writes the file and then the record. If either step fails, the file is
 * removed, so that none stays behind without a record.
 */
#include "ABL_AppSystemInfo.h"
#include "ABL_CommandFactory.h"
#include "ABL_CommandRegistry.h"
#include "ABL_ReportDbError.h"
#include "GMAT_DateTime.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_Controller.h"
#include "GUI_Message.h"
#include "GUI_Screen.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbImgImage.h"
#include "SDI_ImgImage.h"
#include "UTL_Command.h"

#include <filesystem>

namespace GSV {
namespace {

namespace fs = std::filesystem;

/// Null when the screen in front has none.
GeospatialViewCtrlC* FindMap()
{
    // Tries "#0" to "#99" in turn. The first map found decides: if it is of another class, the
    // cast gives null and the search does not go on.
    constexpr int mostCtrls = 100;
    for (int place = 0; place < mostCtrls; ++place) {
        auto* const map = GUI::ScreenC::Instance()->GetMap("#" + std::to_string(place));
        if (map != nullptr) {
            return dynamic_cast<GeospatialViewCtrlC*>(map);
        }
    }
    return nullptr;
}

StringC MakeName(const fs::path& folder)
{
    StringC name;
    // Takes the lowest free number, from Map_001 on. The width of three is a minimum, so Map_999
    // is followed by Map_1000.
    for (int number = 1;; ++number) {
        name.Format(L"Map_%03d", number);
        if (!fs::exists(folder / (name.ToUtf8() + ".png"))) {
            return name;
        }
    }
}

/// Keeps a picture of the map among the pictures of the job, where reports look for them.
class PictureCommandC : public UTL::CommandI {
public:
    static constexpr int ID = 48;

    // Returns true in each outcome, also when nothing was stored; the user learns the result from
    // the message alone.
    bool Execute() override
    {
        constexpr int noMap = 7351, stored = 7352, failed = 7353;
        GeospatialViewCtrlC* const map = FindMap();
        ODM::DbDatabaseC* const job = ABL::AppSystemInfoC::Instance()->GetJobDatabase(ABL::AppSystemInfoC::JM_MeasJob);
        if (map == nullptr || job == nullptr) {
            GUI::ShowInfoText(StringC(0, noMap));
            return true;
        }
        const fs::path folder = job->GetJobFolder() / "Images";
        // With an error code the call does not throw, and a folder that already exists is no
        // error.
        std::error_code ignored;
        fs::create_directories(folder, ignored);

        SDI::ImgImageC image;
        image.SetName(MakeName(folder));
        image.SetExtension(L"png");
        image.SetTimeStamp(GMAT::Now());
        if (const GUI::ControllerC* controller = GUI::ScreenC::Instance()->GetActiveController()) {
            image.SetDescription(controller->GetTitle());
        }
        const fs::path file = folder / (image.GetName().ToUtf8() + ".png");
        // The record is tried only once the picture is written, because || stops at the first
        // failure.
        if (!map->SavePicture(file, image) || !Record(job, image)) {
            fs::remove(file, ignored);
            GUI::ShowMessageBox(GUI::MessageDialogC::MT_Error, failed, StringC(0, failed));
            return true;
        }
        StringC text;
        text.Format(StringC(0, stored), StringC(file.filename().string()));
        GUI::ShowInfoText(text);
        return true;
    }

private:
    static bool Record(ODM::DbDatabaseC* job, const SDI::ImgImageC& image)
    {
        // Only database errors are reported and turned into false; other exceptions pass on to the
        // caller.
        try {
            ODM::DbImgImageC::Create(job, image);
            return true;
        } catch (const ODM::DbErrorC& error) {
            ABL::ReportDbError(error, 0);
            return false;
        }
    }
};

class PictureFactoryC : public ABL::CommandFactoryI {
public:
    PictureFactoryC() : CommandFactoryI(PictureCommandC::ID) { ABL::CommandRegistryC::Instance()->Register(this); }
    ~PictureFactoryC() override { ABL::CommandRegistryC::Instance()->Withdraw(this); }
    UTL::CommandI* Create() const override { return new PictureCommandC; }
};

// Lives as long as the module, which keeps the command registered from static initialisation until
// static destruction.
const PictureFactoryC factory;

}  // namespace
}  // namespace GSV
