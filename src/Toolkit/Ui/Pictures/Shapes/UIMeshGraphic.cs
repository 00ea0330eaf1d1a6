using Brimhold.Engine;
using Brimhold.Toolkit.Hud;

namespace Brimhold.Toolkit.Ui;

/// <summary>Draws a mesh of the head-up display inside the interface; without one it is a plain image.</summary>
public class UIMeshGraphic : Image
{
    /// <summary>Whoever changes it marks vertices and material dirty.</summary>
    [NotStored] public HUDMesh? m_DrawMesh;

    [System.Diagnostics.CodeAnalysis.AllowNull]
    public override Material Material
    {
        get => m_DrawMesh?.m_mat is { IsDestroyed: false } material ? material : base.Material;
        set => base.Material = value;
    }

    protected override void BuildMesh(MeshBuilder builder)
    {
        if (m_DrawMesh is not { } drawn)
        {
            base.BuildMesh(builder);
            return;
        }
        var count = drawn.mVerts.size;
        for (var i = 0; i < count; i++)
            builder.AddVertex(drawn.mVerts[i] + (Vector3)drawn.mOffset[i], drawn.mCols[i], drawn.mUvs[i]);
        for (var i = 0; i + 2 < drawn.mIndices.size; i += 3)
        {
            var (a, b, c) = (drawn.mIndices[i], drawn.mIndices[i + 1], drawn.mIndices[i + 2]);
            // The lists are filled one after the other, and a corner may not be there yet.
            if (a < count && b < count && c < count)
                builder.AddTriangle(a, b, c);
        }
    }
}
