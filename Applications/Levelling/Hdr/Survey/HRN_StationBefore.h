#pragma once

#include "API_String.h"
#include "TPI_Borrowed.h"

namespace HRN {

/// The station from which other applications measure. Levelled ones stand on a made-up line, so it comes back when the
/// levelling ends. Whether the instrument still stands there, only the surveyor knows.
class StationBeforeC {
public:
    void PutAside();   ///< before a levelled one comes into force
    void Doubt();      ///< the same, and the instrument may have been carried from there
    void Drop();       ///< it was: none is in force any more
    bool Confirm();    ///< asks where it is in doubt; false without an answer
    void BringBack();  ///< or what was set up at the instrument itself meanwhile

private:
    TPI::BorrowedC m_station{TPI::BorrowedC::BS_StationLeft};
    StringC m_strId;  ///< empty when there was none
    bool m_bInDoubt = false;
};

}  // namespace HRN
