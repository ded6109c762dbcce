#include "EXP_BaseDataInfo.h"

#include <algorithm>

namespace EXP {

void BaseDataInfoC::Reset(int elements)
{
    ProgressI* const progress = m_pProgress;
    *this = BaseDataInfoC();
    m_pProgress = progress;
    m_iElements = elements;
    ReportProgress(0, ProgressI::PS_Exporting);
}

bool BaseDataInfoC::CountElement()
{
    constexpr int elementsUnreported = 100;  // of a large job a percent takes long, and it can be cancelled meanwhile

    ++m_iDone;
    // 100 belongs to the end: the files are not closed yet.
    const int percent = m_iElements == 0 ? 0 : static_cast<int>(std::min(99LL, m_iDone * 100LL / m_iElements));
    if (percent <= m_iPercent && m_iDone % elementsUnreported != 0) {
        return true;
    }
    m_iPercent = percent;
    return ReportProgress(percent, ProgressI::PS_Exporting);
}

bool BaseDataInfoC::ReportProgress(int percent, ProgressI::StageT stage)
{
    if (m_pProgress == nullptr) {
        return true;
    }
    m_pProgress->ShowProgress(percent, stage);
    return !m_pProgress->IsCancelled();
}

ResultT BaseDataInfoC::CheckSpace(const std::filesystem::path& folder, unsigned long long bytes)
{
    constexpr unsigned long long reserve = 500 * 1024;

    std::error_code error;
    const auto space = std::filesystem::space(folder, error);
    if (error) {
        return RC_NotWritten;
    }
    // A run that ends early gives back what it has taken so far, and the next one needs it again.
    m_freeAtFirst = std::max(m_freeAtFirst.value_or(0), static_cast<unsigned long long>(space.available));
    m_uNeededSpace = *m_freeAtFirst - space.available + bytes + reserve;
    return space.available >= bytes + reserve ? RC_Ok : RC_NoSpace;
}

}  // namespace EXP
