/*
 * Shows the computed station and its sigmas on tabbed pages and marks values that miss their
 * tolerance or that an outlier has drawn away. The base page observes one item of the model and
 * answers with the virtual Update, so a derived page extends Update and calls the base version
 * first. Key presses change the model or the resection and then have the results computed or taken
 * over again. While the results page is in front, angles from the instrument keep the new
 * orientation current.
 */
#include "ABL_Business.h"
#include "ABL_OptPositionHelper.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_UserEventHandler.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"
#include "PWZ_ResultsPages.h"
#include "SDI_OPTMeasData.h"
#include "UTL_UtilitySettings.h"

namespace PWZ {
namespace {

using ModelT = ResectionResultsModel;

/// Among three targets robust weights don't tell which one is wrong.
constexpr int LEAST_FOR_ROBUST = 4;

// Describes one line that is shown but not edited. m_bAnswer stays false where the initializer
// leaves it out, as for the heights.
struct LineT {
    ModelT::ItemT m_item;
    int m_iKind;
    int m_iLabel;
    bool m_bAnswer = false;
};

void AddShownLine(GUI::DialogC& dialog, const LineT& line)
{
    auto* const ctrl = new GUI::ComboLineCtrlC(line.m_item, StringC(0, line.m_iLabel), line.m_iKind);
    ctrl->SetCtrlState(GUI::CS_FocusUnable);
    ctrl->SetAnswer(line.m_bAnswer);
    dialog.AddCtrl(ctrl);
}

int GetOrientationLabel()
{
    constexpr int azimuths = 4;
    // Mode 4 alone gets the azimuth label; other modes share the orientation label.
    return UTL::UtilitySettingsC::Get().GetDirectionMode() == azimuths ? HT_NewAzimuth : HT_NewOrientation;
}

}  // namespace

ResectionPage::ResectionPage(ModelT& results)
{
    SetModel(&results);
}

ModelT& ResectionPage::GetResults() const
{
    // The cast is unchecked and relies on the model set in the constructor, so a page must not be
    // given a model of another type later.
    return static_cast<ModelT&>(*GetModel());
}

void ResectionPage::OnInitController()
{
    m_resultsObserver.Attach(GetResults().GetItemSubject(ModelT::MI_Easting));  // set by each computation
    // The observer hears only of later computations, so the first Update is called directly. It
    // can't move to the constructor, where the override of a derived page wouldn't run yet.
    Update();
    GControllerC::OnInitController();
}

void ResectionPage::Update()
{
    const auto mark = [this](std::initializer_list<int> items, bool isAccurate) {
        for (const int item : items) {
            // Each page has only some of these lines. A missing one gives null and is skipped,
            // which lets one Update serve pages with different controls.
            if (GUI::ComboLineCtrlC* const line = GetComboLine(item)) {
                line->GetValueInputCtrl()->SetBeyondLimit(!isAccurate);
            }
        }
    };
    const ModelT& model = GetResults();
    const ResectionResults& results = *model.GetResection()->Results();
    const bool isPositionAccurate = results.IsPositionWithinTolerance(model.GetPositionTolerance());
    const bool isHeightAccurate = results.IsHeightWithinTolerance(model.GetHeightTolerance());
    const bool isOrientationAccurate = results.IsOrientationWithinTolerance(model.GetOrientationTolerance());
    mark({ModelT::MI_EastingSigma, ModelT::MI_NorthingSigma}, isPositionAccurate);
    mark({ModelT::MI_HeightSigma}, isHeightAccurate);
    mark({ModelT::MI_NewOrientationSigma}, isOrientationAccurate);
    // A target that doesn't fit draws the station towards it, unless robust weights keep it from that.
    const bool isRobust =
        model.GetWeightingRobust() && !results.IsHelmert() && results.GetPositionObservationCount() >= LEAST_FOR_ROBUST;
    // Robust weights hold the station if the outliers pull it by less than the position tolerance.
    // With a tolerance of 0.010, a pull of 0.004 means that an outlier doesn't mark easting and
    // northing, while with 0.015 it does. A poor sigma marks them in either case.
    const bool isHeld = isRobust && results.GetPullOfOutliers() < model.GetPositionTolerance();
    const bool isDrawn = !isHeld && (results.HasDistanceOutlier() || results.HasDirectionOutlier());
    mark({ModelT::MI_Easting, ModelT::MI_Northing}, isPositionAccurate && !isDrawn);
    // Height is judged apart from the plane position: robust weights excuse a height outlier
    // without a look at the pull.
    mark({ModelT::MI_Height}, isHeightAccurate && (isRobust || !results.HasHeightOutlier()));
    mark({ModelT::MI_NewOrientation}, isOrientationAccurate && !isDrawn);
    mark({ModelT::MI_ComputedScale, ModelT::MI_ComputedScalePpm}, results.IsScalePlausible());
}

QualityPage::QualityPage(ModelT& results) : ResectionPage(results)
{
    // Without a computed position the orientation is what the user came for, so the answer flag
    // moves from easting and northing to the orientation line.
    const bool hasPlace = results.GetResection()->GetComputePosition();
    auto* const dialog = new GUI::StandardDialogC;
    AddShownLine(*dialog, {ModelT::MI_EastingSigma, GUI::IC_Distance, HT_SigmaEasting, hasPlace});
    AddShownLine(*dialog, {ModelT::MI_NorthingSigma, GUI::IC_Distance, HT_SigmaNorthing, hasPlace});
    AddShownLine(*dialog, {ModelT::MI_HeightSigma, GUI::IC_Distance, HT_SigmaHeight});
    AddShownLine(*dialog, {ModelT::MI_NewOrientationSigma, GUI::IC_Angle, HT_SigmaOrientation, !hasPlace});
    dialog->Group(ModelT::MI_EastingSigma, ModelT::MI_HeightSigma);
    // The call stands inside VERIFY, so the macro has to evaluate its argument in every build or
    // the page would have no dialog.
    VERIFY(AddDialog(1, dialog, true));
}

ResultsPage::ResultsPage(ModelT& results) : ResectionPage(results)
{
    constexpr int anglesOfTheInstrument = 7;
    const bool hasPlace = results.GetResection()->GetComputePosition();
    auto* const dialog = new GUI::StandardDialogC;
    AddShownLine(*dialog, {ModelT::MI_Easting, GUI::IC_Distance, HT_Easting, hasPlace});
    AddShownLine(*dialog, {ModelT::MI_Northing, GUI::IC_Distance, HT_Northing, hasPlace});
    AddShownLine(*dialog, {ModelT::MI_Height, GUI::IC_Distance, HT_HeightLabel});
    AddShownLine(*dialog, {ModelT::MI_NewOrientation, GUI::IC_AngleHz, GetOrientationLabel(), !hasPlace});
    dialog->AddCtrl(new GUI::CheckBoxCtrlC(StringC(0, HT_UseComputedHeight)), ModelT::MI_ApplyComputedHeight);
    AddShownLine(*dialog, {ModelT::MI_ControlJob, GUI::IC_String, HT_DataJob});
    dialog->Group(ModelT::MI_Easting, ModelT::MI_Height);
    VERIFY(AddDialog(1, dialog, true));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    // The cast gives null when the created object isn't an OptPositionHelperI or there is none.
    // The page then works without live angles.
    m_pAngles = std::dynamic_pointer_cast<ABL::OptPositionHelperI>(ABL::CreateBusiness(anglesOfTheInstrument));
}

ResultsPage::~ResultsPage() = default;

void ResultsPage::Update()
{
    ResectionPage::Update();
    const ModelT& model = GetResults();
    const ResectionResults& results = *model.GetResection()->Results();
    GetCtrl(ModelT::MI_ControlJob)->Show(!model.GetControlJob().IsEmpty());
    // The box can't be changed while there is no valid height to apply.
    static_cast<GUI::CheckBoxCtrlC*>(GetCtrl(ModelT::MI_ApplyComputedHeight))
        ->SetCtrlState(results.IsHeightValid() ? GUI::CS_ReadWrite : GUI::CS_Disabled);
    // The key names the weighting that a press leads to, not the one in force.
    SetKey(F3, StringC(0, model.GetWeightingRobust() ? HT_KeyStandard : HT_KeyRobust));
    // This counts the targets in the list, while the base page counts position observations. With
    // three targets the key is hidden under standard weights, but shown if robust ones are still
    // on.
    const bool isOffered = model.GetResection()->Targets()->Count() >= LEAST_FOR_ROBUST;
    ShowKey(F3, !model.IsUsingHelmert() && (isOffered || model.GetWeightingRobust()));  // the way back stays
    SetKey(F4, StringC(0, HT_OtherSolution));
    ShowKey(F4, results.HasSecondSolution());
    RefreshKeys();
}

void ResultsPage::OnF3Pressed()
{
    GetResults().SetWeightingRobust(!GetResults().GetWeightingRobust());
    // The weights enter into the adjustment, so switching them needs a full computation.
    GetResults().CalculateResults();
}

void ResultsPage::OnF4Pressed()
{
    Resection& resection = *GetResults().GetResection();
    resection.IsSecondSolutionSelected() ? resection.SelectSolutionOne() : resection.SelectSolutionTwo();
    // Only the choice between the two solutions changed, not the targets or weights, so the model
    // takes over results instead of calculating them.
    GetResults().UpdateResults();
}

// The telescope turns while the page is in front.

void ResultsPage::OnPageActivated()
{
    if (m_pAngles != nullptr) {
        // The observer is attached before the start so that no early angle is missed; deactivation
        // undoes both in reverse order.
        m_anglesObserver.Attach(m_pAngles->GetSubject());
        m_pAngles->Start();
    }
}

void ResultsPage::OnPageDeactivated()
{
    if (m_pAngles != nullptr) {
        m_pAngles->Stop();
        m_anglesObserver.Detach();
    }
}

void ResultsPage::OnControllerClosed(int exitCode)
{
    // A page can be closed while it is in front, so the angles are stopped here too. After an
    // earlier deactivation Stop and Detach run a second time and have to bear that.
    OnPageDeactivated();
    ResectionPage::OnControllerClosed(exitCode);
}

void ResultsPage::OnPositionChanged(int a, int b)
{
    SDI::OPTMeasDataC angles;
    // m_pAngles can't be null here, as the observer is attached only when it exists. If the
    // orientation isn't to be updated, the angles aren't even read and the value in the model
    // stays.
    if (GetResults().GetUpdateOrientation() && m_pAngles->GetMeasurement(a, b, angles)) {
        GetResults().SetNewOrientation(angles.GetHz());
    }
}

}  // namespace PWZ
