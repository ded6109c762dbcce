/*
 * Creates the display line for a setout item, choosing the control by how its number must be
 * shown. Slope angles and element types get controls that override ShowNumber to convert the
 * value; other items use the plain control.
 */
#include "WP_CogoUtils.h"

#include "GUI_ComboLineCtrl.h"
#include "WP_SegmentNames.h"
#include "WP_SetoutItem.h"
#include "WP_Tokens.h"
#include "WP_ValueLines.h"

namespace WP {

namespace {

/// The host shows slopes by their tangent.
class SlopeLineC : public GUI::ComboLineCtrlC {
public:
    using ComboLineCtrlC::ComboLineCtrlC;

    void ShowNumber(double angleFromVertical) override
    {
        ComboLineCtrlC::ShowNumber(GetSlopeTangent(angleFromVertical));
    }
};

// Element types arrive as numbers like any other value, so the number is cast back to the type and
// shown as its name.
class ElementTypeLineC : public GUI::ComboLineCtrlC {
public:
    using ComboLineCtrlC::ComboLineCtrlC;

    void ShowNumber(double elementType) override
    {
        StringC name;
        GetSegmentTypeStr(static_cast<int>(elementType), name);
        ShowText(name);
    }
};

// The kind alone is not enough: a slope or grade line whose item holds no angle must keep its
// number unconverted.
bool IsSlopeLine(const ValueLineT& line)
{
    return (line.m_iKind == GUI::IC_Slope || line.m_iKind == GUI::IC_Grade2) && IsSlopeAngle(line.m_iItem);
}

}  // namespace

GUI::ComboLineCtrlC* CogoUtilsC::CreateComboLine(int item)
{
    const ValueLineT* value = FindValueLine(item);
    // An item without a value line gives null, so callers must check the result.
    if (value == nullptr) {
        return nullptr;
    }
    const StringC label(TEXTS, value->m_iLabelToken);
    GUI::ComboLineCtrlC* line = IsSlopeLine(*value)     ? new SlopeLineC(item, label, value->m_iKind)
                                : item == MVI_ActTypCtl ? new ElementTypeLineC(item, label, value->m_iKind)
                                                        : new GUI::ComboLineCtrlC(item, label, value->m_iKind);
    // Applies to all three controls, so that the focus cannot move to a line that only displays.
    line->SetCtrlState(GUI::CS_FocusUnable);
    return line;
}

}  // namespace WP
