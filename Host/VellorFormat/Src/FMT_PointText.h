#pragma once

#include <string>

namespace CVT {
class ConverterC;
}
namespace ODM {
class DbTechnicalPointC;
}

namespace FMT {

class LayoutC;

/// Adds a point as the layout wants it. Without a converter its coordinates are those stored.
void AppendPoint(std::string& output, const LayoutC& layout, const ODM::DbTechnicalPointC& point,
                 const CVT::ConverterC* converter);

}  // namespace FMT
