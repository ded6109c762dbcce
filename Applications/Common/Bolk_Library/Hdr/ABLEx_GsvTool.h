#pragma once

#include "API_String.h"

namespace GSV {
class ContextMenuCommandI;
class GeospatialViewCtrlC;
}  // namespace GSV

namespace ABLEx {

/// Fills the context menu of a map. Made on the stack around the map.
class GsvTool {
public:
    explicit GsvTool(GSV::GeospatialViewCtrlC* gsv);

    /// One of the host's commands by its number. Entries of a submenu name its heading's id as their parent.
    static void AddContextMenuItem(GSV::GeospatialViewCtrlC* gsv, int commandId, const StringC& text, int parentId = -1);
    void AddItem(int commandId, const StringC& text, int parentId = -1);
    /// The application's own command, which is the map's when true and else still the caller's.
    bool AddPlainItem(GSV::ContextMenuCommandI* command, const StringC& text, int id, int parentId = -1);
    void AddSeparator();
    /// The host's groups of commands, one for each bit up to 0x800.
    void AddStandardItems(const unsigned& groups);

private:
    GSV::GeospatialViewCtrlC* m_pGsvCtrl;
};

}  // namespace ABLEx
