#pragma once

#include "EXP_BaseConfig.h"

#include <filesystem>
#include <optional>

namespace EXP {

class ProgressI {
public:
    enum StageT { PS_Exporting = 0, PS_CopyingScans = 1, PS_CopyingImages = 2 };

    virtual ~ProgressI() = default;
    virtual void ShowProgress(int percent, StageT stage) = 0;
    virtual bool IsCancelled() = 0;
};

/// What a run has written so far, and how far it is.
class BaseDataInfoC {
public:
    void SetProgressSink(ProgressI* progress) { m_pProgress = progress; }
    void Reset(int elements);

    /// Each element of the job, written or not. False once the user has cancelled.
    bool CountElement();
    /// False once the user has cancelled.
    bool ReportProgress(int percent, ProgressI::StageT stage);
    /// Whether room is left on the medium for this and the files' last blocks: RC_Ok, RC_NoSpace, or RC_NotWritten when
    /// the folder is gone, with the card.
    ResultT CheckSpace(const std::filesystem::path& folder, unsigned long long bytes = 0);

    int m_iPoints = 0;
    int m_iPointsWithoutPlace = 0;  ///< left out
    bool m_bNeedsSystem = false;    ///< some of them have a latitude and a longitude
    int m_iLines = 0;
    int m_iAreas = 0;
    int m_iImages = 0;
    int m_iScans = 0;
    unsigned long long m_uNeededSpace = 0;  ///< of the whole run, as far as it is known: what to make room for

private:
    ProgressI* m_pProgress = nullptr;
    std::optional<unsigned long long> m_freeAtFirst;
    int m_iElements = 0;
    int m_iDone = 0;
    int m_iPercent = 0;
};

}  // namespace EXP
