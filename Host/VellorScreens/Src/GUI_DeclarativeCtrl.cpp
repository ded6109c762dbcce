/*
 * Holds a control whose content is a set of numbered, named properties behind an address.
 * Properties have to be declared with AddProperty before SetProperty accepts a value. Describe
 * writes them out as JSON, and Operate takes a value from JSON, stores it and notifies the
 * observers with the property's number.
 */
#include "GUI_DeclarativeCtrl.h"

#include "GUI_Arguments.h"

#include <algorithm>

namespace GUI {

namespace {

nlohmann::json ToJson(const VariantC& value)
{
    if (value.Holds<double>()) {
        return value.GetDouble();
    }
    if (value.Holds<StringC>()) {
        return value.GetString().ToUtf8();
    }
    // An empty value becomes null, and what remains must be a pair.
    return value.IsEmpty() ? nlohmann::json() : nlohmann::json(value.GetPair());
}

VariantC FromJson(const nlohmann::json& value)
{
    if (value.is_number()) {
        return value.get<double>();
    }
    if (value.is_string()) {
        return StringC(value.get_ref<const std::string&>());
    }
    // Only an array of exactly two numbers is a pair, and fractions are cut off: [1.9, 2] gives 1
    // and 2. Anything else, such as true or an object, becomes an empty value.
    const bool isPair = value.is_array() && value.size() == 2 && value[0].is_number() && value[1].is_number();
    return isPair ? VariantC(value[0].get<int>(), value[1].get<int>()) : VariantC();
}

}  // namespace

DeclarativeCtrlC::DeclarativeCtrlC(const StringC& address) : m_strAddress(address) {}

void DeclarativeCtrlC::AddProperty(int number, const char* name)
{
    // Declaring a number again keeps its first name and its current value.
    if (FindProperty(number) == nullptr) {
        m_properties.push_back({number, name, VariantC()});
        CountRevision();
    }
}

bool DeclarativeCtrlC::SetProperty(int number, const VariantC& value)
{
    PropertyT* property = FindProperty(number);
    if (property == nullptr) {
        return false;
    }
    property->m_value = value;
    CountRevision();
    return true;
}

VariantC DeclarativeCtrlC::GetProperty(int number) const
{
    const PropertyT* property = const_cast<DeclarativeCtrlC*>(this)->FindProperty(number);
    // An unknown number and a property without a value both give an empty value; SetProperty tells
    // them apart.
    return property != nullptr ? property->m_value : VariantC();
}

DeclarativeCtrlC::PropertyT* DeclarativeCtrlC::FindProperty(int number)
{
    const auto found = std::find_if(m_properties.begin(), m_properties.end(),
                                    [number](auto& property) { return property.m_iNumber == number; });
    return found != m_properties.end() ? &*found : nullptr;
}

void DeclarativeCtrlC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    CtrlC::Describe(state, firstRow, rows);
    state["class"] = "DeclarativeCtrl";
    state["address"] = m_strAddress.ToUtf8();
    auto& properties = state["properties"] = nlohmann::json::object();
    // The reference above survives this insertion because nlohmann::json keeps object members in a
    // std::map.
    auto& numbers = state["propertyNumbers"] = nlohmann::json::object();
    for (const PropertyT& property : m_properties) {
        properties[property.m_strName] = ToJson(property.m_value);
        numbers[property.m_strName] = property.m_iNumber;
    }
}

bool DeclarativeCtrlC::Operate(const std::string& call, const nlohmann::json& arguments, std::string& error)
{
    if (call != "Property") {
        return CtrlC::Operate(call, arguments, error);
    }
    const int number = GetNumber(arguments, 0);
    // A missing second argument clears the property.
    if (!SetProperty(number, arguments.is_array() && arguments.size() > 1 ? FromJson(arguments[1]) : VariantC())) {
        error = "There is no such property.";
        return false;
    }
    // Notified after the value is stored, so observers can read it. SetProperty by itself notifies
    // nobody.
    m_notifySubject.Notify(number, 0);
    return true;
}

}  // namespace GUI
