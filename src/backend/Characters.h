#pragma once

#include "backend/Fields.h"

#include <string>

namespace Zolvan::Backend {

class Transaction;

/// Saved characters. The game owns what a snapshot means; the service keeps it as sent.
namespace Characters {

Document Load(Transaction& transaction, const std::string& character);

/// Stores the snapshot together with the work mutation it carries, and returns the new version.
/// A save that is sent again gets its first version back and changes nothing.
int64_t Save(Transaction& transaction, const std::string& character, Document snapshot,
             int64_t now);

} // namespace Characters
} // namespace Zolvan::Backend
