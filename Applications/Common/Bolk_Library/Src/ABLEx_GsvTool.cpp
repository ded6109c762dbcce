/*
 * Fills the context menu of a map view from a fixed table of command groups. AddStandardItems
 * takes a bit mask, walks the table in order and adds heading, entries and separator of each group
 * that shares a bit with the mask. Entries get their command object from the registry through
 * AddContextMenuItem, while headings and separators go in without a command through AddPlainItem.
 * The order of the table is therefore the order in which the view receives the items.
 */
#include "ABLEx_GsvTool.h"

#include "ABL_CommandRegistry.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GSV_ContextMenuCommand.h"
#include "GSV_GeospatialViewCtrl.h"

#include <memory>
#include <set>
#include <vector>

namespace ABLEx {
namespace {

struct EntryT {
    int m_iCommand;
    int m_iText;
};

// A group is used when the mask shares at least one bit with m_uBits, so a row with two bits
// serves either. The row 0x00C has no entries: it puts one separator after group 0x004, 0x008 or
// both.
struct GroupT {
    unsigned m_uBits;
    EntryT m_heading;  ///< of a submenu that holds the entries; command 0 for none
    std::vector<EntryT> m_entries;
    bool m_bSeparator;
};

const std::vector<GroupT>& GetGroups()
{
    static const std::vector<GroupT> groups = {
        {0x001,
         {},
         {{4101, CM_IMPORT_IFC_POI_TOK},
          {4100, CM_IMPORT_IFC_GEOMETRY_TOK},
          {4102, CM_HIDE_IFC_OBJECTS_TOK},
          {4103, CM_HIDE_THE_REST_IFC_OBJECTS_TOK},
          {1006, CM_SHOW_ALL_HIDDEN_TOK},
          {4104, CM_OPEN_IFC_TREE_VIEW_TOK}},
         true},
        {0x002,
         {},
         {{1004, CM_IMPORT_CAD_ENTITY_TOK},
          {1005, CM_HIDE_LAYERS_TOK},
          {1006, CM_SHOW_ALL_HIDDEN_TOK},
          {1007, CM_CAD_INFO_TOK},
          {1008, CM_MANAGE_LAYERS_TOK}},
         true},
        {0x004, {}, {{1009, CM_CREATE_POINT_HERE_TOK}}, false},
        {0x008, {}, {{1010, CM_TURN_TO_HERE_TOK}, {1012, CM_TURN_TO_POINT_TOK}}, false},
        {0x00C, {}, {}, true},
        {0x010, {}, {{1014, HT_StakePoint}, {1015, HT_StakeLine}}, true},
        {0x020, {}, {{1019, CM_EDIT_POINT_TOK}, {1020, CM_DELETE_POINT_TOK}}, false},
        {0x040, {}, {{1045, HT_EditLine}, {1046, HT_DeleteLine}}, false},
        {0x060, {}, {{1061, CM_DELETE_OBJECTS_TOK}}, true},
        {0x080,
         {},
         {{1023, HT_NewLine},
          {1027, HT_NewArea},
          {1024, HT_LineFromPoints},
          {1069, HT_CloseLine},
          {1070, HT_TurnLineRound}},
         true},
        {0x100,
         {1039, HT_LinesAndAreas},
         {{1040, HT_BeginLine}, {1041, HT_EndLine}, {1042, HT_BeginArea}, {1043, HT_EndArea}},
         true},
        {0x200,
         {1062, HT_Surfaces},
         {{1063, HT_NewSurface},
          {1064, HT_AddPoints},
          {1065, HT_RemovePoints},
          {1066, HT_Border},
          {1067, HT_Volume},
          {1068, HT_DeleteSurface}},
         true},
        {0x400,
         {4050, HT_Compute},
         {{1013, HT_DistanceBetweenPoints},
          {4051, HT_PointOnLine},
          {4052, HT_PointOnArc},
          {4053, HT_Intersection},
          {1025, HT_AreaOfPoints},
          {4056, HT_Intersection},
          {4055, HT_Intersection},
          {4054, HT_CircleCentre},
          {4057, HT_OffsetPoint},
          {4058, HT_MiddlePoint},
          {4059, HT_TraversePoint},
          {4060, HT_DivideLine},
          {4061, HT_ShiftPoints},
          {4062, HT_TurnPoints},
          {4063, HT_AlignPoints},
          {4064, HT_AngleBetweenPoints}},
         true},
        {0x800, {}, {{1071, HT_ObjectInformation}}, true},
        {0x800,
         {},
         {{1021, CM_CLEAR_SELECTED_OBJECT_TOK}, {1022, CM_CLEAR_SELECTED_OBJECTS_TOK}, {1072, HT_SelectAll}},
         false},
    };
    return groups;
}

}  // namespace

GsvTool::GsvTool(GSV::GeospatialViewCtrlC* gsv) : m_pGsvCtrl(gsv)
{
    VERIFY(gsv != 0);
}

// The unique_ptr keeps the command until the view has accepted it, and only then is ownership
// given up. A refused command is destroyed here, and one that the registry could not create never
// reaches the view.
void GsvTool::AddContextMenuItem(GSV::GeospatialViewCtrlC* gsv, int commandId, const StringC& text, int parentId)
{
    std::unique_ptr<GSV::ContextMenuCommandI> command(ABL::CommandRegistryC::Instance()->CreateMapCommand(commandId));
    if (VERIFY(command != nullptr) && VERIFY(gsv->AddContextMenuItem(command.get(), text, commandId, parentId))) {
        command.release();
    }
}

void GsvTool::AddItem(int commandId, const StringC& text, int parentId)
{
    AddContextMenuItem(m_pGsvCtrl, commandId, text, parentId);
}

bool GsvTool::AddPlainItem(GSV::ContextMenuCommandI* command, const StringC& text, int id, int parentId)
{
    return m_pGsvCtrl->AddContextMenuItem(command, text, id, parentId);
}

void GsvTool::AddSeparator()
{
    AddPlainItem(nullptr, StringC(), -1);
}

void GsvTool::AddStandardItems(const unsigned& groups)
{
    std::set<int> added;  // "Show hidden again" is in two groups
    for (const GroupT& group : GetGroups()) {
        if ((groups & group.m_uBits) == 0) {
            continue;
        }
        const int heading = group.m_heading.m_iCommand;
        if (heading != 0) {
            // The heading goes in first, with its command number as id, because the entries below
            // name that id as their parent: 1040 to 1043 hang under 1039.
            AddPlainItem(nullptr, StringC(0, group.m_heading.m_iText), heading);
        }
        for (const EntryT& entry : group.m_entries) {
            // The insertion reports false for a command that an earlier group already added. With
            // groups 0x003, command 1006 comes in with 0x001 and is skipped in 0x002, whose other
            // entries still follow.
            if (added.insert(entry.m_iCommand).second) {
                AddItem(entry.m_iCommand, StringC(0, entry.m_iText), heading != 0 ? heading : -1);
            }
        }
        if (group.m_bSeparator) {
            AddSeparator();
        }
    }
}

}  // namespace ABLEx
