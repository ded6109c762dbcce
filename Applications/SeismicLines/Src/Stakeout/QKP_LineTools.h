#pragma once

#include "GUI_Controller.h"

namespace QKP {

class QuakepinModelC;

/// A small screen over the stakeout. F1 takes its values over, escape leaves everything as it was.
class LineToolControllerC : public GUI::ControllerC {
public:
    void OnF1Pressed() override;

protected:
    LineToolControllerC(const StringC& title, const StringC& key, GUI::BaseDialogC* dialog);

private:
    GUI::BaseDialogC* m_pDialog;  ///< held by this controller
};

/// An angle that is added to the line's azimuth.
class AzimuthCorrectionControllerC : public LineToolControllerC {
public:
    explicit AzimuthCorrectionControllerC(QuakepinModelC* model);
};

/// The width that is written with each staked point.
class DefaultLineWidthControllerC : public LineToolControllerC {
public:
    explicit DefaultLineWidthControllerC(QuakepinModelC* model);
};

/// The note for a point that was staked beside its target.
class OffsettingAnnotationControllerC : public LineToolControllerC {
public:
    explicit OffsettingAnnotationControllerC(QuakepinModelC* model);
};

/// In [0, 2π).
double CorrectAzimuth(double azimuth, double correction);

/// What goes into the point, or nothing when the text is too long for an annotation.
StringC JoinAnnotation(const StringC& text, bool isAppended, const StringC& appended);

}  // namespace QKP
