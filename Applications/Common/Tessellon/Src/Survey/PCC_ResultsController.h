#pragma once

#include "GUI_TabbedController.h"
#include "OBS_Observer.h"
#include "PCC_ProjectionData.h"

#include <memory>
#include <string>
#include <vector>

namespace GSV {
class GeospatialViewCtrlC;
}

namespace PCC {

class AppModel;
class Canvas;
class ColorScalePage;
class PointCloudI;
class ProgressI;
class ReferenceSurveyPage;

/// The results of a comparison on the map, coloured by their deviation, and the values of the point that the user taps.
/// Needs the application model. The screens that measure derive from it.
class ResultsController : public GUI::TabbedControllerC {
public:
    enum DialogT { DLG_Dialog = 1 };
    enum ControllerT { CTL_StorePoint = 2 };
    static constexpr double AROUND_POINT = 10.0;  ///< metres that the map shows around what was measured on a road

    ResultsController();
    ~ResultsController() override;

    bool SetModel(GUI::ModelC* model) override;
    AppModel* GetAppModel() const;
    ReferenceI* GetReference() const;
    /// From the beginning; it has a map from OnInitController on.
    Canvas* GetCanvas() const { return m_canvas.get(); }
    GSV::GeospatialViewCtrlC* GetGsv() const { return m_gsv.get(); }

    /// The new-point screen, filled with the point that is shown.
    void StorePoint();

    void RecalculateStats();
    /// Everything anew. Forgets what is selected, and ends the picking of a triangle.
    void DrawAll();
    void ClearSelection();

    /// Compares a point with the reference, and shows it: without a deviation, and not valid, when the reference
    /// doesn't reach it.
    /// @param compared its result, where the comparison has one that counts
    ProjectionData ComputePointProjection(const Point& point, const StringC& name, const ProjectionData& compared = {});

    /// A notice for a point that was stored, with its deviation.
    static void ShowCompared(const StringC& pointId, double deviation);
    /// A notice for a point that is in the job alone.
    static void ShowNotCompared(const StringC& pointId, const Point& point);

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    void OnF1Pressed() override;
    void OnF5Pressed() override;
    void OnSHF2Pressed() override;

    virtual void OnGsvSelectionEvent(int itemId, int kind);
    virtual void OnGsvShowEvent(int, int view);
    virtual void OnModelItemChanged(int itemId, int);

protected:
    void SetFunctionKeys();
    void ShowOwnKeys(bool show);
    /// The page with the values of a point.
    ReferenceSurveyPage* GetValuesPage() const;
    void OpenValuesPage();
    /// No point is looked at.
    void ClearValues();
    /// Of a triangle: whoever measures, or deselects all, has done with it.
    void EndPicking();
    /// All that is compared, as large as it gets.
    void ShowWhole();

    std::unique_ptr<GSV::GeospatialViewCtrlC> m_gsv;
    std::unique_ptr<Canvas> m_canvas;
    Point m_lastPoint;  ///< whose values were shown last

private:
    void CreatePages();
    void ConfigureMap();
    void UpdateMapContent();
    void AddContextMenuItems();
    ColorScalePage* GetColorScalePage() const;
    bool HasResultsOrMesh() const;

    void DrawAgain();
    void DrawReference();
    void DrawPointClouds(ProgressI& progress);
    std::string GetColorText(const ProjectionData& projection) const;

    void ForgetCurrentPoint();
    void TapAgain(const PointCloudI* cloud, int pointIndex);
    void SelectJobPoint(int itemId);
    void SelectCloudPoint(int itemId);
    bool PickTriangle(int itemId);
    StringC SelectSurveyPoint(unsigned pointId);
    void ShowIfcObjectInfo();
    void CorrectProjection(ProjectionData& projection, const Point& point) const;
    void ShowProjection(const ProjectionData& projection, const Point& point, const StringC& name);

    std::vector<int> m_shownViews;
    ProjectionData m_lastProjection;  ///< of the last point, corrected

    OBS::ObserverC m_selectionObserver{[this](int a, int b) { OnGsvSelectionEvent(a, b); }};
    OBS::ObserverC m_showObserver{[this](int a, int b) { OnGsvShowEvent(a, b); }};
    OBS::ObserverC m_referenceObserver{[this](int a, int b) { OnModelItemChanged(a, b); }};
    OBS::ObserverC m_layerObserver{[this](int a, int b) { OnModelItemChanged(a, b); }};
};

}  // namespace PCC
