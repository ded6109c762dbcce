/*
 * Watches exclusion zones during a stakeout in two strands, one for the surveyor's own position
 * and one for the target. The first keeps a list of nearby zones in the model, draws them on the
 * map, tests positions against it and shows the outcome as colours, an icon and a passing notice.
 * The second asks the user what to do when the target lies in a zone. Both stand back while
 * m_bMessageOpen is set. When zones can't be read, that flag stops further checks and a posted
 * trigger closes the stakeout.
 */
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_Resource.h"
#include "QKP_ConfigModel.h"
#include "QKP_Messages.h"
#include "QKP_Seismic.h"
#include "QKP_ZoneText.h"
#include "QKP_ZonesList.h"
#include "QKP_ZonesScreens.h"
#include "STO_StakeCalculator.h"

#include <algorithm>

namespace QKP {

// Zones around the surveyor.

void QuakepinControllerC::CheckNavigationZones(int, int)
{
    // The count runs 0, 1, 2, 3, 0 while the surveyor stays inside, so the notice comes at the
    // first check, the fifth, the ninth and so on.
    constexpr int checksBetweenMessages = 4;
    QuakepinModelC& model = GetSeismicModel();
    const ConfigModelC::ZoneSettingsT& settings = model.GetConfigModel()->m_zones;
    const SDI::PositionC place = GetStakeCalculator()->GetPosition();
    // Leaves colours, icon and count as they are, so a short loss of position doesn't look like
    // leaving the zone.
    if (place.GetCoordinates().IsEmpty() || m_bMessageOpen || model.m_bZoneWarningShown) {
        return;
    }
    // Stays empty when zones are inactive or their check is off; the steps below then clear the
    // display just as after leaving a zone.
    std::vector<ZoneIndex> inside;
    if (model.m_bZonesActive) {
        // False means that the list is gone and the closing is already posted, so nothing below
        // may use the list.
        if (!UpdateNavigationTestZones(place, false)) {
            return;
        }
        if (settings.m_bNavigationCheck) {
            inside = model.m_poNavigationTestZonesListIter->FindInsideZones(place);
        }
    }
    // Has to come before the return for an empty result, or zones just left would keep the colour
    // of entered ones.
    UpdateHighlightedZones(inside);
    if (inside.empty()) {
        // From 0 the next entry gives its notice at once.
        m_nInsideWarningCount = 0;
        ShowZoneIcon(model.m_bZonesActive && !settings.m_bNavigationCheck ? IC_WarningOff : IC_None);
        return;
    }
    ShowZoneIcon(IC_NoPeg);
    if (m_nInsideWarningCount == 0 && settings.m_bInsideMessage) {
        ShowInsideMessage(inside);
    }
    m_nInsideWarningCount = (m_nInsideWarningCount + 1) % checksBetweenMessages;
}

bool QuakepinControllerC::UpdateNavigationTestZones(const SDI::PositionC& place, bool force)
{
    constexpr double covered = 0.75;  // of the radius; then new zones are needed
    QuakepinModelC& model = GetSeismicModel();
    const double radius = model.GetConfigModel()->m_zones.m_dNavigationRadius;
    // The list is kept while the surveyor is near the place it was loaded for. With a radius of
    // 100, a move of 74 keeps it and one of 75 loads anew, before the edge is reached.
    if (!force && model.m_poNavigationTestZonesListIter != nullptr &&
        GetPlanDistance(model.m_oNavigationListPos, place) < covered * radius) {
        return true;
    }
    // Stored before loading, since the list is given nothing but the model to work from.
    model.m_oNavigationListPos = place;
    if (!LoadNavigationZones()) {
        return false;
    }
    // The radius is cut once per update; the second list is used whatever its size.
    if (model.m_poNavigationTestZonesListIter->GetItemCount() > model.GetConfigModel()->m_zones.m_nMaxNavigationZones) {
        ReduceRadius();
        if (!LoadNavigationZones()) {
            return false;
        }
    }
    GSV::AppDataManagerC& map = *GetGsvCtrl()->GetAppDataManager();
    ZonesListIteratorC& zones = *model.m_poNavigationTestZonesListIter;
    for (int i = 0; i < zones.GetItemCount(); ++i) {
        // The map's id is kept in the row, because recolouring and removing the drawing both go by
        // it.
        zones.GetZoneRow(i)->m_lItemId = DrawZone(map, *zones.GetZoneRow(i)->m_pZone, GSV::ADF_NoFit);
    }
    return true;
}

bool QuakepinControllerC::LoadNavigationZones()
{
    QuakepinModelC& model = GetSeismicModel();
    // The old drawings go first, as their ids are known only from the old list. After a failed
    // load the pointer stays null, so the next update tries to load again whatever the distance.
    RemoveNavigationZones();
    auto zones = std::make_unique<ZonesListIteratorC>(&model, ZonesListIteratorC::ZL_Nearby);
    if (!zones->IsLoaded()) {
        EndUnwatched();
        return false;
    }
    model.m_poNavigationTestZonesListIter = std::move(zones);
    return true;
}

/// Nobody goes on staking where zones can't be watched any more.
void QuakepinControllerC::EndUnwatched()
{
    m_bMessageOpen = true;  // no other check, and no store, comes before
    // Posted and not done here, because the callers are still in the middle of a check or an
    // event.
    m_oUnwatchedTrigger.Post(0);
}

void QuakepinControllerC::OnUnwatched(int, int)
{
    ShowZonesUnreadable();
    m_bMessageOpen = false;
    Close(EC_KEY_ESC);
}

void QuakepinControllerC::RemoveNavigationZones()
{
    QuakepinModelC& model = GetSeismicModel();
    const ZonesListIteratorC* const zones = model.m_poNavigationTestZonesListIter.get();
    // Runs before the reset below, while the rows still have the ids of their drawings. A null
    // list is allowed, as on the first load.
    for (int i = 0; zones != nullptr && zones->GetZoneRow(i) != nullptr; ++i) {
        GetGsvCtrl()->GetAppDataManager()->RemoveAppData(zones->GetZoneRow(i)->m_lItemId);
    }
    // Both vectors refer to rows and drawings of this list and must not outlive it.
    model.m_vecHighlightedZones.clear();
    model.m_vecNavigationInsideZones.clear();
    model.m_poNavigationTestZonesListIter.reset();
}

void QuakepinControllerC::ReduceRadius()
{
    QuakepinModelC& model = GetSeismicModel();
    ConfigModelC::ZoneSettingsT& settings = model.GetConfigModel()->m_zones;
    // Needs a loaded list that isn't empty. A radius of 200 with 80 zones and a maximum of 50
    // becomes 125. The cast matters: 50 / 80 in integers would give 0. The result goes into the
    // settings, so later loads use it too.
    settings.m_dNavigationRadius *=
        static_cast<double>(settings.m_nMaxNavigationZones) / model.m_poNavigationTestZonesListIter->GetItemCount();
    // A notice: a box would come up over whatever the surveyor does just now.
    GUI::ShowInfoText(GUI::FormatText(APP_ID, M_QKP_RADIUS_REDUCED,
                                      GUI::FormatValue(settings.m_dNavigationRadius, GUI::IC_Distance, 0),
                                      GUI::UnitText(GUI::IC_Distance), settings.m_nMaxNavigationZones));
}

void QuakepinControllerC::UpdateHighlightedZones(const std::vector<ZoneIndex>& inside)
{
    std::vector<ZoneIndex>& highlighted = GetSeismicModel().m_vecHighlightedZones;
    const auto colourMissing = [this](const std::vector<ZoneIndex>& zones, const std::vector<ZoneIndex>& others,
                                      const char* colour) {
        // Only differences reach the map: with 3 and 5 highlighted and 5 and 7 inside, 7 gets the
        // entered colour, 3 its normal one, and 5 isn't touched.
        for (const ZoneIndex& zone : zones) {
            if (std::ranges::find(others, zone.iItemId, &ZoneIndex::iItemId) == others.end()) {
                ColourZone(zone, colour);
            }
        }
    };
    colourMissing(inside, highlighted, ENTERED_ZONE_COLOUR);
    colourMissing(highlighted, inside, ZONE_COLOUR);
    highlighted = inside;
}

/// With the holes of a parent.
void QuakepinControllerC::ColourZone(const ZoneIndex& zone, const char* colour)
{
    // A zone has two numbers here: iItemId is its drawing on the map, iListId its row in the list.
    const ZonesListIteratorC& zones = *GetSeismicModel().m_poNavigationTestZonesListIter;
    GSV::AppDataManagerC& map = *GetGsvCtrl()->GetAppDataManager();
    map.UpdateAppData(zone.iItemId, GSV::LS_Solid, colour);
    const ZoneRowDataC* row = zones.GetZoneRow(zone.iListId);
    if (!VERIFY(row != nullptr) || row->m_pZone->m_eRole != ExclusionZoneC::ZR_Parent) {
        return;
    }
    // Holes stand directly behind their parent, so the first row with another role ends them. For
    // parent, inner, inner, parent, the two inner rows are coloured.
    for (int i = zone.iListId + 1; (row = zones.GetZoneRow(i)) != nullptr; ++i) {
        if (row->m_pZone->m_eRole != ExclusionZoneC::ZR_Inner) {
            return;
        }
        map.UpdateAppData(row->m_lItemId, GSV::LS_Solid, colour);
    }
}

void QuakepinControllerC::ShowInsideMessage(const std::vector<ZoneIndex>& inside)
{
    const StringC zone = GetSeismicModel().m_poNavigationTestZonesListIter->GetZoneText(inside);
    GUI::ShowInfoText(inside.size() == 1 ? GUI::FormatText(APP_ID, M_QKP_IN_ZONE, ShortenZoneText(zone))
                                         : Text(M_QKP_IN_ZONES));
}

void QuakepinControllerC::ShowZoneIcon(IconT icon)
{
    // Stores the new icon and compares the old one, so repeated checks with the same result don't
    // reach the map control.
    if (std::exchange(m_eIcon, icon) == icon) {
        return;
    }
    if (icon != IC_None) {
        GetGsvCtrl()->SetIcon(GUI::GetAppResourceUrl(
            APP_ID, icon == IC_NoPeg ? L"NoPeg_$SCALEFACTOR$.png" : L"WarningOff_$SCALEFACTOR$.png"));
    }
    GetGsvCtrl()->ShowIcon(icon != IC_None);
}

void QuakepinControllerC::OnAppEvent(int event, int payload)
{
    if (event != ConfigModelC::CE_ZonesChanged) {
        GpsStakeoutControllerC::OnAppEvent(event, payload);
        return;
    }
    QuakepinModelC& model = GetSeismicModel();
    // Lifts the block that opening the zones screen from the target's question has put on the
    // navigation check.
    model.m_bZoneWarningShown = false;
    if (!model.UpdateControlTestZones(true)) {
        EndUnwatched();
        return;
    }
    const SDI::PositionC place = GetStakeCalculator()->GetPosition();
    if (model.m_bZonesActive && !place.GetCoordinates().IsEmpty()) {
        // Forced, because the zones may differ although the surveyor hasn't moved. The result
        // needs no test: a failed load has already called EndUnwatched.
        UpdateNavigationTestZones(place, true);
    }
}

// Zones of the target.

void QuakepinControllerC::CheckControlZones(int, int)
{
    constexpr unsigned inZone = 8009, inZones = 8010;
    QuakepinModelC& model = GetSeismicModel();
    // Remembers that a check was due while something else was open; RunDeferredCheck posts it
    // later. Each run sets the flag anew, so a check that gets through also clears it.
    m_bControlCheckDeferred = m_bMessageOpen || GetController(CTL_OffsettingAnnotation) != nullptr ||
                              GetController(CTL_DefaultLineWidth) != nullptr;
    const std::vector<ZoneIndex> inside = model.m_vecControlInsideZones;
    if (m_bControlCheckDeferred || inside.empty() || model.m_poControlTestZonesListIter == nullptr) {
        return;
    }
    const StringC text = inside.size() == 1
                             ? GUI::FormatText(APP_ID, M_QKP_TARGET_IN_ZONE, model.GetTargetId(),
                                               model.m_poControlTestZonesListIter->GetZoneText(inside))
                             : GUI::FormatText(APP_ID, M_QKP_TARGET_IN_ZONES, model.GetTargetId(), inside.size());
    const int key = AskWithKeys(
        inside.size() == 1 ? inZone : inZones, text,
        {{F1, Text(K_QKP_STAKE)}, {F2, Text(K_QKP_NEXT)}, {F4, Text(K_QKP_ZONES)}, {SHIFT_F6, StringC(0, HT_Quit)}});
    // Returns before the target's zones are cleared below, so they are still in the model for the
    // screen. The flag keeps the navigation check quiet until the zones change.
    if (key == F4) {
        model.m_vecNavigationInsideZones.clear();  // the screen would show those
        model.m_bZoneWarningShown = true;
        OpenTool(CTL_ControlInsideZone, std::make_unique<ZoneSelectionControllerC>(&model));
        return;
    }
    // The question is answered, so another check doesn't repeat it for the same result. F1 needs
    // no branch of its own: staking simply goes on.
    model.m_vecControlInsideZones.clear();
    if (key == F2) {
        PassTarget();
    } else if (key == SHIFT_F6) {
        Close(EC_KEY_QUIT);
    }
    RunDeferredCheck();
}

void QuakepinControllerC::RunDeferredCheck()
{
    if (m_bControlCheckDeferred) {
        m_oControlCheckTrigger.Post(0);
    }
}

}  // namespace QKP
