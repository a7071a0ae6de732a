/*
 * Finds the box around a transformed box without visiting its eight corners.
 */
#include "engine/core/Bounds.h"

#include "engine/core/Mat4.h"

namespace Zolvan {

Bounds Bounds::Transformed(const Mat4& matrix) const
{
    // Infinite corners would turn into NaN below.
    if (IsEmpty())
        return *this;
    Vec3 size;
    // A size of (2, 4, 0) turned 90 degrees about z becomes (4, 2, 0).
    for (int axis = 0; axis < 3; ++axis)
        size += Abs(matrix.columns[axis].XYZ()) * Size()[axis];
    return Around(matrix.TransformPoint(Center()), size);
}

} // namespace Zolvan
