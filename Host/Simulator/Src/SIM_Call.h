/*
 * Turns a JSON list such as ["Aim", 1.5, 0.2] into a call of a member function. Add stores a
 * closure under the name, with the argument types fixed at compile time; Call finds it and runs
 * it. The closure checks the count, sets the defaults, reads the given values over them and only
 * then calls the object, so a refused call leaves the object untouched and gives its reason in the
 * error text.
 */
#pragma once

#include <nlohmann/json.hpp>

#include <functional>
#include <map>
#include <string>
#include <tuple>

namespace SIM {

/// Calls by name, with arguments from JSON.
template <class ObjectT>
class CallTableC {
public:
    /// @param defaults of the last arguments, which may be left out
    template <class... ArgumentsT, class... DefaultsT>
    void Add(const char* name, void (ObjectT::*call)(ArgumentsT...), DefaultsT... defaults)
    {
        constexpr std::size_t most = sizeof...(ArgumentsT);
        // Five parameters with one default take 4 to 5 arguments.
        constexpr std::size_t least = most - sizeof...(DefaultsT);
        // The closure copies the pointer to the name, not its text, so the name must live as long
        // as the table, as a literal does.
        m_calls[name] = [=](ObjectT& object, const nlohmann::json& given, std::string& error) {
            // Without the name in front. Call has refused empty lists, so this cannot wrap below
            // 0.
            const std::size_t count = given.size() - 1;
            if (count < least || count > most) {
                error = std::string(name) + " takes " + std::to_string(least) +
                        (least == most ? "" : " to " + std::to_string(most)) + " arguments, not " +
                        std::to_string(count) + ".";
                return false;
            }
            // Decayed, so that a parameter of type const std::string& has a string of its own to
            // refer to.
            std::tuple<std::decay_t<ArgumentsT>...> arguments;
            SetDefaults<least>(arguments, std::make_tuple(defaults...));
            std::size_t wrong = 0;
            if (!ReadAll(given, arguments, std::make_index_sequence<most>(), wrong)) {
                error = "Argument " + std::to_string(wrong) + " of " + name +
                        " is of the wrong kind: " + given[wrong].dump();
                return false;
            }
            std::apply([&](const auto&... values) { (object.*call)(values...); }, arguments);
            return true;
        };
    }

    bool Call(ObjectT& object, const nlohmann::json& given, std::string& error) const
    {
        if (!given.is_array() || given.empty() || !given[0].is_string()) {
            error = "A call is a list of a name and its arguments, not " + given.dump();
            return false;
        }
        const std::string name = given[0];
        const auto found = m_calls.find(name);
        if (found == m_calls.end()) {
            error = "There is no call \"" + name + "\". Known:";
            for (const auto& call : m_calls) {
                error += " " + call.first;
            }
            return false;
        }
        return found->second(object, given, error);
    }

private:
    template <std::size_t FIRST, class ArgumentsT, class DefaultsT>
    static void SetDefaults(ArgumentsT& arguments, const DefaultsT& defaults)
    {
        [&]<std::size_t... I>(std::index_sequence<I...>)
        {
            ((std::get<FIRST + I>(arguments) = std::get<I>(defaults)), ...);
        }
        (std::make_index_sequence<std::tuple_size_v<DefaultsT>>());
    }

    template <class T>
    static bool Read(const nlohmann::json& given, T& value)
    {
        if constexpr (std::is_same_v<T, std::string>) {
            if (!given.is_string()) {
                return false;
            }
        } else if constexpr (std::is_same_v<T, bool>) {
            if (!given.is_boolean()) {
                return false;
            }
        } else if constexpr (std::is_arithmetic_v<T>) {
            // The library would convert true to the number 1, so the kind is checked before the
            // conversion.
            if (!given.is_number()) {
                return false;
            }
        }
        try {
            value = given.get<T>();
        } catch (const nlohmann::json::exception&) {
            return false;
        }
        return true;
    }

    template <class ArgumentsT, std::size_t... I>
    static bool ReadAll(const nlohmann::json& given, ArgumentsT& arguments, std::index_sequence<I...>,
                        std::size_t& wrong)
    {
        // Places past the end of the list keep their defaults. The chain stops at the first
        // failure, so wrong keeps that argument's number, counted from 1, which is also its index
        // in the list since the name is at 0.
        return ((I + 1 >= given.size() || (wrong = I + 1, Read(given[I + 1], std::get<I>(arguments)))) && ...);
    }

    std::map<std::string, std::function<bool(ObjectT&, const nlohmann::json&, std::string&)>> m_calls;
};

}  // namespace SIM
