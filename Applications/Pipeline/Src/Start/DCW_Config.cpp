#include "DCW_Config.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "CPI_Archive.h"
#include "DCW_ConfigModel.h"
#include "DCW_ConfigPages.h"
#include "DCW_Message.h"

namespace DCW {
namespace {

constexpr unsigned ARCHIVE_VERSION = 2;

}  // namespace

void ReadSettings(CPI::ArchiveC& archive, unsigned version, SettingsT& settings)
{
    const auto readNumber = [&archive](int& number) {
        if (short stored = 0; archive.Read(stored)) {
            number = stored;
        }
    };
    archive.Read(settings.m_bPromptForPUP);
    archive.Read(settings.m_dPUPLengthLimit);
    archive.Read(settings.m_bCheckWeldAdjacentJointsLength);
    archive.Read(settings.m_dWeldAdjacentJointsLengthLimit);
    readNumber(settings.m_eWeldAdjacentJointsLengthType);
    archive.Read(settings.m_bComputeDepthOfCover);
    readNumber(settings.m_eCoverReference);
    archive.Read(settings.m_dCoverHzDistanceLimit);
    archive.Read(settings.m_strFixedHeightPoint);
    archive.Read(settings.m_bCheckWeldDepthOfCover);
    archive.Read(settings.m_dWeldDepthLimit);
    if (version >= 2) {
        readNumber(settings.m_ePUPIdSuffix);
        archive.Read(settings.m_bCheckWeldReferenceLineOffset);
        archive.Read(settings.m_dWeldReferenceLineOffsetLimit);
    }
}

void WriteSettings(CPI::ArchiveC& archive, const SettingsT& settings)
{
    archive.Write(settings.m_bPromptForPUP);
    archive.Write(settings.m_dPUPLengthLimit);
    archive.Write(settings.m_bCheckWeldAdjacentJointsLength);
    archive.Write(settings.m_dWeldAdjacentJointsLengthLimit);
    archive.Write(static_cast<short>(settings.m_eWeldAdjacentJointsLengthType));
    archive.Write(settings.m_bComputeDepthOfCover);
    archive.Write(static_cast<short>(settings.m_eCoverReference));
    archive.Write(settings.m_dCoverHzDistanceLimit);
    archive.Write(settings.m_strFixedHeightPoint);
    archive.Write(settings.m_bCheckWeldDepthOfCover);
    archive.Write(settings.m_dWeldDepthLimit);
    archive.Write(static_cast<short>(settings.m_ePUPIdSuffix));
    archive.Write(settings.m_bCheckWeldReferenceLineOffset);
    archive.Write(settings.m_dWeldReferenceLineOffsetLimit);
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
    SettingsT& own = GetModel()->m_settings;
    const SettingsT before = own;
    own = static_cast<const ConfigModelC&>(other).m_settings;
    own.m_ePUPIdSuffix = before.m_ePUPIdSuffix;
    own.m_bCheckWeldReferenceLineOffset = before.m_bCheckWeldReferenceLineOffset;
    own.m_dWeldReferenceLineOffsetLimit = before.m_dWeldReferenceLineOffsetLimit;
    VERIFY(StoreConfigData());
}

void ConfigControllerC::SetFactoryDefaults()
{
    GetModel()->m_settings = SettingsT();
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
    SettingsT& settings = GetModel()->m_settings;
    VERIFY(AddPage(new GeneralPageDialogC(settings), StringC(APP_ID, TX_General)));
    VERIFY(AddPage(new ChecksPageDialogC(settings), StringC(APP_ID, TX_Checks)));
    VERIFY(AddPage(new HeightsPageDialogC(settings), StringC(APP_ID, TX_Heights)));
    TLY::ConfigControllerC::OnInitController();
}

void ConfigControllerC::OnF1Pressed()
{
    TLY::ConfigControllerC::OnF1Pressed();
    const SettingsT& settings = GetModel()->m_settings;
    if (settings.m_bComputeDepthOfCover && settings.m_eCoverReference == CR_TerrainModel &&
        !ABL::AppSystemInfoC::Instance()->IsJobAvailable(ABL::AppSystemInfoC::JM_DtmJob)) {
        Tell(8534, M_NoTerrainJob);
    }
}

}  // namespace DCW
