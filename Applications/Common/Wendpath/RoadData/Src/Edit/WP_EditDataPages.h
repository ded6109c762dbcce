#pragma once

#include "GSV_GeospatialViewDialog.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "GUI_TableDialog.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"

namespace GUI {
class ComboLineCtrlC;
class ListMultiColCtrlC;
}  // namespace GUI

namespace WP {

class EditDataModelC;

// The pages change the model only, which their controller holds.

/// The lines of the layer: which one is the axis, which ones belong to the surface.
class EditDataLayerDialogC : public GUI::TableDialogC {
public:
    explicit EditDataLayerDialogC(EditDataModelC& model);

    void RefreshControls() override;
    void OnF4Pressed() override;
    void OnF5Pressed() override;
    void OnSHF4Pressed() override;
    void OnSHF5Pressed() override;

private:
    enum ColumnT { COL_StringlineName = 0, COL_CentrelineFlag = 1, COL_InclExclFlag = 2 };

    EditDataModelC& m_model;
    GUI::ListMultiColCtrlC* m_pList;
};

/// Where the chainages of the axis start.
class EditDataCentrelineDialogC : public OBS::CommandC, public GUI::StandardDialogC {
public:
    explicit EditDataCentrelineDialogC(EditDataModelC& model);

    void OnInitDialog() override;
    void RefreshControls() override;
    void OnF4Pressed() override;

private:
    enum CtrlT { CTRL_CentreLine = 1, CTRL_Start = 2, CTRL_End = 3 };

    GUI::ComboLineCtrlC& GetLine(CtrlT id) const;
    void OnStartChainageChanged(int event, int);

    EditDataModelC& m_model;
    OBS::ObserverC m_startObserver;
};

/// The layer on the map. Lines that belong to its surface are selected; a tap changes that.
class EditDataMapDialogC : public OBS::CommandC, public GSV::GeospatialViewDialogC {
public:
    explicit EditDataMapDialogC(EditDataModelC& model);

    void RefreshControls() override;

private:
    void OnMapSelection(int id, int type);

    EditDataModelC& m_model;
    OBS::ObserverC m_mapObserver;
};

class EditDataTabbedDialogC : public GUI::TabbedDialogC {
public:
    explicit EditDataTabbedDialogC(EditDataModelC& model);

    void OnDialogActivated() override;
    void OnDialogClosed(int exitCode) override;
    void OnTabChange(int entered, int left) override;
};

}  // namespace WP
