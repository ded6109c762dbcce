/*
 * Holds the tunnel settings, gives them their defaults and reads them from a configuration
 * archive. Tables drive this: they pair items with default values, and fix the order in which the
 * archive holds them. The constructor has to add the items before it loads, as defaults and
 * archived values are both written through SetItemVal. An archive of another version makes Load
 * fall back on the defaults.
 */
#include "WPT_TunnelConfigModel.h"

#include "API_Assert.h"
#include "CPI_ConfigSetArchive.h"
#include "GMAT_Constants.h"
#include "ODM_DbApplication.h"
#include "WP_Tokens.h"

#include <variant>

namespace WPT {
namespace {

using C = TunnelConfigModelC;

constexpr unsigned TUNNELS = ODM::DbApplicationC::AT_Tunneling;

struct DefaultT {
    int m_iItem;
    std::variant<short, double, bool> m_value;
};

// The type of each value matters: the constructor registers a short as VT_Short and anything else
// as VT_Real, so a bool here would become a real.
constexpr DefaultT s_own[] = {
    {C::MI_NotUsed, short{1}},
    {C::MI_nTunnelProfileType, short{0}},
    {C::MI_dQualityProfileUpperLimit, 0.02},
    {C::MI_dQualityProfileLowerLimit, -0.02},
    {C::MI_nScanRotationType, short{1}},
    {C::MI_nScanTightBehaviourType, short{0}},
    {C::MI_dScanTightTolerance, 0.5},
    {C::MI_dScanTightIgnore, 0.0},
    {C::MI_nScanAreaMethodType, short{1}},
    {C::MI_nJumboGuidanceType, short{0}},
};
// Applied by Init only. The chord length is 100 US survey feet in metres, about 30.48.
constexpr DefaultT s_road[] = {
    {C::MI_bCalcChainAlongChord, false},
    {C::MI_dChainCalcChordLength, 100.0 / GMAT::M_TO_USFOOT},
    {C::MI_nAutoPositionType, short{WP::AUTOPOS_Advanced}},
    {C::MI_nAutoPositLayerOn, short{WP::LASER_OnPoint}},
};

/// In the order of the archive.
constexpr int s_stored[] = {C::MI_NotUsed,
                            C::MI_nTunnelProfileType,
                            C::MI_dQualityProfileUpperLimit,
                            C::MI_nScanRotationType,
                            C::MI_nScanTightBehaviourType,
                            C::MI_dScanTightTolerance,
                            C::MI_dScanTightIgnore,
                            C::MI_nScanAreaMethodType,
                            C::MI_nJumboGuidanceType,
                            C::MI_dQualityProfileLowerLimit};

template <std::size_t COUNT>
void SetDefaults(C& settings, const DefaultT (&items)[COUNT])
{
    for (const DefaultT& item : items) {
        VERIFY(std::visit([&](auto value) { return settings.SetItemVal(item.m_iItem, value); }, item.m_value));
    }
}

bool ReadItem(CPI::ArchiveC& archive, C& settings, int item)
{
    API::ValueTypeT type{};
    settings.GetItemType(item, type);
    if (type == API::VT_Short) {
        // A short takes the room of an int in the archive; reading less would shift all that
        // follows.
        int number = 0;
        return archive.Read(number) && settings.SetItemVal(item, static_cast<short>(number));
    }
    double length = 0.0;
    return archive.Read(length) && settings.SetItemVal(item, length);
}

}  // namespace

TunnelConfigModelC::TunnelConfigModelC()
{
    SetConfigurationId(TUNNELS);
    SetApplicationId(TUNNELS);
    for (const DefaultT& item : s_own) {
        VERIFY(AddItem(item.m_iItem, item.m_value.index() == 0 ? API::VT_Short : API::VT_Real));
    }
    VERIFY(AddItem(MI_strAutoPosition, API::VT_WString));
    VERIFY(TunnelConfigModelC::LoadConfigData());
    // Set after loading, so that this text replaces whatever was loaded.
    VERIFY(SetItemVal(MI_strAutoPosition, StringC(WP::TEXTS, WP::P_WPT_POS_BEHAVIOR_TOK)));
}

void TunnelConfigModelC::Init()
{
    SetDefaults(*this, s_own);
    SetDefaults(*this, s_road);
}

bool TunnelConfigModelC::Load(CPI::ConfigSetArchiveC* archive)
{
    constexpr unsigned known = 4;

    if (!VERIFY(archive != nullptr)) {
        return false;
    }
    RoadConfigModelC::Load(archive);
    unsigned version = 0;
    unsigned marker = 0;
    VERIFY(archive->GetVersionNumber(&version));
    archive->Read(marker);
    // The first number is either the application id, and then GetVersionNumber counts, or the
    // version itself. The id with version 4 is read on, and so is a leading 4; a leading 3 gives
    // the defaults.
    if ((marker == TUNNELS ? version : marker) != known) {
        Init();
        return true;
    }
    // Defaults come first, so that the items after a failed read have them and not older values.
    SetDefaults(*this, s_own);
    for (const int item : s_stored) {
        // A value of another type would put all that follow into the wrong settings.
        if (!ReadItem(*archive, *this, item)) {
            break;
        }
    }
    return true;
}

}  // namespace WPT
