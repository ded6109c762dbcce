#pragma once

#include "FWT_Accessors.h"
#include "FWT_PositionSet.h"
#include "GUI_Model.h"
#include "ODM_DbTechnicalPoint.h"

#include <limits>
#include <memory>

namespace ABL {
class PointListIteratorC;
}

namespace FWT {

/// The job's known point of this id, else the copy that a set made of a measured one; null without both.
ODM::DbTechnicalPointRefC FindControlPoint(ODM::DbDatabaseC* job, const StringC& id);

/// One set in memory, and the way between it and the measurement job. Derived models say which family of sets it is:
/// under which names a job keeps them, and which settings they have besides the common ones.
class PositionSetModel : public GUI::ModelC {
public:
    enum ResultT { E_OK = 0, E_FAILED = -1, E_NO_SET = -3 };
    using SetPtrT = std::shared_ptr<PositionSet>;
    static constexpr double NEVER = std::numeric_limits<double>::infinity();

    PositionSetModel() = default;

    SetPtrT GetSet() const { return m_spSet; }  ///< null until one was made, read or written
    ODM::DbApplicationRefC GetApplicationRef() const { return m_ApplicationRef; }

    virtual SetPtrT CreateSet() const { return PositionSet::Create(); }
    virtual PositionPtrT CreatePosition() const { return Position::Create(); }
    virtual StringC GetAppId() const = 0;                 ///< name of the sets' entries
    virtual const char* GetPositionRoleName() const = 0;  ///< of the positions below them
    /// Another one, in whatever letters: their reports would be one file.
    bool ExistsSet(const StringC& name) const;

    int ReadSet(const ODM::DbApplicationRefC& entry);
    int ReloadSet();
    /// An empty name reads the first set. E_NO_SET when there is none under this application id at all.
    int Load(const StringC& name, const StringC& appId, ODM::DbDatabaseC* job = nullptr);

    /// In place of the stored set of the same name, in one transaction. A database error passes to the caller.
    void SaveSet(const SetPtrT& set, const StringC& appId);
    /// A new set without positions, stored at once. Without a name it gets that of the job, with a number if need be.
    void NewSet(const StringC& name = StringC());
    /// Writes the present set into its entry. E_NO_SET for an empty name.
    int UpdateSet();
    /// The same for its positions alone. False, and told, when they can't be stored.
    bool UpdatePositions();
    /// Points were added or changed that go with the set, which nobody has stored yet.
    bool LosesPoints() const { return m_bPointsChanged && GetSet()->GetCollection()->Count() > 0 && IsProposal(); }
    // Job points become positions of the present set, stored at once.
    /// @param prismsSince date-time; what was measured since then was measured for this set: the prism is watched, not
    /// the mark below it
    int AddPoint(const ODM::DbTechnicalPointRefC& point, double prismsSince = NEVER);
    int Add(ABL::PointListIteratorC* points, double prismsSince = NEVER);
    /// An empty name deletes every set under this application id. Points stay in the job.
    void DeleteSet(const StringC& name, const StringC& appId);

    /// As users know it; empty for one that the instrument doesn't have.
    static StringC GetReflectorGuiName(const StringC& reflectorName);
    /// A new measurement job, named after the present one and active, with the same control job.
    static bool CreateNewMeasJob();

protected:
    virtual bool IsProposal() const { return m_bNew; }  ///< the user may still refuse it
    virtual void ReadSetRecord(const ODM::DbApplicationRefC& entry, const SetPtrT& set) const = 0;
    virtual void ReadPosition(const ODM::DbPointResultRefC& record, const PositionPtrT& position) const;
    virtual std::unique_ptr<DbPositionSetAccessor> CreateSetAccessor(const SetPtrT& set) const = 0;
    virtual std::unique_ptr<DbPositionAccessor> CreatePositionAccessor(const PositionPtrT& position) const;
    /// Inside the caller's transaction.
    virtual void WritePositions() const;

    /// A sentence for whoever wants to delete one of them.
    virtual StringC GetUseOfPoints(const PositionSet& set) const = 0;
    static StringC GetPrismInUse();

    static void WriteSetFields(DbPositionSetAccessor& accessor, const PositionSet& set);
    static void ReadSetFields(const DbPositionSetAccessor& accessor, PositionSet& set);

private:
    ODM::DbApplicationRefC CreateSetRecord(ODM::DbDatabaseC* job, const StringC& appId) const;
    void WriteSetRecord(const ODM::DbApplicationRefC& entry) const;
    ODM::DbPointResultRefC CreatePositionRecord(ODM::DbDatabaseC* job, const ODM::DbApplicationRefC& entry,
                                                const PositionPtrT& position,
                                                const ODM::DbTechnicalPointRefC& point) const;
    StringC MakeSetName() const;

    SetPtrT m_spSet;
    ODM::DbApplicationRefC m_ApplicationRef;
    bool m_bNew = false;            ///< made by NewSet
    bool m_bPointsChanged = false;  ///< since the set was made, read or updated
};

}  // namespace FWT
