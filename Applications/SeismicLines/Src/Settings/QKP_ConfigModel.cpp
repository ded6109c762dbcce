#include "QKP_ConfigModel.h"

#include "CPI_Archive.h"
#include "QKP_Texts.h"

#include <functional>

namespace QKP {
namespace {

using ModelT = ConfigModelC;

/// Hands over getter, setter and default of each value, in the order of the record.
template <class VisitorT>
void VisitSettings(VisitorT visit)
{
    constexpr short on = 0, off = 1;
    const auto visitReference = [&visit](int orientation) {
        visit([orientation](const ModelT& model) { return model.GetOrientationReference(orientation); },
              [orientation](ModelT& model, const StringC& name) { model.SetOrientationReference(orientation, name); },
              StringC());
    };
    const auto visitMember = [&visit](auto ModelT::ZoneSettingsT::*member, auto initial) {
        visit([member](const ModelT& model) { return model.m_zones.*member; },
              [member](ModelT& model, auto value) { model.m_zones.*member = value; }, initial);
    };
    const ModelT::ZoneSettingsT zones;

    visit(&ModelT::GetMaskUse, &ModelT::SetMaskUse, off);
    visit(&ModelT::GetDisplayMaskName, &ModelT::SetDisplayMaskName, StringC());
    visit(&ModelT::GetNextPointUse, &ModelT::SetNextPointUse, off);
    visit(&ModelT::GetPosCheckUse, &ModelT::SetPosCheckUse, off);
    visit(&ModelT::GetPosCheckLimit, &ModelT::SetPosCheckLimit, 0.02);
    visit(&ModelT::GetHgtCheckUse, &ModelT::SetHgtCheckUse, off);
    visit(&ModelT::GetHgtCheckLimit, &ModelT::SetHgtCheckLimit, 0.02);
    visit(&ModelT::GetHeightValueUse, &ModelT::SetHeightValueUse, off);
    visit(&ModelT::GetHeightValue, &ModelT::SetHeightValue, 0.0);
    visit(&ModelT::GetHeightUse, &ModelT::SetHeightUse, off);
    visit(&ModelT::GetReserved, &ModelT::SetReserved, short{0});
    visit(&ModelT::GetGuideUse, &ModelT::SetGuideUse, on);
    visit(&ModelT::GetStorePtIDMethod, &ModelT::SetStorePtIDMethod, short{ModelT::SPM_Target});
    visit(&ModelT::GetPrefixorSuffixStr, &ModelT::SetPrefixorSuffixStr, Text(V_QKP_PREFIX));
    visit(&ModelT::GetStakeMode, &ModelT::SetStakeMode, short{ModelT::SM_Orthogonal});
    visit(&ModelT::GetOrientation, &ModelT::SetOrientation, short{ModelT::OT_Automatic});
    for (int orientation = ModelT::OT_Point; orientation <= ModelT::OT_MeasLine; ++orientation) {
        visitReference(orientation);
    }
    visit(&ModelT::GetBeepUse, &ModelT::SetBeepUse, off);
    visit(&ModelT::GetDistType, &ModelT::SetDistType, short{ModelT::DT_Space});
    visit(&ModelT::GetBeepDistance, &ModelT::SetBeepDistance, 0.5);
    visit(&ModelT::GetGuideUse, &ModelT::SetGuideUse, on);  // the record has it twice
    visitMember(&ModelT::ZoneSettingsT::m_bKeepOutline, zones.m_bKeepOutline);
    visitMember(&ModelT::ZoneSettingsT::m_dNavigationRadius, zones.m_dNavigationRadius);
    visitMember(&ModelT::ZoneSettingsT::m_nMaxNavigationZones, zones.m_nMaxNavigationZones);
    visitMember(&ModelT::ZoneSettingsT::m_bZoneControlCheck, zones.m_bZoneControlCheck);
    visitMember(&ModelT::ZoneSettingsT::m_bNavigationCheck, zones.m_bNavigationCheck);
    visitMember(&ModelT::ZoneSettingsT::m_bInsideMessage, zones.m_bInsideMessage);
    visit([](const ModelT& model) { return model.m_nOffsetCheck; },
          [](ModelT& model, short value) { model.m_nOffsetCheck = value; }, off);
    // Older records end here.
    visit(&ModelT::GetLogOn, &ModelT::SetLogOn, false);
    visit(&ModelT::GetLogFile, &ModelT::SetLogFile, StringC());
    visit(&ModelT::GetLogFormat, &ModelT::SetLogFormat, StringC());
}

}  // namespace

ConfigModelC::ConfigModelC()
{
    SetVersion(2);
    SetConfigurationId(1);
    SetApplicationId(APP_ID);
    SetTitle(Text(T_QKP_NAME));
    ReadSettings(nullptr);
}

void ConfigModelC::ReadSettings(CPI::ArchiveC* archive)
{
    bool isRead = true;
    VisitSettings([&](auto, auto set, auto value) {
        isRead = isRead && (archive == nullptr || archive->ReadIfThere(value));
        std::invoke(set, *this, value);
    });
    if (!isRead) {
        ReadSettings(nullptr);
    }
}

void ConfigModelC::WriteSettings(CPI::ArchiveC& archive)
{
    VisitSettings([this, &archive](auto get, auto, auto initial) {
        const decltype(initial) value = std::invoke(get, *this);
        archive.Write(value);
    });
}

}  // namespace QKP
