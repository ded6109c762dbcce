#pragma once

#include "ABL_TapMapCommand.h"
#include "GRD_Column.h"
#include "GRD_MeasScreen.h"

#include <set>

namespace GRD {

/// Measures the corners or flanges of one column, and stores its centre.
class ColumnCentreMeasController : public MeasScreen {
public:
    enum ControllerIdT { CTL_New = 2, CTL_Edit = 3 };
    enum CtrlIdT { CT_Counter = 1234 };

    /// @param column of type MT_Corners or MT_Flanges; one with a name is measured again. Points and centre are written
    ///               into this very object.
    explicit ColumnCentreMeasController(ColumnPtrT column);

    const ColumnPtrT& GetColumn() const { return m_spColumn; }
    /// A corner or flange, by its record id, with its point in the job. False, and nothing changed, when the job keeps
    /// it.
    bool DeletePoint(unsigned id);

    void OnInitController() override;
    void OnControllerActivated() override;
    bool ConfirmClose(bool leaving) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF5Pressed() override;
    void UpdateDisplay(int state) override;
    void StopMeasurement() override;
    bool Store() override;
    void OnMeasurementEvent(int event, int state) override;

protected:
    void InitGsv() override;
    void SetResultsApplication() override;

private:
    bool IsComplete() const;  ///< four corners or two flanges
    void UpdateCounter();
    void UpdatePreview(const Point& measured = Point());
    void TakePoints();
    bool ConfirmCentre() const;
    void OpenNewColumn();
    void StoreCentreAndEdit();
    bool StoreCentre();

    ColumnPtrT m_spColumn;
    std::set<unsigned> m_ownPoints;  ///< stored here, by record id; leaving takes them back one by one
    bool m_bLostPoint = false;       ///< one that the stored centre was computed from
};

/// Deletes the corner or flange that is selected on the map, or lies where the selected point does.
class DeleteCommand : public ABL::TapMapCommandC {
public:
    DeleteCommand(ColumnCentreMeasController& controller, Column::MeasureType type)
        : m_controller(controller), m_eType(type)
    {
    }

    bool Execute() override;
    bool CanExecute() const override;

private:
    ODM::DbTechnicalPointRefC FindPoint() const;  ///< null when there is none

    ColumnCentreMeasController& m_controller;
    Column::MeasureType m_eType;
};

}  // namespace GRD
