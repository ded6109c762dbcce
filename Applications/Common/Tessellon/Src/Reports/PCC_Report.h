#pragma once

#include "API_String.h"
#include "GUI_ModelHandler.h"
#include "PCC_ProgressCounter.h"
#include "PCC_ProjectionData.h"

#include <vector>

namespace GMAT {
class Transformation4C;
}
namespace IO {
class XmlStreamWriterC;
}

namespace PCC {

class AppModel;
class ColorScale;
class ProgressI;
struct DeviationT;
struct Section;

/// The report as an XML file, which stylesheets turn into others: design, statistics and points, or the cross sections
/// while they are worked on. Made on the stack and given the application model.
class Report : public GUI::ModelHandlerC {
public:
    /// Of the points, only those that have a name: a page can't list a million.
    void LeaveOutUnnamedPoints() { m_bOnlyNamedPoints = true; }
    /// The pictures, too, and not their names alone: a page is passed on without the folder beside it.
    void IncludePictures() { m_bWithPictures = true; }
    /// Bytes, about.
    unsigned long long CalculateSize() const;
    /// False when a part is missing or the user has cancelled: the file before stays then. Throws IO::IOException.
    bool Write(const StringC& path, ProgressI& progress);

private:
    const AppModel& GetAppModel() const;
    bool IsInWindow(double distance) const;
    bool IsWritten(const PointCloudI* cloud) const;
    /// False when the user has cancelled.
    bool Advance(unsigned points);

    void WriteFile(const StringC& path);
    void WriteContent();

    bool IsByReceiver() const;
    void WriteInstrument();
    void WriteSettings();
    void WriteColorScale(const ColorScale& scale);
    void WriteReferenceInfo();
    void WritePointCloudInfo();
    void WriteStatistics();
    void WriteHistogram();
    void WriteImages();
    bool CollectDeviations(std::vector<DeviationT>& deviations);
    void WriteDeviationMap();
    void WriteCloud(const char* element, const PointCloudI* cloud);
    void WriteSections();
    void WriteSection(const Section& section);
    /// Name and coordinates.
    void WriteMeasuredPoint(const PointCloudI& cloud, unsigned index);
    StringC GetPointName(unsigned id);

    ProjectionData GetProjection(ReferenceI& reference, const PointCloudI& cloud, unsigned index) const;
    /// With the transformation of a section it has a place in there.
    void WriteProjection(const ProjectionData& projection, const GMAT::Transformation4C* toSection = nullptr);

    IO::XmlStreamWriterC* m_pWriter = nullptr;  ///< while Write runs
    ProgressCounter m_progress;
    bool m_bComplete = true;
    bool m_bCancelled = false;
    bool m_bOnlyNamedPoints = false;
    bool m_bWithPictures = false;
};

}  // namespace PCC
