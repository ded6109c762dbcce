#pragma once

#include "ABL_DMPointFilterSetting.h"
#include "ABL_JobHelper.h"
#include "ABL_PointListIterator.h"
#include "GUI_TabbedController.h"

#include <memory>
#include <set>
#include <vector>

namespace ABL {
class PointListCtrlC;
}

namespace GUIEx {

/// Each point once: where the list has several records of it, the one that says where it is.
std::vector<ODM::DbTechnicalPointRefC> ReadPoints(ABL::PointListIteratorC& list);

/// Each point once, where it is, and each marked record besides, such as a new measurement of a known point. Marks stay
/// when the list is read again.
class PointListIterator : public ABL::PointListIteratorC {
public:
    PointListIterator(ODM::DbDatabaseC* job, const ABL::DMPointFilterSettingC& filter);

    /// The current row stays, where it still exists.
    void Reload();

    const std::set<unsigned>& GetMarks() const { return m_marks; }  ///< record ids
    void SetMarks(std::set<unsigned> marks) { m_marks = std::move(marks); }

    bool IsMarked() override;
    void SetMarked(bool marked) override;
    GUI::ListIteratorC* Clone() override { return new PointListIterator(*this); }

private:
    unsigned GetPointId();  ///< 0 in an empty list

    ABL::DMPointFilterSettingC m_filter;
    std::set<unsigned> m_marks;
};

/// The user marks any number of a job's points, and may make or measure new ones, which are marked at once. Closes with
/// EC_KEY_CONT when confirmed; derived classes check the marks in ConfirmClose.
class PointListController : public GUI::TabbedControllerC {
public:
    enum IdT { CTL_New = 1, CTL_Survey = 2 };

    /// Without a job the measurement job.
    explicit PointListController(ODM::DbDatabaseC* job = nullptr,
                                 const ABL::DMSettingsC& settings = ABL::DMSettingsC());
    ~PointListController() override;

    PointListIterator* GetIterator() const { return m_pPoints; }
    std::unique_ptr<ABL::PointListIteratorC> GetMarkedPoints() const;

    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnSHF4Pressed() override { MarkAll(true); }
    void OnSHF5Pressed() override { MarkAll(false); }

private:
    void AddColumns();
    void MarkAll(bool marked);
    void ShowNewPoint(const ODM::DbTechnicalPointC& point);

    ABL::JobHelperC m_job;
    ABL::DMSettingsC m_settings;
    std::unique_ptr<PointListIterator> m_pOwnPoints;  ///< until the page is built; then the list control's
    PointListIterator* m_pPoints;
    ABL::PointListCtrlC* m_pListCtrl = nullptr;  ///< the page's
};

}  // namespace GUIEx
