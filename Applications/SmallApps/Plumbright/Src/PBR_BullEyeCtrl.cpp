/*
 * Feeds the QML drawing of the deviation with numbered properties: three signed offsets, a text
 * for each, and the scale. SetOffsets and ClearOffsets write all of them; a change of units
 * rewrites only the texts, from the offsets kept in the properties.
 */
#include "PBR_BullEyeCtrl.h"

#include "ABL_AppSystemInfo.h"
#include "GUI_Format.h"
#include "GUI_Resource.h"

#include <cmath>

namespace PBR {
namespace {

// Offsets of these sizes stand for "no result".
constexpr double NO_OFFSET = 99999999.0;
constexpr double NO_HEIGHT_OFFSET = 999999999.0;
// Both placeholders lie above this limit, which is how results are told from them.
constexpr double LARGEST_OFFSET = 999999.0;

}  // namespace

BullEyeCtrl::BullEyeCtrl(int applicationId) : DeclarativeCtrlC(GUI::GetAppResourceUrl(applicationId, "BullEyeCtrl.qml"))
{
    const char* const names[] = {"run",     "offsetX",    "offsetXStr", "offsetY",  "offsetYStr",
                                 "offsetZ", "offsetZStr", "safeZone",   "scaleStr", "radioRoundWr"};
    // Numbers rise from PR_Run in the order of the names, so the array has to match the PR_
    // constants.
    int number = PR_Run;
    for (const char* name : names) {
        AddProperty(number++, name);
    }
    ClearOffsets();
    m_settingsObserver.Attach(ABL::AppSystemInfoC::Instance()->GetSubject());
    m_drawingObserver.Attach(GetNotifySubject());
}

void BullEyeCtrl::SetOffsets(double x, double y, double z)
{
    // Each offset is followed directly by its text. An offset of -0.012 stays signed as a number,
    // but its text is made from 0.012.
    int property = PR_OffsetX;
    for (const double offset : {x, y, z}) {
        SetProperty(property++, offset);
        SetProperty(property++, GUI::FormatValue(std::abs(offset)));
    }
    SetProperty(PR_Run, GUI::VariantC(3, 2));
    RefreshScale();
}

void BullEyeCtrl::ClearOffsets()
{
    SetOffsets(NO_OFFSET, NO_OFFSET, NO_HEIGHT_OFFSET);
}

void BullEyeCtrl::OnUnitsChanged()
{
    for (const int property : {PR_OffsetX, PR_OffsetY, PR_OffsetZ}) {
        const double offset = GetProperty(property).GetDouble();
        SetProperty(property + 1, offset < LARGEST_OFFSET ? GUI::FormatValue(std::abs(offset)) : StringC("-----"));
    }
    RefreshScale();
}

void BullEyeCtrl::RefreshScale()
{
    const bool hasResult = GetProperty(PR_OffsetX).GetDouble() < LARGEST_OFFSET;
    // The ring radius is read back from its property, not calculated here. Without a result the
    // scale stays blank.
    SetProperty(PR_ScaleText, hasResult ? GUI::FormatValue(GetProperty(PR_RingRadius).GetDouble()) : StringC());
}

}  // namespace PBR
