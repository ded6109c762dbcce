#pragma once

#include "API_String.h"
#include "GUI_ModelHandler.h"
#include "PCC_ProgressCounter.h"
#include "PCC_ProjectionData.h"

namespace GMAT {
class Transformation4C;
}
namespace IO {
class XmlStreamWriterC;
}

namespace PCC {

class AppModel;
class ProgressI;
struct Section;

/// The report as an XML file, which stylesheets turn into others: design, statistics and points, or the cross sections
/// while they are worked on. Made on the stack and given the application model.
class Report : public GUI::ModelHandlerC {
public:
    /// Bytes, about.
    unsigned long long CalculateSize() const;
    /// False when a part is missing. Throws IO::IOException.
    bool Write(const StringC& path, ProgressI& progress);

private:
    const AppModel& GetAppModel() const;
    bool IsInWindow(double distance) const;

    void WriteInstrument();
    void WriteReferenceInfo();
    void WritePointCloudInfo();
    void WriteStatistics();
    void WriteHistogram();
    void WriteImages();
    void WriteCloud(const char* element, const PointCloudI* cloud);
    void WriteSections();
    void WriteSection(const Section& section);
    StringC GetPointName(unsigned id);

    ProjectionData GetProjection(ReferenceI& reference, const PointCloudI& cloud, unsigned index) const;
    /// With the transformation of a section it has a place in there.
    void WriteProjection(const ProjectionData& projection, const GMAT::Transformation4C* toSection = nullptr);

    IO::XmlStreamWriterC* m_pWriter = nullptr;  ///< while Write runs
    ProgressCounter m_progress;
    bool m_bComplete = true;
};

}  // namespace PCC
