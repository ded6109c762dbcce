#include "DCW_Config.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "CPI_Archive.h"
#include "DCW_ConfigModel.h"
#include "DCW_ConfigPages.h"
#include "DCW_Message.h"

#include <type_traits>

namespace DCW {
namespace {

constexpr unsigned ARCHIVE_VERSION = 2;

/// In the order in which they are stored. Archives of the first version end before the others.
template <class SettingsT, class VisitorT>
void VisitSettings(SettingsT& settings, unsigned version, VisitorT visit)
{
    visit(settings.m_bPromptForPUP);
    visit(settings.m_dPUPLengthLimit);
    visit(settings.m_bCheckWeldAdjacentJointsLength);
    visit(settings.m_dWeldAdjacentJointsLengthLimit);
    visit(settings.m_eWeldAdjacentJointsLengthType);
    visit(settings.m_bComputeDepthOfCover);
    visit(settings.m_eCoverReference);
    visit(settings.m_dCoverHzDistanceLimit);
    visit(settings.m_strFixedHeightPoint);
    visit(settings.m_bCheckWeldDepthOfCover);
    visit(settings.m_dWeldDepthLimit);
    if (version >= 2) {
        visit(settings.m_ePUPIdSuffix);
        visit(settings.m_bCheckWeldReferenceLineOffset);
        visit(settings.m_dWeldReferenceLineOffsetLimit);
    }
}

}  // namespace

void ReadSettings(CPI::ArchiveC& archive, unsigned version, ConfigModelDataC& settings)
{
    VisitSettings(settings, version, [&archive]<class ValueT>(ValueT& value) {
        if constexpr (std::is_same_v<ValueT, int>) {
            short stored = static_cast<short>(value);
            archive.Read(stored);
            value = stored;
        } else {
            archive.Read(value);
        }
    });
}

void WriteSettings(CPI::ArchiveC& archive, const ConfigModelDataC& settings)
{
    VisitSettings(settings, ARCHIVE_VERSION, [&archive]<class ValueT>(const ValueT& value) {
        if constexpr (std::is_same_v<ValueT, int>) {
            archive.Write(static_cast<short>(value));
        } else {
            archive.Write(value);
        }
    });
}

ConfigControllerC::ConfigControllerC(int sensorKind)
    : TLY::ConfigControllerC(new ConfigModelC, APP_ID, sensorKind, ARCHIVE_VERSION, StringC(APP_ID, TX_Settings))
{
    VERIFY(LoadConfigData());
}

ConfigModelC* ConfigControllerC::GetModel() const
{
    return static_cast<ConfigModelC*>(TLY::ConfigControllerC::GetModel());
}

void ConfigControllerC::TakeOver(const TLY::ConfigModelC& other)
{
    ConfigModelDataC& own = GetModel()->m_settings;
    const ConfigModelDataC before = own;
    own = static_cast<const ConfigModelC&>(other).m_settings;
    own.m_ePUPIdSuffix = before.m_ePUPIdSuffix;
    own.m_bCheckWeldReferenceLineOffset = before.m_bCheckWeldReferenceLineOffset;
    own.m_dWeldReferenceLineOffsetLimit = before.m_dWeldReferenceLineOffsetLimit;
    VERIFY(StoreConfigData());
}

void ConfigControllerC::SetFactoryDefaults()
{
    GetModel()->m_settings = ConfigModelDataC();
}

void ConfigControllerC::ReadConfigValues(CPI::ArchiveC& archive, unsigned version)
{
    ReadSettings(archive, version, GetModel()->m_settings);
}

void ConfigControllerC::ReadModel(unsigned, CPI::ArchiveC* archive)
{
    if (archive != nullptr) {
        WriteSettings(*archive, GetModel()->m_settings);
    }
}

void ConfigControllerC::OnInitController()
{
    SetTitle(StringC(APP_ID, TX_Settings));
    ConfigModelDataC& settings = GetModel()->m_settings;
    VERIFY(AddPage(new GeneralPageDialogC(settings), StringC(APP_ID, TX_General)));
    VERIFY(AddPage(new ChecksPageDialogC(settings), StringC(APP_ID, TX_Checks)));
    VERIFY(AddPage(new HeightsPageDialogC(settings), StringC(APP_ID, TX_Heights)));
    TLY::ConfigControllerC::OnInitController();
}

void ConfigControllerC::OnF1Pressed()
{
    TLY::ConfigControllerC::OnF1Pressed();
    const ConfigModelDataC& settings = GetModel()->m_settings;
    if (settings.m_bComputeDepthOfCover && settings.m_eCoverReference == CR_TerrainModel &&
        !ABL::AppSystemInfoC::Instance()->IsJobAvailable(ABL::AppSystemInfoC::JM_DtmJob)) {
        Tell(8534, M_NoTerrainJob);
    }
}

}  // namespace DCW
