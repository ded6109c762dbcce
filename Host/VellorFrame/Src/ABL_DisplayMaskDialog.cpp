/*
 * Builds a dialog page from the line kinds kept for a display mask, in their order and titled with
 * its name.
 */
#include "ABL_DisplayMaskDialog.h"

#include "ABL_CreateCtrl.h"
#include "ABL_DisplayMasks.h"
#include "ABL_SurveyModel.h"
#include "GUI_BaseCtrl.h"

namespace ABL {

DisplayMaskDialogC::DisplayMaskDialogC(int mask, int, SurveyModelC* model, int key, bool)
    : StandardDialogC(DisplayMasksC::GetName(mask, key))
{
    for (const int kind : DisplayMasksC::GetLines(mask, key)) {
        std::unique_ptr<GUI::BaseCtrlC> line(CreateCtrl(kind, model));
        // Let go only once the dialog has taken the line; a refused one is deleted.
        if (line != nullptr && AddCtrl(line.get())) {
            line.release();
        }
    }
}

StringC DisplayMaskDialogC::GetIcon() const
{
    return StringC();  // the tab shows its title
}

}  // namespace ABL
