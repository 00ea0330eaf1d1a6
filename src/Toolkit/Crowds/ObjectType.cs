/*
 * Numbers the kinds of scene object; SceneObject.InitEx stores the number as a bare byte and
 * GetObjType returns it, so changing a value here changes what stored numbers mean.
 */
namespace Brimhold.Toolkit.Crowds;

/// <summary>What a finger can pick in the scene.</summary>
public enum ObjectType : byte
{
    None = 0,
    InnerCityBuilding = 1,
    EarthCastle = 2,
    Dungeon = 3,
    EarthMine = 4,
    EarthEvent = 5,
    EarthTroop = 6,
    BattleRole = 7,
    /// <summary>The ground.</summary>
    Map = 8,
    EarthMonster = 9,
    DungeonRole = 10,
    InnerCityEventBuilding = 11,
    EarthRescueTroop = 12,
    ScoutTroop = 13,
    BigMonster = 14,
    Beacon = 15,
    /// <summary>
    /// 16 has no name here, so a byte cast to this enum needn't match a member.
    /// </summary>
    EarthPass = 17,
    EarthSmallCity = 18,
    EarthMediumCity = 19,
    EarthLargeCity = 20,
    EarthTurret = 21,
    EarthRoyal = 22,
    ShipArena = 23,
    InnerCityHero = 24,
    InnerCityResident = 25,
    EarthSpecialMonster = 26,
    EarthAllianceBoss = 27,
}
