/*
 * Stamps areaCloudMask into worldCloudRT at a cell that can be changed while it runs. Start
 * blackens the target once and paints; Update paints again only when the cell has changed, on top
 * of the earlier pictures. Paint sets the shader's values, and Blit records and runs the drawing.
 */
using Brimhold.Engine;
using Id = Brimhold.Game.WorldMap.WorldMaskShaderPropId;

namespace Brimhold.Game.WorldMap;

/// <summary>For authors who try the picture of an area: paints it into a mask of its own, without the game's masks.</summary>
public class WorldCloudTest : Behaviour
{
    private const int WorldCouldSize = 1024, Cells = 1000, AreaPass = 2;

    public Texture? areaCloudMask;
    public RenderTarget? worldCloudRT;

    /// <summary>The middle of the picture, in thousandths of the mask.</summary>
    public int cellIdx = 500, cellIdy = 500;

    private Material? material;
    private int lastIdx = 500, lastIdy = 500;

    protected override void Start()
    {
        material = new Material("EN/CloudUnlockMask");
        if (!worldCloudRT)
            return;
        var black = new Material("Unlit/Color");
        black.SetColor("_Color", Color.Black);
        Blit(null, black, 0);
        EngineObject.DestroyNow(black);
        Paint();
    }

    protected override void Update()
    {
        if (cellIdx == lastIdx && cellIdy == lastIdy)
            return;
        (lastIdx, lastIdy) = (cellIdx, cellIdy);
        // Paint reads lastIdx and lastIdy, so they have to be taken over first.
        Paint();
    }

    protected override void OnDestroy() => DestroyNow(material);

    private void Paint()
    {
        if (!worldCloudRT || !areaCloudMask || !material)
            return;
        // Centre and half size as shares of the mask: cell 250 is 0.25, and a picture 256 wide
        // gives 256 / 1024 * 0.5 = 0.125. Without the casts, whole-number division would cut 0.25
        // to 0.
        material.SetVector(Id._WorldCenter, new Vector4(
            (float)lastIdx / Cells, (float)lastIdy / Cells,
            (float)areaCloudMask.Width / WorldCouldSize * 0.5f, (float)areaCloudMask.Height / WorldCouldSize * 0.5f));
        material.SetTexture(Id._ShapeTex, areaCloudMask);
        material.SetFloat(Id._ShapeSimpleChanel, (int)EMaskChannel.Red);
        // Holds the earlier pictures for the shader, which can't read the target it draws into.
        var before = TargetPool.Take(worldCloudRT.Description);
        Blit(before, material, AreaPass);
        TargetPool.Return(before);
    }

    private void Blit(RenderTarget? before, Material with, int pass)
    {
        if (!Graphics.IsAvailable)
            return;
        var commands = CommandList.Take("World cloud test");
        if (before != null)
            commands.Copy(worldCloudRT!, before);
        // No source when Start fills the target with black, as nothing earlier is to be kept.
        commands.Blit(before != null ? before : (TargetId?)null, worldCloudRT!, with, pass);
        commands.Run();
        commands.Return();
    }
}
