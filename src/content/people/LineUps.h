#pragma once

namespace Zolvan {

/// Templates that stand every look in a row, for pictures: "MenLineUp", "WomenLineUp",
/// "FaceLineUp" and "ActivityLineUp".
void RegisterPeopleLineUps();

} // namespace Zolvan
