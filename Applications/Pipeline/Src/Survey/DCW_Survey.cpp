/*
 * Turns each position of a survey into chainage, offset, height against the design and depth of
 * cover, shows these and stores them with the point. UpdatePosition leaves the grid position in
 * m_position and the line results and ground in the model, where the controls, ConfirmCover and
 * StorePointResult find them. AddCtrls has to run before the first UpdatePosition, because the
 * refresh uses its controls unchecked. StoreMeanResult writes the results anew when a mean takes
 * the place of a measured point. A bend runs from StartBend to EndBend, with its state in the
 * model's m_bend.
 */
#include "DCW_Survey.h"

#include "ABL_ApplicationManager.h"
#include "ABL_GridConverter.h"
#include "ABL_JobHelper.h"
#include "ABL_PointCode.h"
#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "ABL_SystemState.h"
#include "CTT_Compare.h"
#include "DCW_ConfigModel.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "DCW_WeldChecks.h"
#include "DCW_WeldList.h"
#include "GTK_Model.h"
#include "GUI_Controller.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Resource.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "GUI_Units.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_StoreWhole.h"
#include "TLY_AskJob.h"

#include <cmath>
#include <utility>

namespace DCW {
namespace {

constexpr int REFRESH_MS = 500;

// Zero stands in when no line geometry has been built, so callers need no check of their own.
double GetStartChainage(const PipelineModelC& model)
{
    const GTK::GtkReferenceGeometryC* line = model.GetGtkModel().GetReferenceGeometry();
    return line != nullptr ? line->GetStartChainage() : 0.0;
}

GUI::ComboLineCtrlC* AddValue(GUI::StandardDialogC& page, TextT label, int kind)
{
    auto* line = new GUI::ComboLineCtrlC(label, StringC(APP_ID, label), kind);
    line->SetCtrlState(GUI::CS_ReadOnly);
    line->SetEmptyAllowed(true);
    line->SetEmpty();
    page.AddCtrl(line);
    return line;
}

// A missing value is set as UNDEFINED, so no number from an earlier position stays on display.
void Show(GUI::ComboLineCtrlC* line, const std::optional<double>& value)
{
    line->SetValue(value.value_or(GMP::UNDEFINED));
}

// What the record of a run says.

const char* GetMethod(TYPE_PipelineMainTasksT task)
{
    // These words go into the stored settings through CreateDbApplSettings, so they are fixed and
    // do not come from the text resources. A task without an entry is stored with an empty method.
    switch (task) {
        case PMT_Survey:
            return "Survey items";
        case PMT_StakeToLine:
            return "Stake to line";
        case PMT_Intersection:
            return "Intersection";
        default:
            return "";
    }
}

const char* GetDesignHeightSource(int source)
{
    switch (source) {
        case DHS_Line:
            return "From line";
        case DHS_UserEntered:
            return "User entered";
        case DHS_StartPoint:
            return "Start point of line";
        case DHS_TerrainModel:
            return "DTM";
        default:
            return "";
    }
}

void StoreNote(const ODM::DbTechnicalPointRefC& point, const LineResultsT& results)
{
    // An empty annotation is not written, so a point without a chainage keeps the annotation it
    // has.
    if (const StringC annotation = CreateAnnotation1(results); !annotation.IsEmpty()) {
        ODM::DbTechnicalPointGenResultAccessorC(*point).SetPointAnnotation(0, annotation.c_str());
    }
}

}  // namespace

// Builds the note from chainage, offset and height difference. The letters carry the signs and the
// numbers are absolute: an offset of -1.2 gives L with 1.2, a height difference of 0.35 gives F
// with 0.35. An offset of exactly zero is written with L, a height difference of zero with C.
// Without a chainage the note is empty, whatever else is known.
StringC CreateAnnotation1(const LineResultsT& results)
{
    constexpr int heightDecimals = 2;
    // With inches one decimal is used for chainage and offset, otherwise two; the height
    // difference keeps two in both cases.
    const int decimals = GUI::UsesInches() ? 1 : 2;
    const auto format = [](double value, int digits) {
        return GUI::FormatValue(std::abs(value), GUI::IC_Distance, 0, 0, digits);
    };
    if (!results.m_chainage) {
        return {};
    }
    StringC text = L"STA" + GUI::FormatValue(*results.m_chainage, GUI::IC_Chainage, 0, 0, decimals);
    if (results.m_offset) {
        text += (*results.m_offset > 0.0 ? L" R" : L" L") + format(*results.m_offset, decimals);
    }
    if (results.m_heightDifference) {
        // Read in offices that way: F stands for a pipe above its design.
        text +=
            (*results.m_heightDifference > 0.0 ? L" F" : L" C") + format(*results.m_heightDifference, heightDecimals);
    }
    return text;
}

SurveyC::SurveyC(PipelineModelC& model, GUI::ControllerC& screen)
    : m_model(model),
      m_screen(screen),
      m_pWelds(std::make_unique<WeldListIteratorC>(model)),
      m_line(model.m_refReferenceLine, GetStartChainage(model)),
      m_map(model, screen),
      m_heightObserver([this](int event, int) {
          // An entry that leaves the field empty, and any event other than an entry, takes the
          // typed height away. GetDesignHeight then returns UNDEFINED until a new one is entered.
          const bool isEntered = event == GUI::EV_Entered && !m_pDesignHeight->IsEmpty();
          m_model.m_userDesignHeight =
              isEntered ? std::optional(m_pDesignHeight->GetDistanceInputCtrl()->GetValueStd()) : std::nullopt;
      }),
      m_jobObserver([this](int event, int) {
          // Welds, cover reference and bends are held as read from the job, so all three are read
          // again when its data changes. The line results wait for the next UpdatePosition.
          if (event == ABL::ApplicationManagerC::AE_JobDataChanged) {
              m_pWelds->Refresh(true);
              m_model.m_oCoverReference.Read(m_model);
              m_map.ReadBends();
              m_map.Draw();
          }
      })
{
    m_jobObserver.Attach(ABL::ApplicationManagerC::Instance()->GetSubject());
    m_model.m_oCoverReference.Read(m_model);
    // The model outlives this object, so results and ground of an earlier survey are cleared
    // before anything can show or store them.
    m_model.m_lineResults = {};
    m_model.m_ground.reset();
}

SurveyC::~SurveyC() = default;

void SurveyC::AddCtrls(GUI::StandardDialogC& survey, int answer)
{
    m_pSurveyPage = &survey;
    m_pSensorAnswer = survey.GetCtrl(answer);
    // Needs m_pSurveyPage, which is set above.
    ShowTask();  // a bend goes on with the other sensor
    m_pDepthOfCover = AddValue(survey, TX_DepthOfCover, GUI::IC_Distance);
    m_pDepthOfCover->SetAnswer();
    RefreshResultControls();
}

void SurveyC::AddPages(GUI::TabbedDialogC& pages)
{
    constexpr int helpId = 207;
    constexpr int pageId = 3;
    // Started ahead of the return below, so the timer also runs when there is no reference line.
    m_timer.Start(REFRESH_MS, REFRESH_MS);
    if (m_line.IsEmpty()) {
        // The controls of the line page are then not created, which is why other methods test them
        // for null before use.
        return;
    }
    auto* page = new GUI::StandardDialogC;
    page->SetHelpId(helpId, APP_ID);
    page->SetId(pageId);
    m_pChainage = AddValue(*page, TX_Chainage, GUI::IC_Chainage);
    m_pOffset = AddValue(*page, TX_Offset, GUI::IC_Distance);
    m_pHeightDifference = AddValue(*page, TX_AboveLine, GUI::IC_Distance);
    m_pOffset->SetAnswer();
    m_pHeightDifference->SetAnswer();
    if (m_model.m_eDesignHeightSource == DHS_UserEntered) {
        m_pDesignHeight = AddValue(*page, TX_DesignHeight, GUI::IC_Distance);
        // AddValue makes its controls read-only; this one takes input.
        m_pDesignHeight->SetCtrlState(GUI::CS_ReadWrite);
        DCW::Show(m_pDesignHeight, m_model.m_userDesignHeight);
        // Attached after the field has been filled, because the observer clears the typed height
        // on any event that is not an entry.
        m_heightObserver.Attach(m_pDesignHeight->GetSubject());
        if (!m_model.m_userDesignHeight) {
            GUI::ShowInfoText(StringC(APP_ID, M_NoDesignHeight));
        }
    }
    pages.AddPage(page, StringC(APP_ID, TT_DCW_OFFSET_TOK),
                  GUI::GetAppResourceUrl(APP_ID, "TabIcons/offset_$SCALEFACTOR$.png"));
}

void SurveyC::SetMap(GSV::GeospatialViewCtrlC& map)
{
    m_map.SetMap(map);
    m_map.DrawReferenceLine();
    m_map.ReadBends();
    m_map.Draw();
}

/// Undefined when there is none.
double SurveyC::GetDesignHeight(const ReferenceLineC::PlaceT& place) const
{
    // The height of the line is taken at the foot of the position and so changes along the line,
    // while the start point gives one height for the whole of it. A source without a case here,
    // such as DHS_TerrainModel, gives UNDEFINED.
    switch (m_model.m_eDesignHeightSource) {
        case DHS_Line:
            return place.m_foot.GetZ();
        case DHS_UserEntered:
            return m_model.m_userDesignHeight.value_or(GMP::UNDEFINED);
        case DHS_StartPoint:
            return m_line.GetStartHeight();
        default:
            return GMP::UNDEFINED;
    }
}

// Computes everything that depends on the position, in a fixed order: grid position, line results,
// ground, then controls and map. The later steps read what the earlier ones have set.
void SurveyC::UpdatePosition(const SDI::PositionC& position, const StringC& pointId)
{
    SDI::PositionC inGrid = position;
    // The conversion changes its argument, hence the copy. Empty coordinates or a failed
    // conversion leave m_position without a value, and then there are no line results and no
    // ground either.
    const bool isKnown = !position.GetCoordinates().IsEmpty() && ABL::GridConverterC().ToLocalGrid(inGrid);
    m_position = isKnown ? std::optional(GMP::Point3DC(inGrid.GetEasting(), inGrid.GetNorthing(), inGrid.GetHeight()))
                         : std::nullopt;
    // Cleared before the line is searched, so that a position with no place on it does not keep
    // the results of the last one.
    m_model.m_lineResults = {};
    const auto place = m_position ? m_line.Locate(*m_position) : std::nullopt;
    if (place) {
        m_model.m_lineResults = CalcLineResults(*place, m_position->GetZ(), GetDesignHeight(*place));
        const bool isBeyond = place->m_eWhere != ReferenceLineC::PlaceT::On;
        if (isBeyond && !m_bBeyondLineTold) {
            GUI::ShowInfoText(StringC(APP_ID, M_BeyondLine));
        }
        // Remembers the state and not just that the notice was given. Going beyond the line, back
        // onto it and beyond again gives two notices, while staying beyond gives one.
        m_bBeyondLineTold = isBeyond;
        // Once more: when the survey began, the notice on the prism height may have hidden it.
        const bool lacksHeight = m_pDesignHeight != nullptr && !m_model.m_userDesignHeight;
        // The exchange stands last in the condition, so the flag is set only when the notice is
        // really shown.
        if (lacksHeight && !isBeyond && !std::exchange(m_bNoHeightTold, true)) {
            GUI::ShowInfoText(StringC(APP_ID, M_NoDesignHeight));
        }
    }
    FindGround(pointId);
    RefreshResultControls();
    m_map.RefreshTrackPos(m_line, m_position.value_or(GMP::Point3DC()), place);
}

void SurveyC::ShowInGrey(bool on)
{
    for (GUI::ComboLineCtrlC* const line : {m_pDepthOfCover, m_pChainage, m_pOffset, m_pHeightDifference}) {
        if (line != nullptr) {
            line->SetCtrlState(on ? GUI::CS_Disabled : GUI::CS_ReadOnly);
        }
    }
}

void SurveyC::JudgeCover(bool on)
{
    // The depth is read back from the control, so RefreshResultControls must have run for the
    // current position.
    GUI::EditValueCtrlC& line = *m_pDepthOfCover->GetDistanceInputCtrl();
    const double depth = line.GetValueStd();
    // A ground point just stored is its own ground: height 101.50 less position height 101.50
    // gives 0. That is no pipe lying too shallow, so no limit is reported.
    const bool isTheGround = CTT::Equal(depth, 0.0);  // which was just stored
    line.SetBeyondLimit(on && !isTheGround && IsCoverTooSmall(m_model.GetSettings(), depth));
}

void SurveyC::FindGround(const StringC& pointId)
{
    const ConfigModelDataC& settings = m_model.GetSettings();
    // Read before the ground is replaced below. The notice comes just once, on the change from
    // ground to no ground, and not when the position is lost or the computation is switched off.
    const bool hadGround = m_model.m_ground.has_value();
    m_model.m_ground = settings.m_bComputeDepthOfCover && m_position
                           ? m_model.m_oCoverReference.Find(m_model, *m_position, pointId)
                           : std::nullopt;
    if (hadGround && !m_model.m_ground && m_position && settings.m_bComputeDepthOfCover) {
        GUI::ShowInfoText(StringC(APP_ID, settings.m_eCoverReference == CR_TerrainModel ? M_TerrainLost : M_CoverLost));
    }
}

void SurveyC::RefreshResultControls()
{
    const ConfigModelDataC& settings = m_model.GetSettings();
    m_pSensorAnswer->SetAnswer(!settings.m_bComputeDepthOfCover);
    m_pDepthOfCover->Show(settings.m_bComputeDepthOfCover);
    // A ground is found only with a position, so m_position has a value whenever m_ground has.
    // Ground at 101.50 and a pipe at 100.30 give a cover of 1.20.
    m_pDepthOfCover->SetValue(m_model.m_ground ? m_model.m_ground->m_dHeight - m_position->GetZ() : GMP::UNDEFINED);
    if (m_pChainage != nullptr) {
        // With the check switched off UNDEFINED is passed, so a limit set earlier does not stay in
        // force.
        m_pOffset->GetDistanceInputCtrl()->SetLimit(
            settings.m_bCheckWeldReferenceLineOffset ? settings.m_dWeldReferenceLineOffsetLimit : GMP::UNDEFINED);
        DCW::Show(m_pChainage, m_model.m_lineResults.m_chainage);
        DCW::Show(m_pOffset, m_model.m_lineResults.m_offset);
        DCW::Show(m_pHeightDifference, m_model.m_lineResults.m_heightDifference);
    }
}

// Returns true without a question when no cover is wanted or the ground has a height. In the other
// cases the user decides, and the question names the reason that fits the chosen cover reference.
bool SurveyC::ConfirmCover() const
{
    const ConfigModelDataC& settings = m_model.GetSettings();
    if (!settings.m_bComputeDepthOfCover) {
        return true;
    }
    if (!m_model.m_ground) {
        if (settings.m_eCoverReference == CR_TerrainModel) {
            return Ask(8535, M_NoTerrainHere);
        }
        if (settings.m_eCoverReference == CR_FixedPoint) {
            return Ask(8521, M_NoFixedPoint);
        }
        // Two reasons are told apart: a code for ground points exists but none lies within the
        // distance limit, or no code has that role at all.
        return m_model.HasRole(CMI_GROUND_POINT)
                   ? Ask(8521, M_NoGroundNear, m_model.GetCoverReference(), ToText(settings.m_dCoverHzDistanceLimit))
                   : Ask(8521, M_NoGroundCode);
    }
    // A ground point may have no height. The depth is then NaN, and StorePointResult leaves the
    // cover out.
    return !GMP::IsNAN(m_model.m_ground->m_dHeight) ||
           Ask(8520, M_GroundWithoutHeight, TLY::AskJob([this] { return m_model.m_ground->m_point->GetName(); }));
}

// Writes cover, line results and bend id from the model into the result's record, so
// UpdatePosition must have run for this very point. A database error is reported here and returned
// as false, not thrown on.
bool SurveyC::StorePointResult(const ODM::DbPointResultRefC& pointResult)
{
    constexpr int pipelineDataError = 10010020;
    try {
        ACS::DbPointResultAccessorC record;
        record.Attach(*pointResult);
        pointResult->GetGenericResult()->SetTypeName(record.GetAccessorName());
        record.SetValue("#ptResultRole", pointResult->GetRoleName());
        record.SetValue("#ptResultTP", pointResult->GetTechnicalPoint());
        if (m_model.m_ground && m_position) {
            const auto& [height, ground] = *m_model.m_ground;
            const double depth = height - m_position->GetZ();
            // The only ground point near, measured again: it may turn out to be a pipe.
            const bool isItself = !ground.IsNull() && ground->GetName() == pointResult->GetTechnicalPoint()->GetName();
            // The cover is left out when the ground has no height or has the same name as the
            // point being stored.
            if (!GMP::IsNAN(depth) && !isItself) {
                record.SetCover(height, depth, ground);
            }
        }
        record.SetLineResults(m_model.m_lineResults);
        if (m_model.m_bend) {
            // ReadBends gathers the points of a bend by this id.
            record.SetBendItemID(m_model.m_bend->m_strItemId);
        }
        StoreNote(pointResult->GetTechnicalPoint(), m_model.m_lineResults);
        // The flag is set in OnPointStored and not here. If storing this point fails, the settings
        // are written again with the next one.
        if (!m_bSettingsStored) {
            CreateDbApplSettings(pointResult->GetApplication());
        }
        return true;
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error, 1, pipelineDataError);
        return false;
    }
}

void SurveyC::CreateDbApplSettings(const ODM::DbApplicationRefC& application) const
{
    ACS::DbApplSettingsAccessorC record;
    record.Attach(*application);
    // Defaults come first, since the fields for the control job and the line are filled only when
    // there is one.
    record.InitDefaults();
    record.SetMethod(GetMethod(m_model.GetPipelineMainTask()));
    if (ABL::AppSystemInfoC::Instance()->IsJobAvailable(ABL::AppSystemInfoC::JM_DataJob)) {
        ABL::JobHelperC controlJob;
        controlJob.Open(ABL::JobHelperC::JUT_DataJob);
        record.SetCtrlJobName(controlJob.GetJobName());
    }
    if (!m_model.m_refReferenceLine.IsNull()) {
        record.SetRefLineID(m_model.m_refReferenceLine->GetName());
        record.SetRefChainage(GetStartChainage(m_model));
        record.SetDesignHtSource(GetDesignHeightSource(m_model.m_eDesignHeightSource));
    }
}

void SurveyC::OnPointStored(const ODM::DbTechnicalPointRefC& point)
{
    m_bSettingsStored = true;
    if (auto& bend = m_model.m_bend) {
        bend->m_points.push_back(point);
        // A bend measured as one point goes straight on to its item. With several points the item
        // waits for FinishBend.
        bend->m_bItemOpen = !bend->m_bSeveralPoints;
    }
}

// Moves the results from a measured point to its mean, and then to the items at that place.
// Nothing is done when the point has no mean of its own, as FindMeanOrSelf then returns the point
// itself.
void SurveyC::StoreMeanResult(const ODM::DbTechnicalPointRefC& measured)
{
    ODM::StoreWhole(m_model.GetJob(), "result of a mean", [&] {
        const ODM::DbTechnicalPointRefC mean = ABL::FindMeanOrSelf(measured);
        if (mean == measured) {
            return true;
        }
        StoreNote(measured, ReadLineResults(measured));  // that one has moved to the mean with all others
        // Read before the records are deleted, because ReplaceCover below needs the old depths.
        const std::vector<double> covers = FindDepthsOfCover(mean);
        DeletePointRecords(mean);
        m_pWelds->Move(mean);
        const auto code = ABL::GetPointCode(mean);  // whoever has nothing to change leaves the item
        m_model.m_oCoverReference.Update(
            mean, !code.IsNull() && m_model.IsRole(code->GetCode()->GetName(), CMI_GROUND_POINT));
        // Computes line results and ground for the mean; StorePointResult below stores what this
        // call leaves in the model.
        UpdatePosition(mean->GetPosition(), mean->GetName());
        if (!StorePointResult(
                ODM::DbPointResultC::Create(m_model.GetJob(), "measured", measured->GetApplication(), mean))) {
            return false;
        }
        auto items = ABL::FindItemsAt(mean->GetAbstractPoint());
        for (const auto& item : items) {
            DeletePointRecords(item);
            CopyPointRecord(mean, item);
        }
        if (const auto depth = m_model.GetDepthOfCover(mean)) {
            // The mean joins the list only after the copying, so its record is not copied onto
            // itself, yet its cover is replaced along with the others.
            items.push_back(mean);
            for (const auto& item : items) {
                ReplaceCover(m_model, item, covers, *depth);
            }
        }
        return true;
    });
}

void SurveyC::OnItemClosed(bool isStored)
{
    // Kept because EndBend resets m_bend, and the map still has to read the bends again
    // afterwards.
    const bool isBend = m_model.m_bend.has_value();
    // A stored item ends the bend only if it is the bend's own, which m_bItemOpen tells; otherwise
    // the bend goes on. An item that is not stored ends the bend in any case and takes its points
    // with it.
    if (m_model.m_bend && m_model.m_bend->m_bItemOpen && isStored) {
        EndBend();
    } else if (m_model.m_bend && !isStored) {
        // The user has agreed in the item's screen.
        ODM::StoreWhole(m_model.GetJob(), "bend given up",
                        [this] { return DeleteBendPoints(m_model.m_bend->m_points); });
        // Must follow the deletion, which reads the points from m_bend.
        EndBend();
    }
    if (isBend) {
        m_map.ReadBends();
    }
    m_map.Draw();
}

void SurveyC::ShowTask()
{
    enum HelpIdT { HI_Gps = 205, HI_Opt = 206, HI_GpsBend = 216, HI_OptBend = 217 };
    const bool isOpt = ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Opt);
    if (m_model.m_bend) {
        m_screen.SetTitle(StringC(APP_ID, TX_MeasureBend));
        m_pSurveyPage->SetHelpId(isOpt ? HI_OptBend : HI_GpsBend, APP_ID);
    } else {
        m_screen.SetTitle(StringC(APP_ID, TX_MeasurePipeline));
        m_pSurveyPage->SetHelpId(isOpt ? HI_Opt : HI_Gps, APP_ID);
    }
}

void SurveyC::StartBend()
{
    BendSurveyT& bend = *m_model.m_bend;
    // A bend that already has points goes on with several and no question. Otherwise the user is
    // asked, and only if a code for bend points exists.
    bend.m_bSeveralPoints =
        !bend.m_points.empty() || (m_model.HasRole(CMI_BEND_POINT) && Ask(8537, M_SeveralBendPoints));
    if (bend.m_bSeveralPoints) {
        GUI::Tell(8538, Text(M_FinishBend), GUI::MessageDialogC::MT_Information);
    }
    ShowTask();
}

void SurveyC::EndBend()
{
    m_model.m_bend.reset();
    m_model.m_strLastCode = StringC();  // the next item is one like that before the bend
    // ShowTask chooses title and help by m_bend, so it comes after the reset.
    ShowTask();
}

// Needs a bend in the model. The last point measured becomes the base for the item, and the item
// point is cleared. m_bItemOpen is what lets OnItemClosed end the bend once the item is stored.
bool SurveyC::FinishBend()
{
    if (m_model.m_bend->m_points.empty()) {
        Tell(8542, M_NoBendPoint);
        return false;
    }
    m_model.m_bend->m_bItemOpen = true;
    m_model.m_refBatchBaseTP = m_model.m_bend->m_points.back();
    m_model.m_refItemTP = {};
    return true;
}

bool SurveyC::AbortBendItemSurvey()
{
    const BendSurveyT& bend = *m_model.m_bend;
    // A bend without points is dropped without a question, as nothing measured is lost.
    if (!bend.m_points.empty() && !Ask(8545, M_BendUnfinished, bend.m_strItemId)) {
        return false;
    }
    OnItemClosed(false);
    return true;
}

}  // namespace DCW
