/*
 * Keeps numbered setout values of several types in one block and answers the typed getters and
 * setters of SetoutDataI from them. Each of these goes through Get or Set, which look the number
 * up with Find and then ask the variant for exactly the requested type. A number that the block
 * lacks and a value of another type both give false, so a caller can go on to another block.
 * Derived classes pass their items to the constructor and override single accessors where an item
 * needs more than plain storage.
 */
#pragma once

#include "WP_SetoutData.h"
#include "WP_SetoutItem.h"

#include <array>
#include <initializer_list>
#include <variant>
#include <vector>

namespace WP {

/// Block whose items a list describes.
class SetoutItemsC : public SetoutDataI {
public:
    int GetSetoutDataType() const override { return m_iType; }
    bool GetChainage(int id, RCL::ChainageC& value) const override { return Get(id, value); }
    bool SetChainage(int id, const RCL::ChainageC& value) override { return Set(id, value); }
    bool GetDouble(int id, RCL::DoubleC& value) const override { return Get(id, value); }
    bool SetDouble(int id, const RCL::DoubleC& value) override { return Set(id, value); }
    // Goes to Get and not to GetDouble, so a derived class that overrides GetDouble still gives
    // the stored number here.
    bool GetTypedDouble(int id, RCL::DoubleC& value) const override { return Get(id, value); }
    bool GetLong(int id, int& value) const override { return Get(id, value); }
    bool SetLong(int id, int value) override { return Set(id, value); }
    bool GetBool(int id, bool& value) const override { return Get(id, value); }
    bool SetBool(int id, bool value) override { return Set(id, value); }
    // Items that hold no text are left to the base class, so false from Get isn't yet the answer.
    bool GetStr(int id, StringC& value) const override { return Get(id, value) || SetoutDataI::GetStr(id, value); }
    bool SetStr(int id, const StringC& value) override { return Set(id, value); }
    bool GetLine(int id, GMP::LineC& value) const override { return Get(id, value); }
    bool SetLine(int id, const GMP::LineC& value) override { return Set(id, value); }
    bool GetPt3D(int id, GMP::Point3DC& value) const override { return Get(id, value); }
    bool SetPt3D(int id, const GMP::Point3DC& value) override { return Set(id, value); }
    bool GetInt3DCollection(int id, IntersectionsT& value) const override { return Get(id, value); }
    bool SetInt3DCollection(int id, const IntersectionsT& value) override { return Set(id, value); }
    bool InitValue(int id) override;
    void Init() override;

protected:
    using ValueT =
        std::variant<RCL::DoubleC, RCL::ChainageC, int, bool, StringC, GMP::LineC, GMP::Point3DC, IntersectionsT>;
    enum ResetT {
        RS_Always,
        RS_Singly,  ///< Init leaves it
        RS_Never,
    };
    /// Items from the first to the last number, with the value that they start with.
    struct ItemsT {
        int m_iFirst;
        int m_iLast;
        ValueT m_initial;
        ResetT m_eReset = RS_Always;
    };

    SetoutItemsC(int type, std::initializer_list<ItemsT> items);
    /// An item of the block itself.
    template <class T>
    bool Get(int id, T& value) const
    {
        // Being non-virtual, this reads the stored value past any override. On false the caller's
        // value stays as it was.
        const ItemT* item = Find(id);
        const T* held = item == nullptr ? nullptr : std::get_if<T>(&item->m_value);
        if (held == nullptr) {
            return false;
        }
        value = *held;
        return true;
    }

private:
    struct ItemT {
        ValueT m_value;
        ValueT m_initial;
        ResetT m_eReset;
    };
    static constexpr std::size_t ID_COUNT = 367;

    const ItemT* Find(int id) const
    {
        // The cast turns a negative number into a huge one, so one comparison rejects both ends:
        // -1 and 367 give place 0, which means no item. Place 3 is m_items[2].
        const auto index = static_cast<unsigned>(id) < ID_COUNT ? m_places[static_cast<unsigned>(id)] : 0;
        return index == 0 ? nullptr : &m_items[index - 1U];
    }
    template <class T>
    bool Set(int id, const T& value)
    {
        // Casting const away is allowed because Set itself runs on a non-const block.
        auto* item = const_cast<ItemT*>(Find(id));
        // Assigning through this pointer keeps the item's type: an int offered to a bool item is
        // refused, not converted.
        T* held = item == nullptr ? nullptr : std::get_if<T>(&item->m_value);
        if (held == nullptr) {
            return false;
        }
        *held = value;
        return true;
    }

    int m_iType;
    std::vector<ItemT> m_items;
    // An unsigned char reaches 255, which bounds the number of items in one block, though numbers
    // run to 366.
    std::array<unsigned char, ID_COUNT> m_places{};  ///< in m_items from 1; asked many times for each point
};

}  // namespace WP
