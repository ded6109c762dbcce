/*
 * Collects small helpers for the road application: time of day, segment names, slope signs,
 * message boxes and questions about the active state. Most of them keep no state and look up the
 * active configuration or model through the singletons at each call. The message box functions all
 * pass through one template, which formats the text and shows the box.
 */
#include "WP_GeneralRoutines.h"

#include "API_Assert.h"
#include "CPI_Archive.h"
#include "GMAT_DateTime.h"
#include "GUI_Format.h"
#include "ODM_DbDatabase.h"
#include "RCL_ExtStatus.h"
#include "WP_ConfigContainer.h"
#include "WP_InfoPageConfig.h"
#include "WP_ModelManager.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadModel.h"
#include "WP_SetoutItem.h"
#include "WP_Tokens.h"

#include <cmath>
#include <numbers>

namespace WP {

double GetLocalTimeInSeconds()
{
    constexpr double hundredthsOfDay = 8640000.0;
    const double now = GMAT::Now();
    // The fraction of the day is rounded to hundredths of a second: 0.5 gives 4320000 and so
    // 43200.0. Just before midnight rounding can reach 8640000, which fmod turns back to 0, so the
    // result stays below 86400.
    return std::fmod(std::round((now - std::floor(now)) * hundredthsOfDay), hundredthsOfDay) / 100.0;
}

double DelayedForXSeconds(double now, double start)
{
    constexpr double day = 86400.0;
    // A start later than now means midnight has passed: start 86390 and now 5 give 15 seconds.
    // This works for delays shorter than a day, as whole days can't be seen from the times.
    return now < start ? now - start + day : now - start;
}

void GetSegmentTypeStr(int elementType, StringC& text)
{
    struct NameT {
        int m_iType;
        int m_iToken;
    };
    constexpr int hostNone = 5325;
    static constexpr NameT names[] = {
        {RCL::ET_None, hostNone},
        {RCL::ET_Gap, hostNone},
        {RCL::ET_Straight, V_WP_CTL_ELE_TYP_STRAIGHT_TOK},
        {RCL::ET_Circle, V_WP_CTL_ELE_TYP_CIRCLE_TOK},
        {RCL::ET_ClothoidIn, V_WP_CTL_ELE_TYP_CLOTHOID_IN_TOK},
        {RCL::ET_ClothoidOut, V_WP_CTL_ELE_TYP_CLOTHOID_OUT_TOK},
        {RCL::ET_PartClothoidIn, V_WP_CTL_ELE_TYP_PART_CLOTH_IN_TOK},
        {RCL::ET_PartClothoidOut, V_WP_CTL_ELE_TYP_PART_CLOTH_OUT_TOK},
        {RCL::ET_CubicIn, V_WP_CTL_ELE_TYP_CUBIC_IN_TOK},
        {RCL::ET_CubicOut, V_WP_CTL_ELE_TYP_CUBIC_OUT_TOK},
        {RCL::ET_PartCubicIn, V_WP_CTL_ELE_TYP_PART_CUBIC_IN_TOK},
        {RCL::ET_PartCubicOut, V_WP_CTL_ELE_TYP_PART_CUBIC_OUT_TOK},
        {RCL::ET_Multipoint, V_WP_CTL_ELE_TYP_MULTIPOINT_TOK},
        {RCL::ET_Parabola, V_WP_CTL_ELE_TYP_PARABOLA2_TOK},
        {RCL::ET_BlossIn, V_WP_CTL_ELE_TYP_BLOSS_IN_TOK},
        {RCL::ET_BlossOut, V_WP_CTL_ELE_TYP_BLOSS_OUT_TOK},
        {RCL::ET_PartBlossIn, V_WP_CTL_ELE_TYP_PART_BLOSS_IN_TOK},
        {RCL::ET_PartBlossOut, V_WP_CTL_ELE_TYP_PART_BLOSS_OUT_TOK},
        {RCL::ET_Unknown, V_WP_UNKNOWN_TOK},
    };
    const auto name = std::ranges::find(names, elementType, &NameT::m_iType);
    // A type that isn't in the table loads NO_TOKEN, whereas ET_Unknown is listed and has a text
    // of its own.
    VERIFY(text.LoadTxt(TEXTS, name == std::end(names) ? NO_TOKEN : name->m_iToken));
}

// Converts a mathematical slope to the sign convention in the active settings. The mathematical
// convention returns it unchanged and needs no reference. Without settings, or for a relative
// convention without a valid reference, the result is a default DoubleC.
RCL::DoubleC GetSignedSlope(const RCL::DoubleC& slope, const RCL::DoubleC& reference, bool angle)
{
    const RoadConfigModelC* settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (settings == nullptr) {
        return {};
    }
    short signs = SLOPESI_Math;
    VERIFY(settings->GetItemVal(RoadConfigModelC::MI_nSlopeSignsType, signs));
    if (signs == SLOPESI_Math) {
        return slope;
    }
    if (!reference.IsValid() || (signs != SLOPESI_Rel && signs != SLOPESI_RelFrom)) {
        return {};
    }
    const bool keeps = signs == SLOPESI_Rel ? reference < 0.0 : reference > 0.0;
    // With SLOPESI_Rel a slope of 0.05 stays 0.05 for a reference of -0.02 and becomes -0.05 for
    // 0.02; SLOPESI_RelFrom does the reverse. A reference of exactly 0 fails both comparisons, so
    // the slope is turned in either mode. An angle is mirrored as pi minus the angle, so 1.0
    // becomes about 2.14.
    return keeps ? slope : angle ? RCL::DoubleC(std::numbers::pi) - slope : -slope;
}

namespace {

// The text of the token serves as the format string, so the number, order and types of the inserts
// must suit its placeholders.
template <class... InsertsT>
FncKeys Ask(unsigned number, int token, int answers, int type, const InsertsT&... inserts)
{
    StringC text;
    text.Format(StringC(TEXTS, token), inserts...);
    return GUI::ShowMessageBox(type, number, text, answers);
}

}  // namespace

FncKeys GenericMessageBox(unsigned number, int token, GUI::MessageDialogC::MessageBoxResultT answers,
                          GUI::MessageDialogC::MessageTypeT type)
{
    return Ask(number, token, answers, type);
}

FncKeys GenericMessageBox2Args(unsigned number, int token, const StringC& first, const StringC& second,
                               GUI::MessageDialogC::MessageBoxResultT answers, GUI::MessageDialogC::MessageTypeT type)
{
    return Ask(number, token, answers, type, first, second);
}

FncKeys GenericMessageBox3Args(unsigned number, int token, const StringC& first, const StringC& second,
                               const StringC& third, GUI::MessageDialogC::MessageBoxResultT answers,
                               GUI::MessageDialogC::MessageTypeT type)
{
    return Ask(number, token, answers, type, first, second, third);
}

FncKeys ShowRangeMessage(unsigned number, int token, double first, double second,
                         GUI::MessageDialogC::MessageBoxResultT answers, GUI::MessageDialogC::MessageTypeT type)
{
    return Ask(number, token, answers, type, GUI::FormatValue(first), GUI::FormatValue(second));
}

bool IsConfigArchiveVersionValid(const CPI::ArchiveC& archive)
{
    unsigned version = 0;
    // Only the exact version is accepted, so older and newer archives are both refused. The number
    // is compared only if it could be read.
    return archive.GetVersionNumber(&version) && version == InfoPageConfigC::ARCHIVE_VERSION;
}

bool IsSetoutType7Or8Active()
{
    // Staking and checking variants both count, for the individual stringline as well as the
    // individual slope.
    switch (ConfigContainerC::Instance()->GetActiveSetoutType()) {
        case SO_StakeIndividualStringline:
        case SO_StakeIndividualSlope:
        case SO_CheckIndividualStringline:
        case SO_CheckIndividualSlope:
            return true;
        default:
            return false;
    }
}

bool IsContinuousMeasureModeActive()
{
    // The cast gives null both when no model is registered and when it is of another class, and
    // either case counts as not continuous.
    const auto* model = dynamic_cast<const RoadModelC*>(ModelManagerC::Instance()->GetModel(MODEL_Road));
    return model != nullptr && model->IsContinuousMeasureMode();
}

bool GetJobFilePath(StringC& path, const ODM::DbDatabaseC* job)
{
    // Cleared first, so that a caller who ignores the false result doesn't go on with an old path.
    path = StringC();
    if (!VERIFY(job != nullptr)) {
        return false;
    }
    // The result ends in a slash, so a file name can be appended directly. Nothing is put between
    // folder and job name.
    path = job->GetFolder() + job->GetJobName() + "/";
    return true;
}

}  // namespace WP
