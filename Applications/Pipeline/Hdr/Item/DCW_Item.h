#pragma once

#include "TLY_Item.h"

namespace DCW {

class ItemDialogC;
class PipelineModelC;

/// Captures an item of the pipeline. What a stored weld or a cut joint leaves to do follows before the screen closes.
class VELLOR_EXPORT ItemControllerC : public TLY::ItemControllerC {
public:
    /// @param surveyModel null for an item that is edited
    explicit ItemControllerC(PipelineModelC* model, ABL::SurveyModelC* surveyModel = nullptr);

    void OnActiveControllerClosed(int id, int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    void OnF6Pressed() override;
    void OnSHF2Pressed() override;
    void OnSHF3Pressed() override;

protected:
    enum { CTL_NewPup = 10, CTL_ItemDetails = 11, CTL_MeasureLength = 12, CTL_LengthUpdate = 13 };

    PipelineModelC& GetPipelineModel() const;
    TLY::ItemDialogC* CreateItemDialog() override;
    void OnItemStored() override;

private:
    ItemDialogC& GetItemDialog() const;
    void ReplaceBend();  ///< that was measured again
    void Finish();       ///< nothing is left to do for the item
};

}  // namespace DCW
