#pragma once

#include "ABL_AppConfigModel.h"
#include "ABL_JobHelper.h"
#include "GRD_Column.h"
#include "GUI_GModel.h"
#include "GUI_ModelHandler.h"
#include "OBS_Subject.h"

#include <map>

namespace GUIEx {
class GModelJvqPersistence;
}

namespace GRD {

class DbJobFilterSettings;

ODM::DbDatabaseC* GetDesignJob();  ///< null when none is open

/// Which points of the design job are columns.
class AppConfigModel : public ABL::AppConfigModelC {
public:
    enum ItemT { MI_UseCenterCode = 1, MI_CenterCode = 2 };

    AppConfigModel();

    void SetDefaults();
    bool GetUseCenterCode() const;
    StringC GetCenterCode() const { return GetItemWStr(MI_CenterCode); }
};

/// What the screens of the application share: the task, its result, and the columns to choose from.
class AppModel : public GUI::GModelC, public GUI::ModelHandlerC {
public:
    /// Controls that show an item have its number as their id.
    enum ItemT {
        MI_Task = 3,
        MI_TaskDescription = 4,
        MI_UseDesignLine = 5,
        MI_LineName = 6,
        MI_ColumnName1 = 7,
        MI_ColumnName2 = 8,
        MI_ColumnName3 = 9,
        MI_Delta1 = 10,
        MI_Delta2 = 11,
        MI_Delta3 = 12,
        MI_Delta4 = 13,
        MI_Easting = 14,
        MI_Northing = 15,
        MI_Height = 16,
        MI_Tolerance1 = 17,
        MI_Tolerance2 = 18,
        MI_DesignHeight = 19,
    };
    enum TaskT {
        CM_MeasureColumns = 1,
        CM_ColumnPositionAtBase = 2,
        CM_ColumnLevelAtBase = 3,
        CM_ColumnSpacing = 4,
        CM_ColumnAlignmentGenerally = 5,
        CM_ColumnAlignmentPerimeter = 6,
        CM_ColumnBuildingLength = 7,
        CM_ColumnInclinationGenerallyE = 8,
        CM_ColumnInclinationPortalFrame = 9,
        CM_StakeBolts = 10,
        CM_DistToPlane = 11,
    };

    AppModel();
    ~AppModel() override;

    AppConfigModel* GetConfigModel() const;
    /// The record in the measurement job where tasks keep their settings; there once the jobs are loaded.
    GUIEx::GModelJvqPersistence* GetJvqSettings() const { return m_appSettings.get(); }
    ABL::JobHelperC& GetMeasJobHelper() { return m_measJobHelper; }

    unsigned GetTask() const;  ///< 0 when none was ever chosen
    void SetDefaults();
    void BeginTask();               ///< no results, and of what is offered the columns that the same task had last
    void SetResultsEmpty();         ///< description, names and numbers
    void SetResultsNumericEmpty();  ///< the numbers alone
    void SetColumnNames(const ColumnVecT& columns);
    double GetNumber(int item) const;  ///< undefined when the item is empty
    void SetNumber(int item, double value);
    bool IsLineUsed() const;  ///< the task compares with a line or an area, not with columns

    // The jobs' columns.
    /// First of all, and after other jobs or other settings: all of it anew.
    void ReloadColumns();
    void LoadColsMeasured();  ///< after those of the design, to which they are matched
    void LoadColsDesign();
    ColumnVecT& GetMeasuredColumns() { return m_colsMeasured; }
    ColumnVecT& GetDesignColumns() { return m_colsDesign; }
    /// In place of the column that had the same point, or as a further one.
    void AddMeasuredColumn(const ColumnPtrT& column);
    /// Columns were loaded, added, changed or deleted: whoever shows one looks for it again, and tells others only once
    /// all have found theirs.
    enum ColumnsEventT { CE_Find, CE_Tell };
    OBS::SubjectC* GetColumnsSubject() { return &m_columnsSubject; }
    void TellColumns();
    /// The design column that a measured one belongs to; null when none is near.
    ODM::DbTechnicalPointRefC FindDesignPoint(const Column& column) const;

    // What a task offers for choice.
    enum OfferT {
        OF_Measured,  ///< measured columns
        OF_Design,    ///< those of the design
        OF_Columns,   ///< both
        OF_Points,    ///< and each point that was measured for no column
    };
    /// In all column fields, from now on: what is measured meanwhile comes in by itself.
    void Offer(OfferT offer);
    OfferT GetOffer() const { return m_eOffer; }
    /// What is offered; fields keep the pointer.
    ColumnVecT* GetColumnList();

    // What the task works on.
    const ColumnVecT& GetSelectedColumns() const { return m_colsTask; }
    ColumnPtrT GetSelectedColumn(int number) const;  ///< from 1; an empty column when there is none
    void AddSelectedColumn(const ColumnPtrT& column) { m_colsTask.push_back(column); }
    void ClearSelectedColumns() { m_colsTask.clear(); }

    // With a column code in the settings, lists of the design job show points of this code alone.
    void ApplyCodeFilter();
    void RestoreCodeFilter();

private:
    void OpenMeasurementJob();
    void FillSelection();
    void LoadPointsAsColumns();
    ColumnPtrT FindDesignColumn(const Point& place, const ODM::DbTechnicalPointRefC& except) const;

    std::unique_ptr<GUIEx::GModelJvqPersistence> m_appSettings;
    std::unique_ptr<DbJobFilterSettings> m_dbJobFilter;
    ABL::JobHelperC m_measJobHelper;
    ColumnVecT m_colsMeasured;
    ColumnVecT m_colsDesign;
    std::vector<std::pair<double, ColumnPtrT>> m_designByEasting;
    ColumnVecT m_colsTask;
    unsigned m_uTaskBefore = 0;                                ///< whose columns the items name
    std::map<unsigned, std::map<int, StringC>> m_namesBefore;  ///< by task and item
    OfferT m_eOffer = OF_Measured;
    ColumnVecT m_colsSelection;  ///< what is offered, where that isn't one of the lists above
    OBS::SubjectC m_columnsSubject;
};

}  // namespace GRD
