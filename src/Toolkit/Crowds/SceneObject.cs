using Brimhold.Engine;

namespace Brimhold.Game.Battle;

/// <summary>Gives an object of the scene, with all below it, the number by which the scripts know it.</summary>
public class SceneObject : Behaviour
{
    /// <summary>0 can't be picked.</summary>
    public int m_id;

    /// <summary>An <see cref="ObjectType"/>.</summary>
    public byte m_type;
}
