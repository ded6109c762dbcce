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
    explicit WeldListIteratorC(PipelineModelC& model);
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
    /// The point was measured again, and now stands where this record does.
    void Move(const ODM::DbTechnicalPointRefC& counting);

    int GetSectionCount() const { return m_order.m_iSections; }
    /// What keeps the welds from being one pipe: roles that are missing, joints that two welds claim, sections that do
    /// not join.
    void TellFaults() const;
    void TellSections() const;

    /// The joint at which the pipe goes on from the weld that was stored last, and where that is.
    struct OpenJointT {
        StringC m_strLocation;
        StringC m_strJoint;     ///< empty for none
        bool m_bAhead = false;  ///< it lies ahead of the next weld: the pipe grows against the direction of its joints
    };
    OpenJointT FindOpenJointOfLastWeld() const;

private:
    void ReadWelds();
    void Order();
    void TellConflicts(const WeldRowDataC* weld = nullptr) const;  ///< all, or those of one weld

    PipelineModelC& m_model;
    std::vector<std::shared_ptr<WeldRowDataC>> m_stored;  ///< in the order of storing
    WeldOrderT m_order;                                   ///< of these
};

/// Those that name this joint, PUP or bend. Only where no screen has a list of its own.
std::vector<std::shared_ptr<WeldRowDataC>> FindWeldsOf(PipelineModelC& model, const StringC& joint);
/// "W1, W2"
StringC JoinIds(const std::vector<std::shared_ptr<WeldRowDataC>>& welds);
/// The joint has got another id. Inside the caller's transaction.
void RenameJoint(const PipelineModelC& model, const WeldRowDataC& weld, const StringC& from, const StringC& to);

class VELLOR_EXPORT WeldListCtrlC : public GUI::ListDynCtrlC {
public:
    WeldListCtrlC(WeldListIteratorC* welds, bool showItemId);

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;

private:
    enum ColumnT { colPointId, colCode, colItemId, colSection, colJointBehind, colJointAhead, colDate, colTime };
};

}  // namespace DCW
