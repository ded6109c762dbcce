/*
 * Keeps a map in step with the road design, the settings and the active setout by hearing their
 * events and turning them into redraws. The constructor listens to the settings and, for a stake
 * map, to the setout model; SetupMap then listens to the map itself, so the map must be set before
 * it. When a view comes up, OnMapShown configures it, calls UpdateMap and then tells the listeners
 * of the map type subject. Changes of settings or setout also end in UpdateMap, which picks what
 * to draw from the view, the map style and the kind of setout. Model, wizard and method are
 * fetched from ConfigContainerC on each use, since they can change or be absent.
 */
#include "WP_RoadMapHandler.h"

#include "API_Assert.h"
#include "GSV_GeospatialViewCtrl.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLayer.h"
#include "WP_RoadMapHandlerData.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_SetoutType.h"

namespace WP {

namespace {

constexpr int RC_XSectionLayers = 5023;

int GetSetoutType()
{
    return ConfigContainerC::Instance()->GetActiveSetoutType();
}

// The views that are fitted to their content when first opened. A true result also guards the
// index into m_fitOnShow, so a view added here needs a place in that array.
bool IsSectionView(GSV::GeospatialViewTypeT view)
{
    return view == GSV::VT_CrossSection || view == GSV::VT_Centreline;
}

// Lists its views one by one, so orbital and camera do not count and UpdateMap has to name them
// separately.
bool IsPlanView(GSV::GeospatialViewTypeT view)
{
    return view == GSV::VT_Plan || view == GSV::VT_Navigation || view == GSV::VT_Stake;
}

}  // namespace

// Runs while the handler's own m_pData is still unset, so nothing called from here may use the
// handler beyond keeping its address. The observers take pointers to virtual methods, so an
// override in a derived class hears the event.
RoadMapHandlerC::DataT::DataT(RoadMapHandlerC& handler, MapStyleT style)
    : m_eStyle(style),
      m_pTarget(std::make_shared<TargetDataProviderC>(&handler)),
      m_valueObserver(methodToParam(&RoadMapHandlerC::OnValueChanged), &handler),
      m_roadConfigObserver(methodToParam(&RoadMapHandlerC::OnRoadConfigChanged), &handler),
      m_setoutModelObserver(methodToParam(&RoadMapHandlerC::OnSetoutModelChanged), &handler),
      m_selectionObserver(methodToParam(&RoadMapHandlerC::OnGsvSelectionEventArrived), &handler),
      m_mapShownObserver(methodToParam(&RoadMapHandlerC::OnMapShown), &handler)
{
    // Each section view is fitted the first time it opens; OnMapShown clears the flag after that.
    m_fitOnShow.fill(true);
}

RoadMapHandlerC::RoadMapHandlerC(MapStyleT style) : m_pData(std::make_unique<DataT>(*this, style))
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    RoadConfigModelC* const settings = configs.GetActiveRoadConfigModel();
    if (VERIFY(settings != nullptr)) {
        m_pData->m_roadConfigObserver.Attach(settings->GetSubject());
    }
    // A map that only views data never listens to the setout, even when one is active.
    if (SetoutModelC* const model = configs.GetActiveSetoutModel(); style == MS_Stake && model != nullptr) {
        m_pData->m_setoutModelObserver.Attach(model->GetSubject());
    }
}

RoadMapHandlerC::~RoadMapHandlerC()
{
    // SetupMap gave the map a share in this provider, so it may outlive the handler and must drop
    // its pointer back before the handler is gone.
    m_pData->m_pTarget->ForgetHandler();
}

void RoadMapHandlerC::SetGsvCtrl(GSV::GeospatialViewCtrlC* ctrl)
{
    m_pData->m_pGsvCtrl = ctrl;
}

GSV::GeospatialViewCtrlC* RoadMapHandlerC::GetGsvCtrl() const
{
    return m_pData->m_pGsvCtrl;
}

GSV::SelectionC* RoadMapHandlerC::GetSelection() const
{
    return GetGsvCtrl() == nullptr ? nullptr : GetGsvCtrl()->GetSelection();
}

void RoadMapHandlerC::SetRoadJobDatabase(ODM::DbDatabaseC* job)
{
    m_pData->m_roadJob.SetDatabase(job);
}

ODM::DbDatabaseC* RoadMapHandlerC::GetRoadJob() const
{
    return m_pData->m_roadJob.GetDatabase();
}

void RoadMapHandlerC::SetCrossSectionCollection(SectionsT* sections)
{
    m_pData->m_pSections = sections;
}

RoadMapHandlerC::SectionsT* RoadMapHandlerC::GetSections() const
{
    // Another setout may have become active.
    SetoutModelC* const model =
        GetMapStyle() == MS_Stake ? ConfigContainerC::Instance()->GetActiveSetoutModel() : nullptr;
    // A stake map falls back on the collection it was given only while no setout model is active.
    return model == nullptr ? m_pData->m_pSections : model->GetSectionCollection();
}

RoadMapHandlerC::MapStyleT RoadMapHandlerC::GetMapStyle() const
{
    return m_pData->m_eStyle;
}

// Without a map the answer is VT_None, so a test for one particular view needs no null check
// before it.
GSV::GeospatialViewTypeT RoadMapHandlerC::GetGsvType() const
{
    return GetGsvCtrl() == nullptr ? GSV::VT_None : GetGsvCtrl()->GetViewType();
}

OBS::SubjectC* RoadMapHandlerC::GetMapTypeSubject()
{
    return &m_pData->m_mapTypeSubject;
}

void RoadMapHandlerC::AddSubject(OBS::SubjectC* subject)
{
    m_pData->m_valueObserver.Attach(subject);
}

void RoadMapHandlerC::RemoveSubject(OBS::SubjectC* subject)
{
    m_pData->m_valueObserver.Detach(subject);
}

void RoadMapHandlerC::SetShowLinesExcludedInXSecView(bool show)
{
    m_pData->m_bShowExcludedInSection = show;
}

void RoadMapHandlerC::SetShowLinesExcludedInPlanView(bool show)
{
    m_pData->m_bShowExcludedInPlan = show;
}

void RoadMapHandlerC::SetShowExcludedCentreline(bool show)
{
    m_pData->m_bShowExcludedCentreline = show;
}

bool RoadMapHandlerC::SetDrawReversedXSec(bool reversed)
{
    return std::exchange(m_pData->m_bReversed, reversed) != reversed;
}

/// As the arrows beside the section have it.
bool RoadMapHandlerC::IsUserLookingBack() const
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const SetoutModelC* const model = configs.GetActiveSetoutModel();
    const RoadConfigModelC* const settings = configs.GetActiveRoadConfigModel();
    // Looking back turns the section only while staking, not while checking, and only when the
    // orientation setting follows the alignment.
    return GetMapStyle() == MS_Stake && !configs.IsCheckSetoutActive() && model != nullptr && settings != nullptr &&
           model->IsOrientationReverse() && settings->GetOrientation() == ORIENTATE_Alignment;
}

bool RoadMapHandlerC::IsDrawReversedXSec() const
{
    // Two reversals cancel out: with m_bReversed true and the user looking back, right stays
    // right; with just one of them true the section is mirrored. In other views the answer is
    // false, whatever the flags.
    return GetGsvType() == GSV::VT_CrossSection && m_pData->m_bReversed != IsUserLookingBack();
}

// Kinds of setout. Those of tunnels and rails have lines of their own.

bool RoadMapHandlerC::IsRoadStake() const
{
    return GetMapStyle() == MS_Stake &&
           ConfigContainerC::Instance()->GetActiveJobMode() == ABL::AppSystemInfoC::JM_RoadJob;
}

bool RoadMapHandlerC::IsStakeLine() const
{
    return IsRoadStake() && GetSetoutType() == SO_StakeStringline;
}

bool RoadMapHandlerC::IsStakeLocalLine() const
{
    return IsRoadStake() && GetSetoutType() == SO_StakeIndividualStringline;
}

// Covers staking and checking alike: SO_StakeStringline makes both this and IsStakeLine true,
// SO_CheckStringline only this one.
bool RoadMapHandlerC::IsStakeCheckLine() const
{
    return IsStakeLine() || (IsRoadStake() && GetSetoutType() == SO_CheckStringline);
}

bool RoadMapHandlerC::IsStakeCheckLocalLine() const
{
    return IsStakeLocalLine() || (IsRoadStake() && GetSetoutType() == SO_CheckIndividualStringline);
}

// The design in use.

RCL::ChainageC RoadMapHandlerC::GetChainage() const
{
    const SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel();
    return VERIFY(model != nullptr) ? model->GetChainage(MVI_ActSta) : RCL::ChainageC();
}

// Calling this base version is an error in itself: the assertion fails each time and an empty id
// goes back. A map with a selected line has to override it.
ElementIdentityC RoadMapHandlerC::GetSelectedLineId() const
{
    VERIFY(!"only maps that view data have a selected line");
    return {};
}

GMP::RefCountPtrC<RCL::LayerC> RoadMapHandlerC::GetSelectedLayer() const
{
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    return wizard == nullptr ? GMP::RefCountPtrC<RCL::LayerC>() : wizard->GetSelectedLayer();
}

unsigned RoadMapHandlerC::GetSelectedLayerIndex() const
{
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    // Without a wizard this gives 0, which can also be a real index; GetLayerCount tells the two
    // cases apart.
    return wizard == nullptr ? 0 : wizard->GetSelectedLayerIndex();
}

unsigned RoadMapHandlerC::GetLayerCount() const
{
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    return wizard == nullptr ? 0 : wizard->GetLayerCount();
}

GMP::RefCountPtrC<RCL::StringlineC> RoadMapHandlerC::GetChainageStringline() const
{
    // The cast leaves null both when there is no layer and when the layer is not a road layer, so
    // one test covers both.
    const auto layer = GetSelectedLayer().Cast<RoadLayerC>();
    return layer.IsNull() ? GMP::RefCountPtrC<RCL::StringlineC>() : layer->GetChainageStringline();
}

ODM::DbDatabaseC* RoadMapHandlerC::GetDatabaseForStringLineSource(const ElementIdentityC& line) const
{
    // The database that the line carries itself goes first. Only without one does the kind of
    // source decide, and any kind other than road job and data job falls to JM_MeasJob. The result
    // can still be null after the assertion.
    ODM::DbDatabaseC* job = line.GetSourceDatabase();
    if (job == nullptr) {
        using SystemT = ABL::AppSystemInfoC;
        job = line.GetSourceData() == SD_RoadJob   ? GetRoadJob()
              : line.GetSourceData() == SD_DataJob ? SystemT::Instance()->GetJobDatabase(SystemT::JM_DataJob)
                                                   : SystemT::Instance()->GetJobDatabase(SystemT::JM_MeasJob);
    }
    VERIFY(job != nullptr);
    return job;
}

// Setting up the map.

void RoadMapHandlerC::SetupMap()
{
    if (!VERIFY(GetGsvCtrl() != nullptr)) {
        return;
    }
    if (GetMapStyle() == MS_Stake) {
        GetGsvCtrl()->SetTargetDataProvider(m_pData->m_pTarget);
    }
    // From here on each opening of a view runs OnMapShown, which needs the job and sections to
    // have been set.
    m_pData->m_mapShownObserver.Attach(GetGsvCtrl()->GetShownSubject());
    m_pData->m_selectionObserver.Attach(GetSelection()->GetSubject());
    InitGsv();
}

void RoadMapHandlerC::InitGsv()
{
    if (GetMapStyle() != MS_Stake) {
        return;
    }
    const int type = GetSetoutType();
    const bool isTunnel = ConfigContainerC::Instance()->GetActiveJobMode() == ABL::AppSystemInfoC::JM_TunnelJob;
    constexpr int lastStakeType = 500;  // of all applications
    // Types 1 to 500 count as staking. In a road job type 500 is offered the orbital and stake
    // views besides navigation, while type 501 is not. A tunnel job goes without orbital in either
    // case.
    const bool isStake = type >= 1 && type <= lastStakeType;
    GetGsvCtrl()->OfferViewType(GSV::VT_Navigation);
    if (isStake && !isTunnel) {
        GetGsvCtrl()->OfferViewType(GSV::VT_Orbital);
    }
    if (isStake) {
        GetGsvCtrl()->OfferViewType(GSV::VT_Stake);
    }
    if (type != SO_CheckDtm) {
        GetGsvCtrl()->OfferViewType(GSV::VT_CrossSection);
    }
}

void RoadMapHandlerC::SetSelectableTypes(const GSV::ObjectTypeSetC& types, bool several)
{
    GetSelection()->SetSelectableTypes(types);
    GetSelection()->SetMultiSelectionMode(several);
}

void RoadMapHandlerC::ConfigureGsv(GSV::GeospatialViewTypeT view)
{
    if (!VERIFY(GetGsvCtrl() != nullptr)) {
        return;
    }
    const bool isTunnel = ConfigContainerC::Instance()->GetActiveJobMode() == ABL::AppSystemInfoC::JM_TunnelJob;
    if (view == GSV::VT_CrossSection) {
        SetSelectableTypes({GSV::OT_AppData}, true);
    } else if (view <= GSV::VT_Camera || view == GSV::VT_Stake) {
        // Relies on the order of the view enumeration: a view placed before VT_Camera would be
        // given the design job and these selectable types too.
        GetGsvCtrl()->SetDesignJobs({GetRoadJob()});
        if (isTunnel) {
            GetGsvCtrl()->SetJobs({GetRoadJob()});
            SetSelectableTypes({GSV::OT_AppData}, false);
        } else {
            SetSelectableTypes({GSV::OT_AppData, GSV::OT_RoadElement}, false);
        }
        // Comes after the tunnel branch, so that for this setout the jobs set last are those of
        // the DTM.
        if (GetSetoutType() == SO_CheckDtm) {
            GetGsvCtrl()->SetJobs({ABL::AppSystemInfoC::Instance()->GetJobDatabase(ABL::AppSystemInfoC::JM_DtmJob)});
        }
    }
    // Has to come last, because it overrides the selectable types set above.
    if (GetMapStyle() == MS_Stake) {
        ConfigureStakeView(view);
    }
    m_pData->m_bConfigured = true;
}

void RoadMapHandlerC::ConfigureStakeView(GSV::GeospatialViewTypeT view)
{
    // The starting point for all stake views: only the map's own items answer taps, several at a
    // time. Line mode in plan widens this further down.
    SetSelectableTypes({GSV::OT_AppData}, true);
    SetShowExcludedCentreline(!IsStakeCheckLocalLine());
    if (view == GSV::VT_CrossSection) {
        SetShowLinesExcludedInXSecView(IsStakeCheckLine());
        return;
    }
    if (IsPlanView(view) && GetSetoutType() != SO_CheckDtm) {
        GSV::JobVecT jobs{GetRoadJob()};
        // In line mode a line may come from a control job as well, so with two such jobs the map
        // gets three, the road job first.
        if (IsLineMode()) {
            const auto& lineJobs = ABL::AppSystemInfoC::Instance()->GetControlDataJobs();
            jobs.insert(jobs.end(), lineJobs.begin(), lineJobs.end());
        }
        GetGsvCtrl()->SetJobs(jobs);
    }
    if ((view > GSV::VT_Camera && view != GSV::VT_Stake) || GetSetoutType() == SO_CheckDtm) {
        return;
    }
    ShowSelectedLayerOnly();
    if (IsPlanView(view) && IsLineMode()) {
        SetShowLinesExcludedInPlanView(false);
        // Points can be tapped only while staking; when checking, OT_None fills the place in the
        // list.
        const bool takesPoints = IsStakeLine() || IsStakeLocalLine();
        SetSelectableTypes(
            {GSV::OT_AppData, GSV::OT_RoadElement, GSV::OT_Line, takesPoints ? GSV::OT_Point : GSV::OT_None}, false);
        // Follows the setting of the excluded-lines flag above, so that the new value is in force
        // when visibility is worked out.
        UpdateLineVisibility();
    }
}

void RoadMapHandlerC::ShowSelectedLayerOnly()
{
    // Without a selected layer the map keeps the layers it had.
    if (const auto layer = GetSelectedLayer(); !layer.IsNull()) {
        GetGsvCtrl()->SetLayerIds({layer->GetUniqueId()});
    }
}

// Events.

void RoadMapHandlerC::OnMapShown(int, int)
{
    // The order matters here: the setout method learns the view first, changed layers are
    // recalculated next, and only then is the map configured and drawn.
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    RoadConfigModelC* const settings = configs.GetActiveRoadConfigModel();
    if (!VERIFY(GetGsvCtrl() != nullptr) || !VERIFY(settings != nullptr)) {
        return;
    }
    const GSV::GeospatialViewTypeT view = GetGsvType();
    SetoutMethodI* const method = configs.GetActiveSetoutMethod();
    if (method != nullptr) {
        method->SetActiveViewType(view);
    }
    // Null outside the section views; the steps below use it both as a flag to set and as the sign
    // of a section view.
    const auto fitOnShow = IsSectionView(view) ? &m_pData->m_fitOnShow.at(view) : nullptr;
    const bool isAllLayers = GetGsvCtrl()->AreAllXSectionLayersVisible();
    // The map leads and the settings follow. A switch between one layer and all of them changes
    // the extent, hence the new fit, and the layers have to be intersected before the method
    // recalculates with them.
    if (isAllLayers != settings->AreAllXSectionLayersVisible()) {
        settings->SetAllXSectionLayersVisible(isAllLayers);
        if (fitOnShow != nullptr) {
            *fitOnShow = true;
        }
        if (ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel(); VERIFY(wizard != nullptr)) {
            wizard->IntersectLayer(true);
        }
        if (method != nullptr) {
            method->OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
        }
        ResetSelection();
    }
    ConfigureGsv(view);
    if (fitOnShow != nullptr) {
        ResetCrossSectionData();
    }
    UpdateMap();
    // The exchange clears the flag while reading it, so coming back to the same view later keeps
    // the user's zoom.
    if (fitOnShow != nullptr && std::exchange(*fitOnShow, false)) {
        Fit();
    }
    m_pData->m_mapTypeSubject.Notify(0, 0);
    // Set only after drawing, since UpdateMap and FollowPoint compare it with the present view to
    // notice a change. Going from plan to navigation forces the line selection once; the next
    // update in navigation does not.
    m_pData->m_eLastView = view;
}

void RoadMapHandlerC::UpdateMap()
{
    if (!VERIFY(GetGsvCtrl() != nullptr)) {
        return;
    }
    const GSV::GeospatialViewTypeT view = GetGsvType();
    const bool isNewView = view != m_pData->m_eLastView;
    if (IsPlanView(view) && IsLineMode()) {
        // A local line is staked or checked without the centreline being drawn here; the working
        // line and the additional line are drawn for both kinds.
        if (IsStakeCheckLine()) {
            UpdateCenterline();
        }
        UpdateWorkingline();
        UpdateAdditionalLine();
        UpdateRoadSelectedLine();
    } else if (IsPlanView(view) || view == GSV::VT_Camera || (view == GSV::VT_Orbital && GetMapStyle() == MS_Stake)) {
        // The line selection is forced only when the view has just changed.
        UpdateLineSelection(isNewView);
    }
    if (GetMapStyle() == MS_Stake) {
        UpdateCrossSection();
        UpdateTrackedObjects();
    }
}

void RoadMapHandlerC::Fit()
{
    if (!VERIFY(GetGsvCtrl() != nullptr)) {
        return;
    }
    if (IsSectionView(GetGsvType())) {
        GetGsvCtrl()->Fit();
    } else {
        // Only the road job sets the extent, so control jobs on the map do not widen it.
        GetGsvCtrl()->Fit({GetRoadJob()});
    }
}

void RoadMapHandlerC::OnRoadConfigChanged(int code, int)
{
    // Chainages along chords are computed when lines are read.
    VERIFY(code != RoadConfigModelC::RC_ChordChainage);
    const bool isSection = GetGsvType() == GSV::VT_CrossSection;
    // A manual height counts in any view, a change of section layers only while the cross section
    // is open. The setout must be recalculated before the map draws its results.
    if (GetGsvCtrl() == nullptr || GetMapStyle() != MS_Stake ||
        !(code == RoadConfigModelC::RC_ManualHeight || (code == RC_XSectionLayers && isSection))) {
        return;
    }
    SetoutMethodI* const method = ConfigContainerC::Instance()->GetActiveSetoutMethod();
    if (VERIFY(method != nullptr)) {
        method->OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
        UpdateMap();
    }
}

void RoadMapHandlerC::OnSetoutModelChanged(int item, int)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const SetoutModelC* const model = configs.GetActiveSetoutModel();
    if (!VERIFY(model != nullptr)) {
        return;
    }
    // Stays unset for any other item, so the drawing direction changes only on news of the
    // increment itself.
    const RCL::DoubleC increment = item == MVI_DefStaInc ? model->GetDouble(item) : RCL::DoubleC();
    if (increment.IsValid() && !configs.IsCheckSetoutActive()) {
        // An increment of -10 draws the section reversed, one of 10 does not. This happens before
        // the test for a map, so the direction is kept even when none is attached yet.
        SetDrawReversedXSec(increment < 0.0);
    }
    constexpr int RC_DesignChanged = 5025;
    // Model values outside this list change without a redraw.
    const bool concernsMap = item == SetoutModelC::SM_AllChanged || item == RC_DesignChanged ||
                             item == MVI_DefStaShown || item == MVI_DefEst || item == MVI_DefStaInc ||
                             item == MVI_DefHgt;
    if (GetGsvCtrl() == nullptr || !concernsMap) {
        return;
    }
    UpdateMap();
    // The section may still be empty when its view opens, so a fit then would find nothing. The
    // first update that brings content fits it, and the flag keeps later ones from moving the
    // view.
    if (GetGsvType() == GSV::VT_CrossSection && !m_pData->m_bSectionFitted) {
        const SectionT section = GetCrossSection();
        if (!section.IsNull() && !section->IsEmpty()) {
            m_pData->m_bSectionFitted = true;
            Fit();
        }
    }
}

}  // namespace WP
