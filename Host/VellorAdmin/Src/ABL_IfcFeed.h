#pragma once

#include "GSV_MapFeed.h"
#include "OBS_Observer.h"

namespace ABL {

/// Shows the building model in the measurement job's folder on maps: each object as the outline of its box.
class IfcFeedC : public GSV::MapFeedI {
public:
    static IfcFeedC& Get();

    void GetObjects(ODM::DbDatabaseC* job, std::vector<GSV::MapObjectC>& objects) override;
    unsigned GetRevision(ODM::DbDatabaseC* job) const override;
    GSV::ObjectTypeT GetOnlyType() const override { return GSV::OT_Ifc; }
    StringC GetNote() const override;

    void Hide(const std::vector<unsigned>& ids);
    void HideAllBut(const std::vector<unsigned>& ids);
    void ShowAll();
    bool HidesAny() const;

    /// When a map opens: the model may have been copied into the job's folder just now. An application that runs goes
    /// on with what it has.
    void LookAgain();

private:
    IfcFeedC();
    void FindFile();

    unsigned m_uRevision = 0;  ///< 0 until the job was looked at
    OBS::ObserverC m_jobObserver;
    OBS::ObserverC m_startObserver;
};

}  // namespace ABL
