/*
 * Lets the user choose where the exclusion zones come from and gets them ready in the model's
 * zones file. The dialog holds the choice and scans it; the controller checks coordinate system
 * and grid, asks about size, units and place, and reads the zones unless they are cached. F1 does
 * this and closes the step, also without zones when the user agrees. F4 does it to open the zone
 * selection, and F2 lets the user choose another control job. On closing, the choice goes back to
 * the model, from which the dialog is filled when it is initialised.
 */
#include "QKP_SelectZoneFile.h"

#include "ABL_CoordinateSystem.h"
#include "ABL_JobSpaceController.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CVT_Converter.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "IO_Path.h"
#include "ODM_DbError.h"
#include "QKP_ConfigModel.h"
#include "QKP_Messages.h"
#include "QKP_Model.h"
#include "QKP_SelectZoneFileDialog.h"
#include "QKP_ZonesList.h"
#include "QKP_ZonesScreens.h"

#include <algorithm>

namespace QKP {

SelectZoneFileControllerC::SelectZoneFileControllerC(QuakepinModelC* model)
{
    constexpr int zonesDialog = 1;
    SetApplicationId(APP_ID);
    SetModel(model);
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F2, StringC(0, HT_DataJob));
    SetKey(F4, StringC(0, HT_View));
    m_pZonesDialog = new SelectZoneFileDialogC(model, *this);
    AddDialog(zonesDialog, m_pZonesDialog, true);
}

QuakepinModelC& SelectZoneFileControllerC::GetSeismicModel() const
{
    // The cast relies on the constructor having set a QuakepinModelC as the model.
    return static_cast<QuakepinModelC&>(*GetModel());
}

void SelectZoneFileControllerC::OnControllerActivated()
{
    QuakepinModelC& model = GetSeismicModel();
    // Every activation starts afresh, so an earlier answer to go on without zones doesn't last,
    // nor do the tracks found before.
    model.m_bZonesActive = true;
    model.m_bZoneWarningShown = false;
    model.m_tracks = TracksT();
    model.m_strNearestPoint = StringC();
    // A dialog that isn't initialised yet is left alone: its OnInitDialog explains and scans by
    // itself.
    if (m_pZonesDialog->IsInitialised()) {
        m_pZonesDialog->Explain();
        m_pZonesDialog->ScanSource();  // files may have been copied or deleted meanwhile
    }
    ControllerC::OnControllerActivated();
}

void SelectZoneFileControllerC::OnControllerClosed(int exitCode)
{
    QuakepinModelC& model = GetSeismicModel();
    const StringC name = m_pZonesDialog->GetFileName();
    const ZoneSourceT::KindT type = m_pZonesDialog->GetZoneFileType();
    // Switching to another type without choosing anything there keeps the remembered source. An
    // empty name under the remembered type counts as a choice of none and is stored.
    const bool isOnlyLookedAt = name.IsEmpty() && type != model.m_eZoneFileType;
    if (!isOnlyLookedAt && !m_pZonesDialog->IsFileMissing()) {  // or it waits for its card
        model.m_eZoneFileType = type;
        // Files are remembered without folder and extension, the form in which OnInitDialog hands
        // them to the file lines. A job keeps its name whole.
        model.m_strZoneFileName = type == ZoneSourceT::ZK_Job ? name : IO::Path::GetFileNameWithoutExtension(name);
        model.m_eZoneFileDevice = m_pZonesDialog->GetDevice();
    }
    ControllerC::OnControllerClosed(exitCode);
}

void SelectZoneFileControllerC::OnF2Pressed()
{
    GetSeismicModel().m_oControlJob.Reset();  // or another one could not be chosen
    ABL::AskForControlJob(*this, CTL_ControlJob, StringC());
}

void SelectZoneFileControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    // Done for every exit code: OnF2Pressed has reset the control job, so it has to be opened
    // again even when no other was chosen.
    if (id == CTL_ControlJob) {
        GetSeismicModel().OpenControlJob();
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

void SelectZoneFileControllerC::OnF1Pressed()
{
    // Set before closing, so OnControllerClosed finds the type unchanged and stores an empty name
    // as a real choice of none.
    GetSeismicModel().m_eZoneFileType = m_pZonesDialog->GetZoneFileType();
    if (!ABL::ConfirmControlJob() || !CheckCoordinateSystem()) {
        return;
    }
    if (m_pZonesDialog->GetFileName().IsEmpty() ? AskWithoutZones(Text(M_QKP_WITHOUT_ZONES)) : LoadZoneFile(false)) {
        Close(EC_KEY_CONT);
    }
}

bool SelectZoneFileControllerC::AskWithoutZones(const StringC& question)
{
    constexpr unsigned withoutZones = 8000;
    const bool isWanted = GUI::Ask(withoutZones, question);
    // A yes switches the zones off and lets the step close. A no leaves them active, and the step
    // stays open because the callers pass the answer on.
    GetSeismicModel().m_bZonesActive = !isWanted;
    return isWanted;
}

void SelectZoneFileControllerC::OnF4Pressed()
{
    QuakepinModelC& model = GetSeismicModel();
    model.m_eZoneFileType = m_pZonesDialog->GetZoneFileType();
    if (CheckCoordinateSystem() && LoadZoneFile(true)) {
        model.m_vecNavigationInsideZones.clear();
        model.m_vecControlInsideZones.clear();
        Open(CTL_Zones, std::make_unique<ZoneSelectionControllerC>(&model));
        if (model.m_poZonesListIter != nullptr && !model.m_poZonesListIter->IsWhole()) {
            GUI::ShowInfoText(GUI::FormatText(APP_ID, M_QKP_NOT_ALL_LISTED, ZonesListIteratorC::MOST_ROWS));
        }
    }
}

bool SelectZoneFileControllerC::CheckCoordinateSystem() const
{
    constexpr unsigned noSystem = 8003;
    // Asks for the whole way from geodetic WGS84 coordinates to the local grid; without it neither
    // F1 nor F4 gets as far as loading.
    const bool isUsable = CVT::ConverterC().CanConvert(SDI::CrsC::GD_WGS84, SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_Local,
                                                       SDI::CrsC::CS_Grid);
    if (!isUsable) {
        GUI::Tell(noSystem, Text(M_QKP_NO_SYSTEM));
    }
    return isUsable;
}

bool SelectZoneFileControllerC::LoadZoneFile(bool toView)
{
    QuakepinModelC& model = GetSeismicModel();
    // Scanned again rather than taken from the last display, since the files may have changed in
    // between.
    const std::optional<ZoneSourceT> source = m_pZonesDialog->ScanSource();
    if (!source) {
        ShowError();
        return false;
    }
    // Null for a source that is a file; CheckJobSystem then has no grid to compare.
    ODM::DbDatabaseC* const job = m_pZonesDialog->OpenJob();
    if (!CheckJobSystem(*source, job)) {
        return false;
    }
    // A job without zones is no error when going on: the user may continue with the zones switched
    // off. For F4 the question would make no sense, so it is passed over.
    if (!toView && source->m_eKind == ZoneSourceT::ZK_Job && source->m_iZoneCount == 0) {
        return AskWithoutZones(GUI::FormatText(APP_ID, M_QKP_NO_ZONES, source->m_strPath));
    }
    // Found out before the questions, because ConfirmSource asks about the size of a cached source
    // only when it is to be viewed.
    const bool isReady = model.m_zonesFile.IsZoneCacheValid(*source);
    const StringC name = source->m_eKind == ZoneSourceT::ZK_Job
                             ? source->m_strPath
                             : IO::Path::GetFileNameWithoutExtension(source->m_strPath);
    if (!ConfirmSource(*source, name, isReady, toView)) {
        return false;
    }
    model.m_strZoneSource = name;
    // The order matters: ConfirmPlace looks at the zones in the model, so they must have been read
    // or be cached. It is left out for viewing and for sources in degrees, about which
    // ConfirmSource has asked already.
    return (isReady || ReadSource(*source, job)) && (toView || source->m_bDegrees || ConfirmPlace(name));
}

/// @param isReady it was read before
bool SelectZoneFileControllerC::ConfirmSource(const ZoneSourceT& source, const StringC& name, bool isReady,
                                              bool toView) const
{
    constexpr unsigned large = 1000000;
    constexpr unsigned largeSource = 8004, degrees = 8019, otherUnit = 8021;
    // With 1500000 points in the cache, F1 asks nothing but F4 does; if they must be read first,
    // both ask. Exactly 1000000 doesn't count as large.
    const bool takesLong = (toView || !isReady) && source.m_uPointCount > large;
    if (takesLong && !GUI::Ask(largeSource, GUI::FormatText(APP_ID, M_QKP_LARGE_SOURCE, name, source.m_iZoneCount,
                                                            source.m_uPointCount))) {
        return false;
    }
    // Who works in feet for a day may not know that the zones of yesterday move.
    if (GetSeismicModel().m_zonesFile.WasInOtherUnit() &&
        !GUI::Ask(otherUnit, GUI::FormatText(APP_ID, M_QKP_OTHER_UNIT, name))) {
        return false;
    }
    return toView || !source.m_bDegrees || GUI::Ask(degrees, GUI::FormatText(APP_ID, M_QKP_IN_DEGREES, name));
}

bool SelectZoneFileControllerC::ConfirmPlace(const StringC& name)
{
    constexpr unsigned farAway = 8020;
    constexpr double near = 3000.0;
    QuakepinModelC& model = GetSeismicModel();
    const auto zones = model.GetZones();
    if (zones == nullptr) {
        ShowZonesUnreadable();
        return false;
    }
    // Each by itself: a single point typed in another grid would lend its place to all between.
    const auto isNear = [&zones](const TrackPointT& point) {
        // Two opposite corners span a square around the point: for a place at 10000, 5000 it
        // reaches from 7000 to 13000 and from 2000 to 8000.
        GMP::ExtentC around;
        around.Add(point.m_place.m_dX - near, point.m_place.m_dY - near, GMP::UNDEFINED);
        around.Add(point.m_place.m_dX + near, point.m_place.m_dY + near, GMP::UNDEFINED);
        return !zones->FindAround(around).empty();
    };
    TrackPointsT points;
    try {
        points = ReadTrackPoints(model.m_oControlJob.GetDatabase());
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return false;
    }
    // One point with zones near it is enough. A job without points gives nothing to compare, so it
    // passes without a question.
    return points.empty() || std::ranges::any_of(points, isNear) ||
           GUI::Ask(farAway, GUI::FormatText(APP_ID, M_QKP_FAR_AWAY, name));
}

/// Lines of a job have its coordinates, whatever they mean.
bool SelectZoneFileControllerC::CheckJobSystem(const ZoneSourceT& source, ODM::DbDatabaseC* job) const
{
    constexpr unsigned unsupported = 8014, otherSystem = 8015;
    // Only a notice: the check goes on, and the lines that are supported can still be used.
    if (source.m_bUnsupportedLines) {
        GUI::Tell(unsupported, Text(M_QKP_UNSUPPORTED_LINES));
    }
    ODM::DbDatabaseC* const present = GetSeismicModel().m_oControlJob.GetDatabase();
    // Grids are compared only when both jobs are there; a file source or a missing control job
    // passes.
    if (job == nullptr || present == nullptr || ABL::IsSameGrid(*job, *present)) {
        return true;
    }
    GUI::Tell(otherSystem, Text(M_QKP_OTHER_SYSTEM));
    return false;
}

bool SelectZoneFileControllerC::ReadSource(const ZoneSourceT& source, ODM::DbDatabaseC* job)
{
    bool isRead = false, isCancelled = false;
    {
        // The block ends the progress before ShowError puts up a message, so whether it was
        // cancelled has to be copied out first. A cancelled reading returns false without any
        // message, as the user ended it himself.
        ProgressC progress(M_QKP_READING_ZONES, source.m_uPointCount);
        isRead = GetSeismicModel().m_zonesFile.Read(source, job,
                                                    [&progress](unsigned points) { return progress.Show(points); });
        isCancelled = progress.IsCancelled();
    }
    if (!isRead && !isCancelled) {
        ShowError();
    }
    return isRead;
}

void SelectZoneFileControllerC::ShowError() const
{
    // The zones file's own error comes first; the general text stands in when it has none.
    if (const auto& error = GetSeismicModel().m_zonesFile.GetError()) {
        GUI::Tell(error->m_uNumber, error->m_strText);
    } else {
        ShowZonesUnreadable();
    }
}

}  // namespace QKP
