#pragma once

#include "API_Export.h"
#include "UTL_ExecuteTester.h"

namespace ABL {

/// Whether a command or application may run. Applications override CanExecute.
class VELLOR_EXPORT DefaultExecuteTesterC : public UTL::ExecuteTesterI {
public:
    explicit DefaultExecuteTesterC(int id = 0, bool silent = false) : m_iId(id), m_bSilent(silent) {}

    /// Of the application or command; whoever runs it sets the id when it is 0.
    int GetId() const { return m_iId; }
    void SetId(int id) { m_iId = id; }
    /// Refuses without a message.
    bool IsSilent() const { return m_bSilent; }
    void SetSilent(bool silent) { m_bSilent = silent; }

    /// False while the application of this id runs already.
    bool CanExecute() const override;

private:
    int m_iId;
    bool m_bSilent;
};

}  // namespace ABL
