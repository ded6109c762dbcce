#include "QKP_Model.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "ODM_DbDatabase.h"
#include "QKP_ConfigModel.h"
#include "QKP_Messages.h"
#include "QKP_ZonesList.h"

#include <optional>
#include <utility>

namespace QKP {

QuakepinModelC::QuakepinModelC(ConfigModelC* config)
    : StoGpsStakeoutModelC(config), m_eZoneFileDevice(ABL::AppSystemInfoC::GetDefaultDevice())
{
}

QuakepinModelC::~QuakepinModelC() = default;

ConfigModelC* QuakepinModelC::GetConfigModel() const
{
    return static_cast<ConfigModelC*>(StoGpsStakeoutModelC::GetConfigModel());
}

void QuakepinModelC::OpenControlJob()
{
    m_oControlJob.Open(ABL::JobHelperC::JUT_DataJob);
    ODM::DbDatabaseC* const job = m_oControlJob.GetDatabase();
    const StringC path = job != nullptr ? job->GetPath() : StringC();
    const bool isSame = std::exchange(m_strControlJob, path) == path;
    // Found anew: the job may have been closed meanwhile.
    SetTarget(isSame ? ODM::DbTechnicalPointRefC(job, GetTarget().GetUniqueId()) : ODM::DbTechnicalPointRefC());
}

std::shared_ptr<const ZoneSetC> QuakepinModelC::GetZones()
{
    std::optional<ProgressC> progress;  // not for zones that are at hand
    return m_zonesFile.GetZones(GetConfigModel()->m_zones.m_bKeepOutline, [&progress](unsigned) {
        if (!progress) {
            progress.emplace(M_QKP_CHECKING_ZONES);
        }
        progress->Refresh();
        return true;
    });
}

bool QuakepinModelC::UpdateControlTestZones(bool discard)
{
    const bool isWanted = GetConfigModel()->m_zones.m_bZoneControlCheck;
    if (discard || !isWanted) {
        m_vecControlInsideZones.clear();
        m_poControlTestZonesListIter.reset();
    }
    if (m_bZonesActive && isWanted && m_poControlTestZonesListIter == nullptr) {
        auto zones = std::make_unique<ZonesListIteratorC>(this, ZonesListIteratorC::ZL_All);
        if (!zones->IsLoaded()) {
            return false;
        }
        m_poControlTestZonesListIter = std::move(zones);
    }
    return true;
}

bool QuakepinModelC::IsInsideControlZones(const SDI::PositionC& place)
{
    m_vecControlInsideZones.clear();
    if (VERIFY(m_poControlTestZonesListIter != nullptr)) {
        m_vecControlInsideZones = m_poControlTestZonesListIter->FindInsideZones(place);
    }
    return !m_vecControlInsideZones.empty();
}

}  // namespace QKP
