/*
 * Checks that an application's settings survive from one start to the next, and what becomes of
 * them when the archive is damaged, older or of an unknown version. ShowSettings runs an
 * application with a real settings screen, which the tests work through Act; Load does the same
 * loading without showing anything. In both cases SettingsScreenC translates between the settings
 * and the archive, so its reading and writing methods have to agree on order and types.
 */
#include "ABL_AppConfigController.h"

#include "ABL_AppConfigLogPage.h"
#include "ABL_AppConfigModel.h"
#include "CPI_Archive.h"
#include "GUI_Application.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "ODM_DbApplication.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbPointResult.h"
#include "TST_Screen.h"

#include <fstream>

namespace {

constexpr int APPLICATION = 15995;
constexpr int MI_Tolerance = 1;
constexpr int MI_Remark = 2;
constexpr double DEFAULT_TOLERANCE = 0.02;

// The version can be chosen, so a test can pose as an older program (1) or as one whose version
// has no migration (7).
class SettingsC : public ABL::AppConfigModelC {
public:
    explicit SettingsC(unsigned version = 2)
    {
        AddItem(MI_Tolerance, API::VT_Real);
        AddItem(MI_Remark, API::VT_WString);
        SetApplicationId(APPLICATION);
        SetConfigurationId(1);
        SetVersion(version);
    }

    double GetTolerance() const
    {
        // None of the tests expects -1, so a value that was not delivered cannot pass for a real
        // one.
        double tolerance = -1.0;
        GetItemVal(MI_Tolerance, tolerance);
        return tolerance;
    }
};

/// One line; its id is the item's.
class PageC : public GUI::StandardDialogC {
public:
    // The control gets the item's number as its id, which is how UpdateData finds it again.
    PageC(SettingsC& settings, int item, const StringC& title, int kind)
        : StandardDialogC(title), m_settings(settings), m_iItem(item)
    {
        AddCtrl(new GUI::ComboLineCtrlC(item, title, kind));
    }
    void UpdateData() override { GetCtrl(m_iItem)->StoreItem(m_settings, m_iItem); }

private:
    SettingsC& m_settings;
    int m_iItem;
};

// Brings its page as a controller, where the tolerance page is a plain dialog, so both ways of
// adding a page are covered.
class PageControllerC : public GUI::ControllerC {
public:
    explicit PageControllerC(SettingsC& settings) { SetModel(&settings); }

    void OnInitController() override
    {
        EXPECT_NE(GetApplication(), nullptr);
        auto& settings = static_cast<SettingsC&>(*GetModel());
        auto* page = new PageC(settings, MI_Remark, "Remark", GUI::IC_String);
        page->SetItemModel(&settings);
        AddDialog(1, page, true);
    }
};

class SettingsScreenC : public ABL::AppConfigControllerC {
public:
    using AppConfigControllerC::AppConfigControllerC;

    void OnInitController() override
    {
        AddPage(new PageC(Settings(), MI_Tolerance, "Tolerance", GUI::IC_Distance), "Tolerance");
        AddPage(new PageControllerC(Settings()), "Remark");
        // The base class takes over once both pages have been added.
        AppConfigControllerC::OnInitController();
    }

    // Called with a null archive when there is nothing usable stored; the defaults then remain.
    // Otherwise the values are read in the order in which ReadModel writes them.
    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override
    {
        EXPECT_EQ(id, 1u);
        double tolerance = DEFAULT_TOLERANCE;
        StringC remark = "none yet";
        if (archive != nullptr) {
            archive->Read(tolerance);
            archive->Read(remark);
        }
        Settings().SetItemVal(MI_Tolerance, tolerance);
        Settings().SetItemVal(MI_Remark, remark);
    }

    /// Version 1 had the tolerance in millimetres and nothing else.
    bool UpdateModelMigrated(unsigned, CPI::ArchiveC* archive, unsigned stored, unsigned current) override
    {
        int millimetres = 0;
        // Just the step from 1 to 2 is known. False for anything else leads back to the defaults,
        // as the test with version 7 shows.
        if (stored != 1 || current != 2 || !archive->Read(millimetres)) {
            return false;
        }
        // Divides by a floating-point number: 35 becomes 0.035, where an integer division would
        // give 0.
        Settings().SetItemVal(MI_Tolerance, millimetres / 1000.0);
        return true;
    }

    // Writes what the program of the given version would have written. For version 1 that is a
    // single int, the type UpdateModelMigrated reads.
    void ReadModel(unsigned, CPI::ArchiveC* archive) override
    {
        if (Settings().GetVersion() == 1) {
            archive->Write(35);
            return;
        }
        archive->Write(Settings().GetTolerance());
        archive->Write(Settings().GetItemWStr(MI_Remark));
    }

private:
    SettingsC& Settings() { return static_cast<SettingsC&>(*GetModel()); }
};

// Holds the model as well, so that ShowSettings can hand it to the test.
class ApplicationC : public GUI::ApplicationC, public GUI::ModelHandlerC {
public:
    void OnInitApplication() override
    {
        SetModel(new SettingsC);
        auto* screen = new SettingsScreenC(this);
        // The model has to be in place before LoadConfigData, which fills it through UpdateModel.
        EXPECT_TRUE(screen->SetModel(GetModel()));
        EXPECT_FALSE(static_cast<SettingsC*>(GetModel())->IsLoaded());
        EXPECT_TRUE(screen->LoadConfigData());
        AddController(1, screen, true);
    }

    // Closing the settings ends the application too, which is what lets a test start it a second
    // time.
    void OnActiveControllerClosed(int, int exitCode) override { Close(exitCode); }
};

SettingsC* ShowSettings()
{
    auto* application = new ApplicationC;
    EXPECT_EQ(ABL::RunApplication(application, nullptr, APPLICATION, 0, 0), 1);
    // The model is created in OnInitApplication, so pending events are worked off before it is
    // asked for.
    OS::EventLoopC::Get().ProcessPending();
    return static_cast<SettingsC*>(application->GetModel());
}

/// Without a screen, as applications do at their start and end.
SettingsC* Load(unsigned version = 2)
{
    auto* settings = new SettingsC(version);
    // This reference keeps the settings alive when the local screen goes. The caller has to give
    // it back with DecrementRefCount.
    settings->IncrementRefCount();
    SettingsScreenC screen(APPLICATION);
    screen.SetModel(settings);
    EXPECT_TRUE(screen.LoadConfigData());
    return settings;
}

}  // namespace

class AppSettings : public TST::ScreenTestC {};

TEST_F(AppSettings, AreTheSameAtTheNextStart)
{
    EXPECT_EQ(ShowSettings()->GetTolerance(), DEFAULT_TOLERANCE);
    // Enters the tolerance on the first page and leaves with F1, which stores; Escape further down
    // leaves without storing.
    Act(R"([["Enter", 1, "0.05"], ["Key", 0]])");
    ASSERT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);

    const SettingsC* again = ShowSettings();
    EXPECT_EQ(again->GetTolerance(), 0.05);
    EXPECT_EQ(again->GetItemWStr(MI_Remark), "none yet") << "a page that was never in front";
    Act(R"([["Enter", 1, "0.09"], ["Escape"]])");

    EXPECT_EQ(ShowSettings()->GetTolerance(), 0.05) << "left without storing";
    Act(R"([["Escape"]])");
}

TEST_F(AppSettings, DamagedOrUnknownArchivesLeaveTheDefaults)
{
    ShowSettings();
    Act(R"([["Enter", 1, "0.05"], ["Key", 0]])");
    // The archive holds version 2 and the program claims 7, so migration is refused and the 0.05
    // is not taken over.
    SettingsC* unknown = Load(7);
    EXPECT_EQ(unknown->GetTolerance(), DEFAULT_TOLERANCE);
    unknown->DecrementRefCount();

    // One byte in the middle of every stored file.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(m_folder.GetPath() / "System")) {
        if (entry.is_regular_file()) {
            std::fstream file(entry.path(), std::ios::in | std::ios::out | std::ios::binary);
            // In a file of 40 bytes this replaces the byte at offset 20; the length stays the
            // same, so the damage has to be noticed from the content.
            file.seekp(static_cast<std::streamoff>(entry.file_size() / 2));
            file.put('\x5A');
        }
    }
    SettingsC* damaged = Load();
    // Damage does not count as a failed load: the settings are loaded, with the defaults in them.
    EXPECT_TRUE(damaged->IsLoaded());
    EXPECT_EQ(damaged->GetTolerance(), DEFAULT_TOLERANCE);
    EXPECT_EQ(damaged->GetItemWStr(MI_Remark), "none yet");
    damaged->DecrementRefCount();
}

TEST_F(AppSettings, OlderArchivesAreTakenOver)
{
    // Nothing is stored yet, so this gives defaults under version 1. Storing them then writes the
    // old format, 35 millimetres.
    SettingsC* old = Load(1);
    SettingsScreenC screen(APPLICATION);
    screen.SetModel(old);
    ASSERT_TRUE(screen.StoreConfigData());
    old->DecrementRefCount();

    SettingsC* settings = Load();
    EXPECT_DOUBLE_EQ(settings->GetTolerance(), 0.035);
    settings->DecrementRefCount();
}

TEST_F(AppSettings, GoIntoTheJobAsAResult)
{
    SettingsC* settings = Load();
    const auto application = ODM::DbApplicationC::Create(GetJob(), "Run 1", 1, APPLICATION);
    ASSERT_TRUE(settings->Store(GetJob(), application));
    settings->DecrementRefCount();
    const auto result = application->GetPointResults().Query().Get();
    ODM::DbVariantC tolerance;
    // The field is named after the item's id with an underscore before it, here MI_Tolerance.
    ASSERT_TRUE(result->GetGenericResult()->GetField("_1", tolerance));
    EXPECT_EQ(tolerance.GetDoubleVal(), DEFAULT_TOLERANCE);
}
