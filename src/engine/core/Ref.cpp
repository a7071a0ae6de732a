/*
 * Frees a lifeline's state with its last holder, and reports use of an empty reference.
 */
#include "engine/core/Ref.h"

#include "engine/core/CallStack.h"

#include <stdexcept>

namespace Zolvan {

void Lifeline::Release()
{
    if (--state->holders == 0)
        delete state;
}

void ThrowEmptyRef()
{
    throw std::logic_error("an empty reference was used " + CallStack::Describe());
}

} // namespace Zolvan
