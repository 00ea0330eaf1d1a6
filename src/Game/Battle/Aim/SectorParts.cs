using Brimhold.Engine;

namespace Brimhold.Game.Battle;

/// <summary>What all sectors on the ground consist of: a filled part and two edge lines, each under a pivot that turns it.</summary>
internal static class SectorParts
{
    private static readonly int angle = Shader.PropertyId("_Angle");

    /// <summary>The opening is a value of the material, so each sector needs one of its own.</summary>
    public static Material? OwnMaterial(Transform? sector, Material? authored)
    {
        if (!authored)
            return null;
        var own = new Material(authored);
        if (sector && sector.GetComponentInChildren<Renderer>(true) is { } renderer)
            renderer.SharedMaterial = own;
        return own;
    }

    public static void Open(Material? fill, Transform? line1Pivot, Transform? line2Pivot, float angle)
    {
        if (fill)
            fill.SetFloat(SectorParts.angle, angle);
        if (line1Pivot)
            line1Pivot.LocalRotation = Quaternion.Euler(0, angle / 2, 0);
        if (line2Pivot)
            line2Pivot.LocalRotation = Quaternion.Euler(0, -angle / 2, 0);
    }

    /// <param name="scale">Of a mesh that is 10 units wide, to be as wide as the radius.</param>
    public static void Resize(Transform? sector, Transform? line1, Transform? line2, float scale, float lineWidth)
    {
        if (sector)
            sector.LocalScale = new Vector3(2 * scale, 1, 2 * scale);
        Place(line1);
        Place(line2);

        void Place(Transform? line)
        {
            if (!line)
                return;
            line.LocalScale = new Vector3(scale, 1, lineWidth);
            line.LocalPosition = new Vector3(5 * scale, 0, 0);
        }
    }
}
