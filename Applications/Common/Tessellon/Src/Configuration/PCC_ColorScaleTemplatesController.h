#pragma once

#include "ABL_AppSystemInfo.h"
#include "GUI_Controller.h"
#include "PCC_ColorScaleTemplates.h"

namespace GUI {
class CheckBoxCtrlC;
class ComboLineCtrlC;
}  // namespace GUI

namespace PCC {

class ColorScaleCtrl;

/// The page on which a colour scale is chosen among templates or made: a list mode and an edit mode.
class ColorScaleTemplatesController : public GUI::ControllerC {
public:
    enum DialogT { DLG_Dialog = 1 };
    enum ControllerT { CTL_Export = 1, CTL_Import = 2 };
    enum CtrlT {
        CI_Templates = 1234,
        CI_Name = 1235,
        CI_ColorScale = 1236,
        CI_StopId = 1237,
        CI_StopDistance = 1238,
        CI_StopColor = 1239,
        CI_FixedColor = 1240,
    };

    ColorScaleTemplatesController();

    /// The one to begin with, before the page is shown.
    void SetColorScale(const std::shared_ptr<ColorScale>& scale) { m_ColorScale = scale; }
    /// Another object than before as soon as the user has chosen or edited.
    const std::shared_ptr<ColorScale>& GetColorScale() const { return m_ColorScale; }
    bool IsEditing() const { return m_editMode; }
    /// Stores what is being edited, if anything was changed. False after telling the user why it can't be.
    bool StopEditing();

    // False after telling the user why.
    bool ImportTemplates(ABL::AppSystemInfoC::eDevicesT device);
    bool ExportTemplates(ABL::AppSystemInfoC::eDevicesT device);

    bool CanRun(WhereToRunFlagT where) override;
    void OnInitController() override;
    void OnControllerActivated() override;
    bool ConfirmClose(bool leaving) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnUserEvent(int event, int ctrlId) override;

    void OnF1Pressed() override;    ///< takes the template, or stores the edited one
    void OnF2Pressed() override;    ///< inserts a stop
    void OnF3Pressed() override;    ///< edits
    void OnF4Pressed() override;    ///< deletes a stop or a template
    void OnF6Pressed() override;    ///< shows a sample histogram
    void OnSHF4Pressed() override;  ///< imports
    void OnSHF5Pressed() override;  ///< exports

private:
    void CreateDialog();
    void FillTemplates();
    void FillStopIds();
    void RefillStopIds();  ///< keeps the stop with the selected text
    void UpdateFunctionKeys();
    void UpdateStopControls();
    void ToggleEditMode();
    void ShowColorScale();

    bool SelectTemplateId(const StringC& name);
    int GetSelectedTemplateId() const;
    void SelectDefaultTemplate();
    void TakeSelectedTemplate();
    ColorScaleListT::iterator FindUserTemplate(const StringC& name);
    bool StoreTemplate(const std::shared_ptr<ColorScale>& scale, bool ask);
    bool StoreEditedTemplate();
    void DeleteTemplate();

    int GetSelectedStop() const;
    /// Whether one colour fills the interval from this stop to the next, with a hard change at its lower end. Such a
    /// stop is in no list and moves with the one below.
    bool IsFixedColorStart(int index) const;
    void NormalizeStops();
    void InsertStop();
    void DeleteStop();
    void ChangeStopValue();
    void ChangeStopColor();
    void ChangeFixedColor();

    void ChooseDevice(ControllerT id, int title, int deviceLabel, int info);

    int m_appId = 0;
    bool m_editMode = false;
    std::shared_ptr<ColorScale> m_ColorScale;
    StringC m_strProposedName;
    std::shared_ptr<ColorScale> m_savedScale;  ///< the one that is being edited, as it was
    ColorScaleListT m_UserTemplates;
    int m_sampleClassCount = 0;

    GUI::ComboLineCtrlC* m_uxTemplates = nullptr;
    GUI::ComboLineCtrlC* m_uxName = nullptr;
    GUI::ComboLineCtrlC* m_uxStopId = nullptr;
    GUI::ComboLineCtrlC* m_uxStopDistance = nullptr;
    GUI::ComboLineCtrlC* m_uxStopColor = nullptr;
    GUI::CheckBoxCtrlC* m_uxFixedColor = nullptr;
    ColorScaleCtrl* m_uxColorScale = nullptr;
};

}  // namespace PCC
