/*
 * Leads the user through a chain of screens: jobs, zone file, line settings and stakeout. Show
 * starts a screen, CreateController builds it on the one model made in OnInitApplication, and
 * OnActiveControllerClosed picks the next step from the screen and its exit code. The
 * application's own settings are a versioned record, read once at the start and written on a
 * change of the lines, before the stakeout and at closing. One visitor function serves both
 * reading and writing, so the two cannot differ in order.
 */
#include "QKP_SeismicAppl.h"

#include "ABL_ApplicationCommandFactory.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_JobSpaceController.h"
#include "ABL_LockActiveMeasSys.h"
#include "ABL_RunApplication.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "CPI_ConfigSetArchive.h"
#include "GUI_ExitCode.h"
#include "GUI_TabbedDialog.h"
#include "QKP_Config.h"
#include "QKP_ConfigModel.h"
#include "QKP_LineSettings.h"
#include "QKP_Model.h"
#include "QKP_Seismic.h"
#include "QKP_SelectZoneFile.h"
#include "QKP_Texts.h"
#include "QKP_ZonesList.h"

extern "C" VELLOR_EXPORT int Start16000(int a, int b)
{
    return ABL::RunApplication(new QKP::SeismicApplC, new ABL::DefaultExecuteTesterC, QKP::APP_ID, a, b);
}

namespace QKP {
namespace {

const ABL::ApplicationCommandFactoryC<SeismicApplC, APP_ID, 2, 2, 3, APP_ID, ABL::DefaultExecuteTesterC> g_factory;

constexpr int SETTINGS_RECORD = 3;
// LoadApplSettings accepts no other number. A change to the order or the types in VisitSettings
// needs a new one, or an old record would be read into the wrong values.
constexpr unsigned SETTINGS_VERSION = 4;

/// Hands over each value of the application's own record, in its order.
template <class VisitorT>
void VisitSettings(QuakepinModelC& model, VisitorT visit)
{
    // Enums and integers pass through a short, so their width in memory does not matter to the
    // record, but their values must fit one. The value is assigned back after the visit, which
    // takes over what was read and changes nothing when writing.
    const auto visitNumber = [&visit](auto& number) {
        auto stored = static_cast<short>(number);
        visit(stored);
        number = static_cast<std::remove_reference_t<decltype(number)>>(stored);
    };
    ConfigModelC::LineSettingsT& lines = model.GetConfigModel()->m_lines;
    visit(model.m_strZoneFileName);
    visitNumber(model.m_eZoneFileDevice);
    visitNumber(model.m_eZoneFileType);
    visit(lines.m_bUseTracks);
    visit(lines.m_strTrack);
    visitNumber(lines.m_nTrackDirection);
    // Visited like the others to keep its place; leaving it out would shift the values behind it.
    visit(lines.m_bReserved);
    visit(lines.m_bLineWidthReminder);
    visitNumber(lines.m_nReminderMode);
    visit(lines.m_dReminderDistance);
    visit(lines.m_nReminderPoints);
    visit(lines.m_dDefaultLineWidth);
    visit(lines.m_bAppendWidthText);
    visit(lines.m_strWidthText);
    visit(lines.m_strOffsettingAnnotation);
    visit(lines.m_bAppendAnnotationText);
    visit(lines.m_strAnnotationText);
    visit(lines.m_dAzimuthCorrection);
}

}  // namespace

SeismicApplC::SeismicApplC()
    : ApplicationC(APP_ID), m_oSettingsCmd([this](int event, int) {
          // Other events, such as changed zones, do not touch this record.
          if (event == ConfigModelC::CE_LinesChanged) {
              StoreApplSettings();
          }
      })
{
    SetActivateListener(new ABL::LockActiveMeasSysC);
}

QuakepinModelC& SeismicApplC::GetSeismicModel() const
{
    // Holds only once OnInitApplication has set the model, so nothing may call this earlier.
    return static_cast<QuakepinModelC&>(*GetModel());
}

void SeismicApplC::OnInitApplication()
{
    auto* const config = new ConfigModelC;
    SetModel(new QuakepinModelC(config));
    const ConfigControllerC stored(this, config);  // never shown: only to read the settings
    LoadApplSettings();
    // Attached after loading, so no event before this point can write defaults over the stored
    // record.
    m_oSettingsCmd.Attach(config->GetNotifier());
    SetKey(SHIFT_F1, StringC(0, HT_Settings));

    // The points to stake come from the control job, which may be that of another site.
    m_bJobSpaceNeeded = ABL::JobSpaceCheckC().IsJobSpaceNeeded() || !ABL::ConfirmControlJob();
    // ConfirmControlJob is asked only if the check finds no need of the job screen; if it returns
    // false, the user chooses a job after all.
    if (m_bJobSpaceNeeded) {
        Show(CTL_JobSpace);
    } else {
        GetSeismicModel().OpenControlJob();
        Show(CTL_ZoneFile);
    }
    ApplicationC::OnInitApplication();
}

std::unique_ptr<GUI::ControllerC> SeismicApplC::CreateController(int id)
{
    QuakepinModelC* const model = &GetSeismicModel();
    switch (id) {
        case CTL_JobSpace: {
            auto jobs = std::make_unique<ABL::JobSpaceControllerC>(0);
            auto* const tabs = static_cast<GUI::TabbedDialogC*>(jobs->GetDialog(ABL::JobSpaceControllerC::DLG_Tabs));
            // Starts at 1, so the first page stays visible.
            for (int page = 1; page < tabs->GetPageCount(); ++page) {
                tabs->SetTabInvisible(page);  // jobs that nobody stakes from
            }
            return jobs;
        }
        case CTL_ZoneFile:
            return std::make_unique<SelectZoneFileControllerC>(model);
        case CTL_LineSettings:
            return std::make_unique<LineSettingsControllerC>(model);
        case CTL_Seismic:
            return std::make_unique<QuakepinControllerC>(this, model->GetConfigModel(), model);
        default:
            // Works on the same configuration model as the stakeout, so both see one set of
            // values.
            return std::make_unique<ConfigControllerC>(this, model->GetConfigModel());
    }
}

void SeismicApplC::Show(int id)
{
    // The settings key is hidden while the jobs are chosen and comes back with the next screen.
    ShowKey(SHIFT_F1, id != CTL_JobSpace);
    RunController(id);
}

void SeismicApplC::OnSHF1Pressed()
{
    Show(CTL_Config);
}

void SeismicApplC::OnActiveControllerClosed(int id, int exitCode)
{
    const bool goesOn = exitCode == EC_KEY_CONT;
    // These two are removed whatever the exit code, before a new screen is started; the other
    // three are not.
    if (id == CTL_Config || id == CTL_Seismic) {
        RemoveController(id);
    }
    // Quitting ends the application from any screen, so the steps below deal only with going on
    // and going back.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    switch (id) {
        case CTL_JobSpace:
            if (goesOn) {
                GetSeismicModel().OpenControlJob();
                Show(CTL_ZoneFile);
            } else {
                Close(-1);
            }
            break;
        case CTL_ZoneFile:
            if (goesOn) {
                Show(CTL_LineSettings);
            } else if (m_bJobSpaceNeeded) {
                GetSeismicModel().m_oControlJob.Reset();  // or another job could not be chosen
                Show(CTL_JobSpace);
            } else {
                // The job screen was not part of the way in, so there is nothing to go back to.
                Close(exitCode);
            }
            break;
        case CTL_LineSettings:
            if (goesOn) {
                StoreApplSettings();
                Show(CTL_Seismic);
            } else {
                Show(CTL_ZoneFile);
            }
            break;
        case CTL_Seismic:
            // Dropped however the stakeout ended, since the way leads back to the line settings,
            // from where another stakeout may begin.
            GetSeismicModel().m_poControlTestZonesListIter.reset();
            Show(CTL_LineSettings);
            break;
        // The settings lie outside the chain, so closing them starts no other screen.
        default:
            break;
    }
}

void SeismicApplC::OnApplicationClosed(int exitCode)
{
    StoreApplSettings();
    ApplicationC::OnApplicationClosed(exitCode);
}

void SeismicApplC::LoadApplSettings()
{
    CPI::ConfigSetArchiveC archive(APP_ID, SETTINGS_RECORD);
    unsigned version = 0;
    bool isRead = archive.Load() && archive.GetVersionNumber(&version) && version == SETTINGS_VERSION;
    // Stops at the first value that cannot be read; it and those behind it are not read. With
    // version 3 in the record isRead is false from the start, and the model keeps what it had.
    VisitSettings(GetSeismicModel(), [&](auto& value) { isRead = isRead && archive.ReadIfThere(value); });
}

bool SeismicApplC::StoreApplSettings() const
{
    CPI::ConfigSetArchiveC archive(APP_ID, SETTINGS_RECORD);
    archive.SetVersionNumber(SETTINGS_VERSION);
    // The same visit as in loading, with a visitor that only writes, so the values go out in the
    // order in which they are read.
    VisitSettings(GetSeismicModel(), [&archive](auto& value) { archive.Write(value); });
    return archive.Store();
}

}  // namespace QKP
