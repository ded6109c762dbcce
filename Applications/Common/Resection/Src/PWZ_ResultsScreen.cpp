/*
 * Frames the result tabs around one shared results model, offers the accept key and tells the user
 * about poor results. The model has to be set before initialisation, because the pages receive it
 * in their constructors. ShowQualityMessages only informs, while ConfirmMissingHeight returns
 * whether to go on and may change the model.
 */
#include "PWZ_ResultsScreen.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_Message.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"
#include "PWZ_ResultsPages.h"

namespace PWZ {

bool ResultsScreen::SetModel(GUI::ModelC* model)
{
    // This check is what the unchecked cast in GetResults relies on. A null model is refused as
    // well, since dynamic_cast then yields null.
    return VERIFY(dynamic_cast<ResectionResultsModel*>(model) != nullptr) && TabbedControllerC::SetModel(model);
}

ResectionResultsModel& ResultsScreen::GetResults() const
{
    return static_cast<ResectionResultsModel&>(*GetModel());
}

void ResultsScreen::OnInitController()
{
    SetTitle(StringC(0, HT_ResectionResults));
    VERIFY(AddPage(new ResultsPage(GetResults()), StringC(0, HT_ResultsPage)));
    VERIFY(AddPage(new StationPage(GetResults()), StringC(0, HT_StationPage)));
    VERIFY(AddPage(new QualityPage(GetResults()), StringC(0, HT_QualityPage)));
    VERIFY(AddPage(new TargetsPage(GetResults()), StringC(0, HT_TargetsPage)));
    m_resultsObserver.Attach(
        GetResults().GetItemSubject(ResectionResultsModel::MI_Easting));  // set by each computation
    m_openedObserver.Attach(&m_opened);
    SetAcceptKey();
    TabbedControllerC::OnInitController();
    // Posted last, when the pages, the accept key and the observers are in place.
    m_opened.Post(0);
}

void ResultsScreen::SetAcceptKey()
{
    SetKey(F1, StringC(0, HT_KeySet));
    // Validity can change with a computation, so the key has to be set again after each one.
    ShowKey(F1, GetResults().GetResection()->Results()->IsPositionValid());
    RefreshKeys();
}

void ResultsScreen::ShowQualityMessages() const
{
    const ResectionResultsModel& model = GetResults();
    const Resection& resection = *model.GetResection();
    const ResectionResults& results = *resection.Results();
    const auto warn = [&resection](int text) { GUI::ShowHostMessage(text, {}, resection.GetUser().m_iSecondsToRead); };
    if (results.HasSecondSolution()) {
        warn(HT_TwoSolutions);
    }
    // A resection for the orientation alone yields no station, so an invalid position is no reason
    // to warn then.
    const bool isStation = resection.GetComputePosition() || resection.GetComputeHeight();
    if (isStation && !results.IsPositionValid()) {
        // The error codes are ordered: those up to RE_BadData mean unusable data, those above it
        // too few targets.
        const bool isBadData = results.GetPositionError() <= ResectionResults::RE_BadData;
        warn(isBadData ? HT_NoStationComputed : HT_NotEnoughTargets);
        // Without a station the tolerances and outliers below have nothing to refer to.
        return;
    }
    const auto check = [&warn](bool isComputed, bool isWithinTolerance, int inaccurate, bool hasOutlier,
                               int doesNotFit) {
        if (isComputed && (!isWithinTolerance || hasOutlier)) {
            // Each quantity gets one warning at most, and a missed tolerance goes before an
            // outlier. Within tolerance but with an outlier the text is doesNotFit; outside it the
            // text is inaccurate, outlier or not.
            warn(isWithinTolerance ? doesNotFit : inaccurate);
        }
    };
    check(resection.GetComputePosition(), results.IsPositionWithinTolerance(model.GetPositionTolerance()),
          HT_PositionInaccurate, results.HasDistanceOutlier(), HT_DistanceDoesNotFit);
    check(resection.GetComputeOrientation(), results.IsOrientationWithinTolerance(model.GetOrientationTolerance()),
          HT_OrientationInaccurate, results.HasDirectionOutlier(), HT_DirectionDoesNotFit);
    // A station may be one without a height.
    const bool needsHeight = resection.GetUser().m_bKeepsHeightInForce || results.GetHeightObservationCount() > 0;
    check(resection.GetComputeHeight() && needsHeight, results.IsHeightWithinTolerance(model.GetHeightTolerance()),
          HT_HeightInaccurate, results.HasHeightOutlier(), HT_HeightDoesNotFit);
    if (isStation && results.IsScaleComputed() && !results.IsScalePlausible()) {
        warn(HT_ScaleNotPlausible);
    }
}

bool ResultsScreen::ConfirmMissingHeight()
{
    // There is nothing to ask if the computed height isn't wanted or is valid.
    if (!GetResults().GetApplyComputedHeight() || GetResults().GetResection()->Results()->IsHeightValid()) {
        return true;
    }
    if (GUI::ShowHostMessage(HT_ConfirmNoHeight) != GUI::MessageDialogC::MBR_Yes) {
        return false;
    }
    // Clearing the choice keeps the missing height from being applied and the question from coming
    // again on the next call.
    GetResults().SetApplyComputedHeight(false);
    return true;
}

}  // namespace PWZ
