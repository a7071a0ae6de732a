#pragma once

namespace Zolvan {

class CityIncident;
class SceneObject;

/// A burning pile of planks, with its flames, smoke and glow.
SceneObject& AddFire(SceneObject& incident);
/// The counter, behind the incident's point.
SceneObject& AddCashDesk(SceneObject& incident);
/// The vault, the alarm lamps and the bell of the hall around a cash desk.
void AddBankHall(SceneObject& map, CityIncident& cashDesk);

} // namespace Zolvan
