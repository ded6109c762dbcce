/*
 * Runs the general measuring page: point, target height, chainage and the height to stake to.
 * CreateCtrl makes a control for an id, and UpdateControlStates then shows or hides the controls
 * by the manual height setting and the offset mode. A chainage typed here is passed on to the
 * page's own observers as a change of MVI_DefSta. The page also remembers which line had the
 * focus, so that it can be given back on return.
 */
#include "WP_GeneralMeasDialog.h"

#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "WP_CentrelineLines.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadConfigModel.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_SetoutType.h"
#include "WP_StakePageControls.h"
#include "WP_Tokens.h"

namespace WP {

GeneralMeasDialogC::GeneralMeasDialogC(int helpId)
    : BaseMeasDialogC(DLG_General, helpId), m_valueObserver(methodToParam(&GeneralMeasDialogC::OnValueChanged), this)
{
}

void GeneralMeasDialogC::AddSubject(OBS::SubjectC* subject)
{
    if (VERIFY(subject != nullptr)) {
        // Added subjects share the observer of the page's own lines, so their notifications also
        // arrive in OnValueChanged and pass its filter.
        m_valueObserver.Attach(subject);
    }
}

void GeneralMeasDialogC::RemoveSubject(OBS::SubjectC* subject)
{
    if (VERIFY(subject != nullptr)) {
        m_valueObserver.Detach(subject);
    }
}

GUI::BaseCtrlC* GeneralMeasDialogC::CreateCtrl(int id)
{
    switch (id) {
        case GC_PointId:
            return CreateSurveyCtrl(ABL::SMC_TYP_PointId);
        case GC_TargetHeight:
            // The same line holds the antenna height with a GPS sensor and the reflector height
            // otherwise. The choice is made when the control is created.
            return CreateSurveyCtrl(IsGpsSensorActive() ? ABL::SMC_TYP_AntennaHeight : ABL::SMC_TYP_ReflectorHeight);
        case GC_DefinedChainage:
            return new DefStaComboLineC;
        case GC_ChainageIncrement:
            return new DefStaIncComboLineC;
        case GC_DesignHeight:
            return new DistanceOutComboLineC(P_WP_DES_HGT_TOK, MVI_DesHgt, DIST_Grid);
        case GC_ManualHeight:
            return new DefManualHeightInOutCombolineC;
        case GC_PointCode:
            return CreateSurveyCtrl(ABL::SMC_TYP_PointCode);
        case GC_CatchPointHeight:
            return new DistanceOutComboLineC(P_CATCH_POINT_HEIGHT_TOK, MVI_DefHgt, DIST_Grid);
        default:
            return nullptr;
    }
}

void GeneralMeasDialogC::OnInitDialog()
{
    BaseMeasDialogC::OnInitDialog();
    for (const int id : {GC_DefinedChainage, GC_TargetHeight}) {
        // Not every page has to carry both lines; a missing one is passed over.
        if (GUI::ComboLineCtrlC* const line = GetComboLineCtrl(id)) {
            m_valueObserver.Attach(line->GetSubject());
        }
    }
}

void GeneralMeasDialogC::OnValueChanged(int code, int id)
{
    // Translates the id of the control into the item of the setout model, which is what the
    // observers get. Other lines and codes end here.
    if (code == RoadComboLineC::ValueEntered && id == GC_DefinedChainage) {
        m_subject.Notify(RoadComboLineC::ValueEntered, MVI_DefSta);
    }
}

void GeneralMeasDialogC::OnRoadConfigChanged(int code, int)
{
    if (code == RoadConfigModelC::RC_ManualHeight) {
        UpdateControlStates();
    }
}

void GeneralMeasDialogC::UpdateControlStates()
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    // A slope type overrules the manual height setting, so manual entry stays hidden there.
    const bool isManual = SetoutMethodI::IsManualHeightUsed(configs) && !IsSlopeType(configs.GetActiveSetoutType());
    // The design height gives way to either of the others: it shows only without manual height and
    // outside the offset mode. The increment goes in offset mode too, because the chainage is then
    // that of the catch point.
    ShowCtrl(GC_DesignHeight, !isManual && !m_bOffsetMode);
    ShowCtrl(GC_ManualHeight, isManual);
    ShowCtrl(GC_CatchPointHeight, m_bOffsetMode);
    ShowCtrl(GC_ChainageIncrement, !m_bOffsetMode);
    if (GUI::ComboLineCtrlC* const chainage = GetComboLineCtrl(GC_DefinedChainage)) {
        // The offset mode comes before greying out. With both flags set the line can't take the
        // focus, but it isn't disabled.
        chainage->SetCtrlState(m_bOffsetMode       ? GUI::CS_FocusUnable
                               : m_bChainageGreyed ? GUI::CS_Disabled
                                                   : GUI::CS_ReadWrite);
    }
}

void GeneralMeasDialogC::SetOffsetMode(bool on)
{
    m_bOffsetMode = on;
    UpdateControlStates();
}

bool GeneralMeasDialogC::GreyOutDefinedChainage(bool grey)
{
    // The flag is kept even if the page has no chainage line. The result tells whether there is
    // one to grey out.
    m_bChainageGreyed = grey;
    UpdateControlStates();
    return GetComboLineCtrl(GC_DefinedChainage) != nullptr;
}

void GeneralMeasDialogC::RefreshControls()
{
    RefreshDefineChainageCtrl();
    for (const int id : {GC_ChainageIncrement, GC_DesignHeight, GC_ManualHeight, GC_CatchPointHeight}) {
        // The cast passes over ids without a control and controls that aren't road lines.
        if (auto* const line = dynamic_cast<RoadComboLineC*>(GetCtrl(id))) {
            line->RefreshControl();
        }
    }
    BaseMeasDialogC::RefreshControls();
}

void GeneralMeasDialogC::RefreshDefineChainageCtrl()
{
    if (auto* const line = dynamic_cast<RoadComboLineC*>(GetCtrl(GC_DefinedChainage))) {
        line->RefreshControl();
    }
}

void GeneralMeasDialogC::OnFocusLost()
{
    int counterpart = 0;
    // Positions count from 1, and an id of 0 ends the loop. The counterpart is needed for the call
    // but not used.
    for (unsigned short position = 1; const int id = GetCtrlId(position, counterpart); ++position) {
        const GUI::ComboLineCtrlC* const line = GetComboLineCtrl(id);
        if (line != nullptr && line->HasFocus()) {
            // If no combo line has the focus, the id remembered earlier stays.
            m_iLastFocused = id;
            break;
        }
    }
    BaseMeasDialogC::OnFocusLost();
}

void GeneralMeasDialogC::OnFocusGot()
{
    // Without a combo line of that id, no focus is set here and the rest is left to the base
    // class.
    if (GUI::ComboLineCtrlC* const line = GetComboLineCtrl(m_iLastFocused)) {
        line->SetFocus();
    }
    BaseMeasDialogC::OnFocusGot();
}

}  // namespace WP
