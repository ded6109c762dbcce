#pragma once

#include "API_String.h"

namespace QRT {

class QuarrantModelC;

/// The office program's project of the working job, made from the template when the user wants it.
bool GetJobProjectFile(StringC& path);

/// Writes the job's name into the project; all else stays as it is.
bool ModifyInternalProjectName(const StringC& path, const StringC& jobName);

/// Brings the points of a project that has changed into the working job. False when nothing was stored; points that
/// could not be are told to the user, and tried again the next time.
bool ImportProjectPoints(QuarrantModelC& model, const StringC& path);

}  // namespace QRT
