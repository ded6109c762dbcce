/*
 * Ties the section list, the views of the geospatial control and the pages for point values and
 * colours into one screen. Which section is current is kept in m_itrSections, whereas the selected
 * point and its projection are stored in the sections model. Steps and taps in the plan move the
 * iterator, then the cross section is drawn and the point is selected. Other screens are opened
 * under the ids of ControllerT, and closing the settings may cause the sections to be computed
 * anew.
 */
#pragma once

#include "GUI_TabbedController.h"
#include "OBS_Observer.h"
#include "PCC_Canvas.h"
#include "PCC_ProjectionData.h"
#include "PCC_SectionListIterator.h"
#include "PCC_SectionOutlineDrawer.h"

#include <memory>
#include <utility>
#include <vector>

namespace PCC {

class AppModel;
class ColorScalePage;
class ProgressI;
class SectionsModel;

/// Walks through the cross sections: all of them in plan, the present one in its own plane, and the values of the point
/// that the user taps.
class SectionsAnalyserController : public GUI::TabbedControllerC {
public:
    // Open gets these ids and OnActiveControllerClosed gets them back to tell the screens apart.
    enum ControllerT { CTL_Profiles = 1, CTL_Config = 2, CTL_SectionsTools = 3 };

    SectionsAnalyserController();
    ~SectionsAnalyserController() override;

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    bool ConfirmClose(bool leaving) override;

    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnF5Pressed() override;
    void OnSHF1Pressed() override;
    void OnSHF2Pressed() override;
    void OnSHF6Pressed() override;

private:
    AppModel& GetAppModel() const;
    SectionsModel& GetSectionsModel() const;
    ColorScalePage* GetColorScalePage() const;
    const Section* GetCurrentSection();
    int GetCurrentIndex();

    void CreatePages();
    void SetupViews();
    void SetFunctionKeys();
    void UpdateStepKeys();
    void HideFunctionKeys();
    void Recompute();
    void Step(bool forward);
    void OnSelected(int itemId, int type);
    void Select(unsigned pointIndex);

    // Drawing.
    void DrawAll();
    void DrawAxis();
    void DrawPointClouds(ProgressI& progress);
    void DrawCrossSection();
    void DrawOutline(const Section& section);
    void DrawProfile(const Section& section);
    void DrawSectionPoints(const Section& section);
    void DrawProfileInPlan(const Section& section);
    void HighlightFootprint();
    void ShowHistogram(const Section& section);
    void SelectCurrentPoint();
    ProjectionData ProjectPoint(unsigned pointIndex);
    void DrawDeviation(unsigned pointIndex, const ProjectionData& projection);
    void ClearSelection();
    std::string GetColour(double deviation) const;
    template <class DrawT>
    void Redraw(const char* layer, DrawT draw);

    // Declared before the canvas, the outline drawer and the observer, so that it is destroyed
    // after them; they are attached to it or point to the canvas.
    std::unique_ptr<GSV::GeospatialViewCtrlC> m_gsv;
    Canvas m_canvas;
    SectionOutlineDrawer m_outlineDrawer;
    SectionListIterator m_itrSections;
    std::vector<std::vector<int>> m_vecPlanLineIds;  ///< footprint of each section
    int m_nHighlightedSection = -1;
    // Entry i has to be the item of point i, since OnSelected takes the place as point number.
    std::vector<int> m_vecSectionPointItems;  ///< map items of the points of the present section
    OBS::ObserverC m_obsSelection{[this](int itemId, int type) { OnSelected(itemId, type); }};
};

}  // namespace PCC
