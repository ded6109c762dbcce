#pragma once

#include "API_String.h"

#include <limits>
#include <memory>
#include <vector>

namespace GUIEx {
class ProgressI;
}

namespace FWT {

class ResultsModel;

inline constexpr const char* REPORT_VERSION = "1.00";  ///< stylesheets name the one that they read

/// Which measurements a document lists, for stylesheets that don't need all of them at a time. Whatever else it says is
/// that of the whole report.
struct ReportExtentT {
    bool m_bReadings = true;  ///< with the instrument's own readings
    /// Of each point, evenly chosen, besides the first, the last and the one that lies furthest away; 0: all.
    int m_iMost = 0;
    // In the order of the report, the end not included.
    unsigned long long m_uFirst = 0;
    unsigned long long m_uEnd = std::numeric_limits<unsigned long long>::max();
};

/// What was measured of some sets, as an XML file that needs no job to be read.
class Report {
public:
    /// The marked results of the model, for its time.
    explicit Report(ResultsModel& model);
    /// All that was ever measured of the sets whose results these are.
    explicit Report(const std::vector<std::unique_ptr<ResultsModel>>& models);

    unsigned long long CountMeasurements(const ReportExtentT& extent = {}) const;
    unsigned long long EstimateSize(const ReportExtentT& extent = {}) const;  ///< bytes
    /// An existing file is replaced by the whole new one or stays. False when cancelled, or when job or medium failed.
    bool Write(const StringC& path, GUIEx::ProgressI& progress, const ReportExtentT& extent = {});

private:
    std::vector<ResultsModel*> m_models;
    bool m_bWholeTime;
};

}  // namespace FWT
