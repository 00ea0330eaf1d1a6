/*
 * Draws highlights and fades over the fog; the bits that say which tiles are open stay as they
 * are. CreateFadeGroup only registers a group, and nothing shows until the group's Update runs: at
 * high level it writes both mask textures, else it colours the tiles' own renderers. Removing a
 * group draws the plain fog back from HasFogAt. FadeTile works apart from Groups and writes only
 * the alpha mask. Both look up the fog through WarFogMgr at each update and draw nothing while
 * there is none.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

// Highlighted blocks of tiles. Whoever wants them to move calls their updates.
public partial class WarFog
{
    private static readonly int cloudColor = Shader.PropertyId("_CloudColor");

    /// <summary>
    /// The size a group starts with in its constructor; CreateFadeGroup then sets groupSize from
    /// its own argument. It goes back to GroupSize when the session ends.
    /// </summary>
    public static int GROUP_SIZE = GroupSize;

    private readonly record struct FogTileCache(GameObject go, MeshRenderer render);

    /// <summary>By number, see <see cref="FadeId2Tile"/>.</summary>
    public readonly Dictionary<int, FadeGroup> Groups = [];

    /// <summary>The objects of single tiles, by "x_y".</summary>
    private readonly Dictionary<string, FogTileCache> _fogTileMap = [];

    private readonly MaterialBlock _props = new();

    /// <summary>
    /// Undoes WarFogMgr.Tile2Id, not this class's own Tile2Id: 1000205 is x 205, y 10.
    /// </summary>
    public static Vector2 FadeId2Tile(int id) => new(id % ID_FORMATER, id / ID_FORMATER);

    /// <param name="type">An explored highlight takes the place of a pressed one; otherwise the first one stays.</param>
    /// <returns>true</returns>
    public bool CreateFadeGroup(int id, int type, int groupSize = GroupSize)
    {
        if (Groups.TryGetValue(id, out var present))
        {
            if (type != FADE_TYPE_EXPLORE || present.fadeType == type)
                return true;
            // Must come before the new group is stored, as removal needs the old entry to draw its
            // tiles back.
            RemoveFadeGroupById(id);
        }
        Groups[id] = new FadeGroup(id, type) { groupSize = groupSize };
        return true;
    }

    public void RemoveFadeGroupById(int id)
    {
        if (_bIsAllFogClear || !Groups.Remove(id, out var group))
            return;
        for (var i = 0; i < group.Count; i++)
        {
            var (x, y) = group.Tile(i);
            SetPixel(_fogMaskTex, x, y, FogMaskColor, false);
            // Asks the bits again, so a tile that was opened under the highlight comes back clear.
            SetPixel(_fogMaskAlphaTex, x, y, HasFogAt(x, y) ? FogMaskHas : fogMaskClear, false);
            SetFogTileColor(x, y, Color.White, 1);
        }
        // SetPixel was told not to request an upload, so one here serves the whole block. At low
        // level the renderers show the change, and the textures wait for a later upload.
        if (IsHighLevel() && _fogMaskTex)
            Upload();
    }

    /// <summary>Only the first one of the type.</summary>
    public void RemoveFadeGroupByType(int type)
    {
        foreach (var (id, group) in Groups)
        {
            if (group.fadeType != type)
                continue;
            RemoveFadeGroupById(id);
            // Leaving at once keeps the loop from going on through a dictionary that has just
            // changed.
            return;
        }
    }

    private void SetFogTileColor(int x, int y, Color color, float factor)
    {
        if (_fogTileMap.Count == 0 || !_fogTileMap.TryGetValue($"{x}_{y}", out var tile) || !tile.render)
            return;
        _props.SetColor(cloudColor, new Color(color.r * factor, color.g * factor, color.b * factor, color.a * factor));
        tile.render.SetBlock(_props);
    }

    /// <summary>A highlighted square of tiles of the manager's fog.</summary>
    public class FadeGroup
    {
        private const float fadeTimeLow = 1;

        /// <summary>
        /// The way from white to ExploreSelected, about -0.263 in red. Red must not be 0 here,
        /// since UpdateHighLevel divides by it.
        /// </summary>
        private static readonly Color diffColor = new(ExploreSelected.r - 1, ExploreSelected.g - 1, ExploreSelected.b - 1, ExploreSelected.a - 1);

        public readonly int groupId;
        public int fadeType;
        public readonly int tileX, tileY;
        /// <summary>
        /// Must stay the same while the group is shown, as removal restores just the tiles that
        /// this size covers.
        /// </summary>
        public int groupSize = GROUP_SIZE;

        private float fadeTimeHigh, fadeRateHigh = 0.08f, hightColor = 0.5f;
        private Color curColor = Color.White;

        public FadeGroup(int id, int type)
        {
            (groupId, fadeType) = (id, type);
            var corner = FadeId2Tile(id);
            (tileX, tileY) = ((int)corner.x, (int)corner.y);
        }

        /// <summary>One step of the pulse.</summary>
        public void Update()
        {
            if (WarFogMgr.Instance.WarFog is not { } fog)
                return;
            if (fog.IsHighLevel())
                UpdateHighLevel(fog);
            else
                UpdateLowLevel(fog);
        }

        public void ResetFade()
        {
        }

        internal int Count => groupSize * groupSize;

        /// <summary>
        /// Runs along y first: with size 5, index 7 is (tileX + 1, tileY + 2).
        /// </summary>
        internal (int X, int Y) Tile(int index) => (tileX + index / groupSize, tileY + index % groupSize);

        private void UpdateHighLevel(WarFog fog)
        {
            if (fog._bIsAllFogClear || !fog._fogMaskTex)
                return;
            var steps = 0f;
            if (fadeType == FADE_TYPE_EXPLORE)
            {
                curColor = new Color(
                    curColor.r + diffColor.r * fadeRateHigh, curColor.g + diffColor.g * fadeRateHigh,
                    curColor.b + diffColor.b * fadeRateHigh, curColor.a + diffColor.a * fadeRateHigh);
                // Net steps away from white: after three, red has gone 0.24 of the way, and 0.24 /
                // 0.08 is 3. Abs keeps the count positive on the way back, and rounding takes out
                // float drift.
                steps = MathF.Round((curColor.r - 1) / diffColor.r / MathF.Abs(fadeRateHigh));
            }
            hightColor += fadeRateHigh * 0.08f;
            // Replaces the alpha blended above. SetPixel keeps only alpha, so this is the visible
            // pulse, from 0.5 to about 0.62.
            curColor.a = hightColor;
            fadeTimeHigh += fadeRateHigh;
            // The 19th step reaches 1.52 and turns the pulse; the next is back at 1.44, so it
            // doesn't turn twice. Speed depends on calls, not on seconds.
            if (fadeTimeHigh is >= 1.5f or <= 0)
                fadeRateHigh = -fadeRateHigh;
            // Divided by 255 so that the texture's byte is the step number itself. A pressed group
            // keeps 0, the same as plain fog.
            var highlight = new Color(1, 1, 1, steps / 255);
            for (var i = 0; i < Count; i++)
            {
                var (x, y) = Tile(i);
                if (!fog.HasFogAt(x, y))
                    continue;
                fog.SetPixel(fog._fogMaskTex, x, y, highlight, false);
                fog.SetPixel(fog._fogMaskAlphaTex, x, y, curColor, false);
            }
            fog.Upload();
        }

        private void UpdateLowLevel(WarFog fog)
        {
            for (var i = 0; i < Count; i++)
            {
                var (x, y) = Tile(i);
                if (fog.HasFogAt(x, y))
                    fog.SetFogTileColor(x, y, fadeType == FADE_TYPE_EXPLORE ? ExploreSelected : Color.White, fadeTimeLow);
            }
        }
    }

    /// <summary>Lets the fog over some tiles of the manager's fog fade away.</summary>
    public class FadeTile(List<Vector2Int> tiles, float fadeTime)
    {
        /// <summary>
        /// The caller's own list, not a copy, so later changes to it change what fades.
        /// </summary>
        private readonly List<Vector2Int> m_tiles = tiles;
        private readonly double m_fStartTime = Time.RealTime;
        private readonly float m_fFadeTime = fadeTime;
        private Color m_color = FogMaskHas;
        private bool m_bWillDelete;

        public void Update()
        {
            var elapsed = (float)(Time.RealTime - m_fStartTime);
            // Noted before the fog is looked up, so the fade ends even when there is no fog to
            // draw on.
            if (elapsed >= m_fFadeTime)
                (elapsed, m_bWillDelete) = (m_fFadeTime, true);
            // Half a second into a fade of 2 gives 0.75 * 0.5 = 0.375. A time of 0 or less is
            // never divided by and gives clear at once.
            m_color.a = (m_fFadeTime > 0 ? 1 - elapsed / m_fFadeTime : 0) * FogMaskHas.a;
            if (WarFogMgr.Instance.WarFog is not { } fog || !fog._fogMaskAlphaTex)
                return;
            foreach (var tile in m_tiles)
                fog.SetPixel(fog._fogMaskAlphaTex, tile.x, tile.y, m_color, false);
            fog._fogMaskAlphaTex.Apply();
        }

        /// <summary>Whether the fade is over.</summary>
        public bool WilllDelete() => m_bWillDelete;
    }
}
