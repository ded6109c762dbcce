#pragma once

#include "GUI_ListIterator.h"

#include <functional>

namespace GUI {

// Rows by number. An iterator only knows the next and the previous one.

int GetPosition(ListIteratorC& list);
/// Ends on the last row when there are fewer.
void MoveTo(ListIteratorC& list, int position);
/// Shows rows from the first one on to the visitor until it answers false, and puts the list back where it was.
void VisitRows(ListIteratorC& list, int first, const std::function<bool(int position)>& visit);
bool HasRows(ListIteratorC& list);

/// The text that stands for "none" in every list.
const StringC& GetNoneText();

}  // namespace GUI
