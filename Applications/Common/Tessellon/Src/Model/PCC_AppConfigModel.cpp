/*
 * Keeps the user's settings as typed items. One table gives the start values and, through them,
 * the item types; the constructor adds the items from it and InitItems then fills them. The
 * getters read through GetSetting, where a preset stands in for a field left empty, so callers get
 * a usable value without checking. Some getters combine several items, as for meshing and roads.
 * The search in the list of changes stands apart and reads no item.
 */
#include "PCC_AppConfigModel.h"

#include "API_Assert.h"
#include "GUIEx_FileListIterator.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "PCC_AppModel.h"
#include "PCC_ColorScaleTemplates.h"
#include "PCC_Tokens.h"
#include "WP_RoadBusinessConfig.h"

#include <algorithm>
#include <variant>

namespace PCC {

namespace {

using SettingT = std::pair<AppConfigModel::ItemT, std::variant<double, bool, int>>;

// The variant's alternative also decides the type of the item, so a real setting needs a decimal
// point: 5.0 makes a real item, 5 would make an integer one.
const SettingT SETTINGS[] = {
    {AppConfigModel::MI_CalcMinDist, -0.5},
    {AppConfigModel::MI_CalcMaxDist, 0.5},
    {AppConfigModel::MI_InvertProjectionSign, false},
    {AppConfigModel::MI_ShowMeshContour, false},
    {AppConfigModel::MI_ShowMeshFaces, false},
    {AppConfigModel::MI_ShowMeshFacesNormals, false},
    {AppConfigModel::MI_MeshFacesNormalsSize, 0.2},
    {AppConfigModel::MI_ShowPrimitives, true},
    {AppConfigModel::MI_ShowNormalVector, false},
    {AppConfigModel::MI_PointSize, PCS_Large},
    {AppConfigModel::MI_MeshMethod1, true},
    {AppConfigModel::MI_MeshMethod2, false},
    {AppConfigModel::MI_MeshMethod3, false},
    {AppConfigModel::MI_MeshDeviationError, 0.03},
    {AppConfigModel::MI_FilterMinDistanceBetweenPoints, 5.0},
    {AppConfigModel::MI_CopyImages, true},
    {AppConfigModel::MI_ExportPoints, true},
    {AppConfigModel::MI_WorkingCorridor, 200.0},
    {AppConfigModel::MI_TunnelProfileType, 0},
    {AppConfigModel::MI_ApplicationMode, AM_Normal},
};

// Folder and pattern have to agree with AppModel::MakeTempDxfFileName, or files left over would
// stay and take up its numbers.
void DeleteTempDxfFiles()
{
    const StringC folder = IO::Utils::ComposePath(TEMP_DXF_DEVICE, IO::F_Root);
    for (const StringC& path : GUIEx::FileListIteratorC::ScanDirectory(folder, L"QV_TempFile_*.dxf", false)) {
        IO::File::Delete(path);
    }
}

}  // namespace

AppConfigModel::AppConfigModel()
{
    const StringC name(AT_AppId, EPMM_PCC_APP_NAME_MENU_TOK);
    SetApplicationId(AT_AppId);
    SetConfigurationId(1);
    SetVersion(6);
    SetTitle(name);
    // Same order as the alternatives of the variant, since index() picks from here: 0.5 has index
    // 0 and gives VT_Real, true has index 1 and gives VT_Boolean.
    constexpr GModelC::ValueTypeT types[] = {VT_Real, VT_Boolean, VT_Long};
    for (const auto& [id, value] : SETTINGS) {
        VERIFY(AddItem(id, types[value.index()]));
    }
    InitItems();
    DeleteTempDxfFiles();
}

// Needs the items to exist. It adds none, so it can run again to bring back the start values and
// the colour scale.
void AppConfigModel::InitItems()
{
    for (const auto& [id, value] : SETTINGS) {
        // visit passes the value in its own type, which selects the fitting SetItemVal.
        std::visit([this, id = id](auto start) { VERIFY(SetItemVal(id, start)); }, value);
    }
    m_ColorScale = CreateSystemColorScale(1);
}

// T follows from the preset, so a caller whose preset is an enumerator has to name int itself.
template <class T>
T AppConfigModel::GetSetting(int id, T preset) const
{
    GetItemVal(id, preset);  // missing when the user has left the field empty
    return preset;
}

double AppConfigModel::GetCalcMinDist() const
{
    return GetSetting(MI_CalcMinDist, -0.5);
}

double AppConfigModel::GetCalcMaxDist() const
{
    return GetSetting(MI_CalcMaxDist, 0.5);
}

bool AppConfigModel::GetInvertProjectionSign() const
{
    return GetSetting(MI_InvertProjectionSign, false);
}

bool AppConfigModel::GetShowNormalVector() const
{
    return GetSetting(MI_ShowNormalVector, false);
}

bool AppConfigModel::GetExportPoints() const
{
    return GetSetting(MI_ExportPoints, false);
}

int AppConfigModel::GetApplicationMode() const
{
    return GetSetting<int>(MI_ApplicationMode, AM_Normal);
}

// Begins with the defaults, so nothing the caller had in params survives. The first method
// switched on wins: method 1 keeps the default, method 2 gives 3, method 3 gives 5. With all three
// off the result is 1.
MeshingParameters& AppConfigModel::GetMeshingParameters(MeshingParameters& params) const
{
    params = {};
    if (!GetSetting(MI_MeshMethod1, false)) {
        params.MeshMethod = GetSetting(MI_MeshMethod2, false) ? 3 : GetSetting(MI_MeshMethod3, false) ? 5 : 1;
    }
    params.MeshDeviationError = GetSetting(MI_MeshDeviationError, params.MeshDeviationError);
    params.FilterMinDistanceBetweenPoints =
        GetSetting(MI_FilterMinDistanceBetweenPoints, params.FilterMinDistanceBetweenPoints);
    return params;
}

// The start value 200.0 gives 100.0 to either side; an empty field gives 0.
double AppConfigModel::GetReach() const
{
    return GetSetting(MI_WorkingCorridor, 0.0) / 2.0;
}

// The caller's own values serve as presets, so an empty field leaves them as they were.
WP::RoadBusinessConfig& AppConfigModel::GetRoadParameters(WP::RoadBusinessConfig& config) const
{
    config.Road.WorkingCorridor = GetSetting(MI_WorkingCorridor, config.Road.WorkingCorridor);
    config.Tunnel.ProfileDefinition = static_cast<WP::RoadBusinessConfig::TunnelCfg>(
        GetSetting<int>(MI_TunnelProfileType, config.Tunnel.ProfileDefinition));
    return config;
}

bool AppConfigModel::ContainsId(unsigned id) const
{
    return std::find(m_ChangedItems.begin(), m_ChangedItems.end(), id) != m_ChangedItems.end();
}

// False for an empty list of ids.
bool AppConfigModel::ContainsAnyId(const std::vector<unsigned>& ids) const
{
    return std::any_of(ids.begin(), ids.end(), [this](unsigned id) { return ContainsId(id); });
}

}  // namespace PCC
