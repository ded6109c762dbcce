#pragma once

#include "GRD_ReferenceSelectController.h"
#include "GRD_TaskCommand.h"
#include "PCC_Triangle.h"

#include <optional>

namespace GRD {

/// How far a measured point lies off the plane through three points, or through a three-cornered area of the design.
/// Only reports: every distance is in tolerance.
class DistToPlaneCmd : public TaskCmd {
public:
    bool Execute() override;
    bool CanExecute() const override;
    void Draw() override;
    bool ValidateBeforeStore() const override { return HasResult(); }
    double GetToleranceFor(double value) const override;
    using TaskCmd::StoreResults;
    bool StoreResults(GUI::ModelC* surveyModel) override;

    /// From the present choice; false when that gives no plane.
    bool CreateTriangle();
    bool IsTriangleCreated() const { return m_triangle.has_value(); }

private:
    std::vector<Point> FindCorners() const;
    void DrawTriangle() const;
    void DrawResult(const Point& measured, const PCC::ProjectionData& projection) const;

    std::optional<PCC::Triangle> m_triangle;
};

class DistToPlaneSelectController : public ReferenceSelectController {
public:
    DistToPlaneSelectController();

    void OnInitController() override;
    void OnContinue() override;

protected:
    TaskCmd& GetTaskCmd() override { return m_cmd; }

private:
    DistToPlaneCmd m_cmd;
};

}  // namespace GRD
