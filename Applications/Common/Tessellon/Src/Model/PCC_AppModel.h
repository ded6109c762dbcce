#pragma once

#include "ABL_AppSystemInfo.h"
#include "ABL_JobHelper.h"
#include "GUI_GModel.h"
#include "GUI_ModelHandler.h"
#include "PCC_AppDbSettings.h"
#include "PCC_ImageIterator.h"
#include "PCC_ProjectionData.h"
#include "PCC_ReferenceSource.h"
#include "PCC_StatisticsCalculator.h"

#include <memory>
#include <vector>

namespace GSV {
class SelectionC;
}

namespace PCC {

class AppConfigModel;
class PointCloudI;
class ReferenceI;
class ScalarIteratorI;
class SectionsModel;
class Surface;

/// The memory device whose root folder takes the temporary DXF files.
inline constexpr int TEMP_DXF_DEVICE = 1;

/// The kind of job in which such a reference lies; none for sources that are no design.
ABL::AppSystemInfoC::JobModeT GetDesignJobMode(int source);

/// The one model of the application: what the screens show, and the objects that a comparison works on. It holds the
/// settings as its own model.
class AppModel : public GUI::GModelC, public GUI::ModelHandlerC {
public:
    enum ItemT {
        MI_ReferenceSource = 23,
        MI_PointCloudSource = 24,
        MI_PrimitivePoint1 = 25,
        MI_PrimitivePoint2 = 26,
        MI_PrimitivePoint3 = 27,
        MI_PrimitiveRadius = 28,
        MI_ImpFileType = 29,
        MI_ImpUnits = 30,
        MI_ImpDataType = 31,
        MI_ImpDevice = 32,
        MI_ImpFile = 33,
        MI_ImpPtsFileType = 34,
        MI_ImpPtsUnits = 35,
        MI_ImpPtsDevice = 36,
        MI_ImpPtsFile = 37,
        MI_UseDesign = 38,
        MI_DesignType = 39,
        MI_DesignLayerName = 40,
        MI_DesignDtmLayerName = 41,
        MI_DesignProjectionType = 42,
        MI_Reference = 43,
        MI_ReferenceName = 44,
        MI_ReferenceTotalPoints = 45,
        MI_ReferenceTotalTriangles = 46,
        MI_UseProjectionOffset = 47,
        MI_ProjectionOffset = 48,
        MI_ReferenceRoadLayerId = 49,
        MI_ComparedName = 50,
        MI_ComparedTotalPoints = 51,
        MI_CalculatedPointCount = 52,
        MI_ExcludedPointCount = 53,
        MI_MinimumError = 54,
        MI_MaximumError = 55,
        MI_StdDeviation = 56,
        MI_MinimumChainage = 57,
        MI_MaximumChainage = 58,
        MI_PointName = 59,
        MI_DistDiff = 60,
        MI_Easting = 61,
        MI_Northing = 62,
        MI_Height = 63,
        MI_ProjectedEasting = 64,
        MI_ProjectedNorthing = 65,
        MI_ProjectedHeight = 66,
        MI_Radius = 67,
        MI_DistAlongLine = 68,
        MI_DistA = 69,
        MI_DistB = 70,
        MI_DistC = 71,
        MI_Chainage = 72,
        MI_OffsetHz = 73,
        MI_OffsetVt = 74,
        MI_IfcName = 75,
        MI_IfcClass = 76,
        MI_Stylesheet = 77,
        MI_ReportDevice = 78,
        MI_ReportFolder = 79,
        MI_ReportFilename = 80,
        MI_Side = 81,  ///< on which the point of MI_PointName lies; positive deviations lie on one of them
    };

    struct ReportSettings {
        bool CopyImages = false;
        unsigned Folder = 0;  ///< IO::FolderT
    };

    /// What the results view shows.
    struct CurrentPointT {
        enum ModeT { Normal = 1, PickingTriangle = 2 };

        int m_iPointIndex = -1;
        ProjectionData m_projection;
        GSV::SelectionC* m_pSelection = nullptr;
        PointCloudI* m_pCloud = nullptr;
        int m_iMapItem = -1;
        int m_iTriangle = -1;
        ModeT m_mode = Normal;
    };

    AppModel();
    ~AppModel() override;

    /// All items as at the start, with the settings record of the measurement job and the name of its report.
    void InitItems();
    AppConfigModel* GetConfigModel() const;

    // The model takes ownership of references and clouds; null lets go of the one before.

    /// Drops all results of the clouds.
    void SetReference(ReferenceI* reference, const StringC& name);
    /// As reference, with its drawer and the figures that screens show.
    void SetSurface(std::unique_ptr<Surface> surface, const StringC& name);
    ReferenceI* GetReference() const { return m_pReference.get(); }
    void SetReferenceName(const StringC& name);
    void SetReferenceSource(unsigned char source);
    unsigned char GetReferenceSource() const;
    void SetReferenceTotalPoints(unsigned count);
    void SetReferenceTotalTriangles(unsigned count);
    void SetReferenceRoadLayerId(unsigned id);

    // Whoever looks for another reference loses nothing by it: what is compared now can be brought back, with its
    // results, until the comparison with the new one is complete.
    void KeepComparison();
    bool HasKeptResults() const;
    void BringBackComparison();
    void ForgetComparison();
    void PutResultsAside();  ///< in place of ClearResults, when the reference is changed itself

    /// Something else is compared now: what was taken before doesn't show what the report tells. One point more or less
    /// changes nothing.
    void BeginPictures();

    // Of both clouds.
    void ClearResults();
    void ClearChainages();

    /// What gives chainages and offsets beside the reference.
    void SetAlignment(ReferenceI* alignment);
    ReferenceI* GetAlignment() const { return m_pAlignment.get(); }

    void SetComparedCloud(PointCloudI* cloud);
    PointCloudI* GetComparedCloud() const { return m_pComparedCloud.get(); }
    /// Of points measured while comparing.
    void SetSurveyCloud(PointCloudI* cloud);
    PointCloudI* GetSurveyCloud() const { return m_pSurveyCloud.get(); }
    /// What was deleted from the job is no longer compared, and what was corrected there lies elsewhere. Its cloud has
    /// to be compared anew.
    void ReadPointsAgain();
    void SetComparedName(const StringC& name);
    void SetPointCloudSource(unsigned char source);

    /// Leaves the point's name to the caller.
    void SetPointResult(const Point& point, const ProjectionData& projection);
    void ClearPointResult();

    void UpdateStatistics();
    void UpdateHistogram();
    /// Takes the limits of the settings into m_CalculationRange.
    void GetCalculationRange();
    /// The values of a field in both clouds; never null.
    std::unique_ptr<ScalarIteratorI> CreateScalarIterator(int field) const;
    /// The deviations of both. Those that the filter leaves out are not set.
    std::unique_ptr<ScalarIteratorI> CreateDeviationIterator() const;

    /// How far the reference is shifted towards its positive side; 0 when it stays where it is.
    double GetProjectionOffset() const;
    /// Drops distances that were calculated with another shift.
    void ApplyProjectionOffset();
    /// Turns the distances when the user has changed their sign since they were calculated; those that were moved as
    /// well are dropped. False when there was nothing to do.
    bool ApplyProjectionSign();

    /// A cloud with points that all have a distance.
    bool HasCompleteResults() const;
    bool NeedsCalculation() const;

    ReportSettings& GetReportSettings(ReportSettings& data) const;
    /// Of a file that doesn't exist yet.
    static StringC& MakeTempDxfFileName(StringC& path);
    /// Meshes all point files of a test folder on the SD card with each method and writes the meshes beside them.
    static void RunMeshTests();

    SectionsModel* m_sectionsModel = nullptr;  ///< while sections are worked on; not owned
    AppDbSettings m_Settings;
    ABL::JobHelperC m_JobHelper;
    HistogramT m_Histogram;
    StatisticsCalculator m_CalculationRange;
    std::vector<unsigned> m_ReferencePoints;  ///< of the job, on which a shape stands as reference
    std::vector<unsigned> m_TappedElements;   ///< of the building, as long as nothing was compared with them
    unsigned m_uThinnedFrom = 0;              ///< points of the scans, when the compared cloud has fewer
    StringC m_strPointsReference;             ///< with which points of the job were last compared
    ImageIterator m_Images;
    StringC m_ReportImageFolder;
    CurrentPointT m_CurrentPoint;

private:
    struct KeptT;

    void PutReferenceAside();
    void ReplaceCloud(std::unique_ptr<PointCloudI>& cloud, PointCloudI* other);
    void CountComparedPoints();  ///< of both clouds
    void SetOrEmpty(int id, unsigned value);
    void SetOrEmpty(int id, double value);
    void SetOrEmpty(int id, const StringC& value);

    std::unique_ptr<ReferenceI> m_pReference;
    std::shared_ptr<ReferenceI> m_pAlignment;
    std::unique_ptr<PointCloudI> m_pComparedCloud;
    std::unique_ptr<PointCloudI> m_pSurveyCloud;
    double m_dAppliedOffset = 0.0;  ///< in the distances of the clouds
    std::shared_ptr<KeptT> m_pKept;
};

}  // namespace PCC
