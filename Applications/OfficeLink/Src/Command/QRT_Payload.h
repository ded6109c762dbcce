#pragma once

#include "API_String.h"
#include "QRT_Model.h"

#include <optional>

namespace OS {
class XmlNodeC;
}

namespace QRT {

// What the office program writes as XML. All readers give nothing for a text that is none.

/// Nothing without a name, or with neither a full position nor a height.
std::optional<PointInfoC> ReadPointNode(const OS::XmlNodeC& node);
std::optional<PointInfoC> ReadPoint(const StringC& xml);

/// Takes a station set-up over into the model; false when there is none in it, or the same as before.
bool ProcessPolarSetup(QuarrantModelC& model, const StringC& xml);

/// A point to be stored now; the heights of reflector and antenna count from then on. Nothing for points that only
/// serve the office program's own set-up.
std::optional<StoreRequestC> ReadOptMeasRequest(const QuarrantModelC& model, const StringC& xml);
std::optional<StoreRequestC> ReadGnssMeasRequest(const QuarrantModelC& model, const StringC& xml);

bool UpdateProjectInfo(ProjectInfoC& project, const StringC& xml);

/// An empty text takes the axis away.
void SetAxis(QuarrantModelC& model, const StringC& xml);

/// A point of the job for the office program; empty when the job does not know it.
StringC BuildPointElement(QuarrantModelC& model, const StringC& pointId);

}  // namespace QRT
