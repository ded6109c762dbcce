#pragma once

#include "TLY_Export.h"

namespace DCW {

class PipelineModelC;

/// The items with their places on the reference line, and welds with what is known of the joint ahead.
class ExportControllerC : public TLY::ExportControllerC {
public:
    explicit ExportControllerC(PipelineModelC* model);

protected:
    TLY::ExportDialogC* CreateExportDialog() override;
    StringC GetAdditionalHeader() override;
    StringC GetAdditionalItemData(const TLY::PointRowDataC& row) override;
    StringC GetAdditionalAttributeData(const TLY::PointRowDataC& row) override;

private:
    PipelineModelC& GetPipelineModel() const;
};

}  // namespace DCW
