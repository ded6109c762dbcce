#pragma once

#include "GMP_RefCountPtr.h"
#include "GUI_ModelHandler.h"
#include "PCC_PlaneCut.h"
#include "PCC_ProjectionData.h"
#include "UTL_Command.h"

#include <vector>

namespace RCL {
class StringlineC;
}

namespace PCC {

class AppModel;
class PointCloudI;
class ReferenceI;
class ProgressDialogC3D;
class SectionsModel;
struct Section;
class VectorPointCloud;

/// The line that sections follow: of a road or tunnel as reference, else the one that gives the chainages; null for an
/// axis of the user's own.
GMP::RefCountPtrC<RCL::StringlineC> GetSectionsCentreline(const AppModel& model);

/// The reference, or its only part; null without a reference.
const ReferenceI* GetSectionsDesign(const AppModel& model);

/// From the start in steps of the interval, and the end itself. None when the start lies beyond the end.
std::vector<double> GetStations(double start, double end, double interval);

/// Cuts the scanned surface and the design along the axis of the sections model. Points that were measured one by one
/// belong to the sections near them. Made on the stack and given the application model.
class SectionsBuilderCmd : public UTL::CommandI, public GUI::ModelHandlerC {
public:
    bool CanExecute() const override;
    /// Into the sections model, in place of those that are there. False, and these stay, when it failed, after telling
    /// the user, or was cancelled.
    bool Execute() override;

    /// What the map shows for this point of the section, with its place on the alignment.
    ProjectionData ProjectOnSection(const Section& section, unsigned index) const;
    /// Of any place from the whole design, under the settings in force; not set when it can't be told.
    double GetDeviation(const Point& place) const;

private:
    AppModel& GetAppModel() const;
    SectionsModel& GetSectionsModel() const;
    bool IsInWindow(double distance) const;
    double GetExtension() const;
    std::vector<Point> FindPointsBeyondEnds(const PointCloudI& cloud) const;
    bool MeshScans(ProgressDialogC3D& progress);
    void ShowMeshError();
    bool CutSections(ProgressDialogC3D& progress);
    /// False where the line has no place.
    bool PlaceSection(const RCL::StringlineC* line, double station, Section& section) const;
    bool CutSection(Section& section, double extension) const;  ///< false when it is to be left out
    void AssignSinglePoints(Section& section) const;
    Point FindMove(const Section& section, const Point& point) const;
    /// The cut points, between measured ones as far off the design as these; lines open where there is no design.
    std::vector<std::vector<Point>> FollowDesign(const std::vector<std::vector<PlaneCut::CutT>>& lines,
                                                 const Point& normal) const;
    /// The deviations of a scan's points from the whole design, under the settings in force.
    std::vector<ProjectionData> Compare(const std::vector<Point>& points) const;
    bool LiesBesideSection(const Section& section, const Point& point, const ProjectionData& projection) const;
    /// False for a point beyond the limits, or that belongs to another section.
    bool AddPoint(Section& section, const Point& point, ProjectionData projection) const;
    void AssignCutPoints(const std::vector<std::vector<Point>>& lines, Section& section) const;
    void AssignAlignment(VectorPointCloud& cloud) const;
};

}  // namespace PCC
