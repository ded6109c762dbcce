#pragma once

#include "ABL_AnnotationsController.h"
#include "OBS_Observer.h"

namespace ABL {
class SurveyModelC;
}

namespace TLY {

class InventoryModelC;
class ItemDialogC;

/// Captures the item of a point: its code, the values of the attributes, item id and annotations. Whoever opens it puts
/// the point into the model's m_refItemTP; or a measured point into m_refBatchBaseTP, and each store makes a new point
/// there until the user leaves. Closes with EC_KEY_CONT once everything is stored.
class VELLOR_EXPORT ItemControllerC : public GUI::ControllerC {
public:
    /// @param surveyModel with which the point was measured; null for an item that is edited
    ItemControllerC(InventoryModelC* model, ABL::SurveyModelC* surveyModel);

    void OnControllerActivated() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnControllerClosed(int exitCode) override;
    bool ConfirmClose(bool leaving) override;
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

    bool StoreItem();  ///< in one transaction with a new point and the annotations; false when it fails, which is told
    virtual void OnItemStored();  ///< ends the screen, or goes on with the next item at the same place

    ItemDialogC* m_pItemDialog = nullptr;  ///< the controller's; null until the first activation
    ABL::SurveyModelC* m_pSurveyModel;

private:
    void ResetItem();                 ///< nothing is known of it yet
    bool ReadItem();                  ///< false when the job fails or the user gives up
    bool GenerateNextBatchPointId();  ///< the next one that is free; false when there is none, which is told
    void StoreAnnotations();

    OBS::ObserverC m_annotationObserver;
    StringC m_strLastAnnotation3;
    ABL::AnnotationsT m_editedAnnotations;
};

}  // namespace TLY
