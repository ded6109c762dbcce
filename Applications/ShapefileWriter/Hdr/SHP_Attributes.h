#pragma once

#include "API_String.h"

#include <string>
#include <variant>
#include <vector>

namespace SHP {

/// Field names of a dBASE table have at most this many bytes.
inline constexpr std::size_t MAX_FIELD_NAME = 10;

/// At most so many bytes of UTF-8, cut between characters.
std::string CutUtf8(const std::string& text, std::size_t size);

enum class KindT { Integer, Double, Text };

/// The named values of one shape, in the order of adding.
class AttributesC {
public:
    struct AttributeT {
        std::string m_strName;
        std::string m_strOwner;  ///< the code whose value it is; empty for the export's own
        int m_iRepeat;           ///< how many of this name and owner come before it
        KindT m_eKind;
        std::variant<std::monostate, int, double, std::string> m_value;  ///< nothing leaves the cell empty
    };

    /// Of what is added from here on.
    void SetOwner(const std::string& code) { m_strOwner = code; }
    void AddInteger(const std::string& name, int value) { Add(name, KindT::Integer, value); }
    /// An undefined value leaves the cell empty.
    void AddDouble(const std::string& name, double value);
    void AddString(const std::string& name, const StringC& value) { Add(name, KindT::Text, value.ToUtf8()); }
    void AddEmpty(const std::string& name, KindT kind) { Add(name, kind, std::monostate()); }

    const std::vector<AttributeT>& GetAll() const { return m_attributes; }

private:
    void Add(const std::string& name, KindT kind, decltype(AttributeT::m_value) value);

    std::string m_strOwner;
    std::vector<AttributeT> m_attributes;
};

}  // namespace SHP
