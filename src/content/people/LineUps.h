#pragma once

namespace Zolvan {

/// Templates that stand every look in a row, for pictures: "MenLineUp", "WomenLineUp" and
/// "FaceLineUp".
void RegisterPeopleLineUps();

} // namespace Zolvan
