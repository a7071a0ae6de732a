// 0..1 for a cell with whole coordinates.
float hash(vec2 cell)
{
    uvec2 bits = uvec2(ivec2(cell)) * uvec2(1597334673u, 3812015801u);
    uint mixed = bits.x ^ bits.y;
    mixed = (mixed ^ (mixed >> 15)) * 1597334673u;
    return float(mixed >> 8) * (1.0 / 16777216.0);
}

float noise(vec2 point)
{
    vec2 cell = floor(point);
    vec2 t = point - cell;
    t = t * t * (3.0 - 2.0 * t);
    return mix(mix(hash(cell), hash(cell + vec2(1, 0)), t.x),
               mix(hash(cell + vec2(0, 1)), hash(cell + vec2(1, 1)), t.x), t.y);
}

// Two octaves, turned against each other so that no grid shows.
float patches(vec2 point)
{
    return 0.65 * noise(point) + 0.35 * noise(mat2(1.9, 1.4, -1.4, 1.9) * point + 7.3);
}
