// Where armies stand: stripes in the colours of those who hold the land, which move slowly. They are as wide on the screen from every height.
#shader World/Occupied
#queue 2006
#moves-vertices
#property _LandHeights texture black
#property _ColorImage texture clear

#pass UniversalForward
#blend alpha
#depth test always write off
#vertex
uniform sampler2D _LandHeights;
out vec2 cell;

void main()
{
    vec3 world = toWorld(Position);
    cell = world.xz / 10.0;
    vec2 parts = texelFetch(_LandHeights, clamp(ivec2(cell), ivec2(0), textureSize(_LandHeights, 0) - 1), 0).rg;
    float height = (parts.r * 256.0 + parts.g) * (255.0 / 65535.0) * 24.0 - 4.0;
    // As high as World/Land has it.
    world.y += max(height, 0.0) * clamp(4.5 * pow(CameraPosition.y / 500.0, 0.45), 4.5, 26.0);
    gl_Position = toClip(world);
}
#fragment
uniform sampler2D _ColorImage;   // clear where nobody owns the land
in vec2 cell;
out vec4 result;

float stripes(float width)
{
    float at = fract((cell.x + cell.y) / width - Times.x * 0.12), soft = fwidth((cell.x + cell.y) / width);
    return smoothstep(0.0, soft, at) * (1.0 - smoothstep(0.5, 0.5 + soft, at));
}

void main()
{
    vec4 own = texelFetch(_ColorImage, clamp(ivec2(floor(cell)), ivec2(0), textureSize(_ColorImage, 0) - 1), 0);
    if (own.a < 0.01)
        discard;
    float size = log2(max(CameraPosition.y, 200.0) / 90.0), width = exp2(floor(size));
    result = vec4(own.rgb, 0.12 + 0.45 * mix(stripes(width), stripes(width * 2.0), fract(size)));
}
