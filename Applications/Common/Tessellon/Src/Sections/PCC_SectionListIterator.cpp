#include "PCC_SectionListIterator.h"

#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"

namespace PCC {

SectionName::SectionName(const std::shared_ptr<Section>& section)
    : m_strName(section != nullptr ? GUI::FormatValue(section->m_Chainage, GUI::IC_Chainage) : StringC())
{
}

bool SectionListIterator::SearchChainage(double chainage)
{
    if (IsEmpty()) {
        return false;
    }
    const StringC before = GetElementStr();
    Reset();
    while (GetCurrentItem()->m_Chainage < chainage) {
        if (!Advance()) {
            Search(before);
            return false;
        }
    }
    return true;
}

}  // namespace PCC
