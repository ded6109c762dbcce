/*
 * Hands out DOP values and satellite counts only when they are there; a getter that returns false
 * leaves the caller's variables untouched.
 */
#include "SDI_GpsMeasData.h"

#include <iterator>

namespace SDI {

bool GpsMeasDataC::GetDop(double& h, double& v, double& t, double& p, double& g) const
{
    if (m_bDop) {
        h = m_dop[0], v = m_dop[1], t = m_dop[2], p = m_dop[3], g = m_dop[4];
    }
    return m_bDop;
}

void GpsMeasDataC::SetDop(double h, double v, double t, double p, double g)
{
    m_dop[0] = h, m_dop[1] = v, m_dop[2] = t, m_dop[3] = p, m_dop[4] = g;
    m_bDop = true;
}

bool GpsMeasDataC::GetSatellites(int system, int& used, int& tracked) const
{
    // A negative used count marks a system without data, so 0 used satellites are still an answer.
    if (system < 0 || system >= static_cast<int>(std::size(m_satellites)) || m_satellites[system].m_iUsed < 0) {
        return false;
    }
    used = m_satellites[system].m_iUsed;
    tracked = m_satellites[system].m_iTracked;
    return true;
}

void GpsMeasDataC::SetSatellites(int system, int used, int tracked)
{
    // An unknown system is dropped silently.
    if (system >= 0 && system < static_cast<int>(std::size(m_satellites))) {
        m_satellites[system] = {used, tracked};
    }
}

}  // namespace SDI
