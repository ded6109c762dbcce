#pragma once

#include "API_Export.h"
#include "GSV_ContextMenuCommand.h"

namespace GSV {
class SelectionC;
}

namespace ABL {

/// Base of commands that act on what is selected on the map.
class VELLOR_EXPORT TapMapCommandC : public GSV::ContextMenuCommandI {
public:
    TapMapCommandC() = default;

    /// By the map, or by hand for a command made on the stack.
    void SetGsvCtrl(GSV::GeospatialViewCtrlC* gsvCtrl) override { m_pGsvCtrl = gsvCtrl; }
    GSV::GeospatialViewCtrlC* GetGsvCtrl() const { return m_pGsvCtrl; }
    /// Null before a control was set.
    GSV::SelectionC* GetSelection() const;

private:
    GSV::GeospatialViewCtrlC* m_pGsvCtrl = nullptr;
};

/// Takes the object selected last out of the selection; false when nothing was selected. Notifies nobody.
class VELLOR_EXPORT ClearSelectedObjectCommandC : public TapMapCommandC {
public:
    bool Execute() override;
    bool CanExecute() const override;
};

/// The same with all objects.
class VELLOR_EXPORT ClearSelectedObjectsCommandC : public TapMapCommandC {
public:
    bool Execute() override;
    bool CanExecute() const override;
};

}  // namespace ABL
