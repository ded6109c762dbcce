/*
 * Connects the shapefile export to the common export controller, which gets its settings model,
 * title and folder name from the constructor. The settings page and the converter made here both
 * work from that one model. Before an export the user may be asked about overwriting, and the
 * summary adds its own remarks to the common text.
 */
#include "SHP_Controller.h"

#include "API_HostTexts.h"
#include "GMAT_Length.h"
#include "GUI_BaseDialog.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "SHP_Config.h"
#include "SHP_ConfigModel.h"
#include "SHP_Converter.h"
#include "UTL_UtilitySettings.h"

namespace SHP {

ShpControllerC::ShpControllerC()
    : BaseControllerC(new ShpConfigModelC, StringC(AT_ExportShp, T_SHP_MAINDLG_TOK),
                      StringC(AT_ExportShp, P_SHP_FOLDER_NAME_TOK))
{
    SetApplicationId(AT_ExportShp);
}

ShpConfigModelC* ShpControllerC::GetSettings() const
{
    // The cast is unchecked and holds only because the constructor gives the base a
    // ShpConfigModelC.
    return static_cast<ShpConfigModelC*>(GetModel());
}

void ShpControllerC::OnControllerActivated()
{
    // The filter may be that of another day.
    const bool isFiltered = GetSettings()->GetPointFilterSetting().GetFilter() != 0;
    // Without a filter an empty text is set, so that a remark from an earlier activation does not
    // stay.
    GetDialog(DID_Dialog)->SetText(isFiltered ? StringC(AT_ExportShp, M_SHP_FILTERED_TOK) : StringC());
    BaseControllerC::OnControllerActivated();
}

std::unique_ptr<ABL::AppConfigControllerC> ShpControllerC::CreateConfigController()
{
    return std::make_unique<ShpConfigControllerC>(GetSettings());
}

std::unique_ptr<EXP::BaseConverterC> ShpControllerC::CreateConverter(const EXP::BaseConfigC& config)
{
    return std::make_unique<ShpConverterC>(config, *GetSettings());
}

bool ShpControllerC::CheckOutput(const EXP::BaseConfigC& config)
{
    std::error_code error;
    // With the error argument a failed query counts as "not there", so the question comes only for
    // a folder that was really found.
    return !std::filesystem::exists(ShpConverterC::GetFolder(config), error) ||
           GUI::Ask(HT_ConfirmOverwrite, GUI::FormatText(0, HT_ConfirmOverwrite, config.m_strOutputName));
}

StringC ShpControllerC::GetSummary(const EXP::BaseDataInfoC& info) const
{
    const int unit = GMAT::GetUserLengthUnit(UTL::UtilitySettingsC::Get().GetDistanceUnit()).m_eUnit;
    StringC summary =
        BaseControllerC::GetSummary(info) + L" " +
        GUI::FormatText(AT_ExportShp, M_SHP_UNIT_TOK, StringC(GMAT::GetLengthUnitInfo(unit).m_szShortName));
    if (info.m_iPointsWithoutPlace > 0) {
        summary += L" " + GUI::FormatText(AT_ExportShp, M_SHP_WITHOUT_PLACE_TOK, info.m_iPointsWithoutPlace);
    }
    if (info.m_bNeedsSystem) {
        summary += L" " + StringC(AT_ExportShp, M_SHP_NEEDS_SYSTEM_TOK);
    }
    return summary;
}

}  // namespace SHP
