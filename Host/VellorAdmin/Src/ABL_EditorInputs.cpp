#include "ABL_EditorInputs.h"

#include "ABL_GridConverter.h"
#include "API_HostTexts.h"
#include "GUI_BaseDialog.h"
#include "GUI_Message.h"
#include "SDI_Position.h"
#include "UTL_UtilitySettings.h"

namespace ABL {

bool CheckInputs(GUI::BaseDialogC& dialog)
{
    constexpr int missing = 1;

    GUI::WidgetC* invalid = nullptr;
    const int result = dialog.Validate(invalid);
    if (result == missing) {
        GUI::ShowHostMessage(HT_ValueMissing);
    }
    if (result != 0 && invalid != nullptr) {
        invalid->SetFocus();
    }
    return result == 0;
}

bool ShowInGrid(SDI::PositionC& position)
{
    if (position.GetCoordinates().IsEmpty() || GridConverterC().ToLocalGrid(position)) {
        return true;
    }
    position.SetCoordinates(SDI::CoordinatePointC());
    return false;
}

std::array<int, 2> InUserOrder(int easting, int northing)
{
    const bool isNorthingFirst = UTL::UtilitySettingsC::Get().GetCoordinateOrder() == 1;
    return isNorthingFirst ? std::array{northing, easting} : std::array{easting, northing};
}

}  // namespace ABL
