/*
 * Holds the part of a setout method that does not depend on its kind: configuration, switching on
 * and off, reaction to the road model, and messages about results. Activate attaches the observer,
 * after which road model messages arrive in OnRoadModelChanged and lead to clearing, recalculating
 * or passing a measurement on. Recalculate runs CalculateAll, which in turn calls the Handle
 * methods with what it found. These share flags that remember whether a problem has been told, and
 * m_bIgnoreMessages silences them together.
 */
#include "WP_SetoutMethod.h"

#include "API_Assert.h"
#include "GUI_Message.h"
#include "WP_CogoPointStorer.h"
#include "WP_CogoUtils.h"
#include "WP_ConfigContainer.h"
#include "WP_InfoPageConfig.h"
#include "WP_MenuConfig.h"
#include "WP_Messages.h"
#include "WP_ModelManager.h"
#include "WP_Projections.h"
#include "WP_RoadModel.h"
#include "WP_SetoutModel.h"
#include "WP_Tokens.h"
#include "WP_WorkingCorridor.h"

namespace WP {
namespace {

RoadModelC* GetRoadModel()
{
    return dynamic_cast<RoadModelC*>(ModelManagerC::Instance()->GetModel(MODEL_Road));
}

/// While points come one after the other a problem is told once, otherwise each time.
template <class ShowT>
void TellOnce(bool& wasTold, ShowT show)
{
    // The flag is set in both modes but holds the message back in continuous measuring alone. The
    // callers clear it when the problem has gone, so that its return is told again.
    if (!wasTold || !IsContinuousMeasureModeActive()) {
        wasTold = true;
        show();
    }
}

}  // namespace

SetoutMethodI::SetoutMethodI() : m_roadModelObserver(methodToParam(&SetoutMethodI::OnRoadModelChanged), this) {}

SetoutMethodI::~SetoutMethodI() = default;

void SetoutMethodI::Init()
{
    m_bCorridorMessageShown = m_bCutLayerMessageShown = m_bShiftMessageShown = m_bIgnoreMessages = false;
    ForgetExtensions();
    InvalidatePolyline3DInfo();
}

// Takes ownership and deletes the page held before. The type of this method is read from the page,
// so it is 0 until one is set.
void SetoutMethodI::SetInfoPageConfig(InfoPageConfigC* config)
{
    m_pInfoPage.reset(config);
}

void SetoutMethodI::SetExtraMenuConfig(MenuConfigC* config)
{
    m_pExtraMenu.reset(config);
}

SetoutModelC* SetoutMethodI::GetSetoutModel() const
{
    return dynamic_cast<SetoutModelC*>(GetModel());
}

int SetoutMethodI::GetSetoutType() const
{
    return m_pInfoPage == nullptr ? 0 : m_pInfoPage->GetSetoutType();
}

CogoPointStorerC* SetoutMethodI::CreateCogoPointStorer()
{
    return new CogoPointStorerC;
}

CogoUtilsC* SetoutMethodI::GetCogoUtils()
{
    return new CogoUtilsC;
}

// For these types CutBesidePoint also hands the working line and the second line to the question
// about extensions; for the others the centreline alone is asked about.
bool SetoutMethodI::IsCheckLineExtensions() const
{
    switch (ConfigContainerC::Instance()->GetActiveSetoutType()) {
        case SO_CheckStringline:
        case SO_CheckIndividualStringline:
        case SO_StakeStringline:
        case SO_StakeIndividualStringline:
            return true;
        default:
            return false;
    }
}

void SetoutMethodI::SetActiveViewType(GSV::GeospatialViewTypeT type)
{
    m_eViewType = type;
    // CalculateAll leaves the plot alone while another view is shown, so it has to be brought up
    // to date on the switch.
    if (IsCrossSectionViewActive()) {
        ModifyPlot();
    }
}

// Both collections are handed to the projections again from point to point, so they have to go
// when the lines they were filled from are no longer the right ones.
void SetoutMethodI::InvalidatePolyline3DInfo()
{
    m_infos.Clear();
    m_secondLineInfos.Clear();
}

unsigned SetoutMethodI::GetClosestProjectResult(InfosT& infos, ProjectionsT& projections,
                                                const RCL::DoubleC* reference) const
{
    return GetClosestProjection(infos, projections, reference);
}

// The type of this method must already be the active one. On false nothing has been attached, and
// no road model message will arrive.
bool SetoutMethodI::Activate()
{
    RoadModelC* const roadModel = GetRoadModel();
    if (GetSetoutType() != ConfigContainerC::Instance()->GetActiveSetoutType() || roadModel == nullptr) {
        return false;
    }
    m_roadModelObserver.Attach(roadModel->GetSubject());
    return true;
}

void SetoutMethodI::Deactivate()
{
    m_roadModelObserver.Detach();
    RestoreSettingsExitStakePoint();
}

void SetoutMethodI::OnRoadModelChanged(int message, int)
{
    switch (message) {
        case RM_ResetAll:
            ClearAllModelValues();
            break;
        case RM_Recalculate:
            Recalculate();
            break;
        case RM_PassOn:
            if (RoadModelC* const roadModel = GetRoadModel(); VERIFY(roadModel != nullptr)) {
                roadModel->OnMeasurementReceived(0, 0);
            }
            break;
        default:
            break;
    }
}

void SetoutMethodI::Recalculate()
{
    SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel();
    if (!VERIFY(model != nullptr) || model->GetPt3D(MVI_ActPnt).IsEmpty()) {
        return;
    }
    RoadModelC* const roadModel = GetRoadModel();
    if (!VERIFY(roadModel != nullptr)) {
        return;
    }
    // A question to the user lets measurements through; none may come in between.
    roadModel->DetachMeasurementObserver();
    CalculateAll();
    // Sent before measurements are let in again, so that listeners read the results of this point
    // and not those of the next.
    model->GetSubject()->Notify(SetoutModelC::SM_AllChanged, 0);
    roadModel->AttachMeasurementObserver();
}

void SetoutMethodI::ClearAllModelValues()
{
    struct RangeT {
        int m_iFirst;
        int m_iLast;
    };
    // First and last id of each run, both included. What is cleared thus depends on the order of
    // the MVI ids: an id inserted inside a run is cleared with it, and one added behind a run
    // needs an entry of its own.
    static constexpr RangeT computed[] = {
        {MVI_Bul1, MVI_Bul10},
        {MVI_ActHgtDtm, MVI_ActRatFlwDtm},
        {MVI_Hgt2ndDtm, MVI_ActRatFlw2ndDtm},
        {MVI_HgtDtm, MVI_ActRatFlwManDtm},
        {MVI_ActSta, MVI_ActSta},
        {MVI_ActHosPntCtl, MVI_DelStaNeaVtTng},
        {MVI_ActRatXslCtl, MVI_ActRatXslCtl},
        {MVI_ActPrjPntCtl, MVI_DelHgtNeaVtTng},
        {MVI_ActVosPntCtlCF, MVI_ActVosPntCtlCF},
        {MVI_ActDirPntDefPnt, MVI_ActDstPntDefPnt},
        {MVI_DesEst, MVI_ActHgt},
        {MVI_ActLirPntCrn, MVI_ActLirPntCrn},
        {MVI_ActRatXslCrnLft, MVI_ActWidXslRht},
        {MVI_ActHosPntLay, MVI_ActVosPntLay},
        {MVI_ActHosPntSlp, MVI_ActRatSlp},
        {MVI_ActSlpDstPntHng, MVI_ActRatSlpPntHng},
        {MVI_Slp155, MVI_Slp157},
        {MVI_DesOffShf, MVI_StlActVosPntRef},
        {MVI_ShiftHorz, MVI_ShiftVert},
        {MVI_ActDirPntDefTng, MVI_ActDirPntDefTng},
        {MVI_StlActVosPntRefCF, MVI_StlActVosPntRefCF},
        {MVI_ActRatXsl, MVI_ActSosPnt},
        {MVI_WidXsl, MVI_WidXsl},
        {MVI_ActXslHgtDif, MVI_ActXslHgtDif},
        {MVI_ErrNam, MVI_ErrNamRht},
        {MVI_ActSta2ndLine, MVI_ActPrjPnt2ndLine},
        // Of tunnels.
        {MVI_ActDistAlongProfile, MVI_ActPercentAlongElement},
        {MVI_ActHgtCtlPrp, MVI_ActProfilePntSec},
        {MVI_ActDistFromTop, MVI_ActDistFromTop},
        {MVI_ActProfileRot, MVI_ActProfileRot},
        {MVI_ActHosRotPntCtl, MVI_ActVosRotPntCtl},
        {MVI_ActProfilePnt, MVI_DelDistPrp},
    };
    SetoutModelC* const model = GetSetoutModel();
    if (!VERIFY(model != nullptr)) {
        return;
    }
    for (const RangeT& range : computed) {
        for (int id = range.m_iFirst; id <= range.m_iLast; ++id) {
            model->InitValue(id);
        }
    }
    model->GetSubject()->Notify(SetoutModelC::SM_AllChanged, 0);
}

// Compares sizes without signs, so the corridor holds on both sides: with 50, an offset of -60 is
// told, while -40 or exactly 50 counts as inside and clears the flag. In a gap, or without a valid
// corridor or offset, the flag stays as it was.
void SetoutMethodI::HandleProjToCtlResult(const GMP::RefCountPtrC<RCL::Project3DResultC>& projection)
{
    if (m_bIgnoreMessages || projection.IsNull() ||
        projection->GetExtStatus(0, RCL::ALN_Horizontal) == RCL::EXT_InGap) {
        return;
    }
    const RCL::DoubleC corridor = GetHzWorkingCorridor();
    const RCL::DoubleC offset = projection->GetOffset(0);
    if (!corridor.IsValid() || !offset.IsValid()) {
        return;
    }
    if (offset.Abs() > corridor.Abs()) {
        TellOnce(m_bCorridorMessageShown, [] {
            GenericMessageBox(6615, M_WP_ERROR_6615_TOK, GUI::MessageDialogC::MBR_Ok, GUI::MessageDialogC::MT_Error);
        });
    } else {
        m_bCorridorMessageShown = false;
    }
}

void SetoutMethodI::HandleCutLayerResult()
{
    if (m_bIgnoreMessages) {
        return;
    }
    const SetoutModelC* const model = GetSetoutModel();
    if (!VERIFY(model != nullptr)) {
        return;
    }
    const bool isCut = model->GetStr(MVI_ErrNam).IsEmpty() && model->GetStr(MVI_ErrNamLft).IsEmpty() &&
                       model->GetStr(MVI_ErrNamRht).IsEmpty();
    // Unlike TellOnce this does not look at the measuring mode: the message comes when a failed
    // cut follows a good one, and not again until all three error names have been empty once.
    const bool wasTold = std::exchange(m_bCutLayerMessageShown, !isCut);
    if (!isCut && !wasTold) {
        GUI::Tell(0, StringC(TEXTS, I_WP_OUTSIDE_SELECTED_LINE_TOK), GUI::MessageDialogC::MT_Information);
    }
}

// A successful shift clears the flag, so the next failure is told even in continuous measuring.
void SetoutMethodI::HandleShiftResult(bool isShifted)
{
    if (m_bIgnoreMessages) {
        return;
    }
    if (isShifted) {
        m_bShiftMessageShown = false;
        return;
    }
    TellOnce(m_bShiftMessageShown, [] {
        GenericMessageBox(6616, M_WP_ERROR_6616_TOK, GUI::MessageDialogC::MBR_Ok, GUI::MessageDialogC::MT_Warning);
    });
}

}  // namespace WP
