/*
 * Stores a staked point with its annotations and corrects them afterwards. StorePoint tests the
 * place against the zones, asks if need be, puts the notes into the model and lets the base class
 * store; CheckStakeDeviation has to run between the reset of m_bOffsettingPending and its later
 * reading for an offset to be noticed. From then on m_storedPoint is what the notes, the log and
 * the screens work on, through WriteAnnotation. The offset screen goes before the line width, and
 * the latter is then started by the closing of the former.
 */
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FMT_PointLog.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_StoreWhole.h"
#include "QKP_ConfigModel.h"
#include "QKP_LineTools.h"
#include "QKP_OffsetPage.h"
#include "QKP_Seismic.h"
#include "QKP_Texts.h"
#include "QKP_ZoneText.h"
#include "QKP_ZonesList.h"
#include "QKP_ZonesScreens.h"
#include "STO_Grid.h"

namespace QKP {

// False means that nothing was stored by this call; after a look at the zones the store is started
// again by m_oStoreTrigger.
bool QuakepinControllerC::StorePoint()
{
    QuakepinModelC& model = GetSeismicModel();
    if (m_bMessageOpen) {
        return false;
    }
    // Read and cleared in one step, so a warning already shown spares the question for one store
    // only.
    const bool wasWarned = std::exchange(model.m_bZoneWarningShown, false);
    model.m_vecNavigationInsideZones.clear();
    m_bOffsettingPending = false;
    const SDI::PositionC place = model.GetStandpoint();
    const bool hasTarget = !model.GetTargetPosition().GetCoordinates().IsEmpty();
    // Kept because the zone text, the offset note and the line width overwrite what the user
    // typed; a failed store puts it all back.
    std::array<StringC, QuakepinModelC::ANNOTATION_COUNT> typed;
    for (int i = 0; i < QuakepinModelC::ANNOTATION_COUNT; ++i) {
        typed[static_cast<std::size_t>(i)] = model.GetAnnotation(i);
    }
    if (model.m_bZonesActive && hasTarget && !place.GetCoordinates().IsEmpty()) {
        // Must come before the search, which uses the list without testing whether it exists.
        if (!UpdateNavigationTestZones(place, false)) {
            return false;
        }
        const std::vector<ZoneIndex> inside = model.m_poNavigationTestZonesListIter->FindInsideZones(place);
        if (!inside.empty() && !wasWarned && !AskToStore(inside)) {
            return false;
        }
        if (!inside.empty()) {
            model.SetAnnotation(AN_Zones, ShortenZoneText(model.m_poNavigationTestZonesListIter->GetZoneText(inside)));
        }
    }
    // All is stored in one go, as the settings have it; the screens that follow only change it.
    if (model.GetConfigModel()->m_lines.m_bLineWidthReminder) {
        model.SetAnnotation(AN_LineWidth, GetLineWidth());
    }
    // A text typed for the zones counts as well: the note is then not empty, and nothing is
    // removed after the store.
    const bool isOutsideZones = model.m_bZonesActive && model.GetAnnotation(AN_Zones).IsEmpty();
    if (!GpsStakeoutControllerC::StorePoint()) {
        for (int i = 0; i < QuakepinModelC::ANNOTATION_COUNT; ++i) {
            model.SetAnnotation(i, typed[static_cast<std::size_t>(i)]);
        }
        return false;
    }
    m_storedPoint = model.GetStoredPoint();
    // HasDesignChanged asks for changes since this revision, so without this line the store itself
    // could make the tracks be read again.
    m_uRevision = GetStakeoutJob()->GetRevision();  // the target was marked, and lies where it did
    if (isOutsideZones) {
        RemoveFormerNote(AN_Zones);
    }
    // Only a checked point within the limit, with no note typed for it, proves the old offset note
    // out of date.
    if (IsOffsetChecked() && !m_bOffsettingPending && typed[AN_Offset].IsEmpty()) {
        RemoveFormerNote(AN_Offset);
    }
    LogStoredPoint();
    if (SeismicOffsetPageDialogC* const page = GetOffsetPage(); page != nullptr && page->IsInitialised()) {
        page->FollowLastPeg();
    }
    // Just one screen is opened here. After the offset screen, OnActiveControllerClosed calls
    // LineWidthStep itself.
    if (m_bOffsettingPending) {
        OpenTool(CTL_OffsettingAnnotation, std::make_unique<OffsettingAnnotationControllerC>(&model));
    } else {
        LineWidthStep();
    }
    return true;
}

/// A peg that is set anew takes over the notes of the old one, but this one told of its place.
void QuakepinControllerC::RemoveFormerNote(int index)
{
    StringC note;
    if (!m_storedPoint.IsNull()) {
        ODM::DbTechnicalPointGenResultAccessorC(m_storedPoint).GetPointAnnotation(index, note);
    }
    // Nothing is written to the job when there was no note.
    if (!note.IsEmpty()) {
        WriteAnnotation(index, StringC());
    }
}

/// A notice is enough: the point is safe in the job, and the crew walks on.
void QuakepinControllerC::LogStoredPoint() const
{
    StringC error;
    if (!m_storedPoint.IsNull() && !FMT::AddToLog(*GetSeismicModel().GetConfigModel(), {m_storedPoint}, error)) {
        GUI::ShowInfoText(error);
    }
}

bool QuakepinControllerC::AskToStore(const std::vector<ZoneIndex>& inside)
{
    constexpr unsigned inZone = 8001, inZones = 8011;
    QuakepinModelC& model = GetSeismicModel();
    HoldPosition();  // what is stored after the answer has to be what was tested
    const StringC text = inside.size() == 1
                             ? GUI::FormatText(APP_ID, M_QKP_STORE_IN_ZONE, model.GetTargetId(),
                                               model.m_poNavigationTestZonesListIter->GetZoneText(inside))
                             : GUI::FormatText(APP_ID, M_QKP_STORE_IN_ZONES, model.GetTargetId());
    const int key = AskWithKeys(inside.size() == 1 ? inZone : inZones, text,
                                {{F1, Text(K_QKP_DISCARD)},
                                 {F2, StringC(0, HT_Store)},
                                 {F3, Text(K_QKP_NEXT)},
                                 {F4, Text(K_QKP_ZONES)},
                                 {SHIFT_F6, StringC(0, HT_Quit)}});
    // Only F2 lets the waiting StorePoint go on. F1 has no case of its own and ends in the
    // default, like -1 for a message closed without a key: the target is reset and nothing is
    // stored.
    switch (key) {
        case F2:
            return true;
        case F4:
            // The screen gets zones and place through the model. When it closes, the store begins
            // anew with a fresh test.
            model.m_vecNavigationInsideZones = inside;
            model.m_oNavigationTestPos = model.GetStandpoint();
            model.m_bZoneWarningShown = true;
            OpenTool(CTL_StakeInsideZone, std::make_unique<ZoneSelectionControllerC>(&model));
            return false;
        case F3:
            PassTarget();
            return false;
        case SHIFT_F6:
            Reset();
            Close(EC_KEY_QUIT);
            return false;
        default:
            Reset();
            return false;
    }
}

void QuakepinControllerC::StoreAgain(int, int)
{
    StorePoint();
}

bool QuakepinControllerC::IsOffsetChecked() const
{
    const ConfigModelC& config = *GetSeismicModel().GetConfigModel();
    return config.GetPosCheckUse() == 0 && config.m_nOffsetCheck == 0;
}

void QuakepinControllerC::CheckStakeDeviation(int value)
{
    QuakepinModelC& model = GetSeismicModel();
    double deviation = 0.0;
    // Without a known deviation the point counts as not offset. The limit itself is still allowed:
    // at a limit of 0.5, a deviation of 0.5 passes and 0.51 is pending.
    m_bOffsettingPending = IsOffsetChecked() && model.GetStakeDeviation(deviation) &&
                           deviation > model.GetConfigModel()->GetPosCheckLimit();
    if (m_bOffsettingPending) {
        // Set ahead of the base class's check, replacing whatever was typed there.
        model.SetAnnotation(AN_Offset, GetOffsetNote());
    }
    GpsStakeoutControllerC::CheckStakeDeviation(value);
}

void QuakepinControllerC::LineWidthStep()
{
    QuakepinModelC& model = GetSeismicModel();
    const ConfigModelC::LineSettingsT& lines = model.GetConfigModel()->m_lines;
    if (!lines.m_bLineWidthReminder || m_storedPoint.IsNull()) {
        return;
    }
    const SDI::PositionC place = STO::ToGrid(m_storedPoint->GetPosition());
    // By number, with 3 reminder points: the first store finds 0 and opens the screen, whose
    // closing makes it 1; the second and third raise it to 2 and 3; the fourth finds 3 and opens
    // the screen again. By distance, the plan distance from the place of the last reminder
    // decides, and it has to be exceeded.
    const bool isDue = lines.m_nReminderMode == 0
                           ? model.m_nLineCounter == lines.m_nReminderPoints
                           : GetPlanDistance(model.m_oReminderPos, place) > lines.m_dReminderDistance;
    if (model.m_nLineCounter == 0 || isDue) {
        // Back to 0 before the screen opens, because its closing counts on from there.
        model.m_nLineCounter = 0;
        model.m_oReminderPos = place;
        OpenTool(CTL_DefaultLineWidth, std::make_unique<DefaultLineWidthControllerC>(&model));
    } else {
        ++model.m_nLineCounter;
    }
}

StringC QuakepinControllerC::GetOffsetNote() const
{
    const ConfigModelC::LineSettingsT& lines = GetSeismicModel().GetConfigModel()->m_lines;
    // Used both for the store and after the screen, so that the two texts are put together alike.
    return JoinAnnotation(lines.m_strOffsettingAnnotation, lines.m_bAppendAnnotationText, lines.m_strAnnotationText);
}

StringC QuakepinControllerC::GetLineWidth() const
{
    const ConfigModelC::LineSettingsT& lines = GetSeismicModel().GetConfigModel()->m_lines;
    return JoinAnnotation(GUI::FormatValue(lines.m_dDefaultLineWidth), lines.m_bAppendWidthText, lines.m_strWidthText);
}

bool QuakepinControllerC::WriteAnnotation(int index, const StringC& text)
{
    // False without a stored point. The lambda reports whether the annotation was set, and the
    // line width counter depends on the result.
    return !m_storedPoint.IsNull() && ODM::StoreWhole(m_storedPoint.GetDatabase(), [&] {
        ODM::DbTechnicalPointGenResultAccessorC annotations(m_storedPoint);
        return annotations.SetPointAnnotation(index, text.c_str()) == annotations.RARC_OK;
    });
}

}  // namespace QKP
