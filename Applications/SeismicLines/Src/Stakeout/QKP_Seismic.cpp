/*
 * Ties the base stakeout to tracks, exclusion zones and the screens that open on top. A chosen
 * target passes through OnTargetChosen, which sets the line's azimuth in the model and
 * recalculates; OnStakeCalculated leaves offsets and slope distance in the model, and
 * RefreshDialog has the offset page refreshed. Zone checks of the target and repeated stores are
 * posted to subjects, while the check around the surveyor comes from a timer. When a screen on top
 * closes, OnActiveControllerClosed carries on with the step that had opened it.
 */
#include "QKP_Seismic.h"

#include "API_Assert.h"
#include "GUI_Message.h"
#include "QKP_ConfigModel.h"
#include "QKP_LineTools.h"
#include "QKP_OffsetPage.h"
#include "QKP_StakeDialog.h"
#include "QKP_Texts.h"
#include "QKP_ZonesList.h"
#include "STO_StakeCalculator.h"

namespace QKP {

QuakepinControllerC::QuakepinControllerC(GUI::ApplicationC* application, ConfigModelC* config, QuakepinModelC* model)
    : GpsStakeoutControllerC(application, config, model, 0),
      m_oControlCheckCmd(methodToParam(&QuakepinControllerC::CheckControlZones), this),
      m_oStoreCmd(methodToParam(&QuakepinControllerC::StoreAgain), this),
      m_oUnwatchedCmd(methodToParam(&QuakepinControllerC::OnUnwatched), this),
      m_oZoneTimerCmd(methodToParam(&QuakepinControllerC::CheckNavigationZones), this)
{
    SetApplicationId(APP_ID);
    m_oControlCheckCmd.Attach(&m_oControlCheckTrigger);
    m_oStoreCmd.Attach(&m_oStoreTrigger);
    m_oUnwatchedCmd.Attach(&m_oUnwatchedTrigger);
    m_oZoneTimerCmd.Attach(m_oZoneTimer.GetSubject());
    VERIFY(AddDialog(DLG_Stakeout, new QuakepinDialogC(this, model, 1), true));
}

QuakepinControllerC::~QuakepinControllerC()
{
    // Their items lie on this screen's map.
    QuakepinModelC& model = GetSeismicModel();
    // These lists belong to the model, not to this controller, so they don't go away with it and
    // are emptied by hand.
    model.m_vecHighlightedZones.clear();
    model.m_vecNavigationInsideZones.clear();
    model.m_vecControlInsideZones.clear();
    model.m_poNavigationTestZonesListIter.reset();
}

QuakepinModelC& QuakepinControllerC::GetSeismicModel() const
{
    // Holds because the constructor takes nothing but a QuakepinModelC and hands it to the base
    // class.
    return static_cast<QuakepinModelC&>(*GetStakeoutModel());
}

SeismicStakePageDialogC* QuakepinControllerC::GetStakePage() const
{
    return dynamic_cast<SeismicStakePageDialogC*>(GetPointSelection());
}

SeismicOffsetPageDialogC* QuakepinControllerC::GetOffsetPage() const
{
    // The dialog is dereferenced without a test, so it has to exist: the constructor adds it. Only
    // the page may be missing, and then the result is null.
    const auto& dialog = static_cast<const QuakepinDialogC&>(*GetDialog(DLG_Stakeout));
    return dynamic_cast<SeismicOffsetPageDialogC*>(dialog.GetPage(dialog.FindPage(QuakepinDialogC::PG_Offset)));
}

void QuakepinControllerC::OnInitController()
{
    GpsStakeoutControllerC::OnInitController();
    ShowTracks();
}

void QuakepinControllerC::OnControllerActivated()
{
    GpsStakeoutControllerC::OnControllerActivated();
    // The job is asked for changes last, and only on the way back from another screen in line
    // mode.
    if (IsReturning() && IsLineMode() && HasDesignChanged()) {
        RenewTracks();
    }
}

void QuakepinControllerC::OnStakeoutStarted(int a, int b)
{
    constexpr unsigned first = 3000, period = 2000;
    GpsStakeoutControllerC::OnStakeoutStarted(a, b);
    m_oZoneTimer.Start(first, period);
}

void QuakepinControllerC::OnControllerClosed(int exitCode)
{
    // Stopped before the base class closes, so that no zone check starts in a controller that is
    // shutting down.
    m_oZoneTimer.Stop();
    GpsStakeoutControllerC::OnControllerClosed(exitCode);
}

void QuakepinControllerC::OnStakeCalculated()
{
    GpsStakeoutControllerC::OnStakeCalculated();
    QuakepinModelC& model = GetSeismicModel();
    const SDI::PositionC place = GetStakeCalculator()->GetPosition();
    // Both results are replaced at each calculation, so a place or target without coordinates
    // empties them instead of leaving old figures behind.
    model.m_offsets = ComputeOffsets(place, model.GetTargetPosition(), model.m_dLineAzimuth);
    model.m_slopeDistance = ComputeSlopeDistance(place, model.m_oSlopeToPointPos);
}

void QuakepinControllerC::RefreshDialog()
{
    GpsStakeoutControllerC::RefreshDialog();
    SeismicOffsetPageDialogC* const page = GetOffsetPage();
    if (page != nullptr && page->IsInitialised()) {
        page->RefreshControls();
    }
}

void QuakepinControllerC::OnTargetChosen()
{
    QuakepinModelC& model = GetSeismicModel();
    if (const SeismicStakePageDialogC* const page = GetStakePage()) {
        // The azimuths are overwritten only when target or computed azimuth differ from the last
        // leg. With target 7 at 1.2 and 1.3 typed in, choosing 7 again yields the same leg and
        // keeps 1.3; choosing 8 replaces it.
        const LegT leg{model.GetTarget().GetUniqueId(), page->FindLineAzimuth()};
        if (std::exchange(m_leg, leg) != leg) {  // or the same one was tapped again, and a typed azimuth holds
            model.m_dUncorrectedAzimuth = model.m_dLineAzimuth = leg.second;
        }
    }
    if (SeismicOffsetPageDialogC* const page = GetOffsetPage()) {
        page->ShowAzimuth();
    }
    // Has to follow the new azimuth, from which the offsets are computed.
    Recalculate();

    model.m_vecControlInsideZones.clear();
    model.m_bZoneWarningShown = false;
    if (model.m_bZonesActive && model.GetConfigModel()->m_zones.m_bZoneControlCheck &&
        model.IsInsideControlZones(model.GetTargetPosition())) {
        m_oControlCheckTrigger.Post(1);
    }
}

// Screens on top.

void QuakepinControllerC::OpenTool(int id, std::unique_ptr<GUI::ControllerC> tool)
{
    // A former screen under this number is taken away first, since the same tool can be opened
    // many times.
    RemoveController(id);
    Open(id, std::move(tool));
}

void QuakepinControllerC::TellLinesChanged()
{
    GetSeismicModel().GetConfigModel()->GetNotifier()->Notify(ConfigModelC::CE_LinesChanged, 0);
}

void QuakepinControllerC::OpenAzimuthCorrection()
{
    OpenTool(CTL_AzimuthCorrection, std::make_unique<AzimuthCorrectionControllerC>(&GetSeismicModel()));
}

void QuakepinControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    GpsStakeoutControllerC::OnActiveControllerClosed(id, exitCode);
    switch (id) {
        case CTL_ControlInsideZone:
            // With the flag cleared, StorePoint asks again if the place still lies in a zone; the
            // list of zones is no answer by itself.
            GetSeismicModel().m_bZoneWarningShown = false;
            m_oControlCheckTrigger.Post(1);
            break;
        case CTL_StakeInsideZone:
            GetSeismicModel().m_bZoneWarningShown = false;
            m_oStoreTrigger.Post(1);
            break;
        case CTL_OffsettingAnnotation:
            TellLinesChanged();
            // The note went into the point with the store. Continuing writes it anew from the
            // settings, which the screen may have changed; any other way out empties it.
            WriteAnnotation(AN_Offset, exitCode == EC_KEY_CONT ? GetOffsetNote() : StringC());
            LineWidthStep();
            RunDeferredCheck();
            break;
        case CTL_DefaultLineWidth:
            TellLinesChanged();
            // LineWidthStep left the counter at 0. It goes to 1 when the screen is left otherwise
            // or the width was written; after a failed write it stays 0, and the next stored point
            // asks again.
            if (exitCode != EC_KEY_CONT || WriteAnnotation(AN_LineWidth, GetLineWidth())) {
                ++GetSeismicModel().m_nLineCounter;
            }
            RunDeferredCheck();
            break;
        case CTL_AzimuthCorrection:
            if (SeismicOffsetPageDialogC* const page = GetOffsetPage(); page != nullptr && exitCode == EC_KEY_CONT) {
                page->ShowAzimuth();
                Recalculate();
                TellLinesChanged();
            }
            break;
        default:
            break;
    }
}

int QuakepinControllerC::AskWithKeys(unsigned number, const StringC& text,
                                     std::initializer_list<std::pair<int, StringC>> keys)
{
    auto* const message = new GUI::MessageDialogC(GUI::MessageDialogC::MT_Warning, number, text);
    for (const auto& [key, label] : keys) {
        message->SetKey(key, label);
    }
    // StorePoint refuses while this is set, so no second store can start under the question.
    m_bMessageOpen = true;
    message->Show();
    m_bMessageOpen = false;
    return message->GetKey();
}

}  // namespace QKP
