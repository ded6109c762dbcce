#pragma once

#include "API_String.h"
#include "API_ValueType.h"
#include "GUI_Model.h"
#include "OBS_Subject.h"

#include <memory>
#include <variant>
#include <vector>

namespace GUI {

/// Typed items by number; each is empty or has a value. Kept in the order added.
class VELLOR_EXPORT GModelC : public ModelC {
public:
    using enum API::ValueTypeT;
    using ValueTypeT = API::ValueTypeT;

    GModelC();
    GModelC(const GModelC&) = delete;
    GModelC& operator=(const GModelC&) = delete;
    ~GModelC() override;

    bool AddItem(int id, ValueTypeT type);  ///< false for an id in use
    bool HasItem(int id) const { return FindItem(id) != nullptr; }
    bool GetItemType(int id, ValueTypeT& type) const;
    std::vector<int> GetItemIds() const;

    // False for an unknown id or another type.
    bool SetItemVal(int id, char value) { return SetValue(id, VT_Char, static_cast<signed char>(value)); }
    bool SetItemVal(int id, signed char value) { return SetValue(id, VT_Char, value); }
    bool SetItemVal(int id, unsigned char value) { return SetValue(id, VT_UChar, value); }
    bool SetItemVal(int id, short value) { return SetValue(id, VT_Short, value); }
    bool SetItemVal(int id, unsigned short value) { return SetValue(id, VT_UShort, value); }
    bool SetItemVal(int id, int value) { return SetValue(id, VT_Long, value); }
    bool SetItemVal(int id, unsigned value) { return SetValue(id, VT_ULong, value); }
    bool SetItemVal(int id, float value) { return SetValue(id, VT_Float, value); }
    bool SetItemVal(int id, double value) { return SetValue(id, VT_Real, value); }
    bool SetItemVal(int id, bool value) { return SetValue(id, VT_Boolean, value); }
    bool SetItemVal(int id, const StringC& value) { return SetValue(id, VT_WString, value); }
    bool SetItemVal(int id, const wchar_t* value) { return SetItemVal(id, StringC(value)); }
    bool SetItemVal(int id, const char* value) { return SetItemVal(id, StringC(value)); }

    // False, and the value stays as it was, when unknown, of another type or empty: callers preset their default.
    bool GetItemVal(int id, signed char& value) const;
    bool GetItemVal(int id, unsigned char& value) const;
    bool GetItemVal(int id, short& value) const;
    bool GetItemVal(int id, unsigned short& value) const;
    bool GetItemVal(int id, int& value) const;
    bool GetItemVal(int id, unsigned& value) const;
    bool GetItemVal(int id, float& value) const;
    bool GetItemVal(int id, double& value) const;
    bool GetItemVal(int id, bool& value) const;
    bool GetItemVal(int id, StringC& value) const;
    bool GetItemVal(int id, char& value) const;

    bool SetItemEmpty(int id);       ///< false only for an unknown id
    bool IsItemEmpty(int id) const;  ///< true for an unknown id too
    bool IsItemEqual(int id, const GModelC& other) const;

    StringC GetItemWStr(int id) const;  ///< value of a text item, else empty
    StringC GetItemText(int id) const;  ///< any item as plain text

    /// (id, 1) inside each set and emptying, also when nothing changed by it.
    OBS::SubjectC* GetItemSubject(int id);
    OBS::SubjectC* GetItemsSubject() { return &m_subject; }

private:
    using ValueT = std::variant<std::monostate, signed char, unsigned char, short, unsigned short, int, unsigned, float,
                                double, bool, StringC>;
    struct ItemT;

    ItemT* FindItem(int id) const;
    bool SetValue(int id, ValueTypeT type, const ValueT& value);
    template <class T>
    bool GetValue(int id, T& value) const;
    void Notify(ItemT& item);

    std::vector<std::unique_ptr<ItemT>> m_items;      ///< in the order added
    std::vector<std::pair<int, ItemT*>> m_itemsById;  ///< sorted
    OBS::SubjectC m_subject;
    std::shared_ptr<char> m_pLifeMark;
};

}  // namespace GUI
