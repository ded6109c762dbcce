#pragma once

#include "API_Export.h"
#include "GUI_Dialog.h"
#include "GUI_FunctionKeyEvent.h"

namespace GSV {

class GeospatialViewCtrlC;
class SelectionC;

/// A dialog or page that a map fills, which it owns.
class VELLOR_EXPORT GeospatialViewDialogC : public GUI::DialogC, public GUI::FunctionKeyEventI {
public:
    GeospatialViewDialogC();

    GeospatialViewCtrlC* GetGsvCtrl() const { return m_pGsvCtrl; }
    SelectionC* GetSelection() const;

private:
    GeospatialViewCtrlC* m_pGsvCtrl;  ///< held by the dialog
};

}  // namespace GSV
