/*
 * These lines show the centreline's segment type and radius, and take or show the defined chainage
 * and its step. A typed chainage is converted from ground to grid, handed to DefinedChainageC and
 * announced with ValueEntered; the verdict returns through the defined chainage subject. What is
 * displayed is read back from the setout, where MVI_DefSta holds the chainage.
 */
#include "WP_CentrelineLines.h"

#include "API_Assert.h"
#include "GUI_EditValueCtrl.h"
#include "WP_ConfigContainer.h"
#include "WP_DefinedChainage.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadLayer.h"
#include "WP_ScaleFactor.h"
#include "WP_SegmentNames.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_Tokens.h"

namespace WP {

namespace {

/// A change of these moves the defined point.
bool ShapesDefinedPoint(int item)
{
    // The last test is a range over the enumeration: an item inserted between MVI_ApplyDefOff and
    // MVI_ApplyTogHos would also make the point be computed again.
    return item == MVI_DefOff || item == MVI_DefHgtDif || item == MVI_DefDirOffAng ||
           (item >= MVI_ApplyDefOff && item <= MVI_ApplyTogHos);
}

}  // namespace

ActTypCtlComboLineC::ActTypCtlComboLineC() : RoadOutComboLineC(IC_String, P_WP_ACT_TYP_CTL_TOK, MVI_ActTypCtl) {}

void ActTypCtlComboLineC::RefreshControl()
{
    if (const SetoutModelC* const model = GetSetoutModel()) {
        StringC name;
        GetSegmentTypeStr(model->GetLong(MVI_ActTypCtl), name);
        SetText(name);
    }
}

ActRadCtlComboLineC::ActRadCtlComboLineC() : DistanceOutComboLineC(P_WP_ACT_RAD_CTL_TOK, MVI_ActRadCtl, DIST_Ground)
{
    SetMaxValue(999999.99999);
}

DefStaOutComboLineC::DefStaOutComboLineC() : ChainageOutComboLineC(P_WP_DEF_STA_TOK, MVI_DefStaShown, DIST_Ground)
{
    DefStaOutComboLineC::RefreshControl();
}

void DefStaOutComboLineC::RefreshControl()
{
    if (const SetoutModelC* const model = GetSetoutModel()) {
        SetChainageValue(model->GetChainage(MVI_DefSta));
    }
}

DefStaIncComboLineC::DefStaIncComboLineC() : DistanceInComboLineC(P_WP_DEF_STA_INC_TOK, MVI_DefStaInc, DIST_Ground) {}

void DefStaIncComboLineC::OnCtrlChanged(int event, int data)
{
    // The base class goes first, so that a typed step is in the setout before the chainage is put
    // again.
    DistanceInComboLineC::OnCtrlChanged(event, data);
    // Steps count from the chainage that is defined now, unless that belongs to a single point.
    SetoutModelC* const model = GetSetoutModel();
    SetoutMethodI* const method = ConfigContainerC::Instance()->GetActiveSetoutMethod();
    if (model != nullptr && VERIFY(method != nullptr) && !method->IsSinglePointStaked()) {
        DefinedChainageC(*model, *method).Put(model->GetChainage(MVI_DefSta));
    }
}

DefStaComboLineC::DefStaComboLineC(bool followsOffsets)
    : RoadComboLineC(IC_Chainage, 0, DIST_Ground),
      m_bFollowsOffsets(followsOffsets),
      m_enteredObserver(methodToParam(&DefStaComboLineC::OnDefinedChainageEntered), this)
{
    SetLabel(StringC(TEXTS, P_WP_DEF_STA_TOK));
    SetEmptyAllowed(true);
    SetCtrlChangedSubject(GetSubject());
    m_enteredObserver.Attach(&GetDefinedChainageSubject());
}

void DefStaComboLineC::RefreshControl()
{
    const SetoutModelC* const model = GetSetoutModel();
    if (model == nullptr) {
        return;
    }
    // The limits are set ahead of the value and in ground chainages, as the user types them.
    // Without a range the control keeps the limits it had.
    if (const auto range = GetGroundChainRange(GetChainageStringline().Get())) {
        VERIFY(GetChainageInputCtrl()->SetRangeStd(range->first, range->second));
    }
    SetChainageValue(model->GetChainage(MVI_DefSta));
}

void DefStaComboLineC::OnSetoutModelChanged(int item, int)
{
    // A new MVI_DefSta is only displayed. Computing is left to changes of the offsets, and there
    // to the line with the flag, so that two lines on a screen don't compute the same point twice.
    if (item == MVI_DefSta) {
        RefreshControl();
    } else if (m_bFollowsOffsets && ShapesDefinedPoint(item)) {
        SetoutModelC* const model = GetSetoutModel();
        SetoutMethodI* const method = ConfigContainerC::Instance()->GetActiveSetoutMethod();
        if (model != nullptr && VERIFY(method != nullptr)) {
            DefinedChainageC(*model, *method).Update();
        }
    }
}

void DefStaComboLineC::OnCtrlChanged(int event, int)
{
    // Only a finished entry counts. ValueEntered goes out below on the subject this line itself
    // listens to, so other events have to end here.
    SetoutModelC* const model = event == GUI::EV_Entered ? GetSetoutModel() : nullptr;
    SetoutMethodI* const method = ConfigContainerC::Instance()->GetActiveSetoutMethod();
    if (model == nullptr || !VERIFY(method != nullptr)) {
        return;
    }
    DefinedChainageC chainage(*model, *method);
    if (IsEmpty()) {
        chainage.Put({});
        ClearDefinedPoint(*model);
        return;
    }
    // The typed number doesn't tell its scope, so it takes over the scope of the chainage defined
    // so far.
    const RCL::ChainageC typed(GetChainageInputCtrl()->GetValueStd(), model->GetChainage(MVI_DefSta).GetScopeId());
    chainage.Show(GroundChainToGrid(typed, GetChainageStringline().Get()));
    GetSubject()->Notify(ValueEntered, GetId());
}

void DefStaComboLineC::ClearDefinedPoint(SetoutModelC& model)
{
    for (const int item : {MVI_DefEst, MVI_DefNor, MVI_DefPntCtl}) {
        model.InitValue(item);
    }
    // A height typed by the user outlives the chainage; otherwise the height is cleared with the
    // point.
    if (!SetoutMethodI::IsManualHeightUsed(*ConfigContainerC::Instance())) {
        model.InitValue(MVI_DefHgt);
    }
    model.GetSubject()->Notify(SetoutModelC::SM_AllChanged, 0);
}

void DefStaComboLineC::OnDefinedChainageEntered(int code, int accepted)
{
    // Only a refusal is answered here: the focus returns for another entry.
    if (code == DEFINED_CHAINAGE_ENTERED && accepted == 0) {
        SetFocus();
    }
}

}  // namespace WP
