#pragma once

#include "GUI_Controller.h"

namespace WP {

class EditDataModelC;
class ViewEditDataModelC;

/// Changes the layer that the user has chosen. F1 stores.
class EditDataControllerC : public GUI::ControllerC {
public:
    static constexpr int DLG_EditData = 41;

    explicit EditDataControllerC(const ViewEditDataModelC& data);

    void OnInitController() override;
    void OnF1Pressed() override;

private:
    EditDataModelC& GetData() const;
};

}  // namespace WP
