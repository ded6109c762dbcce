#include "GUI_ItemValue.h"

#include "GUI_ComboLineCtrl.h"
#include "GUI_GModel.h"
#include "GUI_ValueText.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <type_traits>

namespace GUI {

namespace {

/// Calls the function with a value of the item's type; false for texts and items without a value.
template <class FunctionT>
bool WithNumericType(const GModelC& model, int itemId, const FunctionT& function)
{
    API::ValueTypeT type = API::VT_None;
    model.GetItemType(itemId, type);
    switch (type) {
        case API::VT_Char:
            return function(static_cast<signed char>(0));
        case API::VT_UChar:
            return function(static_cast<unsigned char>(0));
        case API::VT_Short:
            return function(static_cast<short>(0));
        case API::VT_UShort:
            return function(static_cast<unsigned short>(0));
        case API::VT_Long:
            return function(0);
        case API::VT_ULong:
            return function(0u);
        case API::VT_Float:
            return function(0.0f);
        case API::VT_Real:
            return function(0.0);
        case API::VT_Boolean:
            return function(false);
        default:
            return false;
    }
}

template <class T>
T ConvertTo(double value)
{
    if constexpr (std::is_same_v<T, bool>) {
        return value != 0;
    } else if constexpr (std::is_floating_point_v<T>) {
        return static_cast<T>(value);
    } else {
        const double lowest = std::numeric_limits<T>::lowest();
        const double highest = std::numeric_limits<T>::max();
        return static_cast<T>(std::clamp(std::round(value), lowest, highest));
    }
}

}  // namespace

bool IsTextItem(const GModelC& model, int itemId)
{
    API::ValueTypeT type = API::VT_None;
    return model.GetItemType(itemId, type) && (type == API::VT_WString || type == API::VT_String);
}

double ReadNumber(const GModelC& model, int itemId)
{
    double number = 0;
    WithNumericType(model, itemId, [&](auto value) {
        const bool isRead = model.GetItemVal(itemId, value);
        number = value;
        return isRead;
    });
    return number;
}

void WriteNumber(GModelC& model, int itemId, double value)
{
    WithNumericType(model, itemId,
                    [&](auto typed) { return model.SetItemVal(itemId, ConvertTo<decltype(typed)>(value)); });
}

void WriteText(GModelC& model, int itemId, const StringC& text)
{
    if (IsTextItem(model, itemId)) {
        model.SetItemVal(itemId, text);
    } else if (const auto value = ParseValue(text, IC_Value, 0)) {
        WriteNumber(model, itemId, *value);
    }
}

}  // namespace GUI
