/*
 * Gathers sensors in one string, created at first use, each after a space.
 */
#include "TOY_Stock.h"

namespace TOY {

StockC& StockC::Get()
{
    static StockC stock;
    return stock;
}

bool StockC::Add(const std::string& sensor)
{
    m_strSensors += " " + sensor;
    return true;
}

}  // namespace TOY
