#pragma once

#include <filesystem>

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
    void SetProgress(ProgressI* progress) { m_pProgress = progress; }
    void Reset(int elements);

    /// Each element of the job, written or not. False once the user has cancelled.
    bool CountElement();
    /// False once the user has cancelled.
    bool ReportProgress(int percent, ProgressI::StageT stage);

    int m_iPoints = 0;
    int m_iLines = 0;
    int m_iAreas = 0;
    int m_iImages = 0;
    int m_iScans = 0;

private:
    ProgressI* m_pProgress = nullptr;
    int m_iElements = 0;
    int m_iDone = 0;
    int m_iPercent = 0;
};

/// Room is left on the medium for this and the files' last blocks.
bool HasFreeSpace(const std::filesystem::path& folder, unsigned long long bytes = 0);

}  // namespace EXP
