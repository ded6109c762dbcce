#pragma once

#include "GUI_Controller.h"

namespace FWT {

class CloudUploader;
class UploadQueueListDynControl;

/// The files that the service did not take yet, and a key to send them now.
class UploadQueueController : public GUI::ControllerC {
public:
    explicit UploadQueueController(CloudUploader& uploader) : m_uploader(uploader) {}

    void OnInitController() override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;

private:
    CloudUploader& m_uploader;
    UploadQueueListDynControl* m_pList = nullptr;  ///< the dialog's
};

}  // namespace FWT
