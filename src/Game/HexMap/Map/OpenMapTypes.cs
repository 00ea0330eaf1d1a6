namespace HexTiles;

// By these names content and scripts know the map's types.

public class OpenHexMapProfile : HexMapProfile;

public class OpenHexMeshChunk : HexMeshChunk;

public class OpenMapLandformData : MapLandformData;

public class OpenMapResData : MapResData;

public class OpenSceneRegionAsset : SceneRegionAsset;

public class OpenLandFormMat : LandFormMat;

public class OpenLandFormUnionPrefab : LandFormUnionPrefab;

public class OpenLODUnionController : LODUnionController;
