#pragma once

#include "DCW_WeldOrder.h"
#include "TLY_PointList.h"

namespace DCW {

class PipelineModelC;

class VELLOR_EXPORT WeldRowDataC : public TLY::PointRowDataC {
public:
    WeldT m_weld;  ///< as stored

    // Its place along the pipe
    int m_iSection = 0;
    bool m_bValid = true;
    StringC m_strJointBehind;
    StringC m_strJointAhead;
};

/// The welds and loose ends of the job as they follow each other. Puts itself into the model and takes itself out at
/// its end.
class VELLOR_EXPORT WeldListIteratorC : public TLY::PointListIteratorC {
public:
    /// @param showWarnings joints that two welds claim, and sections that do not join
    WeldListIteratorC(PipelineModelC& model, bool showWarnings);
    ~WeldListIteratorC() override;
    WeldListIteratorC(const WeldListIteratorC&) = delete;
    WeldListIteratorC& operator=(const WeldListIteratorC&) = delete;

    const WeldRowDataC* GetWeldRowData() const { return GetRowOf<WeldRowDataC>(); }
    const WeldRowDataC* GetWeldRowData(int index) const { return GetRowOf<WeldRowDataC>(index); }
    const std::vector<std::shared_ptr<WeldRowDataC>>& GetStoredWelds() const { return m_stored; }

    void Refresh(bool reload) override;
    /// The item of this point was stored or changed. A conflict with another weld is told.
    void Update(const ODM::DbTechnicalPointRefC& point);
    void Remove(unsigned pointNumber);

    /// The joint at which the pipe goes on from the weld that was stored last.
    struct OpenJointT {
        StringC m_strJoint;  ///< empty for none
        bool m_bAhead;       ///< it lies ahead of the next weld: the pipe grows against the direction of its joints
    };
    OpenJointT FindOpenJoint() const;

private:
    void ReadWelds();
    std::shared_ptr<WeldRowDataC> ReadWeld(const ODM::DbTechnicalPointRefC& point) const;
    bool CheckRoles() const;
    WeldOrderT Order();
    void TellConflict(const WeldOrderT::ConflictT& conflict) const;

    PipelineModelC& m_model;
    bool m_bShowWarningMessages;
    std::vector<std::shared_ptr<WeldRowDataC>> m_stored;  ///< in the order of storing
};

class VELLOR_EXPORT WeldListCtrlC : public GUI::ListDynCtrlC {
public:
    WeldListCtrlC(WeldListIteratorC* welds, bool showItemId);

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;

private:
    enum ColumnT { colPointId, colCode, colItemId, colSection, colJointBehind, colJointAhead, colDate, colTime };
};

}  // namespace DCW
