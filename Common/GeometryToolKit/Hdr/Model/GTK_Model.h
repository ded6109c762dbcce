#pragma once

#include "ABL_JobHelper.h"
#include "GTK_ReferenceGeometry.h"
#include "GUI_Model.h"
#include "OBS_Subject.h"
#include "ODM_DbFeature.h"
#include "ODM_DbTechnicalPoint.h"

#include <memory>
#include <stdexcept>

namespace GTK {

class GtkReference2DC;
class GtkReferenceRowDataC;
class GtkReferencesListIteratorC;
class GtkSegmentListIteratorC;

/// Where an import reads from.
enum TYPE_DataSourceT { DSC_Job = 1, DSC_RoadJob = 2, DSC_RoadKvt = 3, DSC_RailJob = 4 };

/// What a model is being used for. An import never writes into the job that it reads.
enum TYPE_DesignStateT { DES_Selection = 1, DES_Horizontal = 2, DES_Vertical = 3, DES_Import = 8 };

/// The reference lines that an application offers, and the one in use. Applications make one and hold it as long as
/// they run. Failures are told to the user here.
class VELLOR_EXPORT GtkModelC : public GUI::ModelC {
public:
    GtkModelC();
    ~GtkModelC() override;
    GtkModelC(const GtkModelC&) = delete;
    GtkModelC& operator=(const GtkModelC&) = delete;

    // What the list offers.
    void Set2DOnly(bool on) { m_b2DOnly = on; }
    bool Is2DOnly() const { return m_b2DOnly; }
    void SetPolylinesOnly(bool on) { m_bPolylinesOnly = on; }  ///< no areas
    bool IsPolylinesOnly() const { return m_bPolylinesOnly; }
    void SetReferenceNoneOption(bool on) { m_bNoneOption = on; }  ///< the list begins with none
    bool IsReferenceNoneOptionEnabled() const { return m_bNoneOption; }
    void SetEditReferenceEnabled(bool on) { m_bEditEnabled = on; }
    bool IsEditReferenceEnabled() const { return m_bEditEnabled; }
    void SetLinesAndArcsOnly(bool on) { m_bLinesAndArcsOnly = on; }  ///< other lines are refused when they are built
    bool IsLinesAndArcsOnly() const { return m_bLinesAndArcsOnly; }
    void SetImportAreaAsPolyline(bool on) { m_bImportAreaAsPolyline = on; }
    bool IsImportAreaAsPolyline() const { return m_bImportAreaAsPolyline; }
    void SetDisplayMapAlignmentTitle(bool on) { m_bMapAlignmentTitle = on; }
    bool IsDisplayMapAlignmentTitle() const { return m_bMapAlignmentTitle; }

    /// The job whose lines are offered. Without one the control data serve, when there are any.
    void SetDatabase(ODM::DbDatabaseC* job) { m_poDatabase = job; }
    ODM::DbDatabaseC* GetDatabase() const { return m_poDatabase; }
    void SetImportToDatabase(ODM::DbDatabaseC* job) { m_poImportToDatabase = job; }
    ODM::DbDatabaseC* GetImportToDatabase() const { return m_poImportToDatabase; }
    void SetViewingVolumeJob(ODM::DbDatabaseC* job);  ///< what maps show
    ABL::JobHelperC* GetViewingVolumeJob();           ///< the measurement job unless set; null when none is open

    /// How far the start chainage moved when the line was stored last.
    void SetDeltaStartChainage(double delta) { m_dDeltaStartChainage = delta; }
    double GetDeltaStartChainage() const { return m_dDeltaStartChainage; }

    /// (EV_StartChainageChanged, 0), (EV_FeatureOverwritten, id of the line).
    OBS::SubjectC* GetModelSubject() { return &m_subject; }
    enum EventT { EV_ElementsChanged = 5100, EV_StartChainageChanged = 5101, EV_FeatureOverwritten = 5104 };

    /// The line in use; null without one.
    GtkReferenceGeometryC* GetReferenceGeometry() const;
    void DeleteReferenceGeometry();
    /// The line of the list's current row becomes the one in use. True with none in use when none is chosen.
    bool CreateReferenceGeometry(bool showMessages);
    /// Its parallel; the heights get lost.
    bool CreateOffsetReferenceGeometry(double offset);
    bool CreateReferenceFromKvtRoadFiles();
    /// Vertex heights become a profile.
    bool TransformToReference3D();
    /// Writes the line in use into a job, under its name or, when another kind of line has that, under a similar one.
    /// Null when it failed or the user refused to overwrite a line.
    ODM::DbFeatureRefC StoreReferenceGeometry(ODM::DbDatabaseC* job, bool ask, bool reverse);
    /// Start chainage, length and kind of the line in use into the record of a stored one.
    void StoreChainages(const ODM::DbFeatureRefC& feature) const;
    /// Puts the elements of the line in use into the stored one; false when that could not be used any more.
    bool StoreElements(const ODM::DbFeatureRefC& feature) const;

    /// The line or, while its heights are edited, its profile.
    GtkReference2DC* GetEditedReference() const;
    // Of the list's current row; null without one.
    ODM::DbFeatureRefC GetCurrentFeatureRef() const;
    ODM::DbDatabaseC* GetCurrentDatabase() const;

    bool IsKvtAlignmentFileNameEmpty() const;
    bool IsKvtProfileFileNameEmpty() const;

    // Tell the user that a line could not be built or changed; the reason goes into the log.
    static void ProcessError(const char* text);
    static void ProcessError(int result, const char* text);
    static void ProcessError(const std::runtime_error& error) { ProcessError(error.what()); }

    // Reasons. Those with an element in brackets are for readers of XML files.
    static constexpr const char* c_szERR_ADJUSTMENT_FAILED = "Adjustment of next element failed";
    static constexpr const char* c_szERR_UNSUPPORTED_ELEMENT_TYPE = "Unsupported element type";
    static constexpr const char* c_szERR_EMPTY_LINE = "Empty <Line> element";
    static constexpr const char* c_szERR_EMPTY_IRREGULAR_LINE = "Empty <IrregularLine> element";
    static constexpr const char* c_szERR_INVALID_CURVE = "Invalid <Curve> element";
    static constexpr const char* c_szERR_UNKNOWN_VALUE_CURVE = "unknown value for <Curve> attribute 'rot'";
    static constexpr const char* c_szERR_INVALID_SPIRAL = "Invalid <Spiral> element";
    static constexpr const char* c_szERR_UNKNOWN_VALUE_SPIRAL = "unknown value for <Spiral> attribute 'rot'";
    static constexpr const char* c_szERR_UNSUPPORTED_SPIRAL = "Unsupported spiral type";
    static constexpr const char* c_szERR_INVALID_PARABOLA = "Invalid <Parabola> element";

    // Services that need no model.

    /// Cuts the name to 16 characters and gives it a number when the job has a line of that name.
    static bool CheckAndCreateFeatureId(StringC& name, ODM::DbDatabaseC* job);
    /// @param types bits of GetGeometryTypeFilter
    static ODM::DbFeatureRefC GetFeatureRef(const StringC& name, ODM::DbDatabaseC* job, unsigned types);
    static ODM::DbFeatureRefC CreateFeature(ODM::DbDatabaseC& job, const StringC& name,
                                            const GMP::RefCountPtrC<GMP::GeometryBaseC>& geometry);
    /// The job point behind a vertex; null when there is none.
    static ODM::DbTechnicalPointRefC GetTechnicalPointRef(const GMP::Point3DC& vertex, ODM::DbDatabaseC* job);
    /// Tells the user why not, or throws CVT::ErrorC.
    static bool TransformToLocalGrid(const ODM::DbTechnicalPointRefC& point, SDI::PositionC& position,
                                     bool rethrow = false);
    static unsigned GetGeometryTypeFilter(int geometryType);

    // Lists are made and deleted by the screens that show them, and clear these.
    GtkReferencesListIteratorC* m_poReferencesListIter = nullptr;
    GtkSegmentListIteratorC* m_poSegmentListIter = nullptr;
    GtkSegmentListIteratorC* m_poPlanSegmentListIter = nullptr;  ///< waits while the profile is edited

    std::unique_ptr<GMP::SegmentC> m_pSegmentCopy;  ///< what an element editor hands over
    bool m_bInsertSegment = false;                  ///< it becomes a new element
    bool m_bSegmentEdited = false;
    bool m_bElementsChanged = false;  ///< of the line in use, since it was built or stored

    TYPE_DesignStateT m_eDesignState = DES_Selection;

    // The running import.
    int m_nImportDataSource = DSC_Job;
    ABL::JobHelperC m_importJob;
    int m_nImportJobCoordSysKind = 0;  ///< 0 none, 8 WGS84, else a local system with this name:
    StringC m_strControlJobCoordSys;
    StringC m_strKvtAlignmentFile;
    StringC m_strKvtProfileFile;

    /// Where the next one begins.
    struct LastImportT {
        int m_nDataSource = DSC_Job;
        ABL::AppSystemInfoC::eDevicesT m_eJobDevice = ABL::AppSystemInfoC::GetDefaultDevice();
        ABL::AppSystemInfoC::eDevicesT m_eKvtDevice = ABL::AppSystemInfoC::GetDefaultDevice();
        StringC m_strKvtAlignmentFolder;
        StringC m_strKvtProfileFolder;
        StringC m_strJob;
        StringC m_strKvtAlignmentFile;
        StringC m_strKvtProfileFile;
        StringC m_strReference;
    };
    LastImportT m_lastImport;

    StringC m_strLastReferenceName;  ///< with this line a choice begins

private:
    enum class CheckT { Good, Broken, NotLinesAndArcs };

    const GtkReferenceRowDataC* GetCurrentRow() const;
    bool IsNoneChosen() const;
    CheckT BuildReference(const GtkReferenceRowDataC& row, bool asPlan);
    bool BuildFromFeature(const ODM::DbFeatureRefC& feature, ODM::DbDatabaseC* job, bool asPlan);
    CheckT CheckReference() const;
    bool Accept(CheckT check, bool showMessages);
    static double GetRoadStartChainage(const ODM::DbFeatureRefC& feature);
    bool UpdateChainages(const ODM::DbFeatureRefC& feature) const;
    GMP::RefCountPtrC<GMP::GeometryBaseC> ExportReference(const ODM::DbDatabaseC* target, bool reverse) const;
    int CompareWithFeature(const ODM::DbFeatureRefC& feature, ODM::DbDatabaseC* job) const;

    OBS::SubjectC m_subject;
    ABL::JobHelperC m_viewingVolumeJob;
    ODM::DbDatabaseC* m_poDatabase = nullptr;
    ODM::DbDatabaseC* m_poImportToDatabase = nullptr;
    std::unique_ptr<GtkReference2DC> m_pReference;
    bool m_b2DOnly = false;
    bool m_bMapAlignmentTitle = true;
    bool m_bEditEnabled = true;
    bool m_bPolylinesOnly = true;
    bool m_bLinesAndArcsOnly = true;
    bool m_bNoneOption = false;
    bool m_bImportAreaAsPolyline = false;
    double m_dDeltaStartChainage = 0.0;
};

}  // namespace GTK
