/*
 * Provides the lines and tick boxes through which offsets, an angle and a manual height for
 * staking or checking are set. An input class is bound to one item of the setout model; once its
 * base class has stored an entry there, OnValueStored starts the recalculation. Some go through
 * RecalculateHeights, which also reports a changed manual height to the setout method. Labels that
 * depend on checking are chosen once, at construction.
 */
#include "WP_StakePageControls.h"

#include "API_Assert.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"
#include "WP_ConfigContainer.h"
#include "WP_Messages.h"
#include "WP_ObjectWizardModel.h"
#include "WP_Recalculate.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_SetoutType.h"
#include "WP_Tokens.h"

#include <numbers>

namespace WP {

namespace {

constexpr double MAX_OFFSET = 1000.0;

int IfChecking(int checkToken, int stakeToken)
{
    return ConfigContainerC::Instance()->IsCheckSetoutActive() ? checkToken : stakeToken;
}

int GetOffsetLabel()
{
    switch (ConfigContainerC::Instance()->GetActiveSetoutType()) {
        case SO_StakeLayer:
            return P_WP_CL_STAKE_OFFSET_TOK;
        case SO_CheckLayer:
            return P_WP_CL_CHECK_OFFSET_TOK;
        default:
            return IfChecking(P_WP_DEF_HOS_STK_REF_CHK_TOK, P_WP_DEF_HOS_STK_REF_TOK);
    }
}

/// An offset that counts away from the road must not lead into it.
void WarnOfOffsetIntoRoad(const SetoutModelC& model, double offset)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    const int type = configs.GetActiveSetoutType();
    // Only these three staking types are examined, and only while MVI_ApplyTogHos is set. The
    // value is already in the model by now; the message informs but takes nothing back.
    if ((type != SO_StakeStringline && type != SO_StakeXSlope && type != SO_StakeCrown) || !VERIFY(wizard != nullptr) ||
        !model.GetBool(MVI_ApplyTogHos)) {
        return;
    }
    using MessageT = GUI::MessageDialogC;
    // For a stringline -0.5 is reported as an error. For the other two the hinge side decides:
    // with RHL_Left 0.5 brings a warning, otherwise -0.5 does.
    if (type == SO_StakeStringline) {
        if (offset < 0.0) {
            GenericMessageBox(6624, M_WP_ERROR_6624_TOK, MessageT::MBR_Ok, MessageT::MT_Error);
        }
    } else if (wizard->GetRefHingeLine() == RHL_Left && offset > 0.0) {
        GenericMessageBox(6618, M_WP_WARNING_6618_TOK, MessageT::MBR_Ok, MessageT::MT_Warning);
    } else if (wizard->GetRefHingeLine() != RHL_Left && offset < 0.0) {
        GenericMessageBox(6619, M_WP_WARNING_6619_TOK, MessageT::MBR_Ok, MessageT::MT_Warning);
    }
}

}  // namespace

DefHosStkRefComboLineC::DefHosStkRefComboLineC() : DistanceInComboLineC(GetOffsetLabel(), MVI_DefOff, DIST_Ground)
{
    VERIFY(GetDistanceInputCtrl()->SetRangeStd(-MAX_OFFSET, MAX_OFFSET));
}

void DefHosStkRefComboLineC::OnSetoutModelChanged(int item, int)
{
    if (item == GetItem()) {
        RefreshControl();
    }
}

void DefHosStkRefComboLineC::OnValueStored()
{
    // The message comes before the recalculation, which runs whatever the sign of the offset.
    if (const SetoutModelC* const model = GetSetoutModel()) {
        WarnOfOffsetIntoRoad(*model, GetDistanceInputCtrl()->GetValueStd());
    }
    Recalculate();
}

DefVosStkRefComboLineC::DefVosStkRefComboLineC()
    : DistanceInComboLineC(IfChecking(P_WP_DEF_VOS_STK_REF_CHK_TOK, P_WP_DEF_VOS_STK_REF_TOK), MVI_DefHgtDif, DIST_Grid)
{
    VERIFY(GetDistanceInputCtrl()->SetRangeStd(-MAX_OFFSET, MAX_OFFSET));
}

void DefVosStkRefComboLineC::OnSetoutModelChanged(int item, int)
{
    if (item == GetItem()) {
        RefreshControl();
    }
}

void DefVosStkRefComboLineC::OnValueStored()
{
    // A new height offset also has to reach OnManualHeightChanged, which a plain Recalculate would
    // leave out.
    RecalculateHeights();
}

DefHos2ndLinComboLineC::DefHos2ndLinComboLineC()
    : DistanceInComboLineC(P_WP_DEF_2ND_LINE_HZ_OFFSET_TOK, MVI_DefOff2ndLine, DIST_Ground)
{
    VERIFY(GetDistanceInputCtrl()->SetRangeStd(-MAX_OFFSET, MAX_OFFSET));
}

void DefHos2ndLinComboLineC::OnValueStored()
{
    Recalculate();
}

DefVos2ndLinComboLineC::DefVos2ndLinComboLineC()
    : DistanceInComboLineC(P_WP_DEF_2ND_LINE_VT_OFFSET_TOK, MVI_DefHgtDif2ndLine, DIST_Grid)
{
    VERIFY(GetDistanceInputCtrl()->SetRangeStd(-MAX_OFFSET, MAX_OFFSET));
}

void DefVos2ndLinComboLineC::OnValueStored()
{
    Recalculate();
}

DefOffsetAngleToCtlInOutComboLineC::DefOffsetAngleToCtlInOutComboLineC()
    : AngleInComboLineC(P_WP_DEF_ANGLE_TO_ALGN_TOK, MVI_DefDirOffAng)
{
    // Just short of half a turn: 200 gon are pi, so 199.9999 gon are about 3.141591 rad. An offset
    // pointing straight back is thus out of range on both sides.
    constexpr double almostBack = 199.9999 * std::numbers::pi / 200.0;
    VERIFY(GetAngleInputCtrl()->SetRangeStd(-almostBack, almostBack));
}

void DefOffsetAngleToCtlInOutComboLineC::OnSetoutModelChanged(int item, int)
{
    const SetoutModelC* const model = item == GetItem() ? GetSetoutModel() : nullptr;
    // The field is written only when the value differs, so a notification caused by its own entry
    // leaves it alone.
    if (model != nullptr && model->GetDouble(item) != GetAngleInputCtrl()->GetValueStd()) {
        SetValue(model->GetDouble(item));
    }
}

void DefOffsetAngleToCtlInOutComboLineC::OnCtrlChanged(int event, int data)
{
    // An angle of zero is rejected here and doesn't reach the model; any other entry takes the
    // usual way through the base class.
    if (event != GUI::EV_Entered || GetAngleInputCtrl()->GetValueStd() != 0.0) {
        AngleInComboLineC::OnCtrlChanged(event, data);
        return;
    }
    SetFocus();
    // The model still has the former angle. Reporting its item as changed writes that angle over
    // the zero in the field.
    OnSetoutModelChanged(GetItem(), 0);
    GenericMessageBox(6632, M_WP_ERROR_6632_TOK, GUI::MessageDialogC::MBR_Ok, GUI::MessageDialogC::MT_Error);
}

void DefOffsetAngleToCtlInOutComboLineC::OnValueStored()
{
    Recalculate();
}

DefManualHeightInOutCombolineC::DefManualHeightInOutCombolineC()
    : DistanceInComboLineC(P_WP_MANUAL_HEIGHT_TOK, MVI_ManHgt, DIST_Grid)
{
}

void DefManualHeightInOutCombolineC::RefreshControl()
{
    DistanceInComboLineC::RefreshControl();
    // Forgetting the last height makes the next call write the field again even if the height is
    // the same. That is needed because the base class has just displayed MVI_ManHgt, which may be
    // empty.
    m_lastShownHeight.Reset();
    OnSetoutModelChanged(MVI_ManHgt, 0);
}

void DefManualHeightInOutCombolineC::OnSetoutModelChanged(int item, int)
{
    const bool concerns = item == MVI_ManHgt || item == MVI_DesHgt || item == SetoutModelC::SM_AllChanged;
    const SetoutModelC* const model = concerns ? GetSetoutModel() : nullptr;
    if (model == nullptr) {
        return;
    }
    const RCL::DoubleC typed = model->GetDouble(MVI_ManHgt);
    // A typed height goes before MVI_DesHgt, which fills the field until there is one. With
    // nothing typed and 412.35 there, 412.35 is displayed; a further notification with 412.35
    // changes nothing, while 412.36 replaces the text.
    const RCL::DoubleC height = typed.IsValid() ? typed : model->GetDouble(MVI_DesHgt);
    // What the user is typing stays while the height is the same.
    if (height.IsValid() && height != m_lastShownHeight) {
        SetValue(height);
        m_lastShownHeight = height;
    }
}

void DefManualHeightInOutCombolineC::OnValueStored()
{
    RecalculateHeights();
}

void CatchPointStoryOffsetComboLineC::RefreshControl()
{
    const SetoutModelC* const model = GetSetoutModel();
    const RCL::DoubleC offset = model == nullptr ? RCL::DoubleC() : model->GetDouble(GetItem());
    // The side replaces the sign: -2.5 is shown as L with 2.5, and 0.0 counts as R. Without a
    // valid offset the text is empty.
    SetText(offset.IsValid() ? StringC(offset < 0.0 ? "L " : "R ") + GUI::FormatValue(offset.Abs().GetDbl())
                             : StringC());
}

ApplyDefOffCheckBoxC::ApplyDefOffCheckBoxC() : RoadCheckBoxC(P_WP_APPLY_OFFSETS_TOK, MVI_ApplyDefOff) {}

void ApplyDefOffCheckBoxC::OnValueStored()
{
    // With a manual height in use, switching the offsets must also be reported as a height change,
    // so the longer of the two ways is taken.
    if (SetoutMethodI::IsManualHeightUsed(*ConfigContainerC::Instance())) {
        RecalculateHeights();
    } else {
        Recalculate();
    }
}

ApplyDefOff2ndLineCheckBoxC::ApplyDefOff2ndLineCheckBoxC()
    : RoadCheckBoxC(P_WP_APPLY_OFFSETS_2ND_LINE_TOK, MVI_ApplyDefOff2ndLine)
{
}

void ApplyDefOff2ndLineCheckBoxC::OnValueStored()
{
    Recalculate();
}

ApplyTogHosCheckBoxC::ApplyTogHosCheckBoxC() : RoadCheckBoxC(P_WP_TOGGLE_OFFSETS_LEFT_RIGHT_TOK, MVI_ApplyTogHos) {}

void ApplyTogHosCheckBoxC::OnValueStored()
{
    // The offset may have been entered while the box was clear and no message was due, so it is
    // examined again here. The base class has stored the tick by now; after clearing the box the
    // check ends at once.
    if (const SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel()) {
        WarnOfOffsetIntoRoad(*model, model->GetDouble(MVI_DefOff).GetDbl());
    }
    Recalculate();
}

ApplyDefOffAngToCtlCheckBoxC::ApplyDefOffAngToCtlCheckBoxC()
    : RoadCheckBoxC(P_WP_WORK_NON_PERP_OFFSET_TOK, MVI_UseDefDirOff)
{
}

void ApplyDefOffAngToCtlCheckBoxC::OnValueStored()
{
    Recalculate();
}

ApplyDefHosStkRefCheckBoxC::ApplyDefHosStkRefCheckBoxC()
    : RoadCheckBoxC(IfChecking(P_WP_USE_CL_CHECK_OFFSET_TOK, P_WP_USE_CL_STAKE_OFFSET_TOK), MVI_UseDefOff)
{
}

void ApplyDefHosStkRefCheckBoxC::OnValueStored()
{
    Recalculate();
}

}  // namespace WP
