/*
 * Ties a picture to the object it belongs to, by the two reference fields ".Image" and ".Owner".
 * Create looks up what kind of object the owner is and keeps that as the value type of the
 * reference, from which GetOwnerKind later tells points from features.
 */
#include "ODM_DbImgImageInstance.h"

#include "ODM_DbRecord.h"

namespace ODM {
namespace {

constexpr char OWNER[] = ".Owner";

}  // namespace

DbImgImageInstanceRefC DbImgImageInstanceC::Create(const DbImgImageC& image, const DbObjectC& owner, int)
{
    const long long kind = ReadNumber(owner, "SELECT kind FROM object WHERE id = ?");
    const bool isPoint = kind == DK_PointId || kind == DK_TechnicalPoint;
    DbStepC step;
    DbImgImageInstanceRefC instance(image.GetDatabase(),
                                    InsertRecord(image.GetDatabase(), DK_ImageInstance, StringC()));
    instance.SetReference(".Image", image);
    // An owner that is null is stored as an empty value, whatever the type. DbImgImageC::Create
    // makes such instances.
    instance.SetReference(OWNER, owner, isPoint ? API::VT_Point : API::VT_Feature);
    step.Commit();
    return instance;
}

DbImgImageRefC DbImgImageInstanceC::GetImage() const
{
    return {GetDatabase(), GetReference(".Image")};
}

unsigned DbImgImageInstanceC::GetOwnerId() const
{
    return GetReference(OWNER);
}

int DbImgImageInstanceC::GetOwnerKind() const
{
    // GetReference gives 0 for an owner that was deleted as well, so its type, which may still be
    // stored, is not looked at.
    if (GetOwnerId() == 0) {
        return IOT_NONE;
    }
    return GetValue(OWNER).GetValueType() == API::VT_Point ? IOT_POINT : IOT_FEATURE;
}

}  // namespace ODM
