#pragma once

#include "ABL_DMPointFilterSetting.h"
#include "ABL_JobHelper.h"
#include "ABL_PointListIterator.h"
#include "GUI_TabbedController.h"

#include <memory>
#include <set>

namespace ABL {
class PointListCtrlC;
}

namespace GUIEx {

/// Points with marks that stay when the list is read again, also on those that it leaves out.
class PointListIterator : public ABL::PointListIteratorC {
public:
    using PointListIteratorC::PointListIteratorC;
    explicit PointListIterator(const ABL::PointListIteratorC& source) : PointListIteratorC(source) {}

    const std::set<unsigned>& GetMarks() const { return m_marks; }  ///< record ids
    void SetMarks(std::set<unsigned> marks) { m_marks = std::move(marks); }

    bool IsMarked() override;
    void SetMarked(bool marked) override;
    GUI::ListIteratorC* Clone() override { return new PointListIterator(*this); }

private:
    unsigned GetPointId();  ///< 0 in an empty list

    std::set<unsigned> m_marks;
};

/// The user marks any number of a job's points, and may make or measure new ones, which are marked at once. Closes with
/// EC_KEY_CONT when confirmed; derived classes check the marks in ConfirmClose.
class PointListController : public GUI::TabbedControllerC {
public:
    enum IdT { CTL_New = 1, CTL_Survey = 2 };

    /// Without a job the measurement job, without a source all points that the settings' filter takes.
    explicit PointListController(ODM::DbDatabaseC* job = nullptr, const ABL::PointListIteratorC* source = nullptr,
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
