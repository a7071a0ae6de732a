#pragma once

#include <memory>

namespace Zolvan {

class ObjectTemplate;

/// The interior of a home of that tier, 1 to 3.
std::shared_ptr<ObjectTemplate> ApartmentTemplate(int tier);

} // namespace Zolvan
