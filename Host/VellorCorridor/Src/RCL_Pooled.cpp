#include "RCL_Pooled.h"

#include <new>

namespace RCL {
namespace {

struct FreeT {
    FreeT* m_pNext;
};

constexpr std::size_t STEP = 32;
constexpr std::size_t LARGEST = 640;
// Never emptied: objects may be dropped as late as at the end of the program.
thread_local FreeT* free_lists[LARGEST / STEP + 1];

#ifdef __SANITIZE_ADDRESS__
constexpr bool IS_POOLED = false;  // memory that is used again would hide what the sanitizer looks for
#else
constexpr bool IS_POOLED = true;
#endif

}  // namespace

void* PooledC::operator new(std::size_t size)
{
    const std::size_t list = (size + STEP - 1) / STEP;
    if (!IS_POOLED || size > LARGEST) {
        return ::operator new(size);
    }
    FreeT*& first = free_lists[list];
    if (first == nullptr) {
        return ::operator new(list* STEP);
    }
    FreeT* const memory = first;
    first = memory->m_pNext;
    return memory;
}

void PooledC::operator delete(void* memory, std::size_t size)
{
    if (!IS_POOLED || size > LARGEST) {
        ::operator delete(memory);
        return;
    }
    FreeT*& first = free_lists[(size + STEP - 1) / STEP];
    first = new (memory) FreeT{first};
}

}  // namespace RCL
