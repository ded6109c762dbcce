/*
 * Names a section by its formatted chainage, empty for null, and moves the list iterator to a
 * place by stepping.
 */
#include "PCC_SectionListIterator.h"

#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"

namespace PCC {

SectionName::SectionName(const std::shared_ptr<Section>& section)
    : m_strName(section != nullptr ? GUI::FormatValue(section->m_Chainage, GUI::IC_Chainage) : StringC())
{
}

void SectionListIterator::Select(std::size_t index)
{
    Reset();
    for (std::size_t i = 0; i < index && Advance(); ++i) {
    }
}

}  // namespace PCC
