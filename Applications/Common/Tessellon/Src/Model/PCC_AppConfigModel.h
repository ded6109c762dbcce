#pragma once

#include "ABL_AppConfigModel.h"
#include "OBS_Subject.h"
#include "PCC_MeshingParameters.h"

#include <memory>
#include <vector>

namespace WP {
struct RoadBusinessConfig;
}

namespace PCC {

class ColorScale;

enum ApplicationModeT { AM_Normal = 1, AM_Debug = 2 };
enum PointSizeT { PCS_Small = 1, PCS_Large = 2 };

/// The user's settings.
class AppConfigModel : public ABL::AppConfigModelC {
public:
    enum ItemT {
        MI_CalcMinDist = 1,
        MI_CalcMaxDist = 2,
        MI_InvertProjectionSign = 3,
        MI_ShowMeshContour = 4,
        MI_ShowMeshFaces = 5,
        MI_ShowMeshFacesNormals = 6,
        MI_MeshFacesNormalsSize = 7,
        MI_ShowNormalVector = 8,
        MI_ShowPrimitives = 9,
        MI_PointSize = 10,
        MI_MeshMethod1 = 11,
        MI_MeshMethod2 = 12,
        MI_MeshMethod3 = 13,
        MI_MeshDeviationError = 14,
        MI_FilterMinDistanceBetweenPoints = 15,
        MI_ColorScale = 16,  ///< no item, only a number in the list of changes
        MI_CopyImages = 17,
        MI_ExportPoints = 18,
        MI_WorkingCorridor = 19,
        MI_TunnelProfileType = 21,
        MI_ApplicationMode = 22,
    };

    /// Deletes the temporary files that earlier runs left behind.
    AppConfigModel();

    void InitItems();

    double GetCalcMinDist() const;
    double GetCalcMaxDist() const;
    bool GetInvertProjectionSign() const;
    bool GetShowNormalVector() const;
    bool GetExportPoints() const;
    int GetApplicationMode() const;
    MeshingParameters& GetMeshingParameters(MeshingParameters& params) const;
    /// How far from a line points still get a chainage: half the working corridor.
    double GetReach() const;
    /// How a road or tunnel is compared; the projection type stays the caller's.
    WP::RoadBusinessConfig& GetRoadParameters(WP::RoadBusinessConfig& config) const;

    // In the list of changes.
    bool ContainsId(unsigned id) const;
    bool ContainsAnyId(const std::vector<unsigned>& ids) const;

    std::shared_ptr<ColorScale> m_ColorScale;
    OBS::SubjectC m_Subject;               ///< (2000, 0) after changes were applied
    std::vector<unsigned> m_ChangedItems;  ///< what the user changed when the configuration was open last
    std::vector<unsigned> m_Unapplied;     ///< and all that the application hasn't taken into account yet
    int m_iLastPage = -1;                  ///< of the configuration

private:
    template <class T>
    T GetSetting(int id, T preset) const;
};

}  // namespace PCC
