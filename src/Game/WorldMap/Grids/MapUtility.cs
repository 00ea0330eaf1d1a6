/*
 * Passes calls on to the one `MapRender` and keeps no state itself; the number from `Init` picks
 * the set in later calls, and added marks wait for `RebuildMesh`.
 */
using Brimhold.Toolkit.Ui;

namespace Brimhold.Game.WorldMap;

/// <summary>The marks on small maps as scripts reach them.</summary>
public static class MapUtility
{
    /// <inheritdoc cref="MapRender.Init"/>
    public static int Init(UIMeshGraphic? meshGraphic, int atlasID, int stencilComp) => MapRender.Instance.Init(meshGraphic, atlasID, stencilComp);

    /// <summary>
    /// Ends all sets and restarts the numbering at 0, so a number kept from before can then mean a
    /// new set.
    /// </summary>
    public static void Clear() => MapRender.Instance.Clear();

    /// <summary>
    /// Doesn't free the number: with sets 0 to 2, ending 1 still makes the next one 3.
    /// </summary>
    public static void ClearByKey(int key) => MapRender.Instance.ClearByKey(key);

    /// <inheritdoc cref="MapRender.ClearData"/>
    public static void ClearData(int key) => MapRender.Instance.ClearData(key);

    /// <inheritdoc cref="MapRenderItem.SetMarkData"/>
    public static void SetMarkData(int key, float x, float y, int spriteId, string? color, float offsetX, float offsetY) =>
        MapRender.Instance.SetMarkData(key, x, y, spriteId, color, offsetX, offsetY);

    /// <inheritdoc cref="MapRenderItem.RebuildMesh"/>
    public static void RebuildMesh(int key, float scale) => MapRender.Instance.RebuildMesh(key, scale);
}
