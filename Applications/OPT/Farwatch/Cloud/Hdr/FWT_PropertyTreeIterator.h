#pragma once

#include "GUI_ListIterator.h"

#include <iosfwd>
#include <memory>

namespace FWT {

/// One level of a property tree as a list. Text is the key.
class PropertyTreeIterator : public GUI::ListIteratorC {
public:
    PropertyTreeIterator();
    ~PropertyTreeIterator() override;
    PropertyTreeIterator(const PropertyTreeIterator&) = delete;
    PropertyTreeIterator& operator=(const PropertyTreeIterator&) = delete;

    // What can't be read leaves the tree empty.
    bool ReadInfo(std::istream& stream);
    bool ReadXml(std::istream& stream);
    bool WriteInfo(std::ostream& stream) const;
    bool WriteXml(std::ostream& stream) const;

    /// The children of this node, as "Services.Vigilux"; those of the root when there is none.
    bool SetKey(const std::string& path);
    StringC GetElementData() const;  ///< value of the present child

    bool Advance() override;
    bool StepBack() override;
    void Reset(bool toEnd = false) override;
    bool IsAtBegin() override;
    bool IsAtEnd() override;
    bool Search(const StringC& key, bool nearest = false) override;  ///< exact keys only
    const StringC& GetElementStr() override;
    int GetItemCount() override;
    bool IsDeletable() override { return !IsEmpty(); }
    bool Delete() override;  ///< in memory
    bool IsEmpty() override;

private:
    struct Data;
    template <class ReadT>
    bool Read(const char* format, ReadT read);
    template <class WriteT>
    bool Write(const char* format, WriteT write) const;
    void Stand();

    std::unique_ptr<Data> m_apData;
};

}  // namespace FWT
