#include "GUI_Widget.h"

namespace GUI {

namespace {

unsigned g_revision = 0;

}  // namespace

void CountRevision()
{
    ++g_revision;
}

unsigned GetRevision()
{
    return g_revision;
}

void WidgetC::SetId(int id)
{
    m_iId = id;
    CountRevision();
}

}  // namespace GUI
