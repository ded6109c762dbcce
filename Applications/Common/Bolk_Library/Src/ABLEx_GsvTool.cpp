#include "ABLEx_GsvTool.h"

#include "ABL_CommandRegistry.h"
#include "API_Assert.h"
#include "GSV_ContextMenuCommand.h"
#include "GSV_GeospatialViewCtrl.h"

#include <memory>
#include <vector>

namespace ABLEx {
namespace {

struct EntryT {
    int m_iCommand;
    int m_iText;
};

struct GroupT {
    unsigned m_uBits;
    EntryT m_heading;  ///< of a submenu that holds the entries; command 0 for none
    std::vector<EntryT> m_entries;
    bool m_bSeparator;
};

const std::vector<GroupT>& GetGroups()
{
    static const std::vector<GroupT> groups = {
        {0x001, {}, {{4101, 10388}, {4100, 10387}, {4102, 10389}, {4103, 10420}, {4104, 10390}}, true},
        {0x002, {}, {{1004, 7864}, {1005, 10002}, {1006, 10003}, {1007, 7865}, {1008, 9800}}, true},
        {0x004, {}, {{1009, 8178}}, false},
        {0x008, {}, {{1010, 8179}, {1012, 8180}}, false},
        {0x00C, {}, {}, true},
        {0x010, {}, {{1014, 8182}, {1015, 8183}}, true},
        {0x020, {}, {{1019, 8184}, {1020, 8185}}, false},
        {0x040, {}, {{1045, 8196}, {1046, 8197}}, false},
        {0x060, {}, {{1061, 8203}}, true},
        {0x080, {}, {{1023, 8187}, {1027, 8189}, {1024, 9793}, {1069, 10513}, {1070, 10514}}, true},
        {0x100, {1039, 8191}, {{1040, 8192}, {1041, 8193}, {1042, 8194}, {1043, 8195}}, true},
        {0x200,
         {1062, 8502},
         {{1063, 8503}, {1064, 8504}, {1065, 8505}, {1066, 8506}, {1067, 8507}, {1068, 8508}},
         true},
        {0x400,
         {4050, 10314},
         {{1013, 8181},
          {4051, 10315},
          {4052, 10316},
          {4053, 10317},
          {1025, 8188},
          {4056, 10317},
          {4055, 10317},
          {4054, 10354},
          {4057, 4057},
          {4058, 10397},
          {4059, 10398},
          {4060, 10399},
          {4061, 10458},
          {4062, 10459},
          {4063, 10503},
          {4064, 10548}},
         true},
        {0x800, {}, {{1071, 10555}}, true},
        {0x800, {}, {{1021, 8190}, {1022, 8186}, {1072, 10563}}, false},
    };
    return groups;
}

}  // namespace

GsvTool::GsvTool(GSV::GeospatialViewCtrlC* gsv) : m_pGsvCtrl(gsv) { VERIFY(gsv != 0); }

void GsvTool::AddContextMenuItem(GSV::GeospatialViewCtrlC* gsv, int commandId, const StringC& text, int parentId)
{
    std::unique_ptr<GSV::ContextMenuCommandI> pUtl(ABL::CommandRegistryC::Instance()->CreateMapCommand(commandId));
    if (pUtl == nullptr) {
        VERIFY(!"pUtl != NULL");
    } else if (gsv->AddContextMenuItem(pUtl.get(), text, commandId, parentId)) {
        pUtl.release();
    } else {
        VERIFY(!"AddContextMenuItem");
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

void GsvTool::AddSeparator() { AddPlainItem(nullptr, StringC(), -1); }

void GsvTool::AddStandardItems(const unsigned& groups)
{
    for (const GroupT& group : GetGroups()) {
        if ((groups & group.m_uBits) == 0) {
            continue;
        }
        const int heading = group.m_heading.m_iCommand;
        if (heading != 0) {
            AddPlainItem(nullptr, StringC(0, group.m_heading.m_iText), heading);
        }
        for (const EntryT& entry : group.m_entries) {
            AddItem(entry.m_iCommand, StringC(0, entry.m_iText), heading != 0 ? heading : -1);
        }
        if (group.m_bSeparator) {
            AddSeparator();
        }
    }
}

}  // namespace ABLEx
