using Brimhold.Engine;

namespace Brimhold.Game.City;

public enum DoorType
{
    Entry = 0,
    Exit = 1,
    Internal = 2,
}

public enum DoorAction
{
    Open = 0,
    Close = 1,
    WaitForOpen = 2,
    Knock = 3,
}

/// <summary>A door and the place from which it is used.</summary>
public class DoorBase : Behaviour
{
    public DoorType doorType;
    public string doorName = "Door";

    /// <summary>From the door.</summary>
    public Vector3 interactionOffset = new(0, 0, 1.5f);
    public Vector3 interactionDirection = Vector3.Forward;
    public float interactionRange = 1.5f;

    /// <summary>As seen from the door.</summary>
    public Vector3 GetInteractionPosition() => interactionOffset;

    /// <returns>A direction of length 1, or zero.</returns>
    public Vector3 GetInteractionDirection() => interactionDirection.Normalized;

    public float GetInteractionRange() => interactionRange;
}

/// <summary>What somebody does at a door.</summary>
public class DoorInteraction
{
    public string doorName = "";
    public Vector3 interactionPosition;
    public DoorAction action;

    /// <summary>Seconds.</summary>
    public float waitTime;

    public DoorInteraction()
    {
    }

    public DoorInteraction(string name, Vector3 position, DoorAction doorAction) => (doorName, interactionPosition, action) = (name, position, doorAction);
}
