#pragma once

#include "ABL_AppConfigController.h"
#include "GUI_GModel.h"
#include "OBS_Observer.h"

#include <array>
#include <memory>
#include <vector>

namespace PCC {

class AppConfigModel;
class ColorScale;
class ColorScaleTemplatesController;

/// The settings screen. What the user changes is in the model at once; escape puts everything back.
class AppConfigController : public ABL::AppConfigControllerC {
public:
    /// Bits of the pages to show.
    enum PageT {
        PG_Map = 0x01,
        PG_Filtering = 0x02,
        PG_Meshing = 0x04,
        PG_ColorScale = 0x08,
        PG_Report = 0x10,
        PG_Design = 0x20,
    };

    explicit AppConfigController(GUI::AppBaseC* owner);

    /// Before the screen is shown; all but the report unless set.
    void SetPages(int pages) { m_iPages = pages; }

    /// Items on a page.
    static std::vector<unsigned> GetChoiceList(int page);

    /// Loads the stored settings into a model that has not been loaded.
    bool SetModel(GUI::ModelC* model) override;
    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override;
    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;

private:
    AppConfigModel& GetSettings() const;
    ColorScaleTemplatesController* GetColorScalePage() const;
    void AddPages();
    void Remember();
    void DropChanges() override;
    bool CheckFilterLimits();
    void OnKeyEvent(int code);

    int m_iPages = PG_Map | PG_Filtering | PG_Meshing | PG_ColorScale | PG_Design;
    std::array<int, 6> m_tabs;  ///< of each page by its bit, -1 when it is not shown
    int m_iDebugKeys = 0;

    // As it was when the screen opened.
    GUI::GModelC m_before;
    std::shared_ptr<ColorScale> m_pScaleBefore;
};

}  // namespace PCC
