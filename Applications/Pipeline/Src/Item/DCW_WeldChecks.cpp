/*
 * Compares a weld with the limits in the settings: its depth of cover, its offset from the
 * reference line and its distances to the neighbouring welds. A check that is switched off, or
 * lacks the data it needs, passes; a value beyond its limit is put to the user. For the distances
 * it finds the neighbours, builds the way of the pipe to each, takes its length on the ground and
 * compares that with the length of the joint, which the user may have corrected.
 */
#include "DCW_WeldChecks.h"

#include "ABL_SystemState.h"
#include "CTT_Compare.h"
#include "CVT_Converter.h"
#include "DCW_Bends.h"
#include "DCW_ConfigModel.h"
#include "DCW_KnownItem.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "DCW_Util.h"
#include "DCW_WeldList.h"
#include "GUI_Format.h"
#include "TLY_AskJob.h"
#include "TLY_ItemId.h"
#include "TPI_Sensor.h"

#include <algorithm>
#include <cmath>

namespace DCW {
namespace {

enum class AnswerT { Accept, Correct, Back };

// The sign of the difference picks the text: zero or more is too far, less is too near, and the
// amount is shown without its sign. F3 is offered only where a correction is possible, and a key
// other than F1 or F3 counts as going back.
AnswerT AskAboutJoint(const StringC& joint, double difference, double length, bool canCorrect)
{
    const bool isTooFar = difference >= 0.0;
    const StringC text =
        Text(isTooFar ? M_WeldTooFar : M_WeldTooNear, joint, ToText(std::abs(difference)), ToText(length));
    auto* question = new GUI::MessageDialogC(GUI::MessageDialogC::MT_Question, isTooFar ? 8515 : 8516, text);
    question->SetKey(GUI::F1, StringC(APP_ID, TX_Accept));
    if (canCorrect) {
        question->SetKey(GUI::F3, StringC(APP_ID, TX_Correct));
    }
    question->SetKey(GUI::F6, StringC(APP_ID, TX_Back));
    question->Show();
    switch (question->GetKey()) {
        case GUI::F1:
            return AnswerT::Accept;
        case GUI::F3:
            return AnswerT::Correct;
        default:
            return AnswerT::Back;
    }
}

/// Where the pipe passes between two welds, with their own places at the ends.
std::vector<GMP::Point3DC> FindWay(const PipelineModelC& model, const StringC& jointId,
                                   const ODM::DbTechnicalPointRefC& from, const ODM::DbTechnicalPointRefC& to)
{
    // An unknown place becomes undefined coordinates instead of being left out: the distance then
    // turns out undefined and CheckJoint reports it, where a way without that point would give a
    // wrong length.
    const auto getPlace = [](const ODM::DbTechnicalPointRefC& point) {
        return FindPlace(point).value_or(GMP::Point3DC(GMP::UNDEFINED, GMP::UNDEFINED, GMP::UNDEFINED));
    };
    std::vector<GMP::Point3DC> bend;
    if (const auto joint = model.FindItem(jointId); !joint.IsNull() && model.IsBend(ReadItemOfPoint(joint).m_strCode)) {
        std::ranges::transform(GetRows(FindBendPoints(model, jointId)), std::back_inserter(bend), getPlace);
        if (bend.empty() && IsMeasuredForBend(joint)) {
            bend = {getPlace(joint)};  // as its only point
        }
    }
    return ArrangeBend(std::move(bend), getPlace(from), getPlace(to));
}

/// What the sensor in use makes of a metre on the ground.
double GetPlanScale(const GMP::Point3DC& place)
{
    if (ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Opt)) {
        return SDI::OPTCorrectionC::ConvertPPMToScaleFactor(TPI::Sensor()->GetCorrection().GetPpm());
    }
    double scale = 1.0;
    double convergence = 0.0;
    if (!CVT::ConverterC().GetPointFactors(place.GetY(), place.GetX(), scale, convergence)) {
        return 1.0;
    }
    constexpr double earthRadius = 6371000.0;
    const double height = GMP::IsNAN(place.GetZ()) ? 0.0 : place.GetZ();
    // Projection scale times height reduction: a scale of 1.0 at a height of 637.1 m gives 0.9999,
    // so 99.99 m in the grid are 100 m on the ground. An undefined height counts as 0.
    return scale * earthRadius / (earthRadius + height);
}

/// Of the pipe itself, not of its picture in the job's grid. Undefined without all that it takes.
double GetLength(const std::vector<GMP::Point3DC>& way, int distanceKind)
{
    double length = 0.0;
    // Each leg is taken to the ground with the scale at its far end; the rise isn't scaled and
    // counts only for slope distances. A leg of 12.0 m in plan that rises 0.5 m is 12.01 m long.
    // Fewer than two points give 0.
    for (std::size_t i = 1; i < way.size(); ++i) {
        const double rise = distanceKind == MAT::DK_Slope ? way[i].GetZ() - way[i - 1].GetZ() : 0.0;
        length += std::hypot(GMP::PlanDistance(way[i - 1], way[i]) / GetPlanScale(way[i]), rise);
    }
    return length;
}

// False only when the user chooses to go back. Without a joint that has a length, or without a
// distance, there is nothing to compare and the weld passes.
bool CheckJoint(const PipelineModelC& model, const StringC& itemId, const ODM::DbTechnicalPointRefC& from,
                const ODM::DbTechnicalPointRefC& to, std::vector<JointCorrectionT>& corrections)
{
    const auto joint = TLY::AskJob([&] { return FindJointWithLength(model, itemId); });
    if (!joint) {
        return true;
    }
    const double length = TLY::AskJob([&] { return GetJointLength(model, *joint); }).value_or(0.0);
    const double distance = GetLength(TLY::AskJob([&] { return FindWay(model, itemId, from, to); }),
                                      model.GetSettings().m_eWeldAdjacentJointsLengthType);
    if (GMP::IsNAN(distance)) {
        Tell(8523, M_NoWeldDistance);
        return true;
    }
    // With a limit of 0.1, a way of 12.25 m for a joint of 12.0 m differs by 0.25 and is asked
    // about as too far; 12.05 m passes without a question.
    const double difference = distance - length;
    if (!CTT::IsGreaterEqual(std::abs(difference), model.GetSettings().m_dWeldAdjacentJointsLengthLimit)) {
        return true;
    }
    // There is no place for another item when a bend without a length stands for the office's joint, or the weld itself
    // has the joint's id.
    const bool isIdOfWeld = TLY::FoldItemId(itemId) == TLY::FoldItemId(model.m_item.m_strItemID);
    const bool canCorrect = !isIdOfWeld && (!joint->m_point.IsNull() || model.GetItem(itemId).IsNull());
    const AnswerT answer = AskAboutJoint(itemId, difference, length, canCorrect);
    if (answer == AnswerT::Correct) {
        corrections.push_back({itemId, distance});
    }
    return answer != AnswerT::Back;
}

}  // namespace

bool IsCoverTooSmall(const ConfigModelDataC& settings, double depth)
{
    return settings.m_bComputeDepthOfCover && settings.m_bCheckWeldDepthOfCover &&
           !CTT::IsGreaterEqual(depth, settings.m_dWeldDepthLimit);
}

bool CheckWeldDepthOfCover(const PipelineModelC& model, const std::optional<double>& depth)
{
    const ConfigModelDataC& settings = model.GetSettings();
    return !depth || !IsCoverTooSmall(settings, *depth) ||
           Ask(8522, M_CoverTooSmall, model.GetRoleName(CMI_WELD_DEPTH_OF_COVER), ToText(*depth),
               ToText(settings.m_dWeldDepthLimit));
}

bool CheckWeldReferenceLineOffset(const PipelineModelC& model, const ODM::DbTechnicalPointRefC& point)
{
    const ConfigModelDataC& settings = model.GetSettings();
    if (!settings.m_bCheckWeldReferenceLineOffset) {
        return true;
    }
    const std::optional<double> offset = TLY::AskJob([&] { return ReadLineResults(point); }).m_offset;
    const double limit = settings.m_dWeldReferenceLineOffsetLimit;
    return !offset || CTT::IsLessEqual(std::abs(*offset), limit) ||
           Ask(8533, M_WeldOffLine, GUI::FormatDeviation(std::abs(*offset), limit), GUI::FormatLimit(limit, *offset));
}

bool CheckWeldAdjacentJointsLength(const PipelineModelC& model, const WeldT& weld,
                                   const ODM::DbTechnicalPointRefC& point, std::vector<JointCorrectionT>& corrections)
{
    if (!model.GetSettings().m_bCheckWeldAdjacentJointsLength || model.m_pWeldListIter == nullptr) {
        return true;
    }
    const StringC pointId = TLY::AskJob([&] { return point->GetName(); });
    std::vector<WeldT> welds;
    std::vector<ODM::DbTechnicalPointRefC> points;
    for (const auto& row : model.m_pWeldListIter->GetStoredWelds()) {
        // The weld may be in the list already, and it must not become its own neighbour. An empty
        // item id doesn't count as a match, or the other welds without an id would drop out too.
        const bool isThisOne = row->m_strPointId == pointId ||
                               (!model.m_item.m_strItemID.IsEmpty() && row->m_strItemId == model.m_item.m_strItemID);
        if (row->m_bValid && !isThisOne) {
            // Both vectors must grow together, since the index of a neighbour in welds is used for
            // points as well.
            welds.push_back(row->m_weld);
            points.push_back(row->m_refTP);
        }
    }
    const NeighboursT neighbours = FindNeighbours(welds, weld);
    const auto check = [&](int neighbour, const StringC& joint) {
        return neighbour < 0 ||
               CheckJoint(model, joint, point, points[static_cast<std::size_t>(neighbour)], corrections);
    };
    // Going back at the joint behind ends the check without a question about the one ahead. In the
    // other case corrections may hold the joint behind although the result is false.
    return check(neighbours.m_iBehind, weld.m_strJointBehind) && check(neighbours.m_iAhead, weld.m_strJointAhead);
}

}  // namespace DCW
