#pragma once

#include "ABL_PointIdModel.h"
#include "API_Export.h"
#include "GUI_TabbedController.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"

namespace GUI {
class BaseCtrlC;
}

namespace ABL {

class VELLOR_EXPORT DMPointNewModelC : public PointIdModelC {
public:
    DMPointNewModelC() = default;

    void SetDatabase(ODM::DbDatabaseC* job) { m_pJob = job; }
    ODM::DbDatabaseC* GetDatabase() const { return m_pJob; }
    /// Coordinates and quality of the new point; the page shows them with its next RefreshControls.
    void SetPosition(const SDI::PositionC& position) { m_position = position; }
    const SDI::PositionC& GetPosition() const { return m_position; }
    /// The point that the store replaces, also after it; null for a new id.
    ODM::DbTechnicalPointRefC GetTechPointToOverwrite() const { return m_toOverwrite; }
    void SetTechPointToOverwrite(const ODM::DbTechnicalPointRefC& point) { m_toOverwrite = point; }

    /// What the page begins with, then that of the stored point: the next one often has the same.
    void SetCode(const StringC& name) { m_strCode = name; }
    const StringC& GetCode() const { return m_strCode; }
    /// Bench marks may have a height alone.
    void SetHeightEnough(bool on) { m_bHeightEnough = on; }
    bool IsHeightEnough() const { return m_bHeightEnough; }

private:
    ODM::DbDatabaseC* m_pJob = nullptr;
    StringC m_strCode;
    bool m_bHeightEnough = false;
    SDI::PositionC m_position;
    ODM::DbTechnicalPointRefC m_toOverwrite;
};

/// Makes a point: id, code, coordinates. F1 stores it and only then closes with EC_KEY_CONT. Activated again, it makes
/// another one under the next id.
class VELLOR_EXPORT DMPointNewControllerC : public GUI::TabbedControllerC {
public:
    enum OverwriteT { OW_BackToInput = 1, OW_Overwrite = 2 };

    explicit DMPointNewControllerC(int);

    /// The coordinate input.
    GUI::BaseCtrlC* GetEditCtrl() const;

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnF1Pressed() override;
    bool ConfirmClose(bool leaving) override;

    // While storing, in this order.
    /// For an id that exists; base: asks the user.
    virtual int AskOverwrite(const StringC& pointId);
    virtual void NoteOverwrittenPoint() {}
    /// The application's own records of the point, in the same transaction.
    virtual void AddRecords(const ODM::DbTechnicalPointRefC& /*stored*/) {}
    /// The stored point's id is still in the model and may be changed there.
    virtual void TakePointId() {}

protected:
    DMPointNewModelC* GetNewModel() const;

private:
    bool Store();
};

}  // namespace ABL
