/*
 * Puts a line on a layer by a record of its own. The line is the owner of the link, the layer a
 * reference field, so GetLine reads the owner column and GetLayer the field.
 */
#include "ODM_DbLayerLink.h"

#include "ODM_DbRecord.h"

namespace ODM {

DbLayerLinkRefC DbLayerLinkC::Create(const DbFeatureC& layer, const DbFeatureC& line)
{
    DbStepC step;
    DbLayerLinkRefC link(line.GetDatabase(), InsertRecord(line.GetDatabase(), DK_LayerLink, StringC(), line));
    link.SetReference(".Layer", layer, API::VT_Feature);
    step.Commit();
    return link;
}

DbFeatureRefC DbLayerLinkC::GetLayer() const
{
    return {GetDatabase(), GetReference(".Layer")};
}

DbFeatureRefC DbLayerLinkC::GetLine() const
{
    return {GetDatabase(), ReadId(*this, "SELECT owner FROM object WHERE id = ?")};
}

}  // namespace ODM
