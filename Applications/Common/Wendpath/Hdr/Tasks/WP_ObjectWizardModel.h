/*
 * Holds the task being edited in one value, m_task, and ties it to the design and the task records
 * of the job. Layers and terrain models are read into lists first, because the task remembers its
 * choice as an index into them and its lines belong to the selected layer. Screens change the task
 * through small setters that neither check a value nor store it. StoreTask and LoadTask carry it
 * to and from a record, with virtual hooks where a derived class adds its own fields. Cross
 * sections are a separate result that IntersectLayer works out from the plot chainage.
 */
#pragma once

#include "GUI_Model.h"
#include "ODM_DbApplication.h"
#include "RCL_Chainage.h"
#include "RCL_Collection.h"
#include "RCL_Dtm.h"
#include "RCL_Layer.h"
#include "WP_CrossSection.h"
#include "WP_ElementIdentity.h"
#include "WP_LastUsedItem.h"
#include "WP_TaskTypes.h"

#include <array>
#include <vector>

namespace WP {

class DbRoadTaskAccessorC;
class RoadStringlineC;
class SelectElementModelC;

/// What the user works on: the design of the job, the layer or terrain model chosen from it, the lines with their
/// roles, shifts and slopes. Together a task, which the job keeps under a name.
class ObjectWizardModelC : public GUI::ModelC {
public:
    using LineT = LineRoleT;
    using enum LineRoleT;
    // Plain alternatives, not bit flags: WD_All is 0, so `kind & WD_Task` gives 0 for it and a
    // test has to compare with ==.
    enum WizardDataT { WD_All = 0, WD_Task = 1, WD_Shifts = 2 };
    enum SelectViewT : int { SV_First = 1 };

    ObjectWizardModelC();
    ObjectWizardModelC(const ObjectWizardModelC&) = delete;
    ObjectWizardModelC& operator=(const ObjectWizardModelC&) = delete;
    ~ObjectWizardModelC() override;

    // A call from the constructor of this class would run this version and not an override, so a
    // derived model has to be initialised after its construction.
    virtual void Init(WizardDataT kind);
    /// So that a screen can undo its edits.
    virtual void InitTaskBackupData() { m_backup = m_task; }
    // Puts back the whole TaskT as last copied: with a begin shift of 0.05 at InitTaskBackupData
    // and 0.08 typed since, it is 0.05 again. If no copy was taken, the task falls back to the
    // initial values of TaskT. Current task id, plot chainage and select view lie outside it and
    // keep their values.
    virtual void RestoreTaskBackupValues() { m_task = m_backup; }
    virtual bool GetDefaultValuesFromConfigSet() { return false; }
    virtual bool SetDefaultValuesToConfigSet() { return false; }
    virtual bool StoreSlopeStakeoutSettingsToConfigSet();

    // Design of the job. The layers are RoadLayerC. Null past the end.
    /// Reads it once for each job; false without any layer.
    bool GetLayerFromDb();
    void ReloadLayer();
    unsigned GetLayerCount() const { return m_layers.GetItemCount(); }
    GMP::RefCountPtrC<RCL::LayerC> GetLayer(unsigned index) const;
    GMP::RefCountPtrC<RCL::LayerC> GetSelectedLayer() const;
    // Falls back to the first layer when the remembered index is past the end: with 3 layers, 2
    // stays 2 and 5 gives 0. Without layers it is 0 as well, so the count has to be checked before
    // the result is taken for a layer.
    unsigned GetSelectedLayerIndex() const { return m_task.m_uLayer < GetLayerCount() ? m_task.m_uLayer : 0; }
    bool SetSelectedLayer(unsigned index);
    // Takes the id of the layer, whereas SetSelectedLayer takes its position in the list. Both are
    // plain unsigned, so the compiler won't notice a mix-up.
    bool SetSelectedLayerById(unsigned id);
    bool GetLayerName(StringC& name, unsigned index) const;

    bool GetDTMFromDb();
    unsigned GetDTMCount() const { return m_dtms.GetItemCount(); }
    GMP::RefCountPtrC<RCL::DtmC> GetDTM(unsigned index) const;
    // Uses the remembered index as it is, without the fallback of GetSelectedDTMIndex: with 2
    // models and an index of 4 this is null while the index reads 0.
    GMP::RefCountPtrC<RCL::DtmC> GetSelectedDTM() const { return GetDTM(m_task.m_uDtm); }
    unsigned GetSelectedDTMIndex() const { return m_task.m_uDtm < GetDTMCount() ? m_task.m_uDtm : 0; }
    bool SetSelectedDTM(unsigned index);
    bool SetSelectedDTMById(unsigned id);
    bool GetDTMName(StringC& name, unsigned index) const;
    unsigned GetTriangleCount(unsigned index) const;

    // Lines of the selected layer. An empty identity clears a role; the centreline goes into the job.
    bool SetSelectedLine(const ElementIdentityC& id, LineT role);
    ElementIdentityC GetSelectedLineId(LineT role) const;
    GMP::RefCountPtrC<RCL::StringlineC> GetSelectedLine(LineT role) const;
    /// What is staked or checked; null for layers and terrain models.
    RoadStringlineC* GetSetoutStringline() const;
    RoadStringlineC* GetSecondStringline() const;
    bool AreCentrelinesValid() const;
    bool IsCentrelineValid(unsigned layerIndex) const;
    void SetLinesExpanded(bool expand);

    /// The line that chainages of the selected layer count on; null without one.
    GMP::RefCountPtrC<RCL::StringlineC> GetChainageStringline() const;

    /// Cross sections at the plot chainage, of the selected layer or, as configured, of all.
    void IntersectLayer(bool invalidate);
    GMP::RefCountPtrC<CrossSectionC> GetCrossSection() const;
    // The model's own collection, not a copy: the pointer lasts as long as the model, and a later
    // IntersectLayer may change what it shows.
    RCL::CollectionC<GMP::RefCountPtrC<CrossSectionC>>* GetCrossSectionCollection() { return &m_sections; }

    // Tasks in the job, a list for each kind of setout.
    /// A check overwrites none that is staked from.
    bool StoreTask(bool overwrite);
    bool LoadTask(unsigned id);
    bool LoadAllTasks(bool force);
    bool DeleteTask(unsigned id);
    // Counts one of the two lists for either sort order, so both have to hold the same tasks.
    unsigned short GetTaskCount() const { return static_cast<unsigned short>(m_tasksByUse.size()); }
    TaskItemC* GetTask(unsigned short index, SortOrderT order) const;
    StringC GetDefaultTaskName() const;  ///< one that no task has
    bool IsTaskNameExists(const StringC& name) const;
    bool SelectTaskByName(const StringC& name);
    /// Where the user stands, into the current task.
    bool StoreSetoutData() const;

    unsigned GetCurrentTaskId() const { return m_uTaskId; }
    void SetCurrentTaskId(unsigned id) { m_uTaskId = id; }
    SelectViewT GetSelectView() const { return m_eSelectView; }
    void SetSelectView(SelectViewT view) { m_eSelectView = view; }
    const RCL::ChainageC& GetPlotChainage() const { return m_plotChainage; }
    // Sections already in m_sections stay those of the former chainage until IntersectLayer runs
    // again.
    void SetPlotChainage(const RCL::ChainageC& chainage) { m_plotChainage = chainage; }
    bool IsForceCalculationDefaultDefChainage() const { return m_bForceDefaultChainage; }
    void SetForceCalculationDefaultDefChainage(bool force) { m_bForceDefaultChainage = force; }
    SelectElementModelC* GetSelectElementModel() const { return m_task.m_pSelectElements; }
    // Keeps the bare pointer and does not delete the former one. As a part of TaskT it goes into
    // the backup too, so the model it points to has to live until the last restore.
    void SetSelectElementModel(SelectElementModelC* model) { m_task.m_pSelectElements = model; }

    // The task. Metres.
    const StringC& GetTaskName() const { return m_task.m_strName; }
    void SetTaskName(const StringC& value) { m_task.m_strName = value; }
    const StringC& GetTaskDescription1() const { return m_task.m_strDescription1; }
    void SetTaskDescription1(const StringC& value) { m_task.m_strDescription1 = value; }
    const StringC& GetTaskDescription2() const { return m_task.m_strDescription2; }
    void SetTaskDescription2(const StringC& value) { m_task.m_strDescription2 = value; }
    const StringC& GetTaskCreator() const { return m_task.m_strCreator; }
    void SetTaskCreator(const StringC& value) { m_task.m_strCreator = value; }
    RefHingeLineT GetRefHingeLine() const { return m_task.m_eRefHingeLine; }
    void SetRefHingeLine(RefHingeLineT value) { m_task.m_eRefHingeLine = value; }
    bool IsEndSlopeExpanded() const { return m_task.m_bExpandEndSlope; }
    void SetExpandEndSlope(bool value) { m_task.m_bExpandEndSlope = value; }
    bool IsCalcProjToSecondLine() const { return m_task.m_bProjectToSecondLine; }
    void SetCalcProjToSecondLine(bool value) { m_task.m_bProjectToSecondLine = value; }

    bool IsApplyAdvancedSlope() const { return m_task.m_slopes.m_bApplyAdvanced; }
    void SetApplyAdvancedSlope(bool value) { m_task.m_slopes.m_bApplyAdvanced = value; }
    SlopeMethodT GetSlopeMethod() const { return m_task.m_slopes.m_eMethod; }
    void SetSlopeMethod(SlopeMethodT value) { m_task.m_slopes.m_eMethod = value; }
    double GetRailOverBatterCut() const { return m_task.m_slopes.m_dRailOverBatterCut; }
    void SetRailOverBatterCut(double value) { m_task.m_slopes.m_dRailOverBatterCut = value; }
    double GetRailOverGroundCut() const { return m_task.m_slopes.m_dRailOverGroundCut; }
    void SetRailOverGroundCut(double value) { m_task.m_slopes.m_dRailOverGroundCut = value; }
    double GetRailOverBatterFill() const { return m_task.m_slopes.m_dRailOverBatterFill; }
    void SetRailOverBatterFill(double value) { m_task.m_slopes.m_dRailOverBatterFill = value; }
    double GetRailOverGroundFill() const { return m_task.m_slopes.m_dRailOverGroundFill; }
    void SetRailOverGroundFill(double value) { m_task.m_slopes.m_dRailOverGroundFill = value; }
    double GetRefOffset() const { return m_task.m_slopes.m_dRefOffset; }
    void SetRefOffset(double value) { m_task.m_slopes.m_dRefOffset = value; }
    double GetTravellerHeight() const { return m_task.m_slopes.m_dTravellerHeight; }
    void SetTravellerHeight(double value) { m_task.m_slopes.m_dTravellerHeight = value; }
    BatterRailT GetSlopeBatterRailMethod() const { return m_task.m_slopes.m_eBatterRail; }
    void SetSlopeBatterRailMethod(BatterRailT value) { m_task.m_slopes.m_eBatterRail = value; }

    /// Line that the chainages of the shifts count on.
    unsigned GetShiftChainageCL() const { return m_task.m_uShiftChainageLine; }
    void SetShiftChainageCL(unsigned id) { m_task.m_uShiftChainageLine = id; }
    ShiftT GetShiftHoriz() const { return m_task.m_horizontal.m_eKind; }
    void SetShiftHoriz(ShiftT value) { m_task.m_horizontal.m_eKind = value; }
    bool IsApplyShiftHoriz() const { return m_task.m_horizontal.m_bApply; }
    // Turns the shift on or off without touching its kind, range or values, so switching it on
    // again brings back what was typed.
    void SetApplyShiftHoriz(bool value) { m_task.m_horizontal.m_bApply = value; }
    const RCL::ChainageC& GetChainageBeginHoriz() const { return m_task.m_horizontal.m_begin; }
    void SetChainageBeginHoriz(const RCL::ChainageC& value) { m_task.m_horizontal.m_begin = value; }
    const RCL::ChainageC& GetChainageEndHoriz() const { return m_task.m_horizontal.m_end; }
    void SetChainageEndHoriz(const RCL::ChainageC& value) { m_task.m_horizontal.m_end = value; }
    double GetShiftBeginHoriz() const { return m_task.m_horizontal.m_dBegin; }
    void SetShiftBeginHoriz(double value) { m_task.m_horizontal.m_dBegin = value; }
    double GetShiftEndHoriz() const { return m_task.m_horizontal.m_dEnd; }
    void SetShiftEndHoriz(double value) { m_task.m_horizontal.m_dEnd = value; }
    BeforeAfterT GetBeforeAfterHoriz() const { return m_task.m_horizontal.m_eOutside; }
    void SetBeforeAfterHoriz(BeforeAfterT value) { m_task.m_horizontal.m_eOutside = value; }
    ShiftT GetShiftVert() const { return m_task.m_vertical.m_eKind; }
    void SetShiftVert(ShiftT value) { m_task.m_vertical.m_eKind = value; }
    bool IsApplyShiftVert() const { return m_task.m_vertical.m_bApply; }
    void SetApplyShiftVert(bool value) { m_task.m_vertical.m_bApply = value; }
    const RCL::ChainageC& GetChainageBeginVert() const { return m_task.m_vertical.m_begin; }
    void SetChainageBeginVert(const RCL::ChainageC& value) { m_task.m_vertical.m_begin = value; }
    const RCL::ChainageC& GetChainageEndVert() const { return m_task.m_vertical.m_end; }
    void SetChainageEndVert(const RCL::ChainageC& value) { m_task.m_vertical.m_end = value; }
    double GetShiftBeginVert() const { return m_task.m_vertical.m_dBegin; }
    void SetShiftBeginVert(double value) { m_task.m_vertical.m_dBegin = value; }
    double GetShiftEndVert() const { return m_task.m_vertical.m_dEnd; }
    void SetShiftEndVert(double value) { m_task.m_vertical.m_dEnd = value; }
    BeforeAfterT GetBeforeAfterVert() const { return m_task.m_vertical.m_eOutside; }
    void SetBeforeAfterVert(BeforeAfterT value) { m_task.m_vertical.m_eOutside = value; }

protected:
    // Fields that a derived task adds to the same record.
    virtual void StoreTask(DbRoadTaskAccessorC*) {}
    // Shares its name with the public LoadTask(unsigned), so an override hides that one in the
    // derived class, where the literal call LoadTask(0) would then pick this with a null pointer.
    // A using declaration brings the public one back; StoreTask needs the same care.
    virtual void LoadTask(DbRoadTaskAccessorC*) {}
    virtual void StoreSetoutData(DbRoadTaskAccessorC*) const {}
    virtual void LoadSetoutData(DbRoadTaskAccessorC*) const {}
    /// Three letters that the names of its records begin with.
    virtual StringC GetRoleNameAbbr(int setoutType) const;
    virtual DbRoadTaskAccessorC* CreateTaskAccessor() const;  ///< for the caller
    virtual StringC GetTaskTypeStr() const;

private:
    struct SlopesT {
        bool m_bApplyAdvanced = false;
        // No method is -1, so 0 is not the empty value here.
        SlopeMethodT m_eMethod = SLM_None;
        double m_dRailOverBatterCut = 0.0;
        double m_dRailOverGroundCut = 0.0;
        double m_dRailOverBatterFill = 0.0;
        double m_dRailOverGroundFill = 0.0;
        double m_dRefOffset = 0.0;
        double m_dTravellerHeight = 0.0;
        BatterRailT m_eBatterRail = BatterRailT(0);

        template <class VisitT>
        bool Visit(VisitT visit);
    };
    // One set serves the horizontal shift, positive to the right, and one the vertical, positive
    // up. As created it does nothing: m_bApply is false, and the constant kind has 0.0 at both
    // ends.
    struct ShiftsT {
        ShiftT m_eKind = SHF_Constant;
        bool m_bApply = false;
        RCL::ChainageC m_begin;
        RCL::ChainageC m_end;
        double m_dBegin = 0.0;
        double m_dEnd = 0.0;
        // Applies before m_begin and after m_end, at first without any shift there. With 0.02 at
        // the begin and 0.05 at the end, BA_Continue holds 0.02 before the range and 0.05 after
        // it.
        BeforeAfterT m_eOutside = BA_None;
    };
    // Everything that backup and restore copy. A new field joins them by itself, but it reaches
    // the job only once the Read and Write methods handle it as well.
    struct TaskT {
        StringC m_strName;
        StringC m_strDescription1;
        StringC m_strDescription2;
        StringC m_strCreator;
        RefHingeLineT m_eRefHingeLine = RHL_Left;
        bool m_bExpandEndSlope = true;
        bool m_bProjectToSecondLine = false;
        // This and m_uDtm are positions in m_layers and m_dtms, so they keep their meaning only
        // while those lists keep their order.
        unsigned m_uLayer = 0;
        unsigned m_uDtm = 0;
        // One entry for each role from LINE_Mid to LINE_RgtCrown, 0 to 8. LINE_Centre is 9, the
        // size, so it must not index the array: the centreline belongs to the layer.
        std::array<ElementIdentityC, LINE_Centre> m_lines;
        SelectElementModelC* m_pSelectElements = nullptr;
        SlopesT m_slopes;
        unsigned m_uShiftChainageLine = 0;
        ShiftsT m_horizontal;
        ShiftsT m_vertical;
    };

    static SlopesT LoadSlopes();
    RoadStringlineC* GetRoadLine(LineT role) const;
    ODM::DbDatabaseC* GetSetoutDataJob() const;
    bool GetDbApplication();
    void ForgetFormerJob(const StringC& path);
    bool SaveCentreline2Db(unsigned newId) const;
    void UseCentreline(const ElementIdentityC& id);
    // The Read methods change the model and leave the record const, the Write methods do the
    // reverse. Both sides have to agree on each field, or a task stored and loaded again would
    // differ.
    void ReadTask(const DbRoadTaskAccessorC& record);
    void ReadShifts(const DbRoadTaskAccessorC& record);
    void ReadSlopes(const DbRoadTaskAccessorC& record);
    void WriteTask(DbRoadTaskAccessorC& record) const;
    void WriteShifts(DbRoadTaskAccessorC& record) const;
    void WriteSlopes(DbRoadTaskAccessorC& record) const;
    void ReportMissingLines() const;

    unsigned m_uTaskId = 0;  ///< record stored or loaded last
    ODM::DbApplicationRefC m_application;
    SelectViewT m_eSelectView = SV_First;
    RCL::ChainageC m_plotChainage;
    RCL::CollectionC<GMP::RefCountPtrC<RCL::LayerC>> m_layers;
    StringC m_strLayerJob;          ///< path of the job that they were read from
    bool m_bOwnCentreline = false;  ///< one of them has the centreline of the task, not of the job
    RCL::CollectionC<GMP::RefCountPtrC<RCL::DtmC>> m_dtms;
    std::vector<GMP::RefCountPtrC<LastUsedItemC>> m_tasksByUse;  ///< the last one first
    std::vector<GMP::RefCountPtrC<LastUsedItemC>> m_tasksByName;
    // False at first, so that empty lists can be told from lists not read yet.
    bool m_bTasksLoaded = false;
    bool m_bForceDefaultChainage = false;
    TaskT m_task;
    TaskT m_backup;
    RCL::CollectionC<GMP::RefCountPtrC<CrossSectionC>> m_sections;
};

}  // namespace WP
