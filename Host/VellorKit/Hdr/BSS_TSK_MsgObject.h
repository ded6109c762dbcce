#pragma once

#include "API_Export.h"

#include <utility>

namespace BSS::TSK {

/// What a notification may carry besides its two numbers.
class VELLOR_EXPORT MsgObjectI {
public:
    virtual ~MsgObjectI() = default;
};

/// Receivers find T by dynamic_cast and pass over the rest, also across libraries.
template <class T>
class VELLOR_EXPORT MsgObjectT : public MsgObjectI, public T {
public:
    MsgObjectT() = default;
    explicit MsgObjectT(T value) : T(std::move(value)) {}
};

}  // namespace BSS::TSK
