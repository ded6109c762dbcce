#pragma once

#include <set>

namespace OS {

/// How long the event loop lets real time pass before it moves a manual clock on. Of the GUI thread alone.
struct PatienceT {
    std::set<int> m_serialPorts;  ///< watched ones: whoever is at the other end answers soon, or is silent for long
    int m_iLeft = 0;              ///< milliseconds, since one was written to

    static PatienceT& Get();
    void Begin() { m_iLeft = 20; }
};

}  // namespace OS
