/*
 * Finds the icon of a tools menu entry from its command number. Both getters of MenuItemT go
 * through FindIcon and differ only in the suffix they add to the file name.
 */
#include "WP_MenuItem.h"

#include "GUI_Resource.h"
#include "ODM_DbApplication.h"
#include "WP_Config.h"

namespace WP {

namespace {

struct IconT {
    int m_iCommandId;
    int m_iApplicationId;
    const char* m_pStem;
};
constexpr int ROAD = ODM::DbApplicationC::AT_Wendpath;
constexpr int TUNNEL = ODM::DbApplicationC::AT_Tunneling;
constexpr int RAIL = RAIL_APPLICATION;
// The application decides whose resources hold the picture, so one stem may appear twice, as
// ApplyCurrentChainage does for 5008 and 5081. The search runs through the whole table and takes
// the first match, so numbers must be unique, but their order is free.
constexpr IconT s_icons[] = {
    {5001, ROAD, "UseHeightFromDTM"},
    {5002, ROAD, "ManualSlope"},
    {5003, ROAD, "GetCurrentSlope"},
    {5004, ROAD, "ResetSlopeToDesign"},
    {5005, ROAD, "PlaceSurfaceReferencePeg"},
    {5006, ROAD, "PlaceReferencePeg"},
    {5007, ROAD, "StakeIndividualPoint"},
    {5008, ROAD, "ApplyCurrentChainage"},
    {5009, ROAD, "ReinitializeSearch"},
    {5010, ROAD, "ShiftReferenceLine"},
    {5011, ROAD, "AdditionalLayerInformation"},
    {5012, ROAD, "BoxBaseDefinition"},
    {5013, ROAD, "GetCurrentAngleToPoint"},
    {5014, ROAD, "StakeIntersectionPoint"},
    {5015, ROAD, "COGORoadAlignmentInfo"},
    {5016, ROAD, "PositionOnly"},
    {5017, ROAD, "ResetBacksightPoint"},
    {5080, TUNNEL, "CheckJumboPosition"},
    {5081, TUNNEL, "ApplyCurrentChainage"},
    {5082, TUNNEL, "ProfileViewer"},
    {5083, TUNNEL, "StakeFaceAuto"},
    {5084, TUNNEL, "ExportDXFProfiles"},
    {5085, TUNNEL, "ProfileGenerator"},
    {5090, RAIL, "2ndPointToCant"},
    {5091, ROAD, "CogoRail"},
    {5092, RAIL, "Survey"},
    {5093, RAIL, "VersineCalculator"},
    {5094, RAIL, "ChordSetup"},
};

StringC FindIcon(int command, const char* suffix)
{
    const auto icon = std::ranges::find(s_icons, command, &IconT::m_iCommandId);
    if (icon == std::end(s_icons)) {
        // A command without an entry gets this text instead of a resource address.
        return "tbd";
    }
    // Command 5002 with the suffix Focus gives ToolsMenu/ManualSlopeFocus_$SCALEFACTOR$.png; the
    // placeholder is passed on as it stands.
    const std::string name = std::string("ToolsMenu/") + icon->m_pStem + suffix + "_$SCALEFACTOR$.png";
    return GUI::GetAppResourceUrl(icon->m_iApplicationId, name.c_str());
}

}  // namespace

StringC MenuItemT::GetIcon() const
{
    return FindIcon(m_iCommandId, "");
}

StringC MenuItemT::GetIconFocus() const
{
    return FindIcon(m_iCommandId, "Focus");
}

}  // namespace WP
