namespace HexTiles;

/// <summary>Where a map's files are, and the numbers that all maps share.</summary>
public static class CommonDefine
{
    /// <summary>Names a map's files: by their asset names when content comes from bundles, else by their paths.</summary>
    public static class PathConfig
    {
        /// <summary>Follows where content comes from whenever a map is opened.</summary>
        public static bool RunAssetBundle;

        public static string Path_Scene = "Assets/Res/Scene";
        public static string Path_SceneMap = "Assets/Res/SceneMap";
        public static string Path_Config = "Assets/Res/Scene/world/config";
        public static string Path_MapResData = "Assets/Res/Scene/world/config/MapResData.asset";
        public static string Path_MapResGroupData = "Assets/Res/Scene/world/config/MapResGroupData.asset";
        public static string Path_MapLandformData = "Assets/Res/Scene/world/config/MapLandformData.asset";

        public static string GetMapProfile(string idMap) =>
            RunAssetBundle ? "HexMapProfile" : $"{Path_SceneMap}/{idMap}/HexMapProfile.asset";

        /// <returns>nothing for another kind of region</returns>
        public static string GetRegionCfg(string idMap, int IdxX, int IdxY, RegionSubType subType, bool bBinary) => subType switch
        {
            RegionSubType.River => Config(idMap, $"river_{IdxX}_{IdxY}", bBinary),
            RegionSubType.Plant => Config(idMap, $"plant_{IdxX}_{IdxY}", bBinary),
            _ => "",
        };

        public static string GetBorderCfg(string idMap, int idx, bool bBinary) => Config(idMap, $"border_{idx}", bBinary);

        public static string GetHexChunkDataCfg(string idMap, int IdxX, int IdxY) => Config(idMap, $"map_{IdxX}_{IdxY}");

        public static string GetTileObjChunkDataCfg(string idMap, int IdxX, int IdxY) => Config(idMap, $"{IdxX}_{IdxY}_o");

        public static string GetMapLandformChunkDataCfg(string idMap, int x, int y) => Config(idMap, $"surface_{x}_{y}");

        public static string GetMapAreaDataCfg(string idMap) => Config(idMap, "MapAreaData", binary: false);

        public static string GetTerrainDataCfg(string idMap, int x, int y) =>
            RunAssetBundle ? $"d_{x}_{y}" : $"{Path_SceneMap}/{idMap}/data/d_{x}_{y}.bytes";

        private static string Config(string idMap, string name, bool binary = true) =>
            RunAssetBundle ? name : $"{Path_SceneMap}/{idMap}/config/{name}{(binary ? ".bytes" : ".asset")}";
    }

    /// <summary>Sizes count in cells unless they say otherwise.</summary>
    public static class MapConfig
    {
        /// <summary>One side of a data chunk, for which there is one set of files.</summary>
        public const int chunkDataTileCnt = 300;

        public const int SceneRegionSize = 300;
        public const int SceneTileSize = 10;
        public const int BorderSize = 10;

        /// <summary>In world units.</summary>
        public const float TerrainBorderSize = 60;

        /// <summary>How many scene units a region looks at in one update.</summary>
        public const int CheckUnitPreTime = 60;

        /// <summary>The area of a cell that belongs to none.</summary>
        public const ushort Default_ProvinceID = 999;

        // These come from the profile of the map that was loaded last.

        /// <summary>One side of a terrain node, in world units.</summary>
        public static float TerrainSize = 500;

        public static int MapLod1Range = 6;

        /// <summary>How far from the view's centre cells are filled with what stands on them.</summary>
        public static int MapLod2Range = 10;
    }
}
