#pragma once

#include "content/people/garments/GarmentCut.h"
#include "content/people/sculpt/Contour.h"
#include "content/people/sculpt/Sculpt.h"

namespace Zolvan {

/// Makes the skinned mesh of a dressed body, from the neck down.
class Tailor {
public:
    static MeshData Sew(const GarmentCut& cut, int level);

private:
    /// The edges of a piece on the chest, as x, at a height.
    using Edges = std::function<Vec2(float y)>;

    Tailor(const GarmentCut& wanted, int level);

    // The trunk
    Contour Body(float y) const;
    Contour Top(float y) const;
    void AddTrunk();
    void AddSkirt();
    void AddCollar();
    void AddFront();
    void AddLapels();
    void AddBand(float from, float to, float lift);
    void AddPiece(float from, float to, float lift, const Edges& edges);
    void AddStrip(float from, float to, float lift, float left, float right);
    void AddButton(float x, float y);

    // The limbs. `side` is -1 left and 1 right.
    void AddArm(float side);
    void AddHand(float side);
    void AddLeg(float side);
    void AddShoe(float side);

    GarmentCut cut;
    Sculpt sculpt;
};

} // namespace Zolvan
