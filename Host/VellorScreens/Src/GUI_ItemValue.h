#pragma once

#include "API_String.h"

namespace GUI {

class GModelC;

// Items of a model whatever their type. The caller has seen that the item is there and has a value.

bool IsTextItem(const GModelC& model, int itemId);
double ReadNumber(const GModelC& model, int itemId);
/// Rounded for whole numbers, and kept inside what the type can hold.
void WriteNumber(GModelC& model, int itemId, double value);
/// A text that is no number leaves a numeric item alone.
void WriteText(GModelC& model, int itemId, const StringC& text);

}  // namespace GUI
