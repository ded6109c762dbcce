/*
 * Keeps the settings of the pipeline application for one kind of sensor and offers them on three
 * pages. The constructor loads the stored values into the model, the pages then work directly on
 * its settings record, and the archive methods read and write that record as a whole.
 */
#include "DCW_Config.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "CPI_Record.h"
#include "DCW_ConfigModel.h"
#include "DCW_ConfigPages.h"
#include "DCW_Message.h"

namespace DCW {
namespace {

constexpr unsigned ARCHIVE_VERSION = 2;

}  // namespace

ConfigControllerC::ConfigControllerC(int sensorKind)
    : TLY::ConfigControllerC(new ConfigModelC, APP_ID, sensorKind, ARCHIVE_VERSION, StringC(APP_ID, TX_Settings))
{
    VERIFY(LoadConfigData());
}

ConfigModelC* ConfigControllerC::GetModel() const
{
    return static_cast<ConfigModelC*>(TLY::ConfigControllerC::GetModel());
}

// The other model has to be a ConfigModelC of this namespace, as the cast is unchecked. The copy
// is stored at once.
void ConfigControllerC::TakeOver(const TLY::ConfigModelC& other)
{
    GetModel()->m_settings = static_cast<const ConfigModelC&>(other).m_settings;
    VERIFY(StoreConfigData());
}

void ConfigControllerC::SetFactoryDefaults()
{
    // Assigned into the existing record, because the pages hold references to its fields. Nothing
    // is stored here.
    GetModel()->m_settings = ConfigModelDataC();
}

void ConfigControllerC::ReadConfigValues(CPI::ArchiveC& archive, unsigned)
{
    CPI::ReadRecord(archive, GetModel()->m_settings);
}

// The counterpart of ReadConfigValues: it writes the record to the archive, and does nothing
// without one.
void ConfigControllerC::ReadModel(unsigned, CPI::ArchiveC* archive)
{
    if (archive != nullptr) {
        CPI::WriteRecord(*archive, GetModel()->m_settings);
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
    // Looked at after the base class has handled F1. It is a notice only, and the settings stay as
    // they are.
    if (settings.m_bComputeDepthOfCover && settings.m_eCoverReference == CR_TerrainModel &&
        !ABL::AppSystemInfoC::Instance()->IsJobAvailable(ABL::AppSystemInfoC::JM_DtmJob)) {
        Tell(8534, M_NoTerrainJob);
    }
}

}  // namespace DCW
