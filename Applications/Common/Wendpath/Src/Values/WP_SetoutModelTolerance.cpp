#include "API_Assert.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Config.h"
#include "GUI_Format.h"
#include "GUI_MessageDialog.h"
#include "WP_ConfigContainer.h"
#include "WP_Messages.h"
#include "WP_RoadConfigModel.h"
#include "WP_ScaleFactor.h"
#include "WP_SetoutModel.h"
#include "WP_Tokens.h"

#include <algorithm>
#include <cmath>

namespace WP {

namespace {

using C = RoadConfigModelC;

StringC Describe(int token, double limit, const RCL::DoubleC& deviation)
{
    StringC text;
    VERIFY(text.LoadTxt(TEXTS, token));
    // Limits are centimetres, whatever the user reads distances with. Where both limits of the height lie on one side
    // of the design, what is beyond may be the smaller number.
    const int usual = std::max(GUI::ConfigC::Instance()->GetDecimalPlacesDistance(), 3);
    const auto [smaller, larger] = std::minmax({std::abs(limit), deviation.Abs().GetDbl()});
    const int decimals = GUI::GetDecimalsBeyond(larger, smaller, GUI::IC_Distance, usual);
    const auto format = [decimals](double value) { return GUI::FormatValue(value, GUI::IC_Distance, 1, 0, decimals); };
    return text + " " + format(limit) + ": " + format(deviation.GetDbl()) + ".";
}

/// Limits count on the ground, deviations on the grid. Whatever is undefined is within.
void CheckDistance(const C& settings, int item, const RCL::DoubleC& deviation, int token, StringC& text)
{
    const double limit = settings.GetLimit(item);
    if (deviation.Abs() > GroundDistToGrid(limit).Abs()) {
        text = Describe(token, limit, GridDistToGround(deviation));
    }
}

void CheckHeight(const C& settings, const RCL::DoubleC& deviation, StringC& text)
{
    const double up = settings.GetLimit(C::MI_dHeightLimitUp);
    const double down = settings.GetLimit(C::MI_dHeightLimitDown);
    if (deviation > up) {
        text = Describe(P_WP_CHK_HEIGHT_PLUS_TOL_TOK, up, deviation);
    } else if (deviation < down) {
        text = Describe(P_WP_CHK_HEIGHT_MINUS_TOL_TOK, down, deviation);
    }
}

}  // namespace

bool SetoutModelC::CheckTolerance(StringC& text1, StringC& text2, StringC& text3) const
{
    const C* settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (!VERIFY(settings != nullptr)) {
        return false;
    }
    const bool byChainage = settings->IsLimitInUse(C::MI_dChainageLimit);
    const bool byPosition = settings->IsLimitInUse(C::MI_dPositionLimit);
    CheckDistance(*settings, C::MI_dChainageLimit, GetDouble(MVI_DelSta), P_WP_CHK_CHAIN_TOL_TOK, text1);
    CheckDistance(*settings, C::MI_dOffsetLimit, GetDouble(MVI_DelHosPntStk), P_WP_CHK_OFFSET_TOL_TOK, text2);
    // Without a point to stake the way to the line is all there is.
    const RCL::DoubleC toPoint = GetDouble(MVI_ActDstPntDefPnt);
    CheckDistance(*settings, C::MI_dPositionLimit, toPoint.IsValid() ? toPoint : GetDouble(MVI_DelHosPntStk).Abs(),
                  P_WP_CHK_POSITION_LIMIT_TOK, text1);
    CheckHeight(*settings, -GetDouble(MVI_BulVt), byChainage ? text3 : byPosition ? text2 : text1);

    bool checks = false;
    short type = 0;
    VERIFY(settings->GetItemVal(C::MI_bQualityCheck, checks));
    VERIFY(settings->GetItemVal(C::MI_nQualityCheckType, type));
    return !checks || type != QUAL_Other;
}

double SetoutModelC::GetLimit(int item) const
{
    const C* settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (!VERIFY(settings != nullptr)) {
        return GMP::UNDEFINED;
    }
    if (!GetPt3D(MVI_CatPnt).IsEmpty()) {
        return GMP::UNDEFINED;  // a peg stands beside the catch point on purpose
    }
    // Along the line the parts of the way are chainage and offset. In any direction none is longer than the way itself.
    const auto getLimitOfPart = [&](int limit) {
        const bool isAlongLine = settings->GetOrientation() == ORIENTATE_Alignment && !IsOffsetSkew();
        return settings->GetLimit(isAlongLine && settings->IsLimitInUse(limit) ? limit : C::MI_dPositionLimit);
    };
    switch (item) {
        case MVI_DelSta:
            return settings->GetLimit(C::MI_dChainageLimit);
        case MVI_DelHosPntStk: {
            const bool isWholeWay = !GetDouble(MVI_ActDstPntDefPnt).IsValid();
            return settings->GetLimit(isWholeWay && settings->IsLimitInUse(C::MI_dPositionLimit) ? C::MI_dPositionLimit
                                                                                                 : C::MI_dOffsetLimit);
        }
        case MVI_StkOutGoInOut:
            return getLimitOfPart(C::MI_dChainageLimit);
        case MVI_StkOutGoLftRgt:
            return getLimitOfPart(C::MI_dOffsetLimit);
        case MVI_StkOutGoDist:
        case MVI_ActDstPntDefPnt:
            return settings->GetLimit(C::MI_dPositionLimit);
        case MVI_DelVosPntStk: {
            // Both limits may lie on the same side of the design.
            const RCL::DoubleC height = -GetDouble(item);
            const double up = settings->GetLimit(C::MI_dHeightLimitUp);
            const double down = settings->GetLimit(C::MI_dHeightLimitDown);
            return height > up ? up : height < down ? -down : GMP::UNDEFINED;
        }
        case MVI_StlActHosPntRef:
            return GetLimitFromDesign(item, MVI_DelHosPntStk);
        case MVI_StlActVosPntRef:
        case MVI_ActVosPntLay:
            return GetLimitFromDesign(item, MVI_DelVosPntStk);
        default:
            return GMP::UNDEFINED;
    }
}

/// Where the user has typed an offset or a height of his own, that is checked and not the design.
double SetoutModelC::GetLimitFromDesign(int item, int checkedItem) const
{
    constexpr double rounding = 1e-6;
    const bool isChecked = (GetDouble(item) + GetDouble(checkedItem)).Abs() < rounding;
    return isChecked ? GetLimit(checkedItem) : GMP::UNDEFINED;
}

bool SetoutModelC::IsOutOfTolerance() const
{
    StringC texts[3];
    VERIFY(CheckTolerance(texts[0], texts[1], texts[2]));
    if (std::ranges::all_of(texts, &StringC::IsEmpty)) {
        return false;
    }
    using MessageT = GUI::MessageDialogC;
    constexpr auto answers = static_cast<MessageT::MessageBoxResultT>(MessageT::MBR_Ok | MessageT::MBR_Refuse);
    return GenericMessageBox3Args(6617, M_WP_WARNING_6617_TOK, texts[0], texts[1], texts[2], answers,
                                  MessageT::MT_Warning) == MessageT::MBR_Refuse;
}

}  // namespace WP
