#pragma once

#include "FWT_CloudUploader.h"

namespace FWT {

class PositionSet;

/// The results of each cycle go to the service, while nobody is there.
class CycleUpload {
public:
    void Init();  ///< with the present settings
    CloudUploader& GetUploader() { return m_uploader; }

    void SendCycle(const std::shared_ptr<PositionSet>& set);
    /// What could not be sent before. Not for long, and after a failure not soon again: measuring waits meanwhile.
    void SendWaiting();

private:
    CloudUploader m_uploader;
    double m_dNextAttempt = 0.0;  ///< date-time
};

/// Closes by itself.
void ShowUploadError(Internet::Errors error);

}  // namespace FWT
