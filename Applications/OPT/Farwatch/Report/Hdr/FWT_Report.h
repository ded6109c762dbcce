#pragma once

#include "API_String.h"

#include <memory>
#include <vector>

namespace GUIEx {
class ProgressI;
}

namespace FWT {

class MonitoringSet;
class ResultsModel;

inline constexpr const char* REPORT_VERSION = "1.00";  ///< stylesheets name the one that they read

/// What was measured of some sets, as an XML file that needs no job to be read.
class Report {
public:
    /// The marked results of the model, for its time.
    explicit Report(ResultsModel& model);
    /// All that was ever measured of these sets.
    explicit Report(std::vector<std::shared_ptr<MonitoringSet>> sets);

    /// For stylesheets that show none: it takes half the memory then.
    void LeaveOutReadings() { m_bReadings = false; }
    unsigned long long EstimateSize() const;  ///< bytes
    unsigned long long CountMeasurements() const;
    /// So many fit into the memory, where a stylesheet needs the whole document.
    unsigned long long GetMostForStylesheet() const;
    /// An existing file is replaced by the whole new one or stays. False when cancelled, or when job or medium failed.
    bool Write(const StringC& path, GUIEx::ProgressI& progress);

private:
    bool m_bReadings = true;
    ResultsModel* m_pModel = nullptr;
    std::vector<std::shared_ptr<MonitoringSet>> m_sets;
};

}  // namespace FWT
