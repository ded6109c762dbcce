#include "ODM_DbTechnicalPointGenResultAccessor.h"

namespace ODM {
namespace {

constexpr int ANNOTATIONS = 4;

std::string GetKey(int index)
{
    return "_an" + std::to_string(index);
}

}  // namespace

DbTechnicalPointGenResultAccessorC::DbTechnicalPointGenResultAccessorC(const DbTechnicalPointC& point)
{
    Attach(point);
}

int DbTechnicalPointGenResultAccessorC::SetPointAnnotation(int index, const wchar_t* text)
{
    if (index < 0 || index >= ANNOTATIONS) {
        return RARC_Failed;
    }
    SetValue(GetKey(index).c_str(), text);
    return RARC_OK;
}

int DbTechnicalPointGenResultAccessorC::GetPointAnnotation(int index, StringC& text) const
{
    if (index < 0 || index >= ANNOTATIONS) {
        return RARC_Failed;
    }
    DbVariantC value;
    GetValue(GetKey(index).c_str(), value);
    text = value.GetWStringVal();
    return RARC_OK;
}

}  // namespace ODM
