/*
 * Cuts a tunnel layer at a chainage into a cross section, and reads and stores the attributes the
 * cut needs. CutLayer, CutDefinedProfile and CutProfile first collect settings and models through
 * GetSetout, then put the axis node into the section, and then let ComputeProfileSection add the
 * lining, which takes its height from the axis. They share the layer's profile cache, the range of
 * unchanged shape and the last edge, so a cut by one of them affects whether CutProfile can reuse
 * its previous result.
 */
#include "WPT_TunnelLayer.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbTransaction.h"
#include "WPT_TunnelConfigModel.h"
#include "WPT_TunnelObjectWizardModel.h"
#include "WPT_TunnelSetoutModel.h"
#include "WP_ConfigContainer.h"
#include "WP_CrossSectionNode.h"
#include "WP_RoadBusinessConfig.h"
#include "WP_SetoutItem.h"

namespace WPT {

using namespace WP;

namespace {

constexpr const char* DIRECTION_FIELD = "_ProfileDir";
constexpr const char* ROTATE_FIELD = "_RotateProf";

/// What a cut depends on.
struct SetoutT {
    TunnelSetoutModelC* m_pModel;  ///< null as long as nothing is staked or checked
    TunnelObjectWizardModelC* m_pWizard;
    int m_iProfileType;
    bool m_bSelected;  ///< the layer is the one that is staked or checked

    bool HasProfiles() const { return m_iProfileType == RoadBusinessConfig::TP_Vertical || IsPerpendicular(); }
    bool IsPerpendicular() const { return m_iProfileType == RoadBusinessConfig::TP_Perpendicular; }
};

// Fails when the wizard or the tunnel settings are missing, but not without a setout model;
// callers that need the model test it themselves.
bool GetSetout(const TunnelLayerC& layer, SetoutT& setout)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    setout.m_pModel = dynamic_cast<TunnelSetoutModelC*>(configs.GetActiveSetoutModel());
    setout.m_pWizard = dynamic_cast<TunnelObjectWizardModelC*>(configs.GetActiveObjectWizardModel());
    const auto* settings = dynamic_cast<TunnelConfigModelC*>(configs.GetActiveRoadConfigModel());
    if (!VERIFY(setout.m_pWizard != nullptr && settings != nullptr)) {
        return false;
    }
    short profileType = 0;
    VERIFY(settings->GetItemVal(TunnelConfigModelC::MI_nTunnelProfileType, profileType));
    setout.m_iProfileType = profileType;
    const auto selected = setout.m_pWizard->GetSelectedLayer();
    // Being selected implies a model, which is why CutLayer uses m_pModel without a test of its
    // own once m_bSelected is true.
    setout.m_bSelected =
        setout.m_pModel != nullptr && !selected.IsNull() && selected->GetUniqueId() == layer.GetUniqueId();
    return true;
}

// GetProfileReferenceHeight reads the first additional node as the axis height of perpendicular
// profiles.
void AddAxisHeight(CrossSectionC& section, const RCL::DoubleC& height)
{
    section.AddAdditionalNode(GMP::RefCountPtrC<RCL::SectionNodeC>(
        new CrossSectionNodeC(RCL::DoubleC(0.0), height, CrossSectionNodeC::UT_Free)));
}

}  // namespace

bool TunnelLayerC::CutAxis(const GMP::LineC& cuttingLine, CrossSectionC& section) const
{
    const auto axis = GetCentreline().Cast<RoadStringlineC>();
    if (!VERIFY(!axis.IsNull())) {
        return false;
    }
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    axis->CutStringline(cuttingLine, node, true);
    section.AddNode(node);
    return true;
}

void TunnelLayerC::CutLayer(const GMP::LineC& cuttingLine, const RCL::ChainageC& chainage, CrossSectionC& section)
{
    section.SetEmpty();
    SetoutT setout;
    if (!GetSetout(*this, setout)) {
        return;
    }
    // Emptied before the early returns that follow, so no scaled outline of an earlier cut
    // survives a failed one.
    if (setout.m_bSelected) {
        setout.m_pModel->GetScaledSection()->SetEmpty();
    }
    if (!chainage.IsValid()) {
        m_iLastCutError = HasProfileStringlines() ? CE_NoChainage : m_iLastCutError;
        return;
    }
    if (!CutAxis(cuttingLine, section) || !setout.HasProfiles()) {
        return;
    }
    if (setout.m_pModel != nullptr && setout.IsPerpendicular()) {
        if (const RCL::DoubleC height = setout.m_pModel->GetDouble(MVI_ActHgtCtlPrp); height.IsValid()) {
            AddAxisHeight(section, height);
        }
    }
    RCL::DoubleC rotation;
    m_iLastCutError = ComputeProfileSection(chainage, section, rotation);
    if (!setout.m_bSelected) {
        return;
    }
    // Written after a failed cut as well, so that the angle of an earlier chainage doesn't remain
    // in the model.
    setout.m_pModel->SetDouble(MVI_ActProfileRot, rotation);
    if (m_iLastCutError == CE_None && setout.m_pWizard->GetApplyShiftTunnel()) {
        VERIFY(ScaleSection(section, setout.m_pWizard->GetShiftBeginTunnel(), *setout.m_pModel->GetScaledSection()));
    }
}

// Unlike CutLayer it reports failure by its return value, leaves m_iLastCutError alone and writes
// the angle to MVI_DefProfileRot, whether or not this layer is the selected one.
bool TunnelLayerC::CutDefinedProfile(const GMP::LineC& cuttingLine, const RCL::ChainageC& chainage,
                                     CrossSectionC& section, CrossSectionC& scaled)
{
    section.SetEmpty();
    scaled.SetEmpty();
    SetoutT setout;
    if (!VERIFY(chainage.IsValid()) || !GetSetout(*this, setout) || !VERIFY(setout.m_pModel != nullptr) ||
        !CutAxis(cuttingLine, section) || !setout.HasProfiles()) {
        return false;
    }
    RCL::DoubleC rotation;
    const int result = ComputeProfileSection(chainage, section, rotation);
    setout.m_pModel->SetDouble(MVI_DefProfileRot, rotation);
    if (result != CE_None) {
        return false;
    }
    if (setout.m_pWizard->GetApplyShiftTunnel()) {
        VERIFY(ScaleSection(section, setout.m_pWizard->GetShiftBeginTunnel(), scaled));
    }
    return true;
}

bool TunnelLayerC::CutProfile(const RCL::ChainageC& chainage, CrossSectionC& section)
{
    SetoutT setout;
    if (!GetSetout(*this, setout) || !VERIFY(setout.m_pModel != nullptr)) {
        return false;
    }
    const int axisHeight = setout.IsPerpendicular() ? MVI_ActHgtCtlPrp : MVI_ActHgtCtl;
    if (!chainage.IsValid() || !setout.HasProfiles() || !setout.m_pModel->GetDouble(axisHeight).IsValid()) {
        section.SetEmpty();
        return false;
    }
    GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
    // m_pLastEdge is the first edge of the last successful CutProfile; a section that still begins
    // with it holds that result. ComputeProfileSection clears it, so a cut by another method in
    // between forces a rebuild.
    const bool isUnchanged = section.GetEdge(0, edge) && edge == m_pLastEdge;
    // A turned profile can change along the axis even where its shape doesn't, so it is computed
    // afresh.
    if (isUnchanged && !m_bRotate && !NeedsProfileUpdate(chainage)) {
        return true;
    }
    section.SetEmpty();
    // Here the axis stands at height zero, so the lining comes out relative to it; the height in
    // the model was merely required to be valid.
    section.AddNode(GMP::RefCountPtrC<RCL::SectionNodeC>(
        new CrossSectionNodeC(GetCentreline(), RCL::DoubleC(0.0), RCL::DoubleC(0.0), CrossSectionNodeC::UT_Normal)));
    if (setout.IsPerpendicular()) {
        AddAxisHeight(section, 0.0);
    }
    RCL::DoubleC rotation;
    const int result = ComputeProfileSection(chainage, section, rotation);
    if (setout.m_bSelected) {
        setout.m_pModel->SetDouble(MVI_ActProfileRot, rotation);
    }
    if (result != CE_None) {
        return false;
    }
    section.GetEdge(0, m_pLastEdge);
    return true;
}

// GetProfiles keeps its list as long as it isn't empty, so this must run after a stringline or its
// profile has changed.
void TunnelLayerC::InvalidateProfileCache()
{
    m_profiles.clear();
    m_unchangedFrom.Reset();
    m_unchangedTo.Reset();
    m_pLastEdge = nullptr;
    m_iLastCutError = CE_None;
}

bool TunnelLayerC::NeedsProfileUpdate(const RCL::ChainageC& chainage) const
{
    const RCL::DoubleC place = GetPlace(chainage);
    // Negated so that a comparison that fails on an undefined range counts as a need to update.
    return !(place >= m_unchangedFrom && place <= m_unchangedTo);
}

// Judges by the profile of the first stringline alone. Without profile stringlines the direction
// becomes anticlockwise; a missing outline leaves it as it was.
void TunnelLayerC::DetermineProfileDirection()
{
    if (!HasProfileStringlines()) {
        m_iDirection = PD_CounterClockwise;
        return;
    }
    const auto outline = GetStringline(0)->GetProfile();
    if (!VERIFY(!outline.IsNull())) {
        return;
    }
    // Twice the area, positive when drawn anticlockwise.
    double area = 0.0;
    // Starting from the end point closes an open outline with a straight.
    const GMP::Point3DC* last = outline->GetToPoint();
    for (unsigned i = 0; i < outline->GetSegmentCount(); ++i) {
        GMP::RefCountPtrC<GMP::SegmentC> segment;
        outline->GetSegment(i, segment);
        const GMP::Point3DC& from = *segment->GetFromPoint();
        const GMP::Point3DC& to = *segment->GetToPoint();
        area += last->GetX() * from.GetY() - last->GetY() * from.GetX();
        // Adds the chord's cross product and the part between arc and chord. A square with side 1
        // drawn from (0,0) over (1,0) and (1,1) gives 0 + 1 + 1 + 0 = 2.
        area += from.GetX() * to.GetY() - from.GetY() * to.GetX() + 2.0 * segment->GetBulge();
        last = &to;
    }
    m_iDirection = area < 0.0 ? PD_Clockwise : PD_CounterClockwise;
}

// A missing job, a layer the job doesn't contain and a database error all give false; the error is
// logged and goes no further.
bool TunnelLayerC::StoreProfileDirection() const
{
    ODM::DbDatabaseC* job = ConfigContainerC::Instance()->GetActiveJob();
    if (job == nullptr) {
        return false;
    }
    try {
        ODM::DbTransactionC transaction(job);
        transaction.Begin();
        const ODM::DbFeatureRefC layer = ODM::DbLayerExtentC(job).Find(GetUniqueId());
        if (layer.IsNull()) {
            return false;
        }
        layer.GetGenericResult()->SetField(DIRECTION_FIELD, m_iDirection);
        transaction.Commit();
        return true;
    } catch (const ODM::DbErrorC& error) {
        API::Log(nullptr, 4, "Direction of the tunnel's profiles can't be stored: %s", error.what());
        return false;
    }
}

void TunnelLayerC::ReadProfileAttributes(const ODM::DbFeatureRefC& layer)
{
    const ODM::DbGenericResultC& fields = *layer.GetGenericResult();
    if (ODM::DbVariantC value; fields.GetField(ROTATE_FIELD, value)) {
        m_bRotate = value.GetBooleanVal();
    }
    if (ODM::DbVariantC value; fields.GetField(DIRECTION_FIELD, value)) {
        m_iDirection = value.GetIntVal();
    }
}

bool TunnelLayerC::LoadSuperElevations(ODM::DbDatabaseC* job)
{
    m_superElevations.clear();
    const auto axis = GetCentreline();
    if (!VERIFY(job != nullptr) || !VERIFY(!axis.IsNull())) {
        return false;
    }
    const double shift = axis->GetChainageShift().GetDbl();
    for (ODM::DbRoadSuperElevationC record : ODM::DbRoadSuperElevationC::GetAll(job)) {
        if (record.IsValid() && record.GetFeature().GetUniqueId() == GetUniqueId()) {
            // Shifted on the copy, so the chainages in m_superElevations already include the axis'
            // shift.
            record.SetChainage(record.GetChainage() + shift);
            m_superElevations.push_back(record);
        }
    }
    return !m_superElevations.empty();
}

// The pointer goes into the vector and is void once LoadSuperElevations fills it again.
const ODM::DbRoadSuperElevationC* TunnelLayerC::GetSuperElevation(unsigned index) const
{
    return index < m_superElevations.size() ? &m_superElevations[index] : nullptr;
}

}  // namespace WPT
