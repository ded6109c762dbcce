#pragma once

#include "API_Export.h"

#include <string>

namespace TOY {

/// What the sensor plug-ins have registered. There is one, the application's.
class VELLOR_EXPORT StockC {
public:
    static StockC& Get();

    bool Add(const std::string& sensor);
    const std::string& GetSensors() const { return m_strSensors; }

private:
    std::string m_strSensors;
};

VELLOR_EXPORT std::string Label(const std::string& sensor);  ///< nobody but sensors calls it
std::string LabelInside(const std::string& sensor);          ///< not for other libraries

}  // namespace TOY
