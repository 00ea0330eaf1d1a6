using System;
using Brimhold.Engine;
using Brimhold.Game.HexMap;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Audio;

namespace Brimhold.Game.Troops;

/// <summary>What scripts make troops with: a troop with all that belongs to it, on a new object or on one that they have.</summary>
public class OpenTroopEntity : TroopEntity
{
    public OpenTroopEntity() => WorldPositionToHexPosition = TroopParts.CellOf;

    public static GameObject CreateTroopObject(string name, GameObject? parent) => TroopParts.NewObject<OpenTroopEntity>(name, parent);

    /// <param name="colliderOffsetY">How much higher than usual the box is by which it is touched.</param>
    /// <returns>null without an object</returns>
    public static OpenTroopEntity? CreateEntity(GameObject? obj, float colliderOffsetY) => TroopParts.Equip<OpenTroopEntity>(obj, colliderOffsetY);

    /// <inheritdoc cref="CreateEntity"/>
    public static OpenTroopEntity? CreateEntityEx(
        GameObject? obj, float centerX, float centerY, float centerZ, float sizeX, float sizeY, float sizeZ) =>
        TroopParts.Equip<OpenTroopEntity>(obj, new Vector3(centerX, centerY, centerZ), new Vector3(sizeX, sizeY, sizeZ));

    /// <summary>Its object stays, without anything of the troop.</summary>
    public static void DestroyEntity(TroopEntity entity) => TroopParts.Strip(entity);

    public static void DestroyTroopObject(TroopEntity entity) => TroopParts.DestroyObject(entity);
}

/// <inheritdoc cref="OpenTroopEntity"/>
public class OpenNewTroopEntity : NewTroopEntity
{
    public OpenNewTroopEntity() => WorldPositionToHexPosition = TroopParts.CellOf;

    public static GameObject CreateTroopObject(string name, GameObject? parent) => TroopParts.NewObject<OpenNewTroopEntity>(name, parent);

    /// <inheritdoc cref="OpenTroopEntity.CreateEntity"/>
    public static OpenNewTroopEntity? CreateEntity(GameObject? obj, float colliderOffsetY) =>
        TroopParts.Equip<OpenNewTroopEntity>(obj, colliderOffsetY);

    /// <inheritdoc cref="OpenTroopEntity.CreateEntity"/>
    public static OpenNewTroopEntity? CreateEntityEx(
        GameObject? obj, float centerX, float centerY, float centerZ, float sizeX, float sizeY, float sizeZ) =>
        TroopParts.Equip<OpenNewTroopEntity>(obj, new Vector3(centerX, centerY, centerZ), new Vector3(sizeX, sizeY, sizeZ));

    /// <inheritdoc cref="OpenTroopEntity.DestroyEntity"/>
    public static void DestroyEntity(NewTroopEntity entity) => TroopParts.Strip(entity);

    public static void DestroyTroopObject(NewTroopEntity entity) => TroopParts.DestroyObject(entity);
}

/// <summary>What an object needs to be a troop, whatever its kind.</summary>
internal static class TroopParts
{
    // Of the box by which a troop is touched.
    private static readonly Vector3 boxSize = new(5.5f, 10, 5.5f), boxCenter = new(0, 7, 0);

    public static readonly Func<Vector3, Vector2Int> CellOf = static place => WorldMapManager.Instance.WorldPositionToHexPosition(place);

    public static GameObject NewObject<T>(string name, GameObject? parent) where T : TroopEntityBase
    {
        var made = new GameObject(name);
        if (parent)
            made.Transform.SetParent(parent.Transform, false);
        Equip<T>(made, 0);
        return made;
    }

    public static T? Equip<T>(GameObject? obj, float boxOffsetY) where T : TroopEntityBase =>
        Equip<T>(obj, boxCenter with { y = boxCenter.y + boxOffsetY }, boxSize);

    public static T? Equip<T>(GameObject? obj, Vector3 boxCenter, Vector3 boxSize) where T : TroopEntityBase
    {
        if (!obj)
            return null;
        var troop = obj.AddComponent<T>();
        obj.AddComponent<AmbientSound>();
        obj.AddComponent<AudioTroop>();
        var box = obj.AddComponent<BoxCollider>();
        (box.Center, box.Size, troop.selfBox) = (boxCenter, boxSize, box);
        obj.Layer = Layers.Player;
        troop.JoinRegistry();
        return troop;
    }

    public static void Strip(TroopEntityBase troop)
    {
        troop.bPause = true;
        EngineObject.Destroy(troop.GetComponent<AmbientSound>());
        EngineObject.Destroy(troop.GetComponent<AudioTroop>());
        EngineObject.Destroy(troop.GetComponent<BoxCollider>());
        Leave(troop);
        EngineObject.Destroy(troop);
    }

    public static void DestroyObject(TroopEntityBase troop)
    {
        troop.bPause = true;
        Leave(troop);
        EngineObject.Destroy(troop.GameObject);
    }

    /// <summary>One that was never active, since its parent is hidden, doesn't hear of its own end.</summary>
    private static void Leave(TroopEntityBase troop)
    {
        troop.LeaveRegistry();
        troop.ClearSoldiers();
    }
}
