/*
 * Turns the type of an alignment element into its display name by searching a fixed table of types
 * and text tokens. The caller's string receives the loaded text.
 */
#include "WP_SegmentNames.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "RCL_ExtStatus.h"
#include "WP_Tokens.h"

namespace WP {

void GetSegmentTypeStr(int elementType, StringC& text)
{
    struct NameT {
        int m_iType;
        int m_iToken;
    };
    // The search takes the first match, so a type belongs here once, while several types may share
    // a token, as ET_None and ET_Gap do. The order of the rows does not matter otherwise, and a
    // new element type needs a row of its own to get a name.
    static constexpr NameT names[] = {
        {RCL::ET_None, HT_NoneShort},
        {RCL::ET_Gap, HT_NoneShort},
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
    // A type without a row does not fall back to the ET_Unknown text; it is loaded as NO_TOKEN.
    VERIFY(text.LoadTxt(TEXTS, name == std::end(names) ? NO_TOKEN : name->m_iToken));
}

}  // namespace WP
