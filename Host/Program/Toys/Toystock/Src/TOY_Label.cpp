/*
 * Puts a sensor's name in angle brackets: "sat" becomes "<sat>".
 */
#include "TOY_Stock.h"

namespace TOY {

std::string Label(const std::string& sensor)
{
    return LabelInside(sensor);
}

std::string LabelInside(const std::string& sensor)
{
    return "<" + sensor + ">";
}

}  // namespace TOY
