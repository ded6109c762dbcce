#pragma once

#include "API_Export.h"
#include "ODM_DbTechnicalPoint.h"

namespace ABL {

/// Takes over a command of the registry while it lives. With several for one command, the newest is asked.
class VELLOR_EXPORT ApplicationCommandHandlerC {
public:
    explicit ApplicationCommandHandlerC(int commandId);
    virtual ~ApplicationCommandHandlerC();

    ApplicationCommandHandlerC(const ApplicationCommandHandlerC&) = delete;
    ApplicationCommandHandlerC& operator=(const ApplicationCommandHandlerC&) = delete;

    /// The one that is asked; null when nobody has taken the command over.
    static ApplicationCommandHandlerC* Find(int commandId);

    int GetCommandId() const { return m_iCommandId; }
    /// For 1000000, "stake this point": the one chosen in the host's list of points. Null: that of the map counts.
    const ODM::DbTechnicalPointRefC& GetPoint() const { return m_point; }
    void SetPoint(const ODM::DbTechnicalPointRefC& point) { m_point = point; }
    virtual bool Test() { return true; }
    /// Runs when Test agrees; its answer is that of the command.
    virtual bool Action() { return false; }

private:
    int m_iCommandId;
    ODM::DbTechnicalPointRefC m_point;
};

}  // namespace ABL
