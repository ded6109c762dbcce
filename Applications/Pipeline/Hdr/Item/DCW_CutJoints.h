#pragma once

#include "API_Export.h"
#include "ODM_DbTechnicalPoint.h"

namespace GUI {
class ControllerC;
}

namespace DCW {

class PipelineModelC;
struct JointCorrectionT;

// What a joint leaves to do that has become shorter: a look at one that only the office knew, and a PUP of the rest.
// The job keeps it until it is done, so that a power cut ends none of it.

// Inside the caller's transaction.

/// The joint gets its new length; one that only the office knows also a point, at this weld.
void CorrectJoint(const PipelineModelC& model, const JointCorrectionT& correction,
                  const ODM::DbTechnicalPointRefC& weld);
/// This much was cut off, metres. Nothing is left to do when the settings say so.
void AddRest(const PipelineModelC& model, const ODM::DbTechnicalPointRefC& joint, double length);

/// Asks about what is left, of the latest item and of those before a power cut. True when it takes a screen: the child
/// of this id.
VELLOR_EXPORT bool GoOnWithCutJoints(GUI::ControllerC& screen, int childId, PipelineModelC& model);
/// The same after that child has closed, with what is left then.
VELLOR_EXPORT bool OnCutJointClosed(GUI::ControllerC& screen, int childId, PipelineModelC& model);

}  // namespace DCW
