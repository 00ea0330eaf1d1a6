using System;

namespace Brimhold.Engine;

// Filled images. Corners go clockwise from the lower left: 0 lower left, 1 upper left, 2 upper right, 3 lower right.
public partial class Image
{
    /// <summary>A part of the rectangle, as shares of it, that is swept by a quarter turn about one of its corners.</summary>
    private readonly record struct Quarter(float Left, float Bottom, float Right, float Top, int Pivot);

    private static readonly Quarter[] whole =
    [
        new(0, 0, 1, 1, 0), new(0, 0, 1, 1, 1), new(0, 0, 1, 1, 2), new(0, 0, 1, 1, 3),
    ];

    // Clockwise, a pair for each origin: bottom, left, top, right.
    private static readonly Quarter[] halves =
    [
        new(0, 0, 0.5f, 1, 3), new(0.5f, 0, 1, 1, 0),
        new(0, 0.5f, 1, 1, 0), new(0, 0, 1, 0.5f, 1),
        new(0.5f, 0, 1, 1, 1), new(0, 0, 0.5f, 1, 2),
        new(0, 0, 1, 0.5f, 2), new(0, 0.5f, 1, 1, 3),
    ];

    // Clockwise from the bottom's middle.
    private static readonly Quarter[] quarters =
    [
        new(0, 0, 0.5f, 0.5f, 2), new(0, 0.5f, 0.5f, 1, 3), new(0.5f, 0.5f, 1, 1, 0), new(0.5f, 0, 1, 0.5f, 1),
    ];

    private void AddFilled(MeshBuilder builder, Rect rect, Vector4 uv)
    {
        if (fillAmount < 0.001f)
            return;
        if (fillAmount >= 1)
        {
            builder.AddQuad(rect, Color, uv);
            return;
        }
        var origin = fillOrigin & 3;
        switch (fillMethod)
        {
            case FillMethod.Horizontal:
                var left = origin == 1 ? 1 - fillAmount : 0;
                AddPart(builder, rect, uv, new Quarter(left, 0, left + fillAmount, 1, 0), 1);
                break;
            case FillMethod.Vertical:
                var bottom = origin == 1 ? 1 - fillAmount : 0;
                AddPart(builder, rect, uv, new Quarter(0, bottom, 1, bottom + fillAmount, 0), 1);
                break;
            case FillMethod.Radial90:
                AddPart(builder, rect, uv, whole[origin], fillAmount);
                break;
            case FillMethod.Radial180:
                Sweep(builder, rect, uv, halves.AsSpan(origin * 2, 2), 0);
                break;
            default:
                // Origins go bottom, right, top, left: against the clock.
                Sweep(builder, rect, uv, quarters, (4 - origin) % 4);
                break;
        }
    }

    private void Sweep(MeshBuilder builder, Rect rect, Vector4 uv, ReadOnlySpan<Quarter> quarters, int first)
    {
        for (var i = 0; i < quarters.Length; i++)
        {
            var share = fillAmount * quarters.Length - i;
            if (share <= 0)
                return;
            var index = fillClockwise ? first + i : first + quarters.Length - 1 - i;
            AddPart(builder, rect, uv, quarters[index % quarters.Length], Math.Min(1, share));
        }
    }

    /// <param name="share">How much of the quarter turn is done. Half of it always ends in the far corner, whatever the proportions.</param>
    private void AddPart(MeshBuilder builder, Rect rect, Vector4 uv, Quarter quarter, float share)
    {
        var step = fillClockwise ? 1 : 3;
        var pivot = Corner(quarter, quarter.Pivot);
        var start = Corner(quarter, quarter.Pivot + step);
        var far = Corner(quarter, quarter.Pivot + 2);
        var end = Corner(quarter, quarter.Pivot + 3 * step);
        Color32 tone = Color;
        var angle = share * MathF.PI / 2;
        var a = Add(pivot);
        var b = Add(start);
        var c = Add(share < 0.5f ? start + (far - start) * MathF.Tan(angle) : far);
        Connect(a, b, c);
        if (share > 0.5f)
            Connect(c, Add(share >= 1 ? end : end + (far - end) * MathF.Tan(MathF.PI / 2 - angle)), a);

        int Add(Vector2 at) => builder.AddVertex(
            new Vector3(rect.x + rect.width * at.x, rect.y + rect.height * at.y, 0),
            tone,
            new Vector2(uv.x + (uv.z - uv.x) * at.x, uv.y + (uv.w - uv.y) * at.y));

        void Connect(int x, int y, int z)
        {
            if (fillClockwise)
                builder.AddTriangle(x, y, z);
            else
                builder.AddTriangle(x, z, y);
        }
    }

    private static Vector2 Corner(Quarter quarter, int corner) => (corner & 3) switch
    {
        0 => new Vector2(quarter.Left, quarter.Bottom),
        1 => new Vector2(quarter.Left, quarter.Top),
        2 => new Vector2(quarter.Right, quarter.Top),
        _ => new Vector2(quarter.Right, quarter.Bottom),
    };
}
