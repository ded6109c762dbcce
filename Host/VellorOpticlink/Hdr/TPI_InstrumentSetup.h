#pragma once

#include "API_Export.h"
#include "SDI_OPTSetupData.h"

#include <string>
#include <vector>

namespace TPI {

/// The station setup.
class VELLOR_EXPORT InstrumentSetupC : public SDI::OPTSetupDataC {
public:
    static constexpr int MAX_POINT_ID_SIZE = 16;

    InstrumentSetupC() = default;
    InstrumentSetupC(const SDI::OPTSetupDataC& setup) : SDI::OPTSetupDataC(setup) {}

    /// The setup in force; false when there is none, and this is then in ISS_NullState.
    bool Get();
    /// From then on Hz and positions are this station's; with neither id nor position there is no station any more.
    bool Activate();
    /// As Activate, and an instrument that is silent takes it over once it answers.
    void PutInForce();

    /// Names of the jobs that are measured with it: first the one that was in use when it came into force, then those
    /// for which the surveyor agreed to it. None when nobody knows.
    const std::vector<StringC>& GetJobs() const { return m_jobs; }
    void SetJobs(const std::vector<StringC>& jobs) { m_jobs = jobs; }
    /// Only the surveyor knows whether the instrument still stands there. Until he says so, the first job has no name.
    void SetInDoubt() { m_jobs.insert(m_jobs.begin(), StringC()); }
    bool IsInDoubt() const { return !m_jobs.empty() && m_jobs.front().IsEmpty(); }
    void EndDoubt();

    std::string Pack() const;
    static InstrumentSetupC Unpack(const std::string& bytes);

private:
    std::vector<StringC> m_jobs;
};

}  // namespace TPI
