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

namespace WP {

namespace {

using C = RoadConfigModelC;

/// Undefined when the user has cleared it.
double ReadLimit(const C& settings, int item)
{
    double limit = GMP::UNDEFINED;
    settings.GetItemVal(item, limit);
    return limit;
}

StringC Describe(int token, double limit, const RCL::DoubleC& deviation)
{
    StringC text;
    VERIFY(text.LoadTxt(TEXTS, token));
    const auto format = [](double value, int decimals) {
        return GUI::FormatValue(value, GUI::IC_Distance, 1, 0, decimals);
    };
    // Limits are centimetres, whatever the user reads distances with. Just beyond the limit both read the same.
    int decimals = std::max(GUI::ConfigC::Instance()->GetDecimalPlacesDistance(), 3);
    decimals += format(limit, decimals) == format(deviation.GetDbl(), decimals) ? 1 : 0;
    return text + " " + format(limit, decimals) + ": " + format(deviation.GetDbl(), decimals) + ".";
}

/// Limits count on the ground, deviations on the grid. Whatever is undefined is within.
void CheckDistance(const C& settings, int item, const RCL::DoubleC& deviation, int token, StringC& text)
{
    const double limit = ReadLimit(settings, item);
    if (deviation.Abs() > GroundDistToGrid(limit).Abs()) {
        text = Describe(token, limit, GridDistToGround(deviation));
    }
}

void CheckHeight(const C& settings, const RCL::DoubleC& deviation, StringC& text)
{
    const double up = ReadLimit(settings, C::MI_dHeightLimitUp);
    const double down = ReadLimit(settings, C::MI_dHeightLimitDown);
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
    bool checks = false;
    VERIFY(settings->GetItemVal(C::MI_bQualityCheck, checks));
    if (!checks) {
        return true;
    }
    short type = 0;
    VERIFY(settings->GetItemVal(C::MI_nQualityCheckType, type));
    const RCL::DoubleC height = -GetDouble(MVI_BulVt);
    const auto checkChainageAndOffset = [&] {
        CheckDistance(*settings, C::MI_dChainageLimit, GetDouble(MVI_DelSta), P_WP_CHK_CHAIN_TOL_TOK, text1);
        CheckDistance(*settings, C::MI_dOffsetLimit, GetDouble(MVI_DelHosPntStk), P_WP_CHK_OFFSET_TOL_TOK, text2);
    };
    const auto checkPosition = [&] {
        CheckDistance(*settings, C::MI_dPositionLimit, GetDouble(MVI_ActDstPntDefPnt), P_WP_CHK_POSITION_LIMIT_TOK,
                      text1);
    };
    switch (type) {
        case QUAL_ChOffHt:
            checkChainageAndOffset();
            CheckHeight(*settings, height, text3);
            return true;
        case QUAL_ChOff:
            checkChainageAndOffset();
            return true;
        case QUAL_PosHt:
            checkPosition();
            CheckHeight(*settings, height, text2);
            return true;
        case QUAL_Pos:
            checkPosition();
            return true;
        case QUAL_Ht:
            CheckHeight(*settings, height, text1);
            return true;
        case QUAL_Other:
            return false;
        default:
            VERIFY(!"a kind of quality check");
            return false;
    }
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
