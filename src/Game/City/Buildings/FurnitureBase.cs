using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.City;

public enum FurnitureType
{
    Wardrobe = 0,
    TrashCan = 1,
    Desk = 2,
    Bed = 3,
    Chair = 4,
    Kitchen = 5,
    Bathroom = 6,
    Storage = 7,
    Other = 8,
}

public enum FurnitureAction
{
    Use = 0,
    Sit = 1,
    Sleep = 2,
    Cook = 3,
    Clean = 4,
    Watch = 5,
    Read = 6,
}

/// <summary>A cell of the room from which a piece of furniture is used.</summary>
[Serializable]
public class InteractionGrid
{
    public int x, y;
}

/// <summary>Where somebody stands and looks while he uses a piece of furniture.</summary>
[Serializable]
public class InteractionPoint
{
    public Vector3 position;
    public Vector3 forward;
}

/// <summary>A piece of furniture and how the people of the house use it.</summary>
public class FurnitureBase : Behaviour
{
    public FurnitureType furnitureType = FurnitureType.Chair;
    public string furnitureName = "";
    public string animationName = "Interact";

    /// <summary>Seconds.</summary>
    public float interactionDuration = 2;
    public bool enableInteraction;
    public List<InteractionGrid> interactionGrids = [];
    public List<InteractionPoint> interactionPoints = [];

    public string GetAnimationName() => animationName;

    public float GetInteractionDuration() => interactionDuration;

    /// <summary>For kinds of furniture that do something themselves.</summary>
    public virtual void OnInteract(GameObject? resident)
    {
    }
}

/// <summary>What somebody does with a piece of furniture.</summary>
public class FurnitureInteraction
{
    public string furnitureName = "";
    public Vector3 interactionPosition;
    public FurnitureAction action;

    /// <summary>Seconds.</summary>
    public float interactionDuration = 1;

    public FurnitureInteraction()
    {
    }

    public FurnitureInteraction(string name, Vector3 position, FurnitureAction furnitureAction) =>
        (furnitureName, interactionPosition, action) = (name, position, furnitureAction);
}
