/*
 * Judges a computed station and gathers the figures the office is told. EvaluateResult goes
 * through two solutions, computation errors, quality and scale, with RI_Unknown meaning that
 * nothing has been found so far; what is still RI_Unknown at the end becomes RI_Done. CheckQuality
 * also works alone, for a station that the surveyor has judged. The functions keep no state:
 * verdicts and figures go into the data passed in, and the model and the resection are only read.
 */
#include "FWT_ResectionJudgement.h"

#include "API_Log.h"
#include "FWT_ResectionData.h"
#include "FWT_Texts.h"
#include "ODM_DbAbstractPoint.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"
#include "TPI_InstrumentSetup.h"

#include <algorithm>
#include <cwchar>

namespace FWT {
namespace {

using DataT = ResectionResultsData;
using ModelT = PWZ::ResectionResultsModel;

// RI_Unknown is what EvaluateResult reads as no verdict yet, so a code without a case of its own
// leaves the decision to the checks that follow.
int TranslateCalculationError(int calculationError)
{
    switch (calculationError) {
        case PWZ::ResectionResults::RE_BadData:
            API::Log(LOG, 4, " Bad data.");
            return DataT::RI_BadData;
        case PWZ::ResectionResults::RE_BadDistribution:
            API::Log(LOG, 4, " Bad target distribution.");
            return DataT::RI_BadTargetDistribution;
        case PWZ::ResectionResults::RE_NotConverted:
            API::Log(LOG, 4, " Conversion failed.");
            return DataT::RI_ConversionFailed;
        default:
            return DataT::RI_Unknown;
    }
}

/// Tells one quantity of the station from the others.
struct CheckT {
    unsigned m_uFlag;
    const char* m_szName;
    bool m_bComputed;
    bool m_bWithinTolerance;
    bool m_bHasOutlier;
};

// The by-value parameter doubles as the output variable: the default survives wherever GetItemVal
// writes nothing.
double GetItem(const ModelT& model, int item, double missing)
{
    model.GetItemVal(item, missing);
    return missing;
}

}  // namespace

StringC GetNextStationId(ODM::DbDatabaseC* job, const StringC& present)
{
    constexpr int longestBase = 12;
    constexpr int longest = TPI::InstrumentSetupC::MAX_POINT_ID_SIZE;
    const int sign = present.Find("#");
    // A '#' counts as the start of a number only behind at least one character and before a digit.
    // "S1#002" splits into "S1" and 2, so the first try is "S1#003"; "S1" and "A#B" are taken
    // whole and give "S1#001" and "A#B#001".
    const bool isNumbered = sign > 0 && std::iswdigit(static_cast<std::wint_t>(present.Mid(sign + 1).c_str()[0])) != 0;
    const StringC base = isNumbered ? present.Left(sign) : present;
    unsigned long number = isNumbered ? std::wcstoul(present.Mid(sign + 1).c_str(), nullptr, 10) : 0;
    StringC id;
    do {
        StringC end;
        end.Format("#%03u", static_cast<unsigned>(++number));
        // The name gives way, never the number: it is cut to 12 characters, or to fewer where the
        // longest id leaves less room. Three digits are the least, so after "#999" comes "#1000"
        // and takes one character more.
        id = base.Left(std::min(longestBase, longest - end.GetLength())) + end;
    } while (!ODM::DbAbstractPointC::Find(job, id).IsNull());
    return id;
}

void EvaluateResult(const ModelT& model, DataT& data)
{
    const PWZ::Resection& resection = *model.GetResection();
    const PWZ::ResectionResults& results = *resection.Results();
    data.m_iResult = DataT::RI_Unknown;
    // Two solutions end the judgement at once, so neither an error nor a missed tolerance is
    // reported on top of them.
    if (results.HasSecondSolution()) {
        API::Log(LOG, 4, " Found two solutions");
        data.m_iResult = DataT::RI_TwoSolutions;
        return;
    }
    if (resection.GetComputeOrientation() || resection.GetComputePosition()) {
        data.m_iResult = TranslateCalculationError(results.GetPositionError());
    }
    // The height is judged after the position and replaces its verdict. The test for zero matters:
    // translating a height without error would overwrite a position error with RI_Unknown, and the
    // station could still pass.
    if (resection.GetComputeHeight() && results.GetHeightError() != 0) {
        data.m_iResult = TranslateCalculationError(results.GetHeightError());
    }
    if (data.m_iResult == DataT::RI_Unknown) {
        CheckQuality(model, data);
    }
    // An implausible scale counts as missed accuracy but sets no flag in m_uChecks, so the result
    // can be RI_AccuracyNotAchieved with no check marked.
    if (data.m_iResult == DataT::RI_Unknown && results.IsScaleComputed() && !results.IsScalePlausible()) {
        API::Log(LOG, 4, " Scale not plausible.");
        data.m_iResult = DataT::RI_AccuracyNotAchieved;
    }
    if (data.m_iResult == DataT::RI_Unknown) {
        data.m_iResult = DataT::RI_Done;
    }
}

void CheckQuality(const ModelT& model, DataT& data)
{
    const PWZ::Resection& resection = *model.GetResection();
    const PWZ::ResectionResults& results = *resection.Results();
    // Each quantity is paired with the outliers that belong to it: distances with the position,
    // directions with the orientation. The rows are filled for all three, and the loop passes over
    // those that the set did not ask to compute.
    const CheckT checks[] = {
        {DataT::RC_Position, "Position", resection.GetComputePosition(),
         results.IsPositionWithinTolerance(model.GetPositionTolerance()), results.HasDistanceOutlier()},
        {DataT::RC_Orientation, "Orientation", resection.GetComputeOrientation(),
         results.IsOrientationWithinTolerance(model.GetOrientationTolerance()), results.HasDirectionOutlier()},
        {DataT::RC_Height, "Height", resection.GetComputeHeight(),
         results.IsHeightWithinTolerance(model.GetHeightTolerance()), results.HasHeightOutlier()},
    };
    for (const CheckT& check : checks) {
        if (!check.m_bComputed) {
            continue;
        }
        // Outliers are looked at only where the tolerance is met. Flags add up over the rows: with
        // position and height both out of tolerance, m_iResult holds one value but m_uChecks names
        // both.
        if (!check.m_bWithinTolerance) {
            API::Log(LOG, 4, " %s accuracy not archieved", check.m_szName);
            data.m_iResult = DataT::RI_AccuracyNotAchieved;
            data.m_uChecks |= check.m_uFlag;
        } else if (check.m_bHasOutlier) {
            API::Log(LOG, 4, " %s bad residual.", check.m_szName);
            data.m_iResult = DataT::RI_HasBadResiduals;
        }
    }
}

void TakeStation(const ModelT& model, DataT& data)
{
    constexpr double none = -1.0;
    data.m_dOrientation = GetItem(model, ModelT::MI_NewOrientation, 0.0);
    data.m_dEasting = GetItem(model, ModelT::MI_Easting, none);
    data.m_dNorthing = GetItem(model, ModelT::MI_Northing, none);
    data.m_dHeight = GetItem(model, ModelT::MI_Height, none);
    data.m_dOrientationDeviation = GetItem(model, ModelT::MI_NewOrientationSigma, none);
    data.m_dEastingDeviation = GetItem(model, ModelT::MI_EastingSigma, none);
    data.m_dNorthingDeviation = GetItem(model, ModelT::MI_NorthingSigma, none);
    data.m_dHeightDeviation = GetItem(model, ModelT::MI_HeightSigma, none);
    // A scale of 0.0 means that none was computed; it is not a factor to apply.
    data.m_dScale = model.GetResection()->Results()->IsScaleComputed() ? model.GetNewScale() : 0.0;
}

std::vector<ResectionTargetData> GetTargetResults(const PWZ::Resection& resection)
{
    std::vector<ResectionTargetData> targets;
    for (const auto& target : resection.Targets()->GetAll()) {
        const PWZ::TargetResidualsT fit = resection.Results()->GetResiduals(*target);
        ResectionTargetData data;
        data.m_strName = target->GetPointId().ToUtf8();
        // This has to come before the residuals, because it assigns the flags while the lambda
        // below adds to them. A prism with a distance outlier and no height residual ends up with
        // TF_Outlier and TF_NoHeight together.
        if (fit.m_direction.outlier != 0 || fit.m_distance.outlier != 0) {
            data.m_uFlags = ResectionTargetData::TF_Outlier;
        }
        // NaN marks a residual that does not exist. The field then keeps its initial value and the
        // flag tells the reader to ignore it, so no NaN reaches the message.
        const auto take = [&data](double& field, double residual, unsigned missing) {
            if (GMP::IsNAN(residual)) {
                data.m_uFlags |= missing;
            } else {
                field = residual;
            }
        };
        take(data.m_dDirection, fit.m_direction.value, ResectionTargetData::TF_NoDirection);
        take(data.m_dDistance, fit.m_distance.value, ResectionTargetData::TF_NoDistance);
        take(data.m_dEast, fit.m_dEasting, ResectionTargetData::TF_NoEast);
        take(data.m_dNorth, fit.m_dNorthing, ResectionTargetData::TF_NoNorth);
        take(data.m_dHeight, fit.m_height.value, ResectionTargetData::TF_NoHeight);
        targets.push_back(data);
    }
    return targets;
}

}  // namespace FWT
