/*
 * Creates points that stand at the place of another point without being measured, and finds the
 * way back to that point. CreateBatchPoint copies the position of the base, marks the new point as
 * a hidden point and links the base to its result; FindBase follows that link.
 * FindLastMeasuredPoint passes over points marked in this way. The names for new points come from
 * FindFreePointId.
 */
#include "TLY_SamePlace.h"

#include "ABL_IdGenerator.h"
#include "ABL_PointPlace.h"
#include "ABL_SystemState.h"
#include "API_HostTexts.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "RSC_VoicePromptManager.h"
#include "SDI_Position.h"
#include "TLY_HiddenPointResult.h"
#include "TLY_Message.h"
#include "TLY_Model.h"

namespace TLY {
namespace {

using ApplicationT = ODM::DbApplicationC;
using SDI::PositionC;

/// How points are marked that were not measured themselves.
struct HiddenPointT {
    const char* m_szName;
    int m_iKind;
    int m_iApplication;
    int m_iInstrumentGroup;
    int m_iSubClass;
};

constexpr HiddenPointT OPT = {ApplicationT::OPT_HIDDEN_POINT, ApplicationT::RK_TotalStation,
                              ApplicationT::AT_OptHiddenPoint, PositionC::IG_OPT, PositionC::CSC_OptHiddenPoint};
constexpr HiddenPointT GPS = {ApplicationT::GPS_HIDDEN_POINT, ApplicationT::RK_Gnss, ApplicationT::AT_GpsHiddenPoint,
                              PositionC::IG_GNSS, PositionC::CSC_GpsHiddenPoint};

const HiddenPointT& GetHiddenPoint()
{
    // The GPS marks also apply when no sensor is active.
    return ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Opt) ? OPT : GPS;
}

}  // namespace

ODM::DbTechnicalPointRefC FindLastMeasuredPoint(const InventoryModelC& model)
{
    const ODM::DbTechPointClassFilterC measured(PositionC::CCF_Measured | PositionC::CCF_Navigated);
    const ODM::DbTechPointStatusFilterC notDeleted(0, ODM::DbTechnicalPointC::TS_LogDeleted);
    ODM::DbTechnicalPointFilterListC filters;
    filters.Add(&measured);
    filters.Add(&notDeleted);
    for (auto points = ODM::DbTechnicalPointExtentC(model.GetJob()).Query(&filters, ODM::NEWEST_FIRST);
         !points.IsAtEnd(); points.Next()) {
        const auto application = points.Get()->GetApplication();
        const int type = application.IsNull() ? 0 : application->GetApplType();
        if (type != OPT.m_iApplication && type != GPS.m_iApplication) {
            // The newest point that is not a hidden one decides alone. If it comes from another
            // application, the result is null, even if older points of this one exist.
            return type == model.GetApplicationId() ? ABL::FindMeanOrSelf(points.Get()) : ODM::DbTechnicalPointRefC();
        }
    }
    return {};
}

// Writes several records that belong together, so the caller has to run it as one unit.
ODM::DbTechnicalPointRefC CreateBatchPoint(const ODM::DbTechnicalPointRefC& base, const StringC& pointId)
{
    const HiddenPointT& hidden = GetHiddenPoint();
    ODM::DbDatabaseC* job = base.GetDatabase();
    auto application = ODM::DbApplicationC::Find(job, hidden.m_szName, hidden.m_iApplication);
    // Application and abstract point are reused if the job has them, so a series does not create
    // the application again for each point.
    if (application.IsNull()) {
        application = ODM::DbApplicationC::Create(job, hidden.m_szName, hidden.m_iKind, hidden.m_iApplication);
        application->SetVersion(base->GetApplication().IsNull() ? 0 : base->GetApplication()->GetVersion());
    }
    auto id = ODM::DbAbstractPointC::Find(job, pointId);
    if (id.IsNull()) {
        id = ODM::DbAbstractPointC::Create(job, pointId);
    }
    PositionC position = ABL::GetPlace(ABL::FindPlaceOfRow(base), base);
    position.SetCoordinateClass(PositionC::CC_Measured);  // that may be a mean, or typed
    position.SetInstrumentGroup(hidden.m_iInstrumentGroup);
    position.SetCoordinateSubClass(hidden.m_iSubClass);
    const auto point = ODM::DbTechnicalPointC::Create(job, id, position, application);

    const auto result = ODM::DbPointResultC::Create(job, hidden.m_szName, application, point);
    constexpr unsigned derived = 2;
    result->SetFlags(derived);
    HiddenPointResultAccessorC origin;
    origin.Attach(*result);
    // This link is what FindBase reads. Bearing and distance are zero because both points share
    // one place.
    origin.SetAuxPoint(base);
    origin.SetBearing(0.0);
    origin.SetBearingKind(0);
    origin.SetDistKind(0);
    origin.SetHorizDist(0.0);
    return point;
}

ODM::DbTechnicalPointRefC FindBase(const ODM::DbTechnicalPointRefC& point)
{
    ODM::DbTechnicalPointRefC base;
    // Ends at the first result with an auxiliary point; without one the base stays null.
    for (auto results = point->GetPointResults().Query(); base.IsNull() && !results.IsAtEnd(); results.Next()) {
        HiddenPointResultAccessorC origin;
        origin.Attach(*results.Get());
        base = origin.GetAuxPoint();
    }
    return base;
}

StringC FindFreePointId(ODM::DbDatabaseC* job, const ABL::IdGeneratorC& ids, StringC id)
{
    // An id that is given and still free is returned unchanged. With 12 and 13 in use and a
    // generator that counts up, 12 leads to 14.
    while (id.IsEmpty() || !ODM::DbAbstractPointC::Find(job, id).IsNull()) {
        const StringC next = ids.GetNext(id);
        // A generator that yields nothing or the same id again would keep the loop running
        // forever. The empty result tells the caller to end the series.
        if (next.IsEmpty() || next == id) {
            Tell(8450, M_NoPointIdLeft);
            return {};
        }
        id = next;
    }
    return id;
}

void TellPointStored(const StringC& pointId)
{
    GUI::ShowInfoText(GUI::FormatText(0, HT_PointStored, pointId));
    auto* voice = RSC::VoicePromptManagerC::getInstance();
    // The spoken prompt replaces the sound, so only one of them is heard.
    if (voice->IsEnabled()) {
        voice->playSound(RSC::VoicePromptManagerC::VP_PointStored);
    } else {
        RSC::PlaySystemSound(L"POINT_STORED");
    }
}

}  // namespace TLY
