using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>An image whose corners are moved to the side; to the right if above 0. It shows the whole texture.</summary>
public class UIDynamicTrapezoidImage : BaseImage
{
    public int BottomLeftOffset;
    public int BottomRightOffset;
    public int TopLeftOffset;
    public int TopRightOffset;

    protected override void BuildMesh(MeshBuilder builder)
    {
        if (!overrideSprite)
            return;
        var rect = RectTransform.Rect;
        Color32 color = Color;
        builder.AddQuad(
            new UiVertex(new Vector3(rect.XMin + BottomLeftOffset, rect.YMin, 0), color, new Vector2(0, 0)),
            new UiVertex(new Vector3(rect.XMin + TopLeftOffset, rect.YMax, 0), color, new Vector2(0, 1)),
            new UiVertex(new Vector3(rect.XMax + TopRightOffset, rect.YMax, 0), color, new Vector2(1, 1)),
            new UiVertex(new Vector3(rect.XMax + BottomRightOffset, rect.YMin, 0), color, new Vector2(1, 0)));
    }
}
