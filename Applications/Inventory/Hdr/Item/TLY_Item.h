#pragma once

#include "API_Export.h"
#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace ABL {
class SurveyModelC;
}

namespace TLY {

class InventoryModelC;
class ItemDialogC;

/// Captures the item of a point: its code, the values of the attributes, item id and annotations. Whoever opens it puts
/// the point into the model's m_refItemTP; or the measured point into m_refBatchBaseTP, and each store makes a new
/// point there until the user leaves. Closes with EC_KEY_CONT once everything is stored.
class VELLOR_EXPORT ItemControllerC : public GUI::ControllerC {
public:
    /// @param surveyModel with which the point was measured; null for an item that is edited
    ItemControllerC(InventoryModelC* model, ABL::SurveyModelC* surveyModel);

    void OnControllerActivated() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnF5Pressed() override;

protected:
    enum ControllerIdT { CTL_Annotations = 1, CTL_FindItem = 2 };
    enum DialogIdT { DLG_Item = 1 };

    InventoryModelC& GetInventoryModel() const;

    virtual ItemDialogC* CreateItemDialog();  ///< called once; the controller owns it
    virtual void OnAnnotation3Changed();      ///< the survey model's, which a scanner or the user sets

    /// The next point id that is free; false when there is none.
    bool GenerateNextBatchPointId();
    bool CreateBatchPoint();  ///< m_refItemTP is the new point then
    bool StoreAnnotations();  ///< inside the caller's transaction
    void ResetItem();         ///< nothing is known of the next item yet

    ItemDialogC* m_pItemDialog = nullptr;  ///< the controller's; null until the first activation
    ABL::SurveyModelC* m_pSurveyModel;

private:
    OBS::ObserverC m_annotationObserver;
    StringC m_strLastAnnotation3;
};

}  // namespace TLY
