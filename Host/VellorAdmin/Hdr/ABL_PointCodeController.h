#pragma once

#include "ABL_AnnotationsController.h"

namespace ABL {

class PointCodeDialogC;

/// Gives a stored point its code and annotations. Closes with EC_KEY_CONT once they are in the job.
class VELLOR_EXPORT PointCodeControllerC : public GUI::ControllerC {
public:
    /// @param dialog this controller's from now on
    /// @param fixedAnnotations as in AnnotationsControllerC
    explicit PointCodeControllerC(PointCodeDialogC* dialog, unsigned fixedAnnotations = 0);
    ~PointCodeControllerC() override;

    void OnInitController() override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnF5Pressed() override;
    bool ConfirmClose(bool leaving) override;

private:
    enum { CTL_Annotations = 1 };

    void StoreAnnotations() const;

    std::unique_ptr<PointCodeDialogC> m_pNewDialog;  ///< until it is shown
    PointCodeDialogC& m_dialog;
    unsigned m_uFixedAnnotations;
    AnnotationsT m_storedAnnotations;
    AnnotationsT m_annotations;  ///< as edited
};

}  // namespace ABL
