/*
 * Declares the face catalog's builder; looking inside the result needs CitizenFaceCatalog's full
 * definition.
 */
#pragma once

#include <memory>

namespace Zolvan {

struct CitizenFaceCatalog;

std::shared_ptr<CitizenFaceCatalog> BuildFaceCatalog();

} // namespace Zolvan
