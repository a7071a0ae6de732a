#pragma once

#include "content/people/faces/FaceFeatures.h"
#include "content/people/sculpt/Sculpt.h"

namespace Zolvan {

/// Makes the meshes of an illustrated face: its features lie on the skull like a drawing.
class FaceSculptor {
public:
    /// Skin and brows, with the blend shapes for closed eyes, a smile and an open mouth.
    static MeshData Head(const FaceFeatures& features, int level);
    static MeshData Eyes(const FaceFeatures& features, int level);

private:
    /// Each 0..1.
    struct Expression {
        float blink = 0;
        float smile = 0;
        float open = 0;
    };

    /// The lower and the upper edge of a feature, as y, at a place across it from -1 to 1.
    using Edges = std::function<Vec2(float across)>;

    FaceSculptor(const FaceFeatures& wanted, int level, size_t slots, Expression shown);

    static MeshData Shaped(const FaceFeatures& features, int level, Expression expression);

    Vec3 OnFace(float x, float y, float lift) const;
    /// `halfWidth` is negative on the left, so that across always runs outward.
    void Draw(float x, float halfWidth, float lift, const Edges& edges);
    Vec2 EyeOpening(float across) const;

    void AddSkull();
    void AddNoseAndEars();
    void AddLidAndBrow(float side);
    void AddMouth();
    void AddBeard();
    void AddEye(float side);

    FaceFeatures features;
    Expression expression;
    Sculpt sculpt;
};

} // namespace Zolvan
