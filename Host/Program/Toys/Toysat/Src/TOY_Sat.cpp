/*
 * Adds the label "<sat>" to the stock during static initialisation.
 */
#include "TOY_Stock.h"

namespace {

[[maybe_unused]] const bool registered = TOY::StockC::Get().Add(TOY::LabelInside("sat"));

}
