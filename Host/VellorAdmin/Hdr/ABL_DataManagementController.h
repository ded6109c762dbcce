#pragma once

#include "ABL_DMPointFilterSetting.h"
#include "API_Export.h"
#include "GUI_ListIterator.h"
#include "GUI_Model.h"
#include "GUI_TabbedController.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbTechnicalPoint.h"

#include <memory>

namespace GSV {
class GeospatialViewCtrlC;
class SelectionC;
}  // namespace GSV

namespace ABL {

/// What a data screen works on, and what was chosen or changed there.
class VELLOR_EXPORT DataManagementModelC : public GUI::ModelC {
public:
    explicit DataManagementModelC(ODM::DbDatabaseC* job) : m_pJob(job) {}

    ODM::DbDatabaseC* GetDatabase() const { return m_pJob; }
    /// Owned; its current row is the point to work on.
    void SetList(GUI::ListIteratorC* list);
    /// Stays its owner's.
    void BorrowList(GUI::ListIteratorC* list);
    GUI::ListIteratorC* GetList() const { return m_pList; }
    void SetSettings(const DMSettingsC& settings) { m_settings = settings; }
    DMSettingsC* GetSettings() const { return &m_settings; }

    /// The place of the confirmed one, whichever of its rows was chosen; readable while the closed screen is still
    /// registered.
    ODM::DbTechnicalPointRefC GetSelectedPoint() const;
    void SetSelectedPoint(const ODM::DbTechnicalPointRefC& point) { m_selected = point; }

    // After an editor closed with EC_KEY_CONT.
    bool IsPointIdChanged() const { return m_bIdChanged; }
    bool IsPointChanged() const { return m_bPointChanged; }
    void SetChanged(bool id, bool point) { m_bIdChanged = id, m_bPointChanged = point; }
    ODM::DbAbstractPointRefC GetAbstractPoint() const;

private:
    ODM::DbDatabaseC* m_pJob;
    std::unique_ptr<GUI::ListIteratorC> m_pOwnList;
    GUI::ListIteratorC* m_pList = nullptr;
    mutable DMSettingsC m_settings;
    ODM::DbTechnicalPointRefC m_selected;
    bool m_bIdChanged = false;
    bool m_bPointChanged = false;
};

/// For the mean that a store has just made or changed: an id typed there belongs to the measurement stored last.
class VELLOR_EXPORT DMPointEditModelC : public DataManagementModelC {
public:
    DMPointEditModelC(ODM::DbDatabaseC* job, const ODM::DbTechnicalPointRefC& averagedPoint);
};

/// List and map of one kind of data of one job. F1 closes with EC_KEY_CONT, and the model then has the chosen point.
class VELLOR_EXPORT DataManagementControllerC : public OBS::CommandC, public GUI::TabbedControllerC {
public:
    /// The points of the job, one of which can be chosen.
    explicit DataManagementControllerC(ODM::DbDatabaseC* job);
    /// For choosing many: rows can be marked, and whoever opens the screen reads the marks.
    DataManagementControllerC(ODM::DbDatabaseC* job, const DMSettingsC& settings);
    /// Moves this list, which stays its owner's, to the chosen row.
    DataManagementControllerC(ODM::DbDatabaseC* job, GUI::ListIteratorC* list);
    DataManagementControllerC(ODM::DbDatabaseC* job, std::unique_ptr<GUI::ListIteratorC> list);
    ~DataManagementControllerC() override;

    /// Before the screen opens: nobody waits for a choice, so F1 opens the chosen point.
    void SetForEditing() { m_bForEditing = true; }

    /// Opens the data of the measurement job.
    static void HandleKey(GUI::FunctionKeyI* key);

    DataManagementModelC* GetModel() const;
    GUI::ListIteratorC* GetListIterator() const { return GetModel()->GetList(); }
    /// Null before OnInitController.
    GSV::SelectionC* GetMapSelection() const;

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnTabChange(int entered, int left) override;
    bool ConfirmClose(bool leaving) override;

protected:
    /// The row that a key works on; on the map the point tapped last becomes it. False after telling that there is
    /// none.
    bool HasPointForKey();

private:
    bool CanDelete() const;
    bool TakePointOfMap();
    void MarkRowOnMap();  ///< where one is chosen
    void OnJobDataChanged(int event, int);
    void ReadAgain();

    GSV::GeospatialViewCtrlC* m_pMap = nullptr;  ///< held by its page
    bool m_bForEditing = false;
    bool m_bCanMark = false;  ///< where nobody reads the marks, keys would seem to work on the marked rows
    StringC m_strLastCode;    ///< of the point that was made last here
    unsigned m_uTapped = 0;   ///< record; where many are chosen, the tap may have taken it out
    OBS::ObserverC m_jobObserver;
    OBS::ObserverC m_tapObserver;
};

/// Edits a point filter in place when confirmed.
class VELLOR_EXPORT DMFilterControllerC : public GUI::ControllerC {
public:
    explicit DMFilterControllerC(DMPointFilterSettingC* filter, ODM::DbDatabaseC* job = nullptr);

    void OnInitController() override;
    void OnF1Pressed() override;

private:
    DMPointFilterSettingC* m_pFilter;
    ODM::DbDatabaseC* m_pJob;
};

}  // namespace ABL
