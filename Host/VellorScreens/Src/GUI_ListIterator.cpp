#include "GUI_ListIterator.h"

#include "API_HostTexts.h"
#include "GUI_ListPosition.h"

#include <algorithm>

namespace GUI {

void ListIteratorC::Reset(bool) {}

bool ListIteratorC::Search(const StringC&, bool)
{
    return false;
}

bool ListIteratorC::SearchUnique(const StringC& text, bool)
{
    return Search(text, false);
}

bool ListIteratorC::SearchAnyCase(const StringC& text, bool onlyBeginning)
{
    int found = -1;
    VisitRows(*this, 0, [&](int position) {
        const StringC row = GetElementStr();
        found = (onlyBeginning ? row.Left(text.GetLength()) : row).CompareNoCase(text) == 0 ? position : -1;
        return found == -1;
    });
    if (found != -1) {
        MoveTo(*this, found);
    }
    return found != -1;
}

const StringC& ListIteratorC::GetElementStr()
{
    static const StringC empty;
    return empty;
}

bool ListIteratorC::GetStateIcons(StringC&, StringC&)
{
    return false;
}

bool ListIteratorC::GetIcon(StringC&)
{
    return false;
}

void ListIteratorC::SetMarked(bool) {}

bool ListIteratorC::SetSelectedId(unsigned short)
{
    return false;
}

int GetPosition(ListIteratorC& list)
{
    // Some lists go back for ever.
    const int mostRows = std::max(list.GetItemCount(), 65535);
    int position = 0;
    while (position < mostRows && list.StepBack()) {
        ++position;
    }
    MoveTo(list, position);
    return position;
}

void MoveTo(ListIteratorC& list, int position)
{
    list.Reset();
    for (int i = 0; i < position && list.Advance(); ++i) {
    }
}

void VisitRows(ListIteratorC& list, int first, const std::function<bool(int position)>& visit)
{
    const int before = GetPosition(list);
    const int count = list.GetItemCount();
    MoveTo(list, first);
    for (int position = first; position < count && visit(position) && list.Advance(); ++position) {
    }
    MoveTo(list, before);
}

bool HasRows(ListIteratorC& list)
{
    return list.GetItemCount() > 0 && !list.IsEmpty();
}

const StringC& GetNoneText()
{
    static const StringC text(0, HT_None);
    return text;
}

}  // namespace GUI
