/*
 * Draws the set-up of an event and the current attempt on a map. The set-up is drawn once, on
 * construction; after that the control follows the state that the model announces, replaces the
 * lines of the attempt and shows or hides the status of the last sent one. Coordinates come from
 * the shared set-ups, the landing and the mark from the model, so both must be up to date before a
 * state is set. The attempt's items are remembered by number, which lets them be removed without
 * touching the set-up.
 */
#include "ATH_Map.h"

#include "ATH_BaseController.h"
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GUI_Resource.h"

#include <utility>

namespace ATH {
namespace {

constexpr const char* SETUP_COLOUR = "#FF0000";
constexpr const char* MEASURED_COLOUR = "#000000";
constexpr const char* VALID_COLOUR = "#78bf4d";
constexpr const char* FOUL_COLOUR = "#FF0000";

}  // namespace

StringC GetStatusText(const AppModelC& model)
{
    return Text(model.GetSavedEvent().IsValid() ? I_ATH_MEASURE_ALREADY_SENT : I_ATH_FOUL_ALREADY_SENT);
}

StringC GetStatusPicture(const AppModelC& model)
{
    return GUI::GetAppResourceUrl(
        APP_ID, model.GetSavedEvent().IsValid() ? "EventValid_$SCALEFACTOR$.png" : "EventFoul_$SCALEFACTOR$.png");
}

GsvCtrlC::GsvCtrlC(AppModelC& model) : m_model(model)
{
    SetObjects({});  // of the job: buildings would make the sector small
    DrawSetup();
    m_observer.Attach(model.GetSubject());
}

void GsvCtrlC::DrawSetup()
{
    const SetupsT& setups = AppModelC::GetSetups();
    GSV::AppDataManagerC& drawing = *GetAppDataManager();
    const int event = m_model.GetEventNumber();
    if (event == AE_PoleVault) {
        drawing.AddSymbol(setups.m_pole.m_base1, GSV::SYM_MeasuredPoint);
        drawing.AddSymbol(setups.m_pole.m_base2, GSV::SYM_MeasuredPoint);
    } else if (event == AE_HorizontalJumps) {
        drawing.AddSegment(GMP::LineC(setups.m_jumps.m_from, setups.m_jumps.m_to), GSV::LS_Solid, SETUP_COLOUR);
    } else if (const GMP::Point3DC centre = setups.m_throws.GetCentre(event); !centre.IsEmpty()) {
        const double radius = AppModelC::GetConfigModel().GetEventSettings(event).m_fRadius;
        // The circle is made of two arcs between the same ends, one clockwise and one not: a
        // centre at X 100 with a radius of 1.25 gives ends at 98.75 and 101.25.
        const GMP::Point3DC west(centre.GetX() - radius, centre.GetY(), centre.GetZ());
        const GMP::Point3DC east(centre.GetX() + radius, centre.GetY(), centre.GetZ());
        for (const bool clockwise : {true, false}) {
            GMP::CircularArcC half;
            half.Create(west, east, centre, clockwise);
            drawing.AddSegment(half, GSV::LS_Solid, SETUP_COLOUR);
        }
    }
}

void GsvCtrlC::AddLine(const GMP::Point3DC& from, const GMP::Point3DC& to, const char* colour, const StringC& label)
{
    // Lines have to be added here to be found again by ClearAttempt; others would stay on the map.
    m_attempt.push_back(GetAppDataManager()->AddSegment(GMP::LineC(from, to), GSV::LS_Solid, colour, label));
}

void GsvCtrlC::ClearAttempt()
{
    // The list is emptied before the items go, so no number is removed twice.
    for (const int item : std::exchange(m_attempt, {})) {
        GetAppDataManager()->RemoveAppData(item);
    }
}

void GsvCtrlC::DrawAttempt(const char* colour, const StringC& label)
{
    // Comes before the test of the mark, so an attempt without one also takes the old line away.
    ClearAttempt();
    const double mark = m_model.GetMarkTruncated(4);
    if (IsNone(mark)) {
        return;
    }
    const SetupsT& setups = AppModelC::GetSetups();
    const GMP::Point3DC& landing = m_model.GetCurrentPosition();
    const int event = m_model.GetEventNumber();
    if (event == AE_PoleVault) {
        AddLine(setups.m_pole.m_base1, setups.m_pole.m_base2, colour, label);
    } else if (event == AE_HorizontalJumps) {
        // The line ends at the take-off point that belongs to this landing, not at an end of the
        // foul line.
        AddLine(landing, FindTakeOff(landing, setups.m_jumps.m_from, setups.m_jumps.m_to), colour, label);
    } else if (const GMP::Point3DC centre = setups.m_throws.GetCentre(event);
               GMP::PlanDistance(landing, centre) > 0.0) {
        // The mark is counted from the rim, so the line stops short of the centre: a mark of 60 at
        // 62.5 from the centre gives 0.96 and ends 2.5 before it. The condition above keeps the
        // divisor from being zero.
        const double part = mark / GMP::PlanDistance(landing, centre);
        const GMP::Point3DC rim(landing.GetX() + part * (centre.GetX() - landing.GetX()),
                                landing.GetY() + part * (centre.GetY() - landing.GetY()), centre.GetZ());
        AddLine(landing, rim, colour, label);
    }
}

void GsvCtrlC::ShowStatus(bool show)
{
    if (show) {
        SetInfoText(GetStatusText(m_model));
        SetIcon(GetStatusPicture(m_model));
    }
    ShowInfoText(show);
    ShowIcon(show);
}

void GsvCtrlC::OnModelChanged(int state)
{
    const StringC label = m_model.ShowMark(m_model.GetCurrentMark());
    // Every other state hides the status, so it can't stand beside a new attempt.
    ShowStatus(state == AppModelC::AS_Sent);
    switch (state) {
        case AppModelC::AS_Started:
        case AppModelC::AS_NoMark:
            ClearAttempt();
            break;
        case AppModelC::AS_Measured:
            DrawAttempt(MEASURED_COLOUR, label);
            break;
        case AppModelC::AS_Valid:
            DrawAttempt(VALID_COLOUR, label);
            break;
        case AppModelC::AS_Foul:
            // A foul has no distance to show, so its line gets no label.
            DrawAttempt(FOUL_COLOUR, StringC());
            break;
        // A sent attempt arrives here and keeps the line that the state before has drawn.
        default:
            break;
    }
}

}  // namespace ATH
